/*
 * Clones the object under the same parent with x negated; original and image then each drop this
 * component.
 */
#include "world/meshes/MirrorX.h"

COMPONENT(MirrorX);

void MirrorX::OnCreated() {
  if (clone) {
    clone = false;
    Object* image = object->Clone(object->Parent());
    image->SetLocalScale(object->LocalScale() * Vec3(-1, 1, 1));
    for (Object* piece : image->Children()) piece->name = "-";
    clone = true;
  }
  DestroyComponent();
}
