#include "bindings/engine/rendering/module.h"

#include "engine/rendering/SkinnedMeshRenderer.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

ClassTable lineRenderer();
ClassTable meshFilter();
ClassTable meshRenderer();
ClassTable particleSystemRenderer();
ClassTable reflectionProbeBlendInfo();
ClassTable renderer();
ClassTable skinnedMeshRenderer();
ClassTable spriteRenderer();

const Module& renderingModule() {
    static const Module module{
        .classes{
            lineRenderer(),
            meshFilter(),
            meshRenderer(),
            particleSystemRenderer(),
            reflectionProbeBlendInfo(),
            renderer(),
            skinnedMeshRenderer(),
            spriteRenderer(),
        },
        .enums{
            {"OmbraEngine.ParticleSystemSimulationSpace", "Local World Custom"},
            enumeration<SkinQuality::FourBones>("OmbraEngine.SkinQuality",
                                                "Automatic OneBone TwoBones FourBones=4"),
        },
    };
    return module;
}

} // namespace Bindings
