#include "Interface/QoHost.h"

extern "C" __attribute__((visibility("default"))) void QoPackex(int32_t, void*, void**, void*) {}
