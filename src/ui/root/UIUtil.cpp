/*
 * Turns texts from window data into usable values: real line breaks, and integers that fall back
 * to 0.
 */
#include "ui/root/UIUtil.h"

#include "util/ParseNumber.h"
#include "util/StringUtility.h"
#include "util/object/TypeInfo.h"

constinit TypeInfo UIUtil::Type{describeStatic("UIUtil")};

std::string UIUtil::ConverString(std::string_view text) { return StringUtility::replaced(text, "\\n", "\n"); }
int UIUtil::StringToInt(std::string_view text) { return parseNumber<int>(text).value_or(0); }
