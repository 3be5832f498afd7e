// What a modified game could send to the others in a match.
#include "../Pilot.h"
#include "match/MultiplayerGame.h"
#include "net/packets/NetByteStream.h"
#include "net/rooms/NetSession.h"
#include "state/factions/eParty.h"

namespace {

// Looks the match up afresh on every call, and throws if either the game or its session is
// missing.
MultiplayerGame& Match() {
  if (!MultiplayerGame::instance || !MultiplayerGame::instance->session) throw PilotFailure("there is no match");
  return *MultiplayerGame::instance;
}

// The order of the tests decides the type that is written. Whole numbers come before fractions, so
// 7 goes out as an integer and 7.5 as a float; "7" in quotes is text.
void AddField(NetByteStream& payload, Words& words) {
  if (words.NextIsQuoted()) return payload.Write(words.Text());
  if (words.Take("yes")) return payload.Write(true);
  if (words.Take("no")) return payload.Write(false);
  const std::string word = words.Text();
  if (const auto party = ParseEnum<eParty>(word)) return payload.Write(*party);
  if (const auto whole = Str::ParseInt(word)) return payload.Write(*whole);
  const auto number = Str::ParseFloat(word);
  if (!number) throw PilotFailure(word + " is no field of a packet");
  payload.Write(*number);
}

void Forge(Pilot&, Words& words) {
  NetSession::Targets target = SendTarget::Others;
  // Without "to" the packet goes to everybody else; with it, the next number is a single player.
  if (words.Take("to")) target = words.Int();
  const int count = words.Int();
  // The type is cut down to one byte, so 300 would go out as 44.
  const auto type = uint8_t(words.Int());
  NetByteStream payload;
  while (!words.AtEnd()) AddField(payload, words);
  // The payload is built once and sent unchanged each time. With a count of zero nothing is sent,
  // and a missing match goes unnoticed.
  for (int sent = 0; sent < count; ++sent) Match().session->SendR(target, type, payload);
}

const bool kRegistered = Pilot::AddCommands({
    {"forge [to PLAYER] COUNT TYPE [FIELD...]",
     "sends a match packet past all checks, so many times; a field is \"text\", yes, no, 7, 7.5 or a party", Forge},
});

}  // namespace
