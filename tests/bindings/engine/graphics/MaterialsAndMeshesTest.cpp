/*
 * Tests materials, shaders, blits and meshes, mostly through their Lua bindings. The fixture
 * registers a shader with known defaults whose draw function records its passes, so the tests can
 * tell a value held by the material from one supplied by the shader, and a drawn blit from a plain
 * copy. The mesh tests reuse that fixture and look at conversion of Lua tables, at calculations
 * over broken data and at the built-in primitives. Rows under check share their globals, so their
 * order matters.
 */
#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/util/math/module.h"
#include "engine/graphics/BuiltInAssets.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

// The global m is a material with the Test/Glow shader; it also keeps that shader in use, which
// the sweep test relies on.
class MaterialTest
    : public LuaTest<Bindings::engineModule, Bindings::utilMathModule, Bindings::engineGraphicsModule> {
protected:
    MaterialTest() {
        // The draw function captures this fixture and writes to passes, so the shader must not
        // draw once the test object is gone.
        builtIn.addShader("Test/Glow", [this](Shader& shader) {
            shader.properties.SetFloat("_Power", 2);
            shader.properties.SetColor("_Color", Color::red());
            shader.tags = {{"Kind", "Glow"}};
            shader.renderQueue = 2450;
            shader.passCount = 3;
            shader.draw = [this](const Material& material, int pass, Texture* source, RenderTexture* target) {
                EXPECT_EQ(material.mainTexture(), source);
                passes.push_back(pass);
                Graphics::current().surfaceOf(target).clear(material.color().toColor32());
            };
        });
        give("texture", make<Texture2D>(2, 2).get());
        EXPECT_EQ(run("function glow() return Material.Material(Shader.Find('Test/Glow')) end m = glow()"),
                  "");
    }

    // Declared as a member so that it is ready before the constructor's body registers the shader
    // with it.
    BuiltInAssets& builtIn = enginePart<BuiltInAssets>();
    std::vector<int> passes;
};

TEST_F(MaterialTest, PropertiesReadBack) {
    EXPECT_EQ(run(eachPair(Material::Type, "glow()",
                           {.values = "mainTexture = texture, shader = Shader.Find('Default/Sprite'), "
                                      "shaderKeywords = {'B', 'A'}",
                            .linked = "shader color passCount renderQueue"})),
              "");
    // Shader is given as the class itself, not as an object, so here the static properties are
    // read back.
    EXPECT_EQ(run(eachPair(Shader::Type, "Shader", {.skipped = "maximumLOD"})), "");
}

TEST_F(MaterialTest, KeepsEveryValueAndAsksItsShaderForTheRest) {
    // The rows change m step by step. 16777217 is 2^24 + 1, the first whole number a float can't
    // hold, so reading it back exactly shows that integers are kept as integers. Setting
    // renderQueue to -1 gives the shader's 2450 again. Keywords lose their duplicates, and a list
    // with one bad entry is refused whole, so D is not enabled. Without a shader the material's
    // own values stay, but _Power falls to 0.
    check({
        {"return m:GetFloat('_Power'), m:HasProperty('_Power'), m.renderQueue, m:expand_get_color()",
         "2, true, 2450, 1, 0, 0, 1"},
        {"m:SetFloat('_Own', 2.75) return m:GetInt('_Own'), m:HasProperty('_Own')", "2, false"},
        {"m:SetInt('_Own', 16777217) return m:GetInt('_Own'), m:GetFloat('_Own')", "16777217, 16777216"},
        {"m:SetFloat('_Nan', 0/0) return m:GetInt('_Nan')", "0"},
        {"m:SetVector('_Color', v4(0, 1, 0, 2)) return m:expand_get_color()", "0, 1, 0, 2"},
        {"m:SetTextureOffset('_MainTex', v2(1, 2)) m.mainTexture = texture "
         "return m.mainTextureOffset, m.mainTextureScale, m:GetTexture('_MainTex') == texture",
         "Vector2(1, 2), Vector2(1, 1), true"},
        {"m.renderQueue = 5 m.renderQueue = -1 return m.renderQueue", "2450"},
        {"return m:GetTag('Kind', false, nil), m:GetTag('No', true, 'x'), m:GetTag('No', false, nil)",
         "Glow, x, nil"},
        {"return m:SetPass(2), m:SetPass(3), m:SetPass(-1)", "true, false, false"},
        {"m.shaderKeywords = {'A', 'B', 'A'} m:DisableKeyword('A') m:EnableKeyword('C') "
         "return unpack(m.shaderKeywords)",
         "B, C"},
        {"m.shaderKeywords = {'D', {}}", "string expected", error},
        {"return m:IsKeywordEnabled('B'), m:IsKeywordEnabled('D'), Shader.IsKeywordEnabled('B')",
         "true, false, false"},
        {"m.shader = nil return m:GetInt('_Own'), m:GetFloat('_Power'), m.passCount", "16777217, 0, 0"},
        {"Material.DestroyImmediate(texture) return m.mainTexture", "nil"},
        {"m:SetColor('_Color', nil)", "expected, got nil", error},
        {"m:SetBuffer('_Data', nil) m:SetBuffer('_Data', m)", "ComputeBuffer expected", error},
    });
}

