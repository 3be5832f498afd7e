#pragma once

#include "engine/Engine.h"
#include "sea/batteryDirection.h"
#include "ships/ai/Leadsman.h"
#include "ships/eAI.h"

class Ship;

/// The computer captain of a ship. He has the same helm, sails and guns as the player, and stands aside while the
/// player commands the ship, while she is boarded, and when she is a copy of a ship that another device sails.
class ShipAI : public Component {
public:
  static constexpr LayerMask layerMaskShipAndFire{0x14000};
  static constexpr LayerMask layerMaskShipAndFireAndTrap{0x34000};
  /// Silences every captain's guns during a boarding fight.
  static inline bool holdFire = false;

  Ref<Ship> ship;
  eAI type = eAI::attack;
  Ref<Ship> target;       ///< Whom he attacks, flees or follows.
  Ref<Ship> targetAvoid;  ///< Whom he keeps clear of while following.
  bool followAndAvoid = false;
  bool ready = false;
  bool abordageFight = false;
  bool backToStartPoint = false;

  void SetBehaviour(eAI behaviour);
  void BehaviourFollowAndAvoid() { followAndAvoid = true; }
  void StartFight() { abordageFight = true; }
  void EndFight() { abordageFight = false; }
  bool IsOnDuty() const;
  /// The target is the first thing in that battery's line of fire.
  bool CastFire(batteryDirection side) const;
  /// Fires, then chooses the next shot.
  void Fire(batteryDirection side);

private:
  /// Where something lies from the ship.
  struct Bearing {
    float distance;
    Vec3 direction;
    float side;   ///< 1 on the starboard beam.
    float ahead;  ///< 1 dead ahead.
  };

  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  void OnDisabled() override;

  // Lookouts, each at its own slow pace.
  Task StartYielded();
  Task CheckCollision();
  Task CheckTarget();
  Task CheckDistanceFromStartPoint();
  Task CheckEscape();
  void StockTraps();
  Vec3 WayToDeepWater() const;
  void LookForObstacles();
  /// Where he would go if there were water everywhere.
  Vec3 WantedCourse() const;
  void ChooseTarget();

  // What comes before the target; each tells whether it took the helm.
  bool ComeOffShore();
  bool MakeEmergencyTurn();
  /// A consort keeps clear of the player's own ship, who cannot know what she is about to do.
  bool GiveWay();
  /// How near she comes to another ship in the next moments, if she steers that way.
  float PassingDistance(const Ship& other, Vec3 course) const;
  bool KeepInsideMatchArea();
  bool GetOutOfIrons();

  void ChooseMode(float distance);
  void SteerBy(const Bearing& other);
  void Attack(const Bearing& enemy);
  bool AvoidFort(const Bearing& enemy);
  void Escape(const Bearing& enemy);
  void DropTrap();
  void Follow(const Bearing& leader);
  void FireWhatBears(const Bearing& enemy);
  /// Returns the distance left.
  float SailBackToStartPoint();

  Bearing BearingOf(Vec3 point) const;
  /// Puts the helm over for one frame, positive to starboard.
  void PutHelm(float side);
  /// The same, unless that leads her ashore.
  void Turn(float side);
  /// Backs one sail, which turns her even when she lies still.
  void SwingBySails(float side);
  void SteerToward(const Bearing& goal);
  void SteerAway(float side, float ahead);
  void Flee(float side, float ahead);
  void BringAbeam(const Bearing& enemy);

  Leadsman leadsman;
  int secondsAground = 0;
  /// Metres a second, by her boats, once she has not sailed off the ground for long.
  Vec3 haul;
  /// On his way round land to the ship that he follows or attacks. Without the floating origin.
  std::optional<Vec3> corner;
  float attackDistance = 50;
  float attackDistBias = 0;  ///< Keeps him circling once he has closed.
  float emergencyTurn = 0;   ///< Seconds left, positive to starboard.
  /// While her goal lies astern: the side by which she turns to it. Land on one side makes it the other.
  float comesAboutBy = 0;
  double barrelTime = 0;
  float setSailModeDelay = 0;
  Ref<Object> startPoint;  ///< An object, so that it moves with the floating origin.
  bool avoidFort = false;
  Vec3 avoidFortPos;  ///< Without the floating origin.
  double avoidFortEndTime = 0;
  bool multiBackToAllowedArea = false;
};
