#pragma once

#include <string>

std::string hostStackTrace(); // of the calling thread, a line for each frame
