/*
 * Places an icon beside the measured edge of a text, once immediately and again after the next
 * frame has ended.
 */
#include "cloud/screens/CloudSave_AdjustIconToText.h"

#include "engine/render/Renderer.h"

COMPONENT(CloudSave_AdjustIconToText, FIELDS(textObject, toRight, margin), MESSAGES(AdjustToText));

Task CloudSave_AdjustIconToText::AdjustToText() {
  Place();
  // A text that has only just been shown may still be wrapped or shrunk.
  co_await NextFrame();
  co_await EndOfFrame();
  Place();
}

void CloudSave_AdjustIconToText::Place() {
  const Object* holder = textObject ? textObject : Ref<Object>(object->Parent());
  const Renderer* icon = object->Get<Renderer>();
  const Renderer* text = holder ? holder->Get<Renderer>() : nullptr;
  if (!icon || !text) return;
  const Bounds bounds = text->WorldBounds();
  // The icon is placed by its centre, hence half its width. Width 40, margin 5 and parent scale 2
  // give 20 + 10 = 30.
  const float distance = icon->WorldBounds().Size().x / 2 + margin * object->Parent()->WorldScale().x;
  Vec3 position = object->Position();
  position.x = toRight ? bounds.max.x + distance : bounds.min.x - distance;
  object->SetPosition(position);
}
