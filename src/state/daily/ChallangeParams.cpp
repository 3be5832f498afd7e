/*
 * Turns the three text fields of a published challenge into a checked record, or into nothing when
 * a field does not parse or the subject is out of range.
 */
#include "state/daily/ChallangeParams.h"

#include "state/cargo/eCargo.h"
#include "state/factions/eParty.h"
#include "state/fleet/eShipType.h"

namespace {

bool IsSubjectKnown(const ChallangeParams& challange) {
  // The type decides what param2 refers to, and so its upper bound. For a party, `num` itself is
  // already refused, because kParties equals it.
  const auto isBelow = [&](int count) { return challange.param2 >= 0 && challange.param2 < count; };
  switch (challange.type) {
    case ChallangeType::bringCargoToCity: return isBelow(kCargoKinds);
    case ChallangeType::killShipsOfParty: return isBelow(kParties);
    case ChallangeType::killShipsOfType: return isBelow(kShipClasses);
    default: return true;
  }
}

}  // namespace

std::optional<ChallangeParams> ChallangeParams::Parse(std::string_view id, std::string_view date,
                                                      std::string_view parameters) {
  const std::optional<int> number = Str::ParseInt(id);
  const std::optional<DateTime> day = DateTime::Parse(Str::Trim(date));
  if (!number || !day) return std::nullopt;

  FieldReader values(parameters, ',');
  ChallangeParams challange{.id = *number, .date = *day, .type = ChallangeType(values.Int())};
  for (int* parameter : {&challange.param1, &challange.param2, &challange.param3}) {
    // Parameters missing at the end keep their 0: "2,5,22" gives killShipsOfParty, five ships and
    // pirate1, and leaves param3 at 0.
    if (!values.AtEnd()) *parameter = values.Int();
  }
  if (!values.Ok() || !IsSubjectKnown(challange)) return std::nullopt;
  return challange;
}
