#pragma once

#include <bit>
#include <span>

#include "engine/Engine.h"

class NetSerializable;

using NetBytes = std::span<const uint8_t>;

/// The payload of a packet. Values follow each other without tags, so writer and reader must agree on their order:
///
///     stream.ClearWrite(playerNum, name, position);
///     stream.Read(playerNum, name, position);
///
/// Numbers are little-endian, a bool is one byte, an enumeration 32 bits, vectors and colours are their floats, and
/// a rotation is x, y, z, w. A text, a `std::vector` and a nested stream begin with a 32-bit count.
///
/// Reading never fails: what is not there reads as zero, empty or no rotation.
class NetByteStream {
public:
  /// The buffer grows by this many bytes at a time.
  static constexpr int blockSize = 1024;

  explicit NetByteStream(int reserveSize = blockSize) { Alloc(reserveSize); }
  explicit NetByteStream(NetBytes bytes) { Attach(bytes); }

  // The buffer.

  void Alloc(int size);
  /// Reads the caller's bytes in place; they must stay until `Detach`, `Clear` or the next write.
  void Attach(NetBytes bytes);
  void Attach(NetBytes bytes, int dataSize);
  void Detach() { Clear(); }
  void Clear();
  void Copy(NetBytes bytes);

  NetBytes GetData() const { return attached ? *attached : NetBytes(data); }
  std::vector<uint8_t> CloneData() const { return {GetData().begin(), GetData().end()}; }
  int GetLength() const { return int(GetData().size()); }
  int GetCapacity() const { return int(data.capacity()); }

  int GetReadPos() const { return readPos; }
  int GetLeftReadLength() const { return GetLength() - readPos; }
  void SetStartReadPos(int pos) { startReadPos = std::clamp(pos, 0, GetLength()); }
  void ResetReadPos() { readPos = startReadPos; }

  // Writing.

  /// Without a count in front.
  void WriteRawBytes(NetBytes bytes);
  void WriteBytes(NetBytes bytes, int startPos, int length);
  template <class... Values>
  void Write(const Values&... values) {
    (Put(values), ...);
  }
  template <class... Values>
  void ClearWrite(const Values&... values) {
    Clear();
    Write(values...);
  }

  // Reading.

  /// From left to right.
  template <class First, class... Rest>
  void Read(First& first, Rest&... rest) {
    Take(first);
    (Take(rest), ...);
  }
  /// One to a statement: C++ does not say in which order arguments are evaluated.
  template <class T>
  T Read() {
    T value{};
    Take(value);
    return value;
  }

private:
  static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

  template <class T>
  static constexpr bool kIsPlain = std::is_arithmetic_v<T> || std::is_enum_v<T> || std::same_as<T, Vec2> ||
                                   std::same_as<T, Vec3> || std::same_as<T, Vec4>;

  template <class T>
  requires kIsPlain<T>
  void Put(const T& value) { WriteRawBytes({reinterpret_cast<const uint8_t*>(&value), sizeof value}); }
  void Put(const Quat& rotation) { Write(rotation.x, rotation.y, rotation.z, rotation.w); }
  void Put(std::string_view text);
  void Put(const NetByteStream& nested);
  void Put(const NetSerializable& record);
  template <class T>
  void Put(const std::vector<T>& items) {
    Put(int32_t(items.size()));
    for (const T& item : items) Put(item);
  }

  template <class T>
  requires kIsPlain<T>
  void Take(T& value) {
    if (!TakeInto(&value, sizeof value)) value = T(0);
  }
  void Take(bool& value) { value = Read<uint8_t>() != 0; }
  void Take(Quat& rotation);
  void Take(std::string& text);
  void Take(NetByteStream& nested);
  void Take(NetSerializable& record);
  template <class T>
  void Take(std::vector<T>& items) {
    items.assign(TakeCount(kIsPlain<T> ? sizeof(T) : sizeof(int32_t)), T{});
    for (T& item : items) Take(item);
  }

  bool TakeInto(void* value, int size);
  /// 0 when that many items cannot lie in the bytes that are left.
  int TakeCount(int leastItemSize);
  NetBytes TakeCountedBytes();

  std::vector<uint8_t> data;
  std::optional<NetBytes> attached;
  int startReadPos = 0;
  int readPos = 0;
};
