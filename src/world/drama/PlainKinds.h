#pragma once

#include <vector>

class TypeInfo;

// The classes of the kinds of events that are nothing but their tables.
std::vector<TypeInfo*> plainEventKinds();
