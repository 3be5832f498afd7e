#pragma once

#include <memory>

/// An asset's counterpart on the graphics card, made when the asset is first drawn.
/// A copy of the asset starts without one.
template <class T>
class GpuCopy {
public:
  GpuCopy() = default;
  GpuCopy(const GpuCopy&) {}
  GpuCopy& operator=(const GpuCopy&) {
    stale = true;
    return *this;
  }

  std::shared_ptr<T> resource;
  bool stale = true;
};
