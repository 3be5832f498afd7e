/*
 * Turns the three reports into comma-separated text and back. The fields carry no names, so each
 * `Write` and its `Parse` must keep the same order, and a change to one needs the same change in
 * the other. `Parse` reads on through a bad field and asks the `FieldReader` once at the end
 * whether all went well. The optional parts are recognised differently: an event's condition by
 * there being text left, the two kinds of damage by letters in a field of their own.
 */
#include "ships/network/ShipReports.h"

namespace {

constexpr int kWordBits = 32;

// Cuts off what lies beyond two decimals: 12.349 travels as 1234 and is read back as 12.34.
int Hundredths(float value) { return TruncateToInt(value * 100); }

float ReadHundredths(FieldReader& fields) { return float(fields.Int()) * 0.01f; }

EventReport::Condition ReadCondition(FieldReader& fields) {
  EventReport::Condition condition;
  for (int* value : {&condition.crew, &condition.hull, &condition.hullLeft, &condition.sail, &condition.sailBack}) {
    *value = fields.Int();
  }
  // The writer sends `eParty::num` when no party hit her, so that value has to be accepted here.
  condition.hitBy = fields.EnumUpTo(eParty::num);
  return condition;
}

ClientDamageReport::Paused ReadPaused(FieldReader& fields) {
  ClientDamageReport::Paused paused;
  for (int* value : {&paused.crew, &paused.hull, &paused.hullLeft, &paused.sail, &paused.sailBack}) {
    *value = fields.Int();
  }
  paused.sink = fields.Bool();
  return paused;
}

ClientDamageReport::Raw ReadRaw(FieldReader& fields) {
  ClientDamageReport::Raw raw;
  raw.hull = fields.Float();
  raw.hullLeft = fields.Float();
  raw.fromCollision = fields.Int() > 0;
  for (float* value : {&raw.crewDirect, &raw.crewRight, &raw.crewLeft, &raw.sail, &raw.sailBack}) {
    *value = fields.Float();
  }
  // The counts have no length in front of them; the size of the array fixes how many are read.
  for (int& count : raw.cannons) count = fields.Int();
  return raw;
}

}  // namespace

std::string PositionReport::Write() const {
  return fmt::format("{},{},{},{},{},{},{}", id, respawns, Hundredths(x), Hundredths(z), Hundredths(heading),
                     Hundredths(speed), int(sails));
}

std::optional<PositionReport> PositionReport::Parse(std::string_view text) {
  FieldReader fields(text, ',');
  PositionReport report;
  report.id = fields.Int();
  report.respawns = fields.Int();
  for (float* value : {&report.x, &report.z, &report.heading, &report.speed}) *value = ReadHundredths(fields);
  report.sails = fields.EnumUpTo(eSailState::back);
  if (!fields.Ok()) return std::nullopt;
  return report;
}

// A salvo from cannons 0, 5 and 33 gives a text such as "7,1,2,1,33 2,0,0,-1,3,0.500". Without
// fire the cannon field is "0", since `cannons` may still hold the last salvo.
std::string EventReport::Write() const {
  std::string text = fmt::format("{},{},{},{:d},{},{:d},{:d},{},{},{:.3f}", id, side, ammo, fire,
                                 fire ? GetNetFireCannonsBits(cannons) : "0", doubleShot, mortar, targetId,
                                 int(targetParty), targetAngle);
  if (condition) {
    text += fmt::format(",{},{},{},{},{},{}", condition->crew, condition->hull, condition->hullLeft, condition->sail,
                        condition->sailBack, int(condition->hitBy));
  }
  return text;
}

std::optional<EventReport> EventReport::Parse(std::string_view text) {
  FieldReader fields(text, ',');
  EventReport report;
  report.id = fields.Int();
  report.side = fields.Int();
  report.ammo = fields.Int();
  report.fire = fields.Int() > 0;
  // Kept aside as an optional, so that a bad cannon word rejects the report together with the
  // other fields below.
  auto cannons = GetNetFireCannons(fields.Text());
  report.doubleShot = fields.Int() > 0;
  report.mortar = fields.Bool();
  report.targetId = fields.Int();
  report.targetParty = fields.EnumUpTo(eParty::num);
  report.targetAngle = fields.Float();
  // Nothing announces a condition, so any text left after the angle is read as one. A new field
  // for the event itself must go before this point on both sides.
  if (!fields.AtEnd()) report.condition = ReadCondition(fields);
  if (!fields.Ok() || !cannons) return std::nullopt;
  report.cannons = std::move(*cannons);
  return report;
}

