/*
 * Makes the tables for the two mesh effects on texts. Both bind ModifyMesh to the local
 * modifyMesh, which stands between the script and the C++ method and leaves the mesh alone while
 * the effect is inactive.
 */
#include "host/lua/Class.h"
#include "ui/graphics/VertexHelper.h"
#include "ui/text/Shadow.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;

namespace Bindings {

namespace {

void modifyMesh(Shadow& effect, VertexHelper* mesh) {
    // The mesh is dereferenced after the test, so an inactive effect never touches the pointer,
    // whatever the script passed.
    if (effect.IsActive()) effect.ModifyMesh(*Ref(mesh));
}

} // namespace

ClassTable shadow() {
    return Class<Shadow>()
        .property<&Shadow::effectColor, &Shadow::setEffectColor>("effectColor")
        .property<&Shadow::effectDistance, &Shadow::setEffectDistance>("effectDistance")
        .property<&Shadow::useGraphicAlpha, &Shadow::setUseGraphicAlpha>("useGraphicAlpha")
        .method<&modifyMesh>("ModifyMesh");
}

ClassTable outline() { return Class<Outline>().method<&modifyMesh>("ModifyMesh"); }

} // namespace Bindings
