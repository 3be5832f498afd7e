#pragma once

#include "engine/Engine.h"

class Ship;
enum class eAI;

/// A rendezvous with smugglers. They buy the area's contraband from a captain who comes alongside slowly, and run from
/// one who shoots or brings nothing. Sooner or later a patrol turns up.
class Mission_Smuggler : public Component {
public:
  /// The ring that shows how close to come.
  Ref<Object> circle;

private:
  void OnCreated() override;
  void Start() override;
  Task SmugglersShip();
  Task Idle();
  Task OtherShip();

  bool AreSmugglersHurt() const;
  bool IsAlongside() const;
  void MakeDeal();
  void TakeOffence(const std::string& complaintKey, int reputation);
  void SendOff(eAI behaviour);

  Ref<Renderer> cr;  ///< The ring's.
  Ref<Ship> smuggler;
  Ref<Ship> myShip;
  bool dealDone = false;
  bool fight = false;  ///< No deal can be made any more.
};
