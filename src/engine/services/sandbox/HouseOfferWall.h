#pragma once

#include "engine/Engine.h"

/// Our own offer wall, standing in for an ad network's: a few errands, each worth some credits once on a device.
class HouseOfferWall {
public:
  static void Show(std::function<void(int credits)> credited, std::function<void()> closed);
};

/// One errand on the wall. Its object's name identifies it.
class HouseOffer : public Component {
public:
  int credits = 0;
  Ref<Object> button, doneMark;

  void Complete();

private:
  void OnCreated() override { ShowState(); }
  void ShowState() const;
  std::string DoneKey() const { return "HouseOffer_" + object->name; }
};

/// The account of a network that does not hand credits over, but keeps them until the game spends them.
/// All answers come in a later frame.
class OfferAccount {
public:
  static void Connect(const std::string& key, std::function<void(bool connected)> done);
  static void RequestContent(std::function<void()> ready);
  /// The wall, with its credits going to the account.
  static void ShowContent(std::function<void()> earned, std::function<void()> dismissed);
  static void GetBalance(std::function<void(int balance)> done);
  static void Spend(int credits, std::function<void(bool spent)> done);
};
