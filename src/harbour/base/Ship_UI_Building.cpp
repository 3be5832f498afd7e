/*
 * This fills the window for one kind of building and carries out building, upgrading and
 * demolition. `InitInt` stores the kind, the manifest and the price of the next step, and the
 * button handlers work from these three. A null manifest means that the building does not stand
 * yet, which turns the main button from upgrading to building or unlocking. Finished works raise
 * the player's change counter and return to the board, so the price is worked out afresh when the
 * window is next opened.
 */
#include "harbour/base/Ship_UI_Building.h"

#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/trade/Ship_UI_Shop.h"
#include "sea/controller/Mission_UI.h"
#include "sea/forts/BaseFort.h"
#include "sea/forts/BaseLighthouse.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/UI.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/MUI_setup_LineBreak.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_Building,
          FIELDS(bName, bDescr, bPrice, bLevel, buttonText, picture, button, buttonDemolish, hideWindow,
                 windowShopPremium, buttonOpenShop, windowShopCargo, goldValue, rubyValue),
          MESSAGES(OnBuild, OnDemolish, Close, OnSwitchToConfigAutoMerchant,
                   GameCondition_CanShowSwitchToConfigAutoMerchant));

namespace {

constexpr int kFortBaseCannons = 8;
constexpr int kFortCannonsPerLevel = 3;

/// The product of the store that must first be bought; null for none.
const char* LockedBehind(eBuilding type) {
  // The fort has a product of its own, while the church, brothel and casino share one.
  if (type == eBuilding::Fort) return Player::special.HasBaseFort() ? nullptr : "base_fort";
  const bool premiumHouse = type == eBuilding::Church || type == eBuilding::Brothel || type == eBuilding::Casino;
  return premiumHouse && !Player::special.HasPremiumHouses() ? "premium_houses" : nullptr;
}

int PriceOfNextStep(eBuilding type, const Manifest* built) {
  // The condition for a next step depends on the state: a standing building must have a level left
  // to gain, a new one needs its predecessor. Without a next step the price is 0, which hides the
  // main button and makes `OnBuild` do nothing.
  if (!(built ? BData::CanUpgrade(type, built->b_level) : Ship_UI_Building::HasPrerequisite(type))) return 0;
  // Each step paid in rubies costs one, whatever the level.
  if (BData::IsPaidInRubies(type)) return 1;
  return built ? BData::UCost(type, built->b_level) : BData::BCost(type);
}

std::string YieldText(eBuilding type, const Manifest* built) {
  // For a building that does not stand yet, the yield is that of its kind, so the player can see
  // what he would get.
  const int production = built ? BData::Production(*built) : BData::Production(type);
  switch (type) {
    case eBuilding::Warehouse:
      // Begins with a space, not a line break, so the load and size of the hold continue the last
      // line of the description.
      return built ? fmt::format(" {}/{}", built->hold->GetTotalWeight(), built->hold->GetSize()) : " 0";
    case eBuilding::Shipyard: return "";
    case eBuilding::Tavern:
    case eBuilding::Shop:
    case eBuilding::Church:
    case eBuilding::Brothel:
    case eBuilding::Casino:
    case eBuilding::Lighthouse: return fmt::format("\n{}: {}{}", Trl::Get("tGold"), production, Trl::Get("tPerWeek"));
    case eBuilding::Fort:
      // A fort of level 1 has 1 * 3 + 8 = 11 cannons, and one of level 3 has 17. An unbuilt fort
      // is described as level 1.
      return fmt::format("\n{} {}", Trl::Get("tFortCannons"),
                         (built ? built->b_level : 1) * kFortCannonsPerLevel + kFortBaseCannons);
    case eBuilding::MerchantGuild: return "\n" + Trl::GetFormat("tMerchantGuildExtraCashPercentFormat", production);
    case eBuilding::ConstructionOffice:
      return "\n" + Trl::GetFormat("tConstructionOfficeLowerPercentFormat", production);
    default: return fmt::format("\n{} {}{}", Trl::Get("tProduction"), production, Trl::Get("tPerWeek"));
  }
}

}  // namespace

bool Ship_UI_Building::HasPrerequisite(eBuilding type) {
  const eBuilding required = BData::PrevRequired(type);
  // `num` stands for no requirement, so such a building can always be raised.
  return required == eBuilding::num || Player::GetBuildingManifestInThisBase(required);
}

std::string Ship_UI_Building::BuildingDescription(eBuilding type, const Manifest* m) {
  std::string description = Trl::Get(fmt::format("t{}_Descr", EnumName(type)));
  // Done before the yield is added, so that only the translated text loses its line breaks and the
  // yield keeps its own line.
  if (!MUI_setup_LineBreak::dontRemoveLineBreaks) description = Str::Replace(description, "\n", " ");
  description += YieldText(type, m);
  // The missing predecessor is named only for a building that does not stand. One that stands no
  // longer needs it, even if it has been demolished since.
  if (m || HasPrerequisite(type)) return description;
  return description + "\n\n" + Trl::GetFormat("tBuildPrevBuildingRequired", BData::GetName(BData::PrevRequired(type)));
}

void Ship_UI_Building::InitInt(eBuilding btype, ManifestPtr bm) {
  type = btype;
  m = std::move(bm);
  // `type` and `m` must be set by now, and the price before `CanPay` and `ShowPrice` are called
  // below, as both read it.
  price = PriceOfNextStep(type, m.get());
  object->SetActive(true);
  SetActive(hideWindow, false);

  UI::SetIcon(picture, "buildings/" + EnumName(type));
  UI::SetText(bName, m ? m->myName : BData::GetName(type));
  UI::SetText(bDescr, BuildingDescription(type, m.get()));
  UI::SetText(bLevel, m ? fmt::format("{} {}", Trl::Get("tLevel"), m->b_level) : "");
  // The manifest is tested first, so a standing building offers an upgrade even if its product is
  // not owned.
  UI::SetKey(buttonText, m ? "tUpgrade" : LockedBehind(type) ? "tUnlock" : "tBuild");
  // A new building keeps its button even for a pauper, since it may lead to the store.
  button->SetActive(price > 0 && (!m || CanPay()));
  buttonDemolish->SetActive(m != nullptr);
  ShowPrice();
}

