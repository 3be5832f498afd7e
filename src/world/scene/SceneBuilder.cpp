#include "world/scene/SceneBuilder.h"

COMPONENT(SceneBuilder);
