/*
 * Gathers the class tables, enums and stored types of rendering into one module for Lua. The
 * tables come from builder functions defined in other source files, which run when the module is
 * first asked for; from then on callers share that one object.
 */
#include "bindings/engine/rendering/module.h"

#include "engine/rendering/Camera.h"
#include "engine/rendering/LensFlare.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/LightmapSettings.h"
#include "engine/rendering/ParticleSystem.h"
#include "engine/rendering/ReflectionProbe.h"
#include "engine/rendering/RenderSettings.h"
#include "engine/rendering/SkinnedMeshRenderer.h"
#include "engine/rendering/TrailRenderer.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

// Declared by hand and not through a header, so a renamed builder is noticed only by the linker. A
// new table needs both a declaration here and a call in the list below.
ClassTable camera();
ClassTable flareLayer();
ClassTable lensFlare();
ClassTable light();
ClassTable lightBakingOutput();
ClassTable lineRenderer();
ClassTable meshFilter();
ClassTable meshRenderer();
ClassTable particleSystemRenderer();
ClassTable projector();
ClassTable reflectionProbeBlendInfo();
ClassTable renderer();
ClassTable renderSettings();
ClassTable skinnedMeshRenderer();
ClassTable spriteRenderer();

const Module& engineRenderingModule() {
    // Initialized once, on the first call, even if several threads arrive together. The designated
    // initializers must follow the order in which Module declares its members. In an enumeration
    // row the template argument is the last name of the string, so a new last name means changing
    // both; FourBones=4 and MotionVectors=4 carry their number with them.
    // ParticleSystemSimulationSpace is given as two strings, with no C++ enumerator to tie it to.
    // storedOnly takes the addresses of types that have no table in this module.
    static const Module module{
        .classes{
            camera(),
            flareLayer(),
            lensFlare(),
            light(),
            lightBakingOutput(),
            lineRenderer(),
            meshFilter(),
            meshRenderer(),
            particleSystemRenderer(),
            projector(),
            reflectionProbeBlendInfo(),
            renderer(),
            renderSettings(),
            skinnedMeshRenderer(),
            spriteRenderer(),
        },
        .enums{
            enumeration<CameraClearFlags::Nothing>("OmbraEngine.CameraClearFlags",
                                                   "Skybox SolidColor Depth Nothing"),
            enumeration<DepthTextureMode::MotionVectors>("OmbraEngine.DepthTextureMode",
                                                         "None Depth Normals MotionVectors=4"),
            enumeration<FogMode::ExponentialSquared>("OmbraEngine.FogMode",
                                                     "Linear Exponential ExponentialSquared"),
            enumeration<LightmapsMode::Directional>("OmbraEngine.LightmapsMode",
                                                    "NonDirectional Directional"),
            enumeration<LightRenderMode::PerVertex>("OmbraEngine.LightRenderMode",
                                                    "Automatic PerPixel PerVertex"),
            enumeration<LightShadows::Soft>("OmbraEngine.LightShadows", "None Hard Soft"),
            enumeration<LightType::Area>("OmbraEngine.LightType", "Directional Point Spot Area"),
            {"OmbraEngine.ParticleSystemSimulationSpace", "Local World Custom"},
            enumeration<RenderingPath::Deferred>("OmbraEngine.RenderingPath",
                                                 "Default VertexLit Forward Deferred"),
            enumeration<SkinQuality::FourBones>("OmbraEngine.SkinQuality",
                                                "Automatic OneBone TwoBones FourBones=4"),
            enumeration<TransparencySortMode::CustomAxis>("OmbraEngine.TransparencySortMode",
                                                          "Default Perspective Orthographic CustomAxis"),
        },
        .storedOnly{
            &Flare::Type,
            &ReflectionProbe::Type,
            &ParticleSystem::Type,
            &TrailRenderer::Type,
        },
    };
    // The static object lives until the program ends, so callers may hold on to the reference.
    return module;
}

} // namespace Bindings
