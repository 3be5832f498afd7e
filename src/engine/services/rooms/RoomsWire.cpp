/*
 * Turns message structs into bytes and back by walking the tuple that `Fields()` returns, so both
 * directions share one field order. `Writer` and `Reader` mirror each other overload for overload,
 * and a change to one needs its match in the other. The leading byte is the variant index, so it
 * has a meaning only within its direction: 3 is `Create` as a request but `LeaveLobby` as a
 * notice.
 */
#include "engine/services/rooms/RoomsWire.h"

namespace RoomsWire {
namespace {

template <class T>
concept Composite = requires(T& value) {
  value.Fields();
};

class Writer {
public:
  std::string bytes;

  void Put(bool flag) { bytes += char(flag); }

  void Put(int number) {
    // Lowest byte first: 300 goes out as 44, 1, 0, 0.
    for (int shift = 0; shift < 32; shift += 8) bytes += char(uint32_t(number) >> shift);
  }

  void Put(const std::string& text) {
    Put(int(text.size()));
    bytes += text;
  }

  void Put(const RoomProperties& table) {
    Put(int(table.size()));
    for (const auto& [key, value] : table) {
      Put(key);
      Put(value);
    }
  }

  template <class Item>
  void Put(std::vector<Item>& list) {
    Put(int(list.size()));
    for (Item& item : list) Put(item);
  }

  void Put(Composite auto& value) {
    std::apply([&](auto&... field) { (Put(field), ...); }, value.Fields());
  }
};

class Reader {
public:
  explicit Reader(std::string_view bytes) : rest(bytes) {}

  bool ReadAll() const { return !failed && rest.empty(); }

  void Take(bool& flag) { flag = Bytes(1) == "\1"; }

  void Take(int& number) {
    uint32_t bits = 0;
    int shift = 0;
    for (const char byte : Bytes(4)) {
      // Without the step through `uint8_t`, a byte of 128 or more could be sign-extended and set
      // the higher bits too.
      bits |= uint32_t(uint8_t(byte)) << shift;
      shift += 8;
    }
    number = int(bits);
  }

  void Take(std::string& text) { text = Bytes(Length()); }

  void Take(RoomProperties& table) {
    for (size_t left = Length(); left > 0 && !failed; --left) {
      std::string key;
      Take(key);
      Take(table[key]);
    }
  }

  template <class Item>
  void Take(std::vector<Item>& list) {
    for (size_t left = Length(); left > 0 && !failed; --left) Take(list.emplace_back());
  }

  void Take(Composite auto& value) {
    std::apply([&](auto&... field) { (Take(field), ...); }, value.Fields());
  }

private:
  size_t Length() {
    int length = 0;
    Take(length);
    // A negative length turns into a huge one, so it runs out of bytes and fails like a length
    // that is too long.
    return uint32_t(length);
  }

  std::string_view Bytes(size_t count) {
    // A failure sticks. With 3 bytes left, reading an integer takes nothing, and later reads get
    // nothing either, so one look at `ReadAll` at the end is enough.
    failed |= count > rest.size();
    const std::string_view taken = rest.substr(0, failed ? 0 : count);
    rest.remove_prefix(taken.size());
    return taken;
  }

  std::string_view rest;
  bool failed = false;
};

template <class Message>
std::string Encode(Message& message) {
  Writer writer{std::string(1, char(message.index()))};
  std::visit([&](auto& fields) { writer.Put(fields); }, message);
  return std::move(writer.bytes);
}

template <class Message, size_t kind = 0>
std::optional<Message> Decode(std::string_view bytes) {
  if constexpr (kind == std::variant_size_v<Message>) {
    return std::nullopt;
  } else {
    // Compares the first byte with one index after another. Empty input and an unknown index match
    // none and end in the `nullopt` above.
    if (!bytes.starts_with(char(kind))) return Decode<Message, kind + 1>(bytes);
    std::variant_alternative_t<kind, Message> fields;
    Reader reader(bytes.substr(1));
    reader.Take(fields);
    if (!reader.ReadAll()) return std::nullopt;
    return Message(std::move(fields));
  }
}

}  // namespace

std::string EncodeRequest(Request request) { return Encode(request); }
std::string EncodeNotice(Notice notice) { return Encode(notice); }
std::optional<Request> DecodeRequest(std::string_view bytes) { return Decode<Request>(bytes); }
std::optional<Notice> DecodeNotice(std::string_view bytes) { return Decode<Notice>(bytes); }

void Merge(RoomProperties& properties, const RoomProperties& changed) {
  // Adds or overwrites but never removes: a key absent from `changed` keeps its value.
  for (const auto& [key, value] : changed) properties[key] = value;
}

}  // namespace RoomsWire
