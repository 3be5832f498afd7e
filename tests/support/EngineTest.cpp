#include "support/EngineTest.h"
