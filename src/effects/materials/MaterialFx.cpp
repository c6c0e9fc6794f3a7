/*
 * Lists the fields that are stored with a material effect and gives it a name.
 */
#include "effects/materials/MaterialFx.h"

#include "util/object/Field.h"

constinit TypeInfo MaterialFx::Type{describe<MaterialFx, OmbraEngine::ScriptBehaviour>("MaterialFx")};

std::span<const Field> MaterialFx::fields() {
    static constexpr Field all[]{
        stored<&MaterialFx::m_fxname>("m_fxname"),           stored<&MaterialFx::mode>("mode"),
        stored<&MaterialFx::wrapMode>("wrapMode"),           stored<&MaterialFx::clip>("clip"),
        stored<&MaterialFx::propertyNames>("propertyNames"), stored<&MaterialFx::isColor>("isColor"),
    };
    return all;
}

// The node's name is kept at the first call, so renaming the node later changes nothing.
const std::optional<std::string>& MaterialFx::fxname() {
    if (!m_fxname) m_fxname = name();
    return m_fxname;
}
