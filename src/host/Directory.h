#pragma once

#include "util/object/TypeInfo.h"

#include <optional>
#include <vector>

// The folders of the machine.
struct Directory {
    static TypeInfo Type;

    static bool Exists(const std::optional<std::string>& path);

    // The files whose names fit the pattern ("*" is any text, "?" any character), each with the folder's path
    // before it. A search option other than 0 goes on in the folders below, after the files beside them.
    static std::vector<std::string> GetFiles(std::string_view path, std::string_view searchPattern,
                                             int searchOption);
};
