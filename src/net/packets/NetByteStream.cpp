/*
 * Keeps a packet's bytes either in a buffer of its own or as a view of the caller's, and reads
 * them through one cursor. Writing ends in `WriteRawBytes`, which first turns a view into an own
 * copy. Reading goes through `TakeInto` for fixed sizes and `TakeCount` for counted data, and both
 * compare with what is left before they trust a size. Short data is logged and gives a default
 * value, so a caller learns of it only from the log.
 */
#include "net/packets/NetByteStream.h"

#include <cstring>
#include <utility>

#include "net/packets/NetSerializable.h"
#include "net/rooms/TMGNet.h"

namespace {

void ReportShortData(std::string_view what) {
  TMGNet::InternalLogError(fmt::format("NetByteStream.Read: {} - not enough data in buffer for read", what));
}

}  // namespace

void NetByteStream::Alloc(int size) {
  if (size < GetLength()) TMGNet::InternalLogError("NetByteStream.Alloc: size < dataSize");
  data.reserve(std::max(size, GetLength()));
}

void NetByteStream::Attach(NetBytes bytes) {
  Clear();
  attached = bytes;
}

void NetByteStream::Attach(NetBytes bytes, int dataSize) {
  const int available = int(bytes.size());
  if (dataSize > available) {
    TMGNet::InternalLogError(
        fmt::format("NetByteStream.Attach: dataSize too big: {},  max is {}", dataSize, available));
  }
  Attach(bytes.first(std::clamp(dataSize, 0, available)));
}

void NetByteStream::Clear() {
  data.clear();
  attached.reset();
  startReadPos = readPos = 0;
}

void NetByteStream::Copy(NetBytes bytes) {
  Clear();
  WriteRawBytes(bytes);
}

void NetByteStream::WriteRawBytes(NetBytes bytes) {
  // The exchange empties `attached` before the inner call, which therefore copies the viewed bytes
  // into `data` instead of recursing again. The read position is kept.
  if (attached) WriteRawBytes(*std::exchange(attached, std::nullopt));
  // Rounds up to whole blocks: 1000 bytes held and 100 new ones give 2123 / 1024 = 2 blocks, so
  // 2048 bytes are reserved.
  const size_t blocks = (data.size() + bytes.size() + blockSize - 1) / blockSize;
  if (data.size() + bytes.size() > data.capacity()) data.reserve(blocks * blockSize);
  data.insert(data.end(), bytes.begin(), bytes.end());
}

void NetByteStream::WriteBytes(NetBytes bytes, int startPos, int length) {
  if (startPos < 0 || length < 0 || size_t(startPos) + size_t(length) > bytes.size()) {
    return TMGNet::InternalLogError("NetByteStream.WriteBytes: newDataLength > newData.Length");
  }
  WriteRawBytes(bytes.subspan(startPos, length));
}

void NetByteStream::Put(std::string_view text) {
  Put(int32_t(text.size()));
  WriteRawBytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

void NetByteStream::Put(const NetByteStream& nested) {
  Put(nested.GetLength());
  WriteRawBytes(nested.GetData());
}

void NetByteStream::Put(const NetSerializable& record) { record.Write(*this); }

void NetByteStream::Take(Quat& rotation) {
  Vec4 parts;
  // The wire has w last, but the constructor takes it first.
  rotation = TakeInto(&parts, sizeof parts) ? Quat(parts.w, parts.x, parts.y, parts.z) : kNoRotation;
}

void NetByteStream::Take(std::string& text) {
  const NetBytes bytes = TakeCountedBytes();
  text.assign(bytes.begin(), bytes.end());
}

void NetByteStream::Take(NetByteStream& nested) { nested.Copy(TakeCountedBytes()); }

void NetByteStream::Take(NetSerializable& record) { record.Read(*this); }

bool NetByteStream::TakeInto(void* value, int size) {
  // A failed read leaves the cursor where it was, so with 3 bytes left an int reads as 0 and a
  // bool after it still takes the first of the three.
  if (GetLeftReadLength() < size) {
    ReportShortData(fmt::format("{} bytes", size));
    return false;
  }
  std::memcpy(value, GetData().data() + readPos, size);
  readPos += size;
  return true;
}

int NetByteStream::TakeCount(int leastItemSize) {
  const int count = Read<int32_t>();
  // Dividing avoids the overflow that multiplying a huge count could cause. With 10 bytes left and
  // items of 4, at most 2 pass; a count of 3 gives 0.
  if (count >= 0 && count <= GetLeftReadLength() / leastItemSize) return count;
  ReportShortData(fmt::format("{} items", count));
  return 0;
}

NetBytes NetByteStream::TakeCountedBytes() {
  const int count = TakeCount(1);
  readPos += count;
  // A view into this stream, good only until its bytes change.
  return GetData().subspan(readPos - count, count);
}
