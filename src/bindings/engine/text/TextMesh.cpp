/*
 * Builds the Lua class table for a text mesh, in which every row is a field bound by its member
 * pointer.
 */
#include "engine/text/TextMesh.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

ClassTable textMesh() {
    // No getter or setter of TextMesh is named here; a value that had to be checked on writing
    // would need property() instead.
    return EngineClass<TextMesh>()
        .field<&TextMesh::text>("text")
        .field<&TextMesh::font>("font")
        .field<&TextMesh::fontSize>("fontSize")
        .field<&TextMesh::fontStyle>("fontStyle")
        .field<&TextMesh::offsetZ>("offsetZ")
        .field<&TextMesh::alignment>("alignment")
        .field<&TextMesh::anchor>("anchor")
        .field<&TextMesh::characterSize>("characterSize")
        .field<&TextMesh::lineSpacing>("lineSpacing")
        .field<&TextMesh::tabSize>("tabSize")
        .field<&TextMesh::richText>("richText")
        .field<&TextMesh::color>("color");
}

} // namespace Bindings
