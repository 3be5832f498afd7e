/*
 * Draws the guide's tree as a flat list of cloned texts and buttons. The tree holds what is folded
 * and is kept for the life of the window, while the list is thrown away and laid out anew after
 * every click. `currItems` and `createdObjects` are filled together, two objects to an entry, and
 * the index that a click brings back refers to both.
 */
#include "missions/info/Window_BeginnersGuide.h"

#include "engine/physics/Collider.h"
#include "engine/render/Text.h"
#include "ui/UI.h"
#include "ui/scroll/MUI_ClippedScroll.h"
#include "ui/text/MUI_setup_LineBreak.h"
#include "ui/text/Trl.h"

COMPONENT(Window_BeginnersGuide,
          FIELDS(textPrefab, showButtonPrefab, hideButtonPrefab, bulletOnTextPrefab, bulletOffTextPrefab),
          MESSAGES(OnClickSwitchShowChilds, OnClickSwitchShowFullText));

namespace {

constexpr float kIndentPerLevel = 0.7f;
constexpr float kEntryGap = 0.2f;
constexpr int kObjectsPerEntry = 2;  // The text, then its button or bullet.

/// True when there was more than one line.
bool CutToFirstLine(std::string& text) {
  const size_t lineEnd = text.find('\n');
  if (lineEnd == std::string::npos) return false;
  text = text.substr(0, lineEnd) + "...";
  return true;
}

}  // namespace

void Window_BeginnersGuide::Start() {
  rootItem = GuideTextItem::LoadTextItems(Trl::GetGuide_order());
  for (const auto& chapter : rootItem->childs) chapter->childsOpen = true;
  FillTextItems();
}

void Window_BeginnersGuide::FillTextItems() {
  for (const Ref<Object>& old : createdObjects) {
    old->SetActive(false);
    old->Destroy();
  }
  createdObjects.clear();
  currItems.clear();
  currFillDy = 0;
  for (const auto& chapter : rootItem->childs) FillTextItems(*chapter);
  UI::ContentsChanged(textPrefab->Parent());
}

void Window_BeginnersGuide::FillTextItems(GuideTextItem& item) {
  // Comes before the `Place` calls, which hand out the index of the last entry here.
  currItems.push_back(&item);
  const bool chapter = !item.childs.empty();
  const float indent = kIndentPerLevel * float(item.depth);

  Object& entry = Place(*textPrefab, indent);
  Text& label = entry.Require<Text>();
  auto& wrapping = entry.Require<MUI_setup_LineBreak>();
  if (chapter) label.font = FontStyle::bold;
  label.text = item.tText;
  // The indent comes off the width, so that all levels end at the same right edge.
  wrapping.wantedWidth -= indent;
  // Broken at once, because the cut below looks for line ends and the height is measured from the
  // finished text.
  wrapping.BreakNow();
  wrapping.Enable(false);
  const bool cut = !chapter && !item.fullText && CutToFirstLine(label.text);

  const Vec3 extent{wrapping.wantedWidth, label.LocalBounds().Size().y, 0};
  auto& box = entry.Require<BoxCollider>();
  // The box hangs from the top left corner of the text: an extent of 6 by 2 has its centre at 3,
  // -1.
  box.SetSize(extent);
  box.SetCenter({extent.x / 2, -extent.y / 2, 0});

  if (chapter) {
    Place(item.childsOpen ? *hideButtonPrefab : *showButtonPrefab, indent);
  } else {
    Place(cut ? *bulletOffTextPrefab : *bulletOnTextPrefab, indent);
  }
  // Entries run downwards, so the next line lies at a lower y.
  currFillDy -= extent.y + kEntryGap;

  if (!item.childsOpen) return;
  for (const auto& child : item.childs) FillTextItems(*child);
}

Object& Window_BeginnersGuide::Place(const Object& pattern, float indent) {
  Object* copy = pattern.Clone(pattern.Parent());
  copy->SetLocalPosition(pattern.LocalPosition() + Vec3(indent, currFillDy, 0));
  copy->SetActive(true);
  copy->Send("MUI_SetParam", int(currItems.size()) - 1);
  createdObjects.emplace_back(copy);
  return *copy;
}

GuideTextItem* Window_BeginnersGuide::ItemAt(int idx) const {
  // Null past either end, which also stops the loop in `Switch` at the last entry.
  return idx >= 0 && idx < std::ssize(currItems) ? currItems[size_t(idx)] : nullptr;
}

void Window_BeginnersGuide::OnClickSwitchShowChilds(int idx) {
  if (GuideTextItem* item = ItemAt(idx)) Switch(idx, item->childsOpen);
}

void Window_BeginnersGuide::OnClickSwitchShowFullText(int idx) {
  // An entry with others under it is never cut, so a click on its text folds those instead.
  if (GuideTextItem* item = ItemAt(idx)) Switch(idx, item->childs.empty() ? item->fullText : item->childsOpen);
}

// `unfolded` refers into the tree, which the refill leaves in place. `idx` stays right as well,
// since the entries above it do not change.
void Window_BeginnersGuide::Switch(int idx, bool& unfolded) {
  unfolded = !unfolded;
  FillTextItems();
  if (!unfolded) return;

  const auto boundsOf = [this](int entry) {
    // Entry 3 has its text at 6 and its button or bullet at 7; the box is on the text.
    return createdObjects[size_t(entry * kObjectsPerEntry)]->Require<BoxCollider>().WorldBounds();
  };
  Bounds opened = boundsOf(idx);
  // What belongs to the entry follows it at a greater depth, so the first one that is no deeper
  // ends the search.
  for (int i = idx + 1; ItemAt(i) && ItemAt(i)->depth > ItemAt(idx)->depth; ++i) opened.Enclose(boundsOf(i));
  textPrefab->GetInParents<MUI_ClippedScroll>()->Reveal(opened);
}