// Mixing takes a missing value at its default: _Power goes from 2 to 4 and gives 3, _Own from 0 to
// 8 gives 4, the scales (1, 1) and (3, 5) give (2, 3). A factor of 7 is held at 1. Copying from a
// new material also drops what m had set, so _Power is the shader's 2 again.
TEST_F(MaterialTest, CopiesAndBlends) {
    check({
        {"other = glow() other:SetFloat('_Power', 4) other:SetFloat('_Own', 8) other.mainTextureScale = "
         "v2(3, 5) "
         "m:Lerp(m, other, 0.5) return m:GetFloat('_Power'), m:GetFloat('_Own'), m.mainTextureScale",
         "3, 4, Vector2(2, 3)"},
        {"m:Lerp(m, other, 7) return m:GetFloat('_Power')", "4"},
        {"local bare = Material.Material() bare:CopyPropertiesFromMaterial(other) "
         "return bare.shader, bare:GetFloat('_Own'), bare.color.r",
         "nil, 8, 1"},
        {"m:CopyPropertiesFromMaterial(m) m:CopyPropertiesFromMaterial(glow()) return m:GetFloat('_Power')",
         "2"},
        {"Material.Instantiate(other):SetFloat('_Own', 1) return other:GetFloat('_Own')", "8"},
        {"m:Lerp(nil, other, 0)", "NullReferenceException", error},
    });
}

// For floats, textures and arrays the plain name takes a string and the variant with _2 an id. A
// number passed to GetGlobalFloat is read as a name, finds nothing and gives 0. SetGlobalBuffer is
// the other way round: the plain one wants the id and _2 the name.
TEST_F(MaterialTest, GlobalValuesGoByNameOrById) {
    check({
        {"id = Shader.PropertyToID('g') Shader.SetGlobalFloat_2(id, 1.5) "
         "return Shader.GetGlobalFloat('g'), Shader.GetGlobalInt_2(id), Shader.GetGlobalFloat(id)",
         "1.5, 1, 0"},
        {"Shader.expand_SetGlobalColor('g', 1, 2, 3, 4) return Shader.expand_GetGlobalVector_2(id)",
         "1, 2, 3, 4"},
        {"Shader.SetGlobalTexture('g', texture) local set = Shader.GetGlobalTexture_2(id) == texture "
         "Shader.SetGlobalTexture_2(id, nil) return set, Shader.GetGlobalTexture('g')",
         "true, nil"},
        {"Shader.SetGlobalFloatArray('g', {1, 2}) return Shader.GetGlobalFloatArray('g', {})[2], "
         "Shader.GetGlobalFloatArray_2(id, {})[2], #Shader.GetGlobalFloatArray_3('g'), "
         "#Shader.GetGlobalFloatArray_4(id)",
         "2, 2, 2, 2"},
        {"Shader.SetGlobalVectorArray_4(id, {v4(1, 2, 3, 4)}) return Shader.GetGlobalVectorArray('g')[1].w",
         "4"},
        {"Shader.SetGlobalFloatArray('g', {})", "ArgumentException", error},
        {"Shader.GetGlobalMatrixArray_3('g')", "no such array", error},
        {"Shader.SetGlobalBuffer(id, nil) Shader.SetGlobalBuffer_2('g', nil) return 'done'", "done"},
        {"Shader.SetGlobalBuffer('g', nil)", "number expected", error},
    });
}

