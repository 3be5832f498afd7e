/*
 * Builds the guide's tree in one pass over the ordered keys. Each key's depth is read from its
 * ending, and its parent is found by climbing from the entry added before it, so the order of the
 * keys matters.
 */
#include "missions/info/GuideTextItem.h"

#include "ui/text/Trl.h"

namespace {

/// Null when the key climbs above the root.
GuideTextItem* ParentAfter(GuideTextItem& previous, const std::string& key, int depth) {
  if (depth > previous.depth + 1) Log::Error("Wrong child depth (1) - {}", key);
  GuideTextItem* parent = &previous;
  // A sibling climbs one step and a child none. From depth 2 to a key of depth 1 it takes two
  // steps, to the parent that both levels share.
  for (int level = previous.depth; level >= depth && parent; --level) parent = parent->parent;
  if (!parent) Log::Error("Wrong child depth (2) - {}", key);
  return parent;
}

}  // namespace

std::unique_ptr<GuideTextItem> GuideTextItem::LoadTextItems(const std::vector<std::string>& keys) {
  auto root = std::make_unique<GuideTextItem>();
  GuideTextItem* previous = nullptr;
  for (const std::string& key : keys) {
    const int depth = GetDepthFromID(key);
    GuideTextItem* parent = previous ? ParentAfter(*previous, key, depth) : root.get();
    // A rejected key leaves `previous` alone, so the next one is placed from the last good entry.
    if (!parent) continue;
    previous = parent->childs.emplace_back(std::make_unique<GuideTextItem>()).get();
    previous->parent = parent;
    previous->tID = key;
    previous->tText = Trl::Get(key);
    previous->depth = depth;
  }
  return root;
}

int GuideTextItem::GetDepthFromID(std::string_view tID) {
  const size_t mark = tID.rfind('_');
  // "tGuide_21" has 9 characters and its mark at 6, so its depth is 9 - 6 - 2 = 1.
  return mark == std::string_view::npos ? 0 : int(tID.size() - mark) - 2;
}

std::string DebugLogItem(const GuideTextItem& item, int depth) {
  std::string outline = std::string(size_t(depth), ' ') + item.tID;
  for (const auto& child : item.childs) outline += "\n" + DebugLogItem(*child, depth + 1);
  return outline;
}
