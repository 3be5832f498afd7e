/*
 * Clones, places and removes the rows of a list, and reports each change to the UI.
 */
#include "store/ListRows.h"

#include "engine/render/Renderer.h"
#include "ui/UI.h"

Object* ListRows::Add(const Object& pattern, const Object& nextPos, Object* parent, int index) {
  Object* row = pattern.Clone(parent);
  // With the template at y 0 and `nextPos` at y -40, index 2 lands at y -80.
  row->SetLocalPosition((nextPos.LocalPosition() - pattern.LocalPosition()) * float(index));
  row->SetActive(true);
  UI::ContentsChanged(row);
  return row;
}

void ListRows::Remove(Object* row) {
  if (!row) return;
  row->SetActive(false);
  row->Destroy();
  UI::ContentsChanged(row);
}

void ListRows::ShowPicture(Renderer& frame, const std::shared_ptr<Texture>& picture) {
  frame.Enable(picture != nullptr);
  if (picture) frame.OwnMaterial()->SetTexture("_MainTex", picture);
  UI::ContentsChanged(frame.object);
}
