#pragma once

#include "engine/Engine.h"

/// The dialog in which the people of a side quest speak.
class Window_Quest : public Component {};
