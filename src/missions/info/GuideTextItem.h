#pragma once

#include "engine/Engine.h"

/// An entry of the beginner's guide, with the entries under it. Its place in the tree is spelt by the end of its text
/// key, one character to a level: "tGuide_21" is the first entry under "tGuide_2".
struct GuideTextItem {
  GuideTextItem* parent = nullptr;
  std::string tID;  ///< Empty for the root.
  std::string tText;
  int depth = 0;
  std::vector<std::unique_ptr<GuideTextItem>> childs;
  bool fullText = false;
  bool childsOpen = false;

  /// The root of the tree of these keys, taken in order.
  static std::unique_ptr<GuideTextItem> LoadTextItems(const std::vector<std::string>& keys);
  static int GetDepthFromID(std::string_view tID);
};

/// The keys as an indented outline.
std::string DebugLogItem(const GuideTextItem& item, int depth = 0);
