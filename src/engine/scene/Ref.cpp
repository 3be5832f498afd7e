/*
 * Gives each Referable a counter slot and lets a RefBase compare the life it noted with the slot's
 * present one, so a Ref reads as empty once its target is gone. Freed slots go to later objects,
 * which start at the raised count. The counters sit in a deque because growing it at the end
 * leaves their addresses valid.
 */
#include "engine/scene/Ref.h"

#include <deque>
#include <stdexcept>
#include <vector>

#include "engine/core/Immortal.h"

namespace {

struct Slots {
  std::deque<uint32_t> lives;
  std::vector<uint32_t*> unused;
};

Slots& TheSlots() {
  static Immortal<Slots> slots;
  return *slots;
}

}  // namespace

Referable::Referable() {
  Slots& slots = TheSlots();
  if (slots.unused.empty()) slots.unused.push_back(&slots.lives.emplace_back());
  slot = slots.unused.back();
  slots.unused.pop_back();
  life = *slot;
}

Referable::~Referable() {
  ForgetRefs();
  TheSlots().unused.push_back(slot);
}

// Sets the count instead of adding to it, so the destructor's call after an early one changes
// nothing.
void Referable::ForgetRefs() { *slot = life + 1; }

RefBase::RefBase(const Referable* referable, void* typed) {
  if (!referable) return;
  target = typed;
  slot = referable->slot;
  life = referable->life;
}

void* RefBase::RequiredTarget() const {
  if (void* found = Target()) return found;
  throw std::logic_error(slot ? "used a reference to something destroyed" : "used a reference that was never set");
}
