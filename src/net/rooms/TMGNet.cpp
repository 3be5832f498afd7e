#include "net/rooms/TMGNet.h"

COMPONENT(TMGNet);
