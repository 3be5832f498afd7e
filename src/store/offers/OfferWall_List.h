#pragma once

#include "store/offers/OfferWallItem.h"

/// The parts of one row of the offer list.
struct OfferWallItemObject {
  Ref<Object> group, button, descriptionButton;
  Ref<Renderer> icon;
  Ref<Text> name, installInfo;
  Ref<Object> nextPos;  ///< Beside the template, where a second row would be.
  OfferPtr offer;
};

/// The screen that lists the offers still to be earned. It closes itself when the last one has been paid.
class OfferWall_List : public Component {
public:
  OfferWallItemObject itemPrefab;
  Ref<Object> anchorItems;
  Ref<Object> descriptionGroup;  ///< Optional.
  Ref<Text> descriptionText;
  Ref<Object> buttonBack;

  /// Follows the row's link, or pays its reward.
  void OnClickInstall(int idx);
  void OnClickShowDescription(int idx);
  void OnClickCloseDescription() { SetActive(descriptionGroup, false); }
  void RefreshItems();

private:
  void OnEnabled() override { FillItems(); }
  void OnDisabled() override { RemoveRows(); }
  void Update() override;

  void FillItems();
  void AddRow(const OfferPtr& offer);
  void RemoveRows();
  OfferPtr OfferAt(int idx) const;

  std::vector<OfferWallItemObject> itemsObjects;
};
