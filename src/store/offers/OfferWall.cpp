/*
 * Turns configuration lines into offers, finds out which have been installed or visited, and pays
 * their gold. Update drives a cycle: it waits for the configuration, reads the offers, starts the
 * checks, and when all have answered it sets the button and calls back. App checks answer through
 * short-lived CheckAppInstalled objects, web offers through a stored click. InstallApp empties the
 * list and resets the flags, which makes Update begin again, so the next cycle works on new offer
 * objects, while rewards, clicks and icons are kept outside them.
 */
#include "store/offers/OfferWall.h"

#include <utility>

#include "engine/render/Texture.h"
#include "engine/services/Device.h"
#include "engine/services/HttpRequest.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "frame/server/CloudSave_Utils.h"
#include "state/Player.h"
#include "ui/text/Trl.h"

COMPONENT(OfferWall, MESSAGES(LanguageChanged));
COMPONENT(CheckAppInstalled);
COMPONENT(OfferWall_OpenButton, FIELDS(button));

namespace {

constexpr std::string_view kKeyPrefix = "OfferWall_";
const std::string kRewardedPrefix = "OfferRewarded_";
const std::string kClickedPrefix = "WWWOfferClicked_";
/// Long enough for the browser or the store to come to the front.
constexpr float kLinkSeconds = 0.5f;

// Text in the current language overwrites what is there, while English fills only an empty field,
// so the order of the two lines does not matter. With DE, Name_EN then Name_DE ends as the German
// name, and so does the reverse.
void ReadOfferLine(OfferWallItem& offer, std::string_view key, const std::string& value) {
  const auto is = [&](std::string_view name) { return Str::EqualsIgnoreCase(key, name); };
  const auto translates = [&](const std::string& name, const std::string& field) {
    return is(name + Trl::GetLanguage()) || (is(name + "EN") && field.empty());
  };
  if (translates("Name_", offer.name)) offer.name = value;
  if (translates("Description_", offer.description)) offer.description = Str::Replace(value, "\\n", "\n");
  if ((Platform::google && is("GoogleBundleID")) || (Platform::amazon && is("AmazonAppstoreBundleID")))
    offer.bundleID = value;
  if ((Platform::google && is("GoogleLink")) || (Platform::amazon && is("AmazonAppstoreLink")))
    offer.installLink = value;
  if (is("Icon")) offer.iconFile = value;
  if (is("Reward")) offer.goldReward = Str::ParseInt(value).value_or(0);
  if (is("GyroRequired")) offer.gyroscopeRequired = Str::ParseInt(value).value_or(0) > 0;
  if (is("WWWLink")) {
    offer.installLink = value;
    offer.wwwClick = true;
  }
}

bool IsOutOfReach(const OfferPtr& offer) {
  return offer->installLink.empty() ||
         (offer->gyroscopeRequired && !(Device::HasGyroscope() && Device::HasAccelerometer()));
}

}  // namespace

void CheckAppInstalled::Start() {
  isInstalled = Platform::android && Device::IsAppInstalled(bundleID);
  if (resultCallback) resultCallback(*this);
  object->Destroy();
}

void OfferWall::OnCreated() {
  if (instance) return object->Destroy();
  instance = this;
}

bool OfferWall::IsOpenButtonVisible() const { return openButtonIsVisible && (Platform::android || Platform::steam); }

std::vector<OfferPtr> OfferWall::ReadOffersFromConfig() {
  const auto [keys, values] = GameConfig::GetConfigKeysAndValuesStartingWith(kKeyPrefix);
  std::vector<OfferPtr> offers;
  for (size_t i = 0; i < keys.size(); ++i) {
    const std::string key = keys[i].substr(kKeyPrefix.size());
    // An ID line opens a new offer and the lines after it fill that offer, so the order of the
    // configuration matters.
    if (Str::EqualsIgnoreCase(key, "ID")) {
      offers.emplace_back(std::make_shared<OfferWallItem>())->id = values[i];
    } else if (offers.empty()) {
      Log::Error("Missing OfferWall_ID in GameConfig");
    } else {
      ReadOfferLine(*offers.back(), key, values[i]);
    }
  }
  std::erase_if(offers, IsOutOfReach);

  for (const OfferPtr& offer : offers) {
    // An entry without a texture records a failed download, so the new offer is marked and not
    // tried again; no entry leaves it open to a download.
    const auto cached = textureCache.find(Str::ToLower(offer->iconFile));
    if (cached == textureCache.end()) continue;
    offer->iconTexture = cached->second;
    offer->iconTextureDownloadFailed = !cached->second;
  }
  return offers;
}

void OfferWall::LanguageChanged() {
  for (const OfferPtr& translated : ReadOffersFromConfig()) {
    OfferWallItem* offer = GetOfferByID(translated->id);
    if (!offer) continue;
    // Only the texts are taken over, so the check results and rewards of the offers in use survive
    // a change of language.
    offer->name = translated->name;
    offer->description = translated->description;
  }
}

