/*
 * Describes three types to the engine by name and lists the members of LensFlare that are stored
 * fields; nothing here draws.
 */
#include "engine/rendering/LensFlare.h"

#include "util/math/Stored.h"

namespace OmbraEngine {

constinit TypeInfo Flare::Type{describe<Flare, EngineObject>("OmbraEngine.Flare")};
constinit TypeInfo FlareLayer::Type{describe<FlareLayer, Behaviour>("OmbraEngine.FlareLayer")};
constinit TypeInfo LensFlare::Type{describe<LensFlare, Behaviour>("OmbraEngine.LensFlare")};

std::span<const Field> LensFlare::fields() {
    static constexpr Field all[]{
        stored<&LensFlare::flare>("flare"),
        stored<&LensFlare::color>("color"),
        stored<&LensFlare::brightness>("brightness"),
        stored<&LensFlare::fadeSpeed>("fadeSpeed"),
    };
    return all;
}

// Only the reference is dropped; colour, brightness and fade speed keep their values.
void LensFlare::letGo() { flare = nullptr; }

} // namespace OmbraEngine