TEST_F(MaterialTest, FindsShadersInMemoryAndBuiltInOnesAgainAfterASweep) {
    // Names must match in case, and an unknown one gives null, not an error.
    EXPECT_FALSE(Shader::Find("Nothing") || Shader::Find("test/glow"));
    // Weak pointers, since a strong one would itself keep Default/Text in use.
    const Weak<Shader> used = Shader::Find("Test/Glow"), unused = Shader::Find("Default/Text");
    engine.resources.UnloadUnusedAssets();
    engine.Step(0);
    // Asking for Default/Text again must bring it back after the sweep has removed it.
    EXPECT_TRUE(used && !unused && Shader::Find("Default/Text"));

    // A loaded shader goes before a built-in one of the same name, and once it is destroyed the
    // built-in one is found again.
    const Ref<Shader> loaded = make<Shader>();
    loaded->setName("Test/Glow");
    EXPECT_EQ(Shader::Find("Test/Glow"), loaded.get());
    EngineObject::DestroyImmediate(loaded.get());
    EXPECT_EQ(Shader::Find("Test/Glow"), used.get());
}

TEST_F(MaterialTest, ItsShaderDrawsABlitOrElseItCopies) {
    const Ref<RenderTexture> target = RenderTexture::GetTemporary(4, 4);
    // Samples the middle of the target. White comes from a copy of the source and red from the
    // Test/Glow draw function, so the colour tells which way was taken.
    const auto blit = [&](const char* shader, int pass) {
        Graphics::Blit(Texture2D::whiteTexture(), target.get(), *make<Material>(Shader::Find(shader)), pass);
        return target->sample({0.5f, 0.5f});
    };
    EXPECT_EQ(blit("Test/Glow", 1), Color::red());
    // The white copy between two red results shows that the last red was really drawn and is not
    // left over.
    EXPECT_EQ(blit("Default/Surface", 0), Color::white());
    EXPECT_EQ(blit("Test/Glow", -1), Color::red());
    EXPECT_THROW(blit("Test/Glow", 3), ArgumentOutOfRangeException);
    // Pass -1 runs the shader's passes 0, 1 and 2 in order, after the single pass 1. The refused
    // pass 3 must leave no trace here.
    EXPECT_EQ(passes, (std::vector{1, 0, 1, 2}));
}

// ---- Meshes

using MeshTest = MaterialTest;

