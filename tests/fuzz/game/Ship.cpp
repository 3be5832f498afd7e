// A ship's field, as it comes in a save, a gift or from another player of a match.
#include "fuzz/GameTarget.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"

namespace {

// Take loads the field into papers, checks that it can be written and read back, and asks a ship
// for her prices, fee and speed. Play uses the papers left by Take and not its parameter, so it
// must follow an accepted Take.
class ShipTarget : public GameTarget {
public:
  ShipTarget() : GameTarget(Author::stranger) {}

  void SetStage(int) override {
    StartCareer();
    Arrive(kTown);
  }

  bool Take(std::string_view input) override {
    papers = std::make_shared<Manifest>();
    if (!papers->LoadFromString(input)) return false;
    const std::string written = papers->GetSaveString();
    Require(!Str::Contains(written, ";"), "the field would break a save apart: " + written);
    // The first reload may still alter the field; after that it must stay put. If A becomes B, B
    // must give B again.
    const std::string settled = Rewritten(written);
    RequireEqual(settled, Rewritten(settled), "a field changes each time it is loaded");
    // A field can be valid without describing a ship; it is accepted, but has no prices to ask
    // for.
    if (!papers->IsShip()) return true;

    papers->GetSellPrice();
    papers->GetBuyPrice();
    papers->PortFee();
    papers->CalcMaxSpeed(papers->typeID);
    return true;
  }

  /// Receives her as a gift.
  void Play(std::string_view) override {
    if (!papers->IsShip()) return;
    Player::CreateGiftShip(papers);
    RunFrames(5);
    papers->Maintanence();
    Rewritten(papers->GetSaveString());
    // The career goes on from input to input, so the gift must leave the fleet again.
    Player::RemoveShip(papers);
    RunFrames(1);
  }

private:
  static std::string Rewritten(const std::string& field) {
    const auto copy = std::make_shared<Manifest>();
    Require(copy->LoadFromString(field), "a field that the game wrote cannot be read: " + field);
    return copy->GetSaveString();
  }

  ManifestPtr papers;
};

const bool kRegistered = FuzzTarget::Add<ShipTarget>("ship");

}  // namespace
