// Formatting as Word documents store it: a list of properties that change, each with its new value.
#pragma once

#include "text/xVergoFormat.h"

// Those properties that are marked.
std::string BuildChpGrpprl(const xVergoProperties& inProperties, const xVergoPropertiesStates& inWhich);
std::string BuildPapGrpprl(const xVergoFormat& inFormat, const xVergoPropertiesStates& inWhich,
                           const xVergoTabs& inOldTabs);