// A collision counts even with no points beside it, so such a report is still sent.
bool ClientDamageReport::Raw::Any() const {
  return std::max({hull, hullLeft, crewDirect, crewRight, crewLeft, sail, sailBack}) > 0 || fromCollision ||
         *std::max_element(cannons.begin(), cannons.end()) > 0;
}

// The fourth field says what follows: "p" for paused, "c" for raw, "pc" for both in that order.
// Raw amounts are rounded to two decimals, so 1.256 travels as 1.26.
std::string ClientDamageReport::Write() const {
  std::string text = fmt::format("{},{},{},{}{}", int(party), id, respawns, paused ? "p" : "", raw ? "c" : "");
  if (paused) {
    text += fmt::format(",{},{},{},{},{},{:d}", paused->crew, paused->hull, paused->hullLeft, paused->sail,
                        paused->sailBack, paused->sink);
  }
  if (raw) {
    text += fmt::format(",{:.2f},{:.2f},{:d},{:.2f},{:.2f},{:.2f},{:.2f},{:.2f}", raw->hull, raw->hullLeft,
                        raw->fromCollision, raw->crewDirect, raw->crewRight, raw->crewLeft, raw->sail, raw->sailBack);
    for (int count : raw->cannons) text += fmt::format(",{}", count);
  }
  return text;
}

std::optional<ClientDamageReport> ClientDamageReport::Parse(std::string_view text) {
  FieldReader fields(text, ',');
  ClientDamageReport report;
  report.party = fields.EnumUpTo(eParty::num);
  report.id = fields.Int();
  report.respawns = fields.Int();
  const std::string kind = fields.Text();
  // Paused must be read before raw, as it is written first.
  if (Str::Contains(kind, "p")) report.paused = ReadPaused(fields);
  if (Str::Contains(kind, "c")) report.raw = ReadRaw(fields);
  if (!fields.Ok()) return std::nullopt;
  return report;
}

// Starts with one word, so an empty list gives "0". Indexes must not be negative. Wrong order is
// only logged; the bits still come out right, and a repeated index sets the same bit again.
std::string GetNetFireCannonsBits(const std::vector<int>& cannonsIdx) {
  std::vector<uint32_t> words(1);
  int previous = -1;
  for (int index : cannonsIdx) {
    if (index <= previous) Log::Error("cannonsIdx powinny być posortowane");
    previous = index;
    const auto word = size_t(index / kWordBits);
    words.resize(std::max(words.size(), word + 1));
    // Cannon 33 goes to word 1, bit 1, which adds 2. The one is unsigned so that bit 31 fits.
    words[word] |= 1u << index % kWordBits;
  }
  std::string bits;
  for (uint32_t word : words) bits += (bits.empty() ? "" : " ") + std::to_string(word);
  return bits;
}

// Gives the indexes in rising order. In "33 2" the first word has bits 0 and 5; `first` then
// becomes 32, and bit 1 of the second word gives 33.
std::optional<std::vector<int>> GetNetFireCannons(std::string_view bits) {
  std::vector<int> cannons;
  int first = 0;
  for (const std::string& text : Str::Split(bits, ' ')) {
    const std::optional<int64_t> word = Str::ParseInt64(text);
    // Parsed as 64 bits so that a value too big for a word can be seen and refused instead of
    // wrapping round.
    if (!word || *word < 0 || *word > UINT32_MAX) return std::nullopt;
    for (int bit = 0; bit < kWordBits; ++bit) {
      if (*word >> bit & 1) cannons.push_back(first + bit);
    }
    first += kWordBits;
  }
  return cannons;
}
