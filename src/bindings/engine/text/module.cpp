/*
 * Puts the text mesh table, the enums for text and the Font type into one module for Lua, built on
 * the first call and shared afterwards.
 */
#include "bindings/engine/text/module.h"

#include "engine/text/Font.h"
#include "engine/text/TextMesh.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

ClassTable textMesh();

const Module& engineTextModule() {
    // The TextAnchor names are spread over adjacent literals, which C++ joins without a gap; the
    // blank before each break keeps MiddleCenter and MiddleRight apart.
    static const Module module{

        .classes{
            textMesh(),
        },
        .enums{
            enumeration<FontStyle::BoldAndItalic>("OmbraEngine.FontStyle",
                                                  "Normal Bold Italic BoldAndItalic"),
            enumeration<TextAlignment::Right>("OmbraEngine.TextAlignment", "Left Center Right"),
            enumeration<TextAnchor::LowerRight>("OmbraEngine.TextAnchor",
                                                "UpperLeft UpperCenter UpperRight MiddleLeft MiddleCenter "
                                                "MiddleRight LowerLeft LowerCenter LowerRight"),
        },
        .storedOnly{
            &Font::Type,
        },
    };
    return module;
}

} // namespace Bindings
