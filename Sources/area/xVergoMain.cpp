#include "core/VObject.h"