TEST_F(MeshTest, PropertiesReadBack) {
    const Ref<Mesh> model = make<Mesh>();
    model->colors = {Color::yellow()};
    // Sets a bone index and weight other than zero, so that values lost on the way through Lua
    // would show.
    model->boneWeights = {{.boneIndex1 = 3, .weight1 = 0.5f}};
    model->bindposes = {Matrix4x4::identity()};
    model->setBounds({{1, 2, 3}, {1, 1, 1}});
    give("model", model.get());
    // The triangle indices -1 and 7 fit no vertex and still have to read back: a mesh stores what
    // it is given and leaves sorting out to its calculations. Bounds and counts follow the
    // vertices, and colors and colors32 are two views of one list, so they are named as linked.
    EXPECT_EQ(
        run(eachPair(Mesh::Type, "Mesh.Mesh()",
                     {.values = "vertices = {v3(1, 2, 3)}, normals = {v3(0, 1, 0)}, triangles = {0, -1, 7},"
                                "tangents = {v4(1, 0, 0, 1)}, uv = {v2(1, 0)}, uv2 = {v2(2, 0)}, "
                                "uv3 = {v2(3, 0)}, uv4 = {v2(4, 0)}, bounds = model.bounds, "
                                "colors = model.colors, colors32 = model.colors32, "
                                "boneWeights = model.boneWeights, bindposes = model.bindposes",
                      .linked = "vertices vertexCount vertexBufferCount bounds, colors colors32"})),
        "");
    EXPECT_EQ(run("return model.boneWeights[1]:_Get_('boneIndex1'):ToString(), "
                  "model.colors32[1]:_Get_('g'):ToString()"),
              "3, 235");
}

TEST_F(MeshTest, QuickSettersReadTheTableItself) {
    // The property setters are strict and follow metatables; the NoAlloc ones read the raw table
    // and turn a bad index into 0. A refused call leaves the mesh as it was. hollow has 30 entries
    // at 1, 2, 4 up to 2^29, which leads Lua's length operator to 536870912, so the limit must act
    // before memory is reserved. The last row replaces a global constructor and destroys the mesh,
    // so new rows belong before it.
    check({
        {"mesh = Mesh.Mesh() mesh:SetVerticesNoAlloc{v3(1, 2, 3), {x = 4}} return unpack(mesh.vertices)",
         "Vector3(1, 2, 3), Vector3(4, 0, 0)"},
        {"mesh:SetVerticesNoAlloc{v3(), 7}", "table expected", error},
        {"mesh:SetVerticesNoAlloc('text')", "table expected", error},
        {"mesh.subMeshCount = -1", "-1 is not", error},
        {"mesh.subMeshCount = 1e9", "1000000000 is not", error},
        {"return mesh.vertices[1].z, mesh.subMeshCount", "3, 1"},
        {"mesh:SetVerticesNoAlloc(false) return mesh.vertexCount", "0"},
        {"mesh:SetUVsNoAlloc{v2(1, 2)} return mesh.uv[1], #mesh.uv2", "Vector2(1, 2), 0"},
        {"mesh:SetColorsNoAlloc{v4(0.5, 0.25, 1, 1)} return mesh.colors[1].g", "0.25"},
        {"mesh.colors = {v4()}", "expected", error},
        {"mesh:SetTrianglesNoAlloc{'2', 'x', false} return unpack(mesh.triangles)", "2, 0, 0"},
        {"mesh.triangles = {'2', 'x', false}", "number expected", error},
        {"local holed = setmetatable({1, nil, 3}, {__index = {0, 2}}) "
         "mesh.triangles = holed local seen = mesh.triangles[2] "
         "mesh:SetTrianglesNoAlloc(holed) return seen, mesh.triangles[2]",
         "2, 0"},
        {"local keys = {} for i = 0, 29 do keys[i + 1] = '[' .. 2 ^ i .. '] = 1' end "
         "hollow = loadstring('return {' .. table.concat(keys, ',') .. '}')() "
         "mesh:SetTrianglesNoAlloc(hollow)",
         "too many", error},
        {"mesh.vertices = hollow", "too many", error},
        // The scripts' own code runs while a list is handed out.
        {"mesh.vertices = {v3(1), v3(2)} "
         "_Vector3Ctor_ = function(x) Mesh.DestroyImmediate(mesh) return x end return unpack(mesh.vertices)",
         "1, 2"},
    });
}

