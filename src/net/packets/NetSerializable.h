#pragma once

#include "net/packets/NetByteStream.h"

/// A record that travels in a packet. One list of its fields serves both directions, so they cannot drift apart.
class NetSerializable {
public:
  void Write(NetByteStream& to) const;
  void Read(NetByteStream& from) { Pass(from, false); }

protected:
  ~NetSerializable() = default;

  /// Hands the fields to `Serialized`, in their order on the wire.
  virtual void Serialize() = 0;
  template <class... Fields>
  void Serialized(Fields&... fields) {
    writing ? stream->Write(fields...) : stream->Read(fields...);
  }

private:
  void Pass(NetByteStream& through, bool write);

  NetByteStream* stream = nullptr;
  bool writing = false;
};
