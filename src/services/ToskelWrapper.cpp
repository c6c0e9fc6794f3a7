#include "services/ToskelWrapper.h"

constinit TypeInfo ToskelWrapper::Type{describeStatic("ToskelWrapper")};

static bool s_Enable = true;

void ToskelWrapper::Init(std::string_view, bool, int, bool enable) { s_Enable = enable; }
bool ToskelWrapper::isEnabled() { return s_Enable; }
