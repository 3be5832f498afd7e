/*
 * Builds a row for each unpaid offer and acts on clicks in those rows. FillItems rebuilds the rows
 * whenever the screen is enabled or refreshed, and a row's index links its buttons to
 * itemsObjects. A click either pays the offer or sends the player to its link, after which the
 * wall's check cycle calls RefreshItems. Icons may arrive late, so Update puts them in when the
 * download has filled the offer.
 */
#include "store/offers/OfferWall_List.h"

#include "engine/render/Text.h"
#include "store/ListRows.h"
#include "store/offers/OfferWall.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

RECORD(OfferWallItemObject, FIELDS(group, button, descriptionButton, icon, name, installInfo, nextPos));
COMPONENT(OfferWall_List, FIELDS(itemPrefab, anchorItems, descriptionGroup, descriptionText, buttonBack),
          MESSAGES(OnClickInstall, OnClickShowDescription, OnClickCloseDescription));

void OfferWall_List::FillItems() {
  RemoveRows();
  OnClickCloseDescription();
  if (!OfferWall::instance) return Log::Error("no OfferWall.instance");
  for (const OfferPtr& offer : OfferWall::instance->GetOfferItems()) {
    if (!offer->rewarded) AddRow(offer);
  }
}

void OfferWall_List::AddRow(const OfferPtr& offer) {
  const int index = int(itemsObjects.size());
  OfferWallItemObject& row = itemsObjects.emplace_back(itemPrefab);
  row.offer = offer;
  row.group = ListRows::Add(*itemPrefab.group, *itemPrefab.nextPos, anchorItems, index);
  row.group->name = offer->id;
  ListRows::FindPartsIn(*row.group, row.button, row.descriptionButton, row.icon, row.name, row.installInfo);

  // An installed app and a visited page both become GetReward; only offers not yet followed up
  // differ in their wording.
  const std::string action = offer->installed ? "GetReward" : offer->wwwClick ? "OpenWWW" : "Install";
  UI::SetText(row.name, offer->name);
  UI::SetText(row.installInfo, Trl::GetFormat("tOfferWallInfo" + action, offer->goldReward));
  UI::SetKey(row.button, "tOfferWallButton" + action);
  for (Object* button : {row.button, row.descriptionButton}) button->Send("MUI_SetParam", int(index));
  ListRows::ShowPicture(*row.icon, offer->iconTexture);
  if (!offer->iconTexture && !offer->iconTextureDownloadFailed) StartTask(OfferWall::DownloadIconTexture(offer));
}

void OfferWall_List::RemoveRows() { ListRows::RemoveAll(itemsObjects); }

void OfferWall_List::Update() {
  for (const OfferWallItemObject& row : itemsObjects) {
    // A disabled icon marks a row whose picture is still to be shown.
    if (!row.icon->IsEnabled() && row.offer->iconTexture) ListRows::ShowPicture(*row.icon, row.offer->iconTexture);
  }
}

OfferPtr OfferWall_List::OfferAt(int idx) const {
  return idx >= 0 && idx < std::ssize(itemsObjects) ? itemsObjects[size_t(idx)].offer : nullptr;
}

void OfferWall_List::OnClickInstall(int idx) {
  const OfferPtr offer = OfferAt(idx);
  OfferWall* wall = OfferWall::instance;
  // While a check is under way the rows stand for offers that have been dropped, and paying one would not mark its
  // heir.
  if (!offer || !wall || !wall->IsInitializationFinished()) return;
  if (offer->installed) {
    wall->GiveAppReward(*offer);
    return RefreshItems();
  }
  // The wall runs the task, so it does not hang on this screen; if the list is gone or inactive by
  // the time of the callback, it is left alone.
  wall->StartTask(wall->InstallApp(offer, [self = Ref<OfferWall_List>(this)] {
    if (self && self->object->IsActive()) self->RefreshItems();
  }));
}

void OfferWall_List::OnClickShowDescription(int idx) {
  const OfferPtr offer = OfferAt(idx);
  if (!offer || !descriptionGroup) return;
  descriptionGroup->SetActive(true);
  UI::SetText(descriptionText, offer->description);
}

void OfferWall_List::RefreshItems() {
  FillItems();
  // Only a refresh leaves the empty screen; opening it through OnEnabled with nothing to list does
  // not.
  if (itemsObjects.empty()) buttonBack->Send("Click");
}
