#include "missions/sea/Mission.h"

void Mission::Generate(int a, eMission t) {
  // TODO
  type = t;
  area = a;
}

std::string Mission::GetDescription() const {
  // TODO
  return {};
}

int Mission::PiratesReward() const {
  // TODO
  return {};
}

void Mission::StartMission() {
  // TODO
}

void Mission::StartSideQuestsWave(int) {
  // TODO
}

void Mission::OnOffsetPositions(Vec3) {
  // TODO
}

int Mission::GetMilitaryColor(eParty) {
  // TODO
  return {};
}

std::string Mission::GetSaveString() const {
  std::string field = fmt::format("{},{},{},{},", int(type), area, int(party), ships.size());
  for (int id : ships) field += fmt::format("{},", id);
  return field;
}

bool Mission::LoadFromString(std::string_view str) {
  constexpr size_t kHeadFields = 4;
  std::vector<int> numbers;
  for (const std::string& piece : Str::Words(str, ",")) {
    const std::optional<int> number = Str::ParseInt(piece);
    if (!number) return false;
    numbers.push_back(*number);
  }
  if (numbers.size() < kHeadFields || numbers.size() - kHeadFields != size_t(numbers[3])) return false;
  type = eMission(numbers[0]);
  area = numbers[1];
  party = eParty(numbers[2]);
  ships.assign(numbers.begin() + kHeadFields, numbers.end());
  return true;
}
