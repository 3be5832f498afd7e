#include "world/quality/Quality.h"

COMPONENT(Quality);
