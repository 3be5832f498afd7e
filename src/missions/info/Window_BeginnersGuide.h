#pragma once

#include "engine/Engine.h"
#include "missions/info/GuideTextItem.h"

/// The beginner's guide: a scrolling tree of help texts. A click folds a chapter, or unfolds an entry from its first
/// line to the whole.
class Window_BeginnersGuide : public Component {
public:
  // The patterns of an entry, switched off, at the place of the first one in a list.
  Ref<Object> textPrefab;
  Ref<Object> showButtonPrefab, hideButtonPrefab;
  Ref<Object> bulletOnTextPrefab, bulletOffTextPrefab;

  void OnClickSwitchShowChilds(int idx);
  void OnClickSwitchShowFullText(int idx);

private:
  void Start() override;
  void FillTextItems();
  void FillTextItems(GuideTextItem& item);
  /// A copy of a pattern on the current line, which reports clicks with the index of the last entry.
  Object& Place(const Object& pattern, float indent);
  GuideTextItem* ItemAt(int idx) const;
  /// Folds or unfolds an entry, and brings what has unfolded into view.
  void Switch(int idx, bool& unfolded);

  std::unique_ptr<GuideTextItem> rootItem;
  std::vector<GuideTextItem*> currItems;  ///< Those on show, from the top.
  std::vector<Ref<Object>> createdObjects;
  float currFillDy = 0;
};
