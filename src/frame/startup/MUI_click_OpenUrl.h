#pragma once

#include "engine/Engine.h"

/// A button that opens a web address. An address of the form "#Key" is read from the
/// configuration; the default is the maker's store page.
class MUI_click_OpenUrl : public Component {
public:
  std::string url = StorePage();

  void OnCreated() override;
  void Click();
  void SetUrl(std::string address) { url = std::move(address); }

private:
  static std::string StorePage();
};

/// Hands the open-address button on the same object an address from the configuration.
class SetUrlFromGameConfig : public Component {
public:
  std::string key;

  void Start() override;
};
