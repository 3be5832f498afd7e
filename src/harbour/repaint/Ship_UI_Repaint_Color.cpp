#include "harbour/repaint/Ship_UI_Repaint_Color.h"

#include "engine/render/Renderer.h"
#include "state/fleet/Manifest.h"

COMPONENT(Ship_UI_Repaint_Color);

void Ship_UI_Repaint_Color::SetColor(Color shown) {
  color = shown;
  // A dark colour from the brightness square has a low alpha, but paints as solidly as any other.
  object->Require<Renderer>().OwnMaterial()->SetColor(WithAlpha(shown, 1));
}

void Ship_UI_Repaint_Color::UpdateSelected(Color inUse) {
  SetActive(object->Find("../Selection"), Manifest::ColorToInt(color) == Manifest::ColorToInt(inUse));
}