void OfferWall::Update() {
  if (!appInstalledCheckStarted) {
    if (!GameConfig::isDownloadAttemptFinished || !GameConfig::isDownloadConnectionSucceeded) return;
    appInstalledCheckStarted = true;
    offerItems = ReadOffersFromConfig();
    StartTask(StartCheckOfferInstalledRewarded());
  }
  if (appInstalledCheckFinished || !AreAllInstallCheckReceived()) return;
  appInstalledCheckFinished = true;
  openButtonIsVisible = IsAnyNotRewardedOffer();
  // Emptied before the call, so that it runs once and a callback set meanwhile is not wiped.
  if (callbackAfterRefresh) std::exchange(callbackAfterRefresh, nullptr)();
}

Task OfferWall::StartCheckOfferInstalledRewarded() {
  // InstallApp may clear offerItems while this task waits for a frame; the copy keeps the loop and
  // its offers alive.
  const std::vector<OfferPtr> offers = offerItems;
  for (const OfferPtr& offer : offers) {
    offer->rewarded = IsAppRewardGiven(*offer);
    if (offer->rewarded || offer->wwwClick) continue;
    auto* check = Object::Create("CheckAppInstalled " + offer->id, object)->Add<CheckAppInstalled>();
    check->bundleID = offer->bundleID;
    check->customParam = offer->id;
    check->resultCallback = std::bind_front(&OfferWall::OnCheckAppInstalledResult, this);
  }
  for (const OfferPtr& offer : offers) {
    if (offer->rewarded || !offer->wwwClick) continue;
    co_await NextFrame();
    offer->installedCheckReceived = true;
    offer->installed = IsWWWOfferClicked(offer->id);
  }
}

void OfferWall::OnCheckAppInstalledResult(const CheckAppInstalled& check) const {
  OfferWallItem* offer = GetOfferByID(check.customParam);
  if (!offer) return Log::Error("OnCheckAppInstalledResult - invalid id={}", check.customParam);
  offer->installedCheckReceived = true;
  offer->installed = check.isInstalled;
}

OfferWallItem* OfferWall::GetOfferByID(const std::string& id) const {
  const auto found = std::ranges::find(offerItems, id, &OfferWallItem::id);
  return found == offerItems.end() ? nullptr : found->get();
}

// Rewarded offers are not checked, so they must count as answered or the cycle would not end.
bool OfferWall::AreAllInstallCheckReceived() const {
  return std::ranges::all_of(offerItems,
                             [](const OfferPtr& offer) { return offer->rewarded || offer->installedCheckReceived; });
}

bool OfferWall::IsAnyNotRewardedOffer() const { return !std::ranges::all_of(offerItems, &OfferWallItem::rewarded); }

// The key's presence counts, not its amount, so an offer that paid 0 gold is rewarded too.
bool OfferWall::IsAppRewardGiven(const OfferWallItem& offer) { return Prefs::HasKey(kRewardedPrefix + offer.id); }

bool OfferWall::IsWWWOfferClicked(const std::string& id) { return Prefs::GetInt(kClickedPrefix + id) != 0; }

void OfferWall::SetWWWOfferClicked(const std::string& id) { Prefs::SetInt(kClickedPrefix + id, 1); }

void OfferWall::GiveAppReward(OfferWallItem& offer) {
  // The gold and the mark belong together: the mark alone would lose the gold, the gold alone
  // would let the offer pay again.
  const Prefs::OneWrite together;
  Player::AddRewardFromMainMenu(offer.goldReward);
  Prefs::SetInt(kRewardedPrefix + offer.id, offer.goldReward);
  Prefs::Save();
  offer.rewarded = true;
  openButtonIsVisible &= IsAnyNotRewardedOffer();
}

// Holds the offer by value, as the list that owned it is cleared below. A web offer's click must
// be stored before the reset, since the next cycle reads it to set installed. The cycle restarts
// even if the link did not open, so the callback still comes.
Task OfferWall::InstallApp(OfferPtr offer, std::function<void()> callbackRefresh) {
  const bool opened = Platform::OpenUrl(offer->installLink);
  co_await Seconds(kLinkSeconds);
  if (opened && offer->wwwClick) SetWWWOfferClicked(offer->id);
  offerItems.clear();
  openButtonIsVisible = appInstalledCheckStarted = appInstalledCheckFinished = false;
  callbackAfterRefresh = std::move(callbackRefresh);
}

// Success and failure of a request both go into textureCache, so offers read in a later cycle find
// the result. Without a GameConfig nothing is cached, and only this offer is marked as failed.
Task OfferWall::DownloadIconTexture(OfferPtr offer) {
  if (!GameConfig::instance) {
    offer->iconTextureDownloadFailed = true;
    co_return;
  }
  const std::string address = GameConfig::instance->serverUrl + "/" + offer->iconFile;
  const std::string secureAddress = CloudSave_Utils::GetUrlWithSecureProtocol(address);
  Log::Info("Downloading offer texture from {}", secureAddress);
  const HttpRequest request = HttpRequest::Get(secureAddress);
  co_await request.Done();

  offer->iconTexture = request.Succeeded() ? Texture::Decode(request.Body()) : nullptr;
  offer->iconTextureDownloadFailed = !offer->iconTexture;
  textureCache[Str::ToLower(offer->iconFile)] = offer->iconTexture;
  offer->iconTexture ? Log::Info("Texture {} downloaded", address)
                     : Log::Warning("Downloading offer texture {} failed", address);
}
