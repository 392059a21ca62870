#include "Interface/QoHost.h"
