#include "bindings/effects/meshes/module.h"

#include "effects/meshes/LineMesh.h"
#include "effects/meshes/SimpleDecal.h"
#include "effects/meshes/SimpleTrail.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {
namespace {

ClassTable lineMesh() {
    return Class<LineMesh>()
        .method<&LineMesh::SetBezierPointList>("SetBezierPointList")
        .method<&LineMesh::SetCurvePointCount>("SetCurvePointCount")
        .method<&LineMesh::RepaintMesh>("RepaintMesh");
}

ClassTable simpleDecal() {
    return Class<SimpleDecal>().staticField<&SimpleDecal::getHeightFromHeightmap>("getHeightFromHeightmap");
}

ClassTable simpleTrail() {
    return Class<SimpleTrail>()
        .field<&SimpleTrail::material>("material")
        .field<&SimpleTrail::time>("time")
        .field<&SimpleTrail::minVertexDistance>("minVertexDistance")
        .field<&SimpleTrail::width>("width")
        .field<&SimpleTrail::flipUV>("flipUV")
        .field<&SimpleTrail::curve>("curve")
        .field<&SimpleTrail::curveBia>("curveBia")
        .field<&SimpleTrail::maxInterpolationCount>("maxInterpolationCount")
        .property<&SimpleTrail::mesh, &SimpleTrail::setMesh>("mesh");
}

} // namespace

const Module& effectsMeshesModule() {
    static const Module module{
        .classes{
            lineMesh(),
            simpleDecal(),
            simpleTrail(),
        },
    };
    return module;
}

} // namespace Bindings
