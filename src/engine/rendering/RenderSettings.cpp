/*
 * Defines the type record that names the render settings and puts them under EngineObject.
 */
#include "engine/rendering/RenderSettings.h"

namespace OmbraEngine {

constinit TypeInfo RenderSettings::Type{
    {.fullName = "OmbraEngine.RenderSettings", .base = &EngineObject::Type}};

} // namespace OmbraEngine
