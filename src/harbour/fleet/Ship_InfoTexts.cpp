// How a ship's figures are worded, wherever she is listed.
#include "harbour/fleet/Ship_Info.h"
#include "ships/Ship.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"

namespace {

// Writes a count of tenths as a decimal: 85 gives "8.5" and 80 gives "8". The count must not be
// negative, as the remainder would bring a sign of its own.
std::string Tenths(int tenths) {
  return tenths % 10 == 0 ? std::to_string(tenths / 10) : fmt::format("{}.{}", tenths / 10, tenths % 10);
}

std::string Captioned(std::string_view key, const std::string& figure) { return Trl::Get(key) + " " + figure; }

}  // namespace

std::string Ship_Info::SailTextNum(const Manifest& m) { return fmt::format("{} + {}", m.sail, m.sailBack); }

std::string Ship_Info::HullTextNum(const Manifest& m) { return fmt::format("{} + {}", m.hullLeft, m.hull); }

std::string Ship_Info::CrewTextNum(const Manifest& m) {
  const int berths = ShipData::GetCrew(m);
  // A full crew of 50 reads "50", one of 40 reads "40 / 50".
  return m.crew == berths ? std::to_string(berths) : fmt::format("{} / {}", m.crew, berths);
}

std::string Ship_Info::GunsTextNum(const Manifest& m) {
  const ShipDataElement& row = ShipData::Get(m.typeID);
  const int mounted = m.GetTotalGunsCount();
  // The full number depends on her front and back cannon upgrades, so a ship without them is not
  // shown as lacking those guns.
  const int full = row.GetTotalGunsCount(m.upgrade.Has(eUpgrade::cannonFront), m.upgrade.Has(eUpgrade::cannonBack));
  // Missing guns take precedence over the split: 18 of 22 reads "18 / 22". Only a fully armed ship
  // is split, as "20 + 2" when 20 of her 22 guns count without the upgrades.
  if (mounted != full) return fmt::format("{} / {}", mounted, full);
  const int broadsides = row.GetTotalGunsCount(false, false);
  return mounted == broadsides ? std::to_string(broadsides) : fmt::format("{} + {}", broadsides, mounted - broadsides);
}

std::string Ship_Info::CargoTextNum(const Manifest& m, bool addcurr) {
  return addcurr ? fmt::format("{} / {}", m.hold->GetTotalWeight(), m.hold->GetSize())
                 : std::to_string(m.hold->GetSize());
}

std::string Ship_Info::BroadsideRatioTextNum(const Manifest& m) { return ShipData::GetBroadsideRatioText(m); }

// Rounds before the split into digits, so 8.46 gives 85 tenths, "8.5", and 7.96 gives 80, "8".
std::string Ship_Info::KnotsTextNum(float knots) { return Tenths(RoundToInt(knots * 10)); }

std::string Ship_Info::SteamOrDeadAngleTextNum(const Manifest& m) {
  const ShipDataElement& row = ShipData::Get(m.typeID);
  if (row.steamSpeed > 0) return Str::FromFloat(row.steamSpeed) + " kn";
  // The angle is doubled to cover both sides of the wind, and rounded only afterwards: 37.3 gives
  // 75°, where rounding first would give 74°.
  return fmt::format("{}°", RoundToInt(2 * row.GetDeadAngle(&m)));
}

std::string Ship_Info::SailText(const Manifest& m) { return Captioned("tSail", SailTextNum(m)); }

std::string Ship_Info::HullText(const Manifest& m) { return Captioned("tHull", HullTextNum(m)); }

std::string Ship_Info::CrewText(const Manifest& m) { return Captioned("tCrew", CrewTextNum(m)); }

std::string Ship_Info::MinCrewText(const Manifest& m) {
  return Captioned("tMinCrew", std::to_string(ShipData::GetMinCrew(m.typeID)));
}

std::string Ship_Info::GunsText(const Manifest& m) { return Captioned("tGunsE", GunsTextNum(m)); }

std::string Ship_Info::CargoText(const Manifest& m, bool addcurr) {
  return Captioned("tCargoE", CargoTextNum(m, addcurr));
}

std::string Ship_Info::SpeedText(const Manifest& m, bool widespace) {
  // A ship that is present gives her own speed; otherwise the figures of her type must do.
  const Vec3 speed = m.ship ? m.ship->GetNominalSpeed() : ShipData::GetSpeed(m.typeID);
  // Cutting makes 8.46 knots "8.4" here, while KnotsTextNum shows "8.5".
  return fmt::format("{}{}{} / {} kn", Trl::Get("tSpeed"), widespace ? "   " : " ", Tenths(TruncateToInt(speed.x * 10)),
                     Tenths(TruncateToInt(speed.y * 10)));
}