void Ship_UI_Building::ShowPrice() {
  const bool rubies = BData::IsPaidInRubies(type);
  goldValue->SetActive(!rubies);
  rubyValue->SetActive(rubies);
  UI::SetText(rubyValue, std::to_string(Player::GetRubyCount()));
  // With no next step the price line is emptied, as it would otherwise keep the text of the
  // building shown before.
  if (price == 0) return UI::SetText(bPrice, "");
  UI::SetText(bPrice, rubies ? Trl::GetFormat("tPriceRuby", price) : fmt::format("{}: {}", Trl::Get("tPrice"), price));
}

bool Ship_UI_Building::CanPay() const {
  // Having exactly the price is enough. The price must be in the currency that `IsPaidInRubies`
  // names for this kind.
  return (BData::IsPaidInRubies(type) ? Player::GetRubyCount() : Player::GetGold()) >= price;
}

void Ship_UI_Building::OnBuild() {
  // The lock is tested before the price and the purse, so a player without gold still gets to the
  // store. A standing building skips it.
  if (const char* product = m ? nullptr : LockedBehind(type)) {
    if (!windowShopPremium) return;
    Mission_UI::OfferProduct(GameIAPShop_Callbacks::prefix + product);
    object->SetActive(false);
    IngameUI::Hide();
    return windowShopPremium->SetActive(true);
  }
  const bool rubies = BData::IsPaidInRubies(type);
  if (price == 0) return;
  // Needed although the button is hidden for an upgrade that is too dear: for a new building it is
  // shown regardless of the purse.
  if (!CanPay()) return Mission_UI::MessageBox(rubies ? "tNotEnoughRubies" : "tNotEnoughGold");

  if (rubies) {
    Player::UseRuby(price);
  } else {
    Player::AddGold(-price);
  }
  if (m) {
    BData::Upgrade(*m);
  } else {
    Player::AddManifest(BData::Construct(type));
  }
  // The fort and the lighthouse have objects of their own in the scene, which are refreshed only
  // after the manifest has been added or upgraded.
  if (type == eBuilding::Fort) BaseFort::UpdateFort();
  if (type == eBuilding::Lighthouse) BaseLighthouse::UpdateLighthouse();
  FinishWorks();
}

void Ship_UI_Building::OnDemolish() {
  std::string question = Trl::GetFormat("tDemolishConfirmMsg", BData::GetName(type));
  // The warnings add up, each on its own line, according to what the player stands to lose with
  // this kind of building.
  if (BData::IsPaidInRubies(type)) question += "\n" + Trl::Get("tDemolishRubinsNotReturnedWarning");
  if (type == eBuilding::Warehouse) question += "\n" + Trl::Get("tDemolishWarehouseWarning");
  if (type == eBuilding::ConstructionOffice && Player::HaveShipPlanInDevelopmentInCurrentArea())
    question += "\n" + Trl::Get("tDemolishOfficeWarning");
  // The answer comes later, and `CallbackTo` drops it if this window has been destroyed by then.
  Mission_UI::MessageBoxNoTranslate(question, true, CallbackTo(this, &Ship_UI_Building::OnDemolishConfirmMsg));
}

void Ship_UI_Building::OnDemolishConfirmMsg(bool result) {
  // The answer applies to the building the window holds now, so `m` is tested again: the window
  // may have been filled for an unbuilt one.
  if (!result || !m) return;
  Player::RemoveManifest(m);
  // The manifest is still valid after its removal from the player's list, because `m` shares
  // ownership of it.
  BData::Demolish(*m);
  if (type == eBuilding::Fort) BaseFort::DemolishFort();
  if (type == eBuilding::Lighthouse) BaseLighthouse::DemolishLighthouse();
  Player::OnDemolishedBuilding(type);
  FinishWorks();
}

void Ship_UI_Building::FinishWorks() {
  Player::RaiseChangesCounter();
  Close();
}

void Ship_UI_Building::Close() {
  object->SetActive(false);
  SetActive(hideWindow, true);
}

bool Ship_UI_Building::CanShowSwitchToConfigAutoMerchant() const {
  // Both the guild and a shop must stand in this base, since the settings are reached through the
  // shop's window.
  return type == eBuilding::MerchantGuild && Player::IsInBase() && Player::GetMerchantGuildManifestInThisBase() &&
         Player::IsShopInThisBase();
}

void Ship_UI_Building::GameCondition_CanShowSwitchToConfigAutoMerchant(GameConditionResult& condition) {
  // Uses "or" so that a yes already given by another handler of the same condition is kept.
  condition.result |= CanShowSwitchToConfigAutoMerchant();
}

void Ship_UI_Building::OnSwitchToConfigAutoMerchant() {
  if (!CanShowSwitchToConfigAutoMerchant()) return;
  object->SetActive(false);
  IngameUI::Show();
  // Opens the shop as if the player had pressed its button. Whether that worked is seen from the
  // shop window being active, and only then is it sent on to the merchant's settings.
  buttonOpenShop->Send("Click");
  if (windowShopCargo->object->IsActive()) windowShopCargo->OpenWarehouseConfigAutoMerchantAfterShow();
}
