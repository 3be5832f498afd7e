#include "net/packets/NetSerializable.h"

// A writing pass only reads the fields that `Serialize` names.
void NetSerializable::Write(NetByteStream& to) const { const_cast<NetSerializable*>(this)->Pass(to, true); }

void NetSerializable::Pass(NetByteStream& through, bool write) {
  stream = &through;
  writing = write;
  Serialize();
  stream = nullptr;
}
