#pragma once

#include "engine/Engine.h"

/// A list of components' methods to call when something happens. A handler ends with its component, and may add or
/// remove handlers while it runs.
template <class... Arguments>
class NetEvent {
public:
  /// Replaces a handler that the owner already has here.
  template <class Owner>
  void Add(Owner* owner, void (Owner::*method)(Arguments...)) {
    Add(owner, [owner, method](Arguments... arguments) { (owner->*method)(arguments...); });
  }
  void Add(Component* owner, std::function<void(Arguments...)> call) {
    Remove(owner);
    handlers.push_back({owner, std::move(call)});
  }
  void Remove(const Component* owner) {
    std::erase_if(handlers, [owner](const Handler& handler) { return handler.owner.get() == owner; });
  }

  void operator()(Arguments... arguments) const {
    for (const Handler& handler : std::vector(handlers)) {
      if (handler.owner) handler.call(arguments...);
    }
  }

private:
  struct Handler {
    Ref<Component> owner;
    std::function<void(Arguments...)> call;
  };

  std::vector<Handler> handlers;
};
