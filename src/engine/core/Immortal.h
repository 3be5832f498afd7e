#pragma once

/// A static value that is never destroyed, for tables that other statics still use as the program ends.
template <class T>
class Immortal {
public:
  Immortal() : value() {}
  ~Immortal() {}

  T& operator*() { return value; }
  T* operator->() { return &value; }

private:
  union {
    T value;
  };
};
