#pragma once

#include "engine/Engine.h"

/// Stops drawing an object that only marks a place. Does nothing for null.
void HideMarker(const Object* marker);

/// Calls a method, with itself as the argument, each time its object is switched on.
class CallbackOnEnable : public Component {
public:
  Ref<Object> callbackTarget;
  std::string callbackFunction;
  std::string callbackParam;

  void OnEnabled() override;
};

/// A marker that pulls its parent (or `parentObject`) to its own position and then goes.
class ChangeParentPosition : public Component {
public:
  Ref<Object> parentObject;
  float delay = 0;

  void Start() override;

private:
  Task Move();
};

/// Gives its object a uniform scale when it is created.
class ScaleWhenCreated : public Component {
public:
  float scale = 100;

  void OnCreated() override;
};

/// A debugging aid that logs whenever its object is switched off.
class disableAlert : public Component {
public:
  void OnDisabled() override;
};
