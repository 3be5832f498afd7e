// The engine's core and scene layers in one include; it is also the game's precompiled header.
// Drawing, physics, sound, input and services are included by class where they are used.
#pragma once

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/App.h"
#include "engine/Forward.h"
#include "engine/core/Content.h"
#include "engine/core/Curve.h"
#include "engine/core/DateTime.h"
#include "engine/core/Enum.h"
#include "engine/core/FieldReader.h"
#include "engine/core/Log.h"
#include "engine/core/Math.h"
#include "engine/core/Random.h"
#include "engine/core/Str.h"
#include "engine/core/Time.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Object.h"
#include "engine/scene/Reflection.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
