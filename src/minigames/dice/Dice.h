#pragma once

#include <span>

#include "engine/Engine.h"

/// One die. Chance decides only how it leaves the hand: it tumbles as a body, and its face is read as it lies.
/// A face that has been locked stays, whatever becomes of the die, until the next throw or shake.
class Dice : public Component {
public:
  /// The cosine of the greatest tilt at which a face still counts.
  float max = 0.97f;
  /// A patch that follows the die over the floor of the tray, at y = 0.
  Ref<Object> shadow;

  /// Makes the present position the start of every throw.
  void Init() { pos = object->Position(); }
  void Throw();
  /// From the far side of the table.
  void ThrowBack();
  /// A small hop, which frees a die that rests on an edge.
  void Shake();

  /// It is locked, or lies still on a face; `stop` then locks that face.
  bool IsReady(bool stop);
  /// 1 to 6, or 0 while it is cocked.
  int Result() const;
  /// Locks all the dice if every one of them is ready.
  static bool LockIfReady(std::span<const Ref<Dice>> group);

private:
  void OnCreated() override;
  void LateUpdate() override;
  void OnContactEnter(const Contact& contact) override;
  int ReadFace() const;

  Ref<Body> rb;
  Vec3 pos;
  int readyResult = -1;
};
