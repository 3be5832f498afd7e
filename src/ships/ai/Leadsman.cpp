#include "ships/ai/Leadsman.h"

#include <deque>
#include <map>

#include "engine/physics/Collider.h"
#include "ships/Ship.h"
#include "world/areas/Soundings.h"
#include "world/weather/Weather.h"

namespace {

// Metres.
constexpr float kCast = 8;  // from one sounding to the next
constexpr float kMargin = 3;
constexpr float kLeastRoom = 25;
constexpr float kUnderKeel = 0.3f;  // or she would drag over the ground
constexpr float kSquare = 28;
constexpr float kLongestDetour = 600;  // or she would lose sight of whom she follows

constexpr float kSecondsAhead = 7;
constexpr float kSecondsAbeam = 3;

// Degrees.
constexpr float kBow = 40;
constexpr float kPoint = 15;
constexpr float kOffNoGoZone = 8;

float MeasureDraught(const Ship& ship) {
  float keel = 0;
  for (const Collider* zone : ship.object->GetAllInChildren<Collider>())
    keel = std::min(keel, zone->WorldBounds().min.y);
  return kUnderKeel - keel;
}

Vec3 OffBow(const Ship& ship, float degrees) { return Euler(0, degrees, 0) * ship.object->Forward(); }

bool CanSail(const Ship& ship, Vec3 course) {
  return Dot(Weather::windDir, course) > -std::cos((ship.deadAngle + kOffNoGoZone) * kDegToRad);
}

}  // namespace

void Leadsman::Sound(const Ship& ship, Vec3 wanted) {
  if (draught == 0) draught = MeasureDraught(ship);
  const float speed = std::max(ship.currentSpeed, 0.0f);
  const float room = ship.sizeV.z / 2 + kLeastRoom;
  const float ahead = room + kSecondsAhead * speed, abeam = room + kSecondsAbeam * speed;
  // Soundings miss what holds her by the bilge.
  const bool isClear = !ship.IsAground() && ClearWater(ship, ship.object->Forward(), ahead) >= ahead;
  // Once begun, a turn goes on the same way, or she would dither before a straight shore.
  turn = isClear ? 0 : turn != 0 ? turn : FindTurn(ship, wanted, ahead);
  shoalToPort = ClearWater(ship, OffBow(ship, -kBow), abeam) < abeam;
  shoalToStarboard = ClearWater(ship, OffBow(ship, kBow), abeam) < abeam;
}

/// How far she can go that way before any part of her beam touches the ground.
float Leadsman::ClearWater(const Ship& ship, Vec3 way, float reach) const {
  const Vec3 across(way.z, 0, -way.x), abeam = across * (ship.sizeV.x / 2 + kMargin);
  const float lane = ship.sizeV.x / 3;
  for (const float off : {-lane, 0.0f, lane}) {
    const Vec3 from = ship.object->Position() + across * off;
    reach = std::min(reach, Soundings::ReefAhead(from, way, lane, kMargin, draught, reach));
  }
  for (float distance = ship.sizeV.z / 3; distance < reach; distance += kCast) {
    const Vec3 spot = ship.object->Position() + way * distance;
    for (const Vec3& lane : {spot, spot + abeam, spot - abeam}) {
      if (Soundings::IsShoal(lane, draught)) return distance;
    }
  }
  return reach;
}

/// Towards a course with clear water that she can sail: near her own, and near the wanted one.
float Leadsman::FindTurn(const Ship& ship, Vec3 wanted, float reach) const {
  float best = 1, leastCost = std::numeric_limits<float>::max();
  for (float off = kPoint; off <= 180; off += kPoint) {
    for (const float side : {1.0f, -1.0f}) {
      const Vec3 course = OffBow(ship, side * off);
      const float astray = std::acos(Clamp(Dot(course, wanted), -1, 1)) * kRadToDeg;
      const float shoal = 1 - ClearWater(ship, course, reach) / reach;
      const float cost = off + astray + 360 * (CanSail(ship, course) ? 0.0f : 1.0f) + 1000 * shoal;
      if (cost >= leastCost) continue;
      leastCost = cost;
      best = side;
    }
  }
  return best;
}

bool Leadsman::IsWayClear(const Ship& ship, Vec3 to) const {
  const Vec3 way = WithY(to - ship.object->Position(), 0);
  return ClearWater(ship, Normalize(way), Length(way)) >= Length(way);
}

/// He looks for it on a chart of squares, from hers outwards.
std::optional<Vec3> Leadsman::NextCorner(const Ship& ship, Vec3 goal) const {
  if (IsWayClear(ship, goal)) return std::nullopt;
  using Cell = std::pair<int, int>;
  const Vec3 start = ship.object->Position();
  const auto middle = [&](Cell cell) { return start + Vec3(cell.first, 0, cell.second) * kSquare; };
  const float longest = Distance(start, goal) + kLongestDetour;
  std::map<Cell, Cell> cameFrom{{Cell(), Cell()}};
  for (std::deque<Cell> next{Cell()}; !next.empty(); next.pop_front()) {
    Cell here = next.front();
    if (Distance(middle(here), goal) < kSquare) {
      while (!IsWayClear(ship, middle(here))) here = cameFrom[here];
      return middle(here);
    }
    for (const auto& [x, z] : {Cell(1, 0), Cell(-1, 0), Cell(0, 1), Cell(0, -1)}) {
      const Cell there(here.first + x, here.second + z);
      const Vec3 spot = middle(there);
      const bool isTooFar = Distance(start, spot) + Distance(spot, goal) > longest;
      if (isTooFar || cameFrom.contains(there) || Soundings::IsShoal(spot, draught)) continue;
      cameFrom[there] = here;
      next.push_back(there);
    }
  }
  return std::nullopt;
}
