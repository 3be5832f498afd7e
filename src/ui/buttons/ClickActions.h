// What a button does when it is clicked.
#pragma once

#include "engine/Engine.h"

/// Sends a message to an object. The classes below add an argument; lists fill their rows' buttons
/// through the setters, which are messages too.
class MUI_click_CallFunction : public Component {
public:
  Ref<Object> objectToCall;
  std::string functionToCall;

  void Click();
  void SetObjectToCall(Object* target) { objectToCall = target; }
  void SetFunctionToCall(const std::string& function) { functionToCall = function; }
  void MUI_SetTargetObject(Object* target) { objectToCall = target; }
  void MUI_SetFunction(const std::string& function) { functionToCall = function; }

  void Verify() const override;

protected:
  void Call(const Argument& argument) const;
};

class MUI_click_CallFunction_Int : public MUI_click_CallFunction {
public:
  int param = 0;

  void Click() { Call(int(param)); }
  void MUI_SetParam(int value) { param = value; }
};

/// The receiver takes an `Object*`.
class MUI_click_CallFunction_Object : public MUI_click_CallFunction {
public:
  Ref<Object> param;

  void Click() { Call(param.get()); }
  void SetParam(Object* value) { param = value; }
};

/// Sends the name of the button's object.
class MUI_click_CallFunction_SelfName : public MUI_click_CallFunction {
public:
  void Click() { Call(std::string(object->name)); }
};

class MUI_click_CallFunction_String : public MUI_click_CallFunction {
public:
  std::string param;

  void Click() { Call(std::string(param)); }
  void SetParam(const std::string& value) { param = value; }
};

class MUI_click_CallFunction_V3 : public MUI_click_CallFunction {
public:
  Vec3 param;

  void Click() { Call(Vec3(param)); }
  void MUI_SetParam(Vec3 value) { param = value; }
};

/// Runs code given with `UI::OnClick`.
class MUI_click_Action : public Component {
public:
  std::function<void()> action;

  void Click() const;
};
