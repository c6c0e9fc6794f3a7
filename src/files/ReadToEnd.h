#pragma once

#include "native/File.h"

#include <functional>

// Hands over all of a file, block by block, also of one that doesn't tell its true size, as the system's own
// about memory and processor don't. One that goes on beyond its size and beyond a gigabyte is an IOException.
void readToEnd(const OrvelMobile::File& file,
               const std::function<void(std::string_view block, std::int64_t offset)>& take);
