#include "engine/App.h"