TEST_F(MeshTest, CalculationsPassOverBadData) {
    // Of the 13 indices only the first three make a usable triangle; the others meet a NaN, 99, -1
    // or a lone leftover. Its sides of 1e-4 have a cross product of about 1e-8, which must still
    // become a full normal. With two uvs for three corners the tangent stays at its default.
    // Swapping the uvs turns the tangent from y to x and flips w to -1. Bounds set by hand stay at
    // 3 when the vertices change, until RecalculateBounds gives 8.
    check({
        {"mesh = Mesh.Mesh() mesh.vertices = {v3(), v3(0, 1e-4), v3(1e-4, 0), v3(0/0, 9, 9), v3(-3, 1/0)} "
         "mesh.triangles = {0, 1, 2,  0, 1, 3,  0, 1, 99,  -1, 0, 1,  2} mesh:RecalculateNormals() "
         "return mesh.normals[1], mesh.normals[4], #mesh.triangles",
         "Vector3(0, 0, -1), Vector3(0, 0, 0), 13"},
        {"mesh.uv = {v2(), v2(1, 0)} mesh:RecalculateTangents() return mesh.tangents[1]",
         "Vector4(0, 0, 0, 1)"},
        {"mesh.uv = {v2(), v2(1, 0), v2(0, 1)} mesh:RecalculateTangents() return mesh.tangents[1]",
         "Vector4(0, 1, 0, 1)"},
        {"mesh.uv = {v2(), v2(0, 1), v2(1, 0)} mesh:RecalculateTangents() return mesh.tangents[1]",
         "Vector4(1, 0, 0, -1)"},
        {"mesh.vertices = {v3(0/0), v3(1, 1, 1), v3(3, 5, 1)} return mesh.bounds.min, mesh.bounds.max",
         "Vector3(1, 1, 1), Vector3(3, 5, 1)"},
        {"mesh.bounds = mesh.bounds mesh.vertices = {v3(8)} return mesh.bounds.max.x", "3"},
        {"mesh:RecalculateBounds() return mesh.bounds.max.x", "8"},
    });
}

TEST_F(MeshTest, PrimitivesHaveTheirSizesAndFaceOutwards) {
    // Both arrays are in the order of PrimitiveType's values, which the loop casts from its index.
    const Vector3 sizes[]{{1, 1, 1}, {1, 2, 1}, {1, 2, 1}, {1, 1, 1}, {10, 0, 10}, {1, 1, 0}};
    // With radius 0.5 a ball has pi / 6 = 0.524; a cylinder of height 1 adds 0.785 for the
    // capsule's 1.309, and one of height 2 has 1.571. The flat shapes lie in a plane through the
    // origin and have none.
    const float volumes[]{0.524f, 1.309f, 1.571f, 1, 0, 0};
    for (int i = 0; i < 6; ++i) {
        const Mesh& mesh = *builtIn.mesh(static_cast<PrimitiveType>(i));
        SCOPED_TRACE(mesh.ToString());
        EXPECT_EQ(mesh.bounds(), Bounds::fromSize({}, sizes[i]));
        float volume = 0;
        for (const auto [a, b, c] : mesh.soundTriangles()) {
            const std::vector<Vector3>& at = mesh.vertices();
            const Vector3 front = cross(at[b] - at[a], at[c] - at[a]);
            // Above 0.9 and not equal to 1, because on round shapes the smooth normal at a corner
            // leans away from that of the flat triangle.
            ASSERT_GT(dot(front.normalized(), mesh.normals[a]), 0.9f);
            // Adds the signed volume of the tetrahedron between the triangle and the origin.
            // Triangles wound inwards would count as negative, so a shape turned inside out can't
            // reach its volume.
            volume += dot(front, at[a]) / 6;
        }
        // The tolerance allows for round shapes built from flat triangles, which hold slightly
        // less than the true body.
        EXPECT_NEAR(volume, volumes[i], 0.03f);
    }
    // A volume of 0 says nothing about which way a flat shape faces, so plane and quad are checked
    // by their normals.
    EXPECT_EQ(builtIn.mesh(PrimitiveType::Plane)->normals.at(0), Vector3::up());
    EXPECT_EQ(builtIn.mesh(PrimitiveType::Quad)->normals.at(0), -Vector3::forward());
}

} // namespace
