#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>

/// The base of everything that a `Ref` can point to.
class Referable {
public:
  Referable();
  Referable(const Referable&) = delete;
  Referable& operator=(const Referable&) = delete;
  virtual ~Referable();

protected:
  /// Empties every Ref to this, ahead of its destruction.
  void ForgetRefs();

private:
  friend class RefBase;

  /// Counts the lives of a slot in a table that never moves or shrinks.
  uint32_t* slot;
  uint32_t life;
};

class RefBase {
protected:
  RefBase() = default;
  RefBase(const Referable* referable, void* typed);
  void* Target() const { return slot && *slot == life ? target : nullptr; }
  void* RequiredTarget() const;

private:
  void* target = nullptr;
  const uint32_t* slot = nullptr;
  uint32_t life = 0;
};

/// A pointer to an object or component that reads as empty once its target is destroyed. Raw pointers
/// serve as arguments, results and locals; whatever outlives the frame, or a `co_await`, is a Ref.
///
/// Following an empty Ref ends the running hook or task with an error in the log; the game goes on.
template <class T>
class Ref : RefBase {
public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  template <std::derived_from<T> U>
  Ref(U* target) : RefBase(target, static_cast<T*>(target)) {}
  template <class U>
  requires(!std::same_as<U, T> && std::derived_from<U, T>) Ref(const Ref<U>& other) : Ref(other.get()) {}

  T* get() const { return static_cast<T*>(Target()); }
  operator T*() const { return get(); }
  T* operator->() const { return static_cast<T*>(RequiredTarget()); }
  T& operator*() const { return *operator->(); }
};
