#pragma once

#include <cstddef>
#include <iterator>
#include <memory>
#include <vector>

class Manifest;
using ManifestPtr = std::shared_ptr<Manifest>;

/// The list of everything the player owns, ships and buildings alike. Every change makes a new list, and a loop keeps
/// the one it started on, so it may sink, sell or add ships as it goes. Before a career is loaded there is no list at
/// all: the fleet then tests false and reads as empty.
class Fleet {
public:
  using Items = std::vector<ManifestPtr>;

  class Iterator {
  public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = ManifestPtr;
    using difference_type = std::ptrdiff_t;
    using pointer = const ManifestPtr*;
    using reference = const ManifestPtr&;

    Iterator() = default;
    Iterator(std::shared_ptr<const Items> list, size_t start) : items(std::move(list)), index(start) {}

    reference operator*() const { return (*items)[index]; }
    pointer operator->() const { return &**this; }
    Iterator& operator++() {
      ++index;
      return *this;
    }
    Iterator operator++(int) { return {items, index++}; }
    bool operator==(const Iterator& other) const { return index == other.index; }

  private:
    std::shared_ptr<const Items> items;
    size_t index = 0;
  };

  Fleet() = default;
  explicit Fleet(Items list) : items(std::make_shared<const Items>(std::move(list))) {}

  explicit operator bool() const { return items != nullptr; }
  size_t size() const { return items ? items->size() : 0; }
  bool empty() const { return size() == 0; }
  ManifestPtr operator[](size_t index) const { return (*items)[index]; }
  Iterator begin() const { return {items, 0}; }
  Iterator end() const { return {items, size()}; }
  Items ToVector() const { return items ? *items : Items{}; }

private:
  std::shared_ptr<const Items> items;
};
