/*
 * Turns a click into a message to a chosen object or into a stored function. The variants differ
 * in the argument that they hand to the shared Call, and their setters are messages, so that lists
 * can fill in each row's buttons.
 */
#include "ui/buttons/ClickActions.h"

#include "ui/UI.h"

COMPONENT(MUI_click_CallFunction, FIELDS(objectToCall, functionToCall),
          MESSAGES(Click, SetObjectToCall, SetFunctionToCall, MUI_SetTargetObject, MUI_SetFunction));
// Click is listed again in each variant, so that the variant's own Click, with its argument, is
// the one that answers.
COMPONENT(MUI_click_CallFunction_Int, BASE(MUI_click_CallFunction), FIELDS(param), MESSAGES(Click, MUI_SetParam));
COMPONENT(MUI_click_CallFunction_Object, BASE(MUI_click_CallFunction), FIELDS(param), MESSAGES(Click, SetParam));
COMPONENT(MUI_click_CallFunction_SelfName, BASE(MUI_click_CallFunction), MESSAGES(Click));
COMPONENT(MUI_click_CallFunction_String, BASE(MUI_click_CallFunction), FIELDS(param), MESSAGES(Click, SetParam));
COMPONENT(MUI_click_CallFunction_V3, BASE(MUI_click_CallFunction), FIELDS(param), MESSAGES(Click, MUI_SetParam));
COMPONENT(MUI_click_Action, MESSAGES(Click));

void MUI_click_CallFunction::Click() {
  if (!objectToCall) return Log::Error("{} - MUI:  no object to call", object->name);
  Call({});
}

// Does nothing without a target or a function name; only the plain Click reports a missing target.
void MUI_click_CallFunction::Call(const Argument& argument) const {
  if (objectToCall && !functionToCall.empty()) objectToCall->SendRequired(std::string(functionToCall), argument);
}

void MUI_click_CallFunction::Verify() const { UI::VerifyMessage(*this, objectToCall, functionToCall); }

void MUI_click_Action::Click() const {
  // A copy, since the action may give the button another.
  if (const std::function<void()> run = action) run();
}
