/*
 * Compares the amount last shown with the player's gold on each update and rewrites the text only
 * when they differ.
 */
#include "state/player/Gold.h"

#include "engine/render/Text.h"
#include "state/Player.h"

COMPONENT(Gold);

void Gold::Start() { Show(); }

void Gold::Update() {
  if (gold != Player::GetGold()) Show();
}

void Gold::Show() {
  gold = Player::GetGold();
  object->Require<Text>().text = std::to_string(gold);
  object->Send("TextChanged");
}
