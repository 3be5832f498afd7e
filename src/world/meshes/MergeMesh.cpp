#include "world/meshes/MergeMesh.h"

COMPONENT(MergeMesh, FIELDS(mergeOnStart), MESSAGES(MergeMeshNow));

void MergeMesh::MergeMeshNow() {
  // TODO
}
