// What the trees of skills and of upgrades have in common. Each value of their enum but `none` is a node, which the
// texts name and describe: "tSkill7" and "tSkillD7".
#pragma once

#include "state/player/Upgrade.h"
#include "ui/UI.h"

/// Whether any other node that is taken rests on this one.
template <class Node>
bool IsAnyDescendantUpgraded(const Object& tree, decltype(Node::id) id, const Upgrade& taken) {
  return std::ranges::any_of(tree.GetAllInChildren<Node>(true),
                             [&](const Node* node) { return node->previous == id && taken.Has(node->id); });
}

/// For `Component::Verify`.
template <class Node>
void VerifyTree(const Component& screen, const Object& tree, std::string_view textKey) {
  using Id = decltype(Node::id);
  const auto nodes = tree.GetAllInChildren<Node>(true);
  for (const Id id : EnumValues<Id>()) {
    if (id == Id::none) continue;
    for (const char* kind : {"", "D"}) UI::VerifyKey(screen, fmt::format("{}{}{}", textKey, kind, int(id)));
    if (std::ranges::count(nodes, id, &Node::id) != 1) screen.ReportProblem("needs one node for " + EnumName(id));
  }
}
