/*
 * Quits through App unless askFirst is set and returns true.
 */
#include "engine/CloseRequest.h"

#include "engine/App.h"

void CloseRequest::Make() {
  if (!IsQuestioned()) App::Quit();
}
