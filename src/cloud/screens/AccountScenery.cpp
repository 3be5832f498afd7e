/*
 * Swaps the cover for the backdrop when the controller expects to show a screen.
 */
#include "cloud/screens/AccountScenery.h"

#include "cloud/save/CloudSave_Controller.h"

COMPONENT(AccountScenery, FIELDS(backdrop, cover));

void AccountScenery::Start() {
  if (!CloudSave_Controller::Instance()->WillShowScreen()) return;
  SetActive(backdrop, true);
  SetActive(cover, false);
}
