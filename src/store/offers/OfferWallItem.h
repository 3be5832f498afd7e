#pragma once

#include "engine/Engine.h"

/// An offer of gold for installing an app or visiting a web page. It pays once on a device.
struct OfferWallItem {
  std::string id;
  std::string bundleID;  ///< The app's package.
  std::string installLink;
  std::string name, description;
  std::string iconFile;  ///< On the game-file server.
  int goldReward = 0;
  bool wwwClick = false;  ///< A web offer.
  bool gyroscopeRequired = false;

  bool installedCheckReceived = false;
  bool installed = false;  ///< Or, of a web offer, visited.
  bool rewarded = false;

  std::shared_ptr<Texture> iconTexture;
  bool iconTextureDownloadFailed = false;
};

using OfferPtr = std::shared_ptr<OfferWallItem>;
