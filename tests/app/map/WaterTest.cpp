/*
 * Lets characters wade in the village pond and reads back what the water's command buffers would
 * draw for two cameras. The fixture supplies shaders with distinct queues, so the number printed
 * beside a renderer tells which shader draws it. Entering and leaving change static lists and
 * settings of the water, which take effect in the buffers when a frame passes. The tests also
 * cover the copy of the screen and the questions scripts ask about where the water lies.
 */
#include "engine/graphics/Graphics.h"
#include "environment/water/CommandBuffer_ClearWater.h"
#include "tests/app/map/MapGame.h"

using namespace OmbraEngine;

namespace {

// Two characters that share a material, before two cameras.
class Wading : public MapGame {
protected:
    using Water = CommandBuffer_ClearWater;

    Wading() {
        give("skin", materialWith("Character/Skin", 2010).get());
        give("shadow", materialWith("Character/Shadow", 2000).get());
        give("glass", materialWith("Character/Glass", 2200).get());
        give("bark", materialWith("Scene/Bark", 2000).get());
        // Only the shaders are wanted here, under the names the water looks for; their queues 2000
        // and 3000 tell them apart in the drawings.
        materialWith(*Water::underWaterShaderName, 2000);
        materialWith(*Water::underWaterTransparentShaderName, 3000);
        // Of ann's children the hat alone should be drawn with her: the others have another
        // shader, carry an FxOne or are inactive.
        EXPECT_EQ(run(R"(
            Water = CommandBuffer_ClearWater
            Water.functionEnabled, Water.drawUnderWater = true, true
            function figure(name, material, parent)
                local made = node(name)
                made:AddComponent('MeshRenderer').sharedMaterial = material
                if parent then made.parent = parent end
                return made
            end
            function queue(who) return who:GetComponent('MeshRenderer').sharedMaterial.renderQueue end
            ann, bob = figure('ann', skin), figure('bob', skin)
            figure('shade', shadow, ann) figure('visor', glass, ann) figure('staff', bark, ann) figure('hat', skin, ann)
            figure('aura', skin, ann):AddComponent('FxOne')
            figure('cloak', skin, ann):SetActive(false)
            node('mirror'):AddComponent('Camera'))"),
                  "");
    }
    ~Wading() override {
        // These are static, so a later test would otherwise start with the values of this one.
        Water::setFunctionEnabled(false);
        Water::drawUnderWater = false;
        Water::rendererQueueInWater = 2900;
    }

    Ref<Material> materialWith(const std::string& shaderName, int queue) {
        // The fixture holds on to the shader, since the material is made from a bare pointer and
        // some callers drop the material at once.
        m_shaders.push_back(make<Shader>());
        m_shaders.back()->setName(shaderName);
        m_shaders.back()->renderQueue = queue;
        return make<Material>(m_shaders.back().get());
    }
    static CommandBuffers& buffersOf(std::string_view camera) {
        return componentOf<Camera>(camera).commandBuffers;
    }

    // Whom both cameras draw under water, and with the queue of which shader.
    std::string drawnAfter(std::string_view change) {
        EXPECT_EQ(run(change), "");
        // The buffers are compared after a frame has passed, as a change by itself need not have
        // reached them yet.
        frame();
        const auto drawnBy = [](std::string_view camera) {
            std::string text;
            for (const CommandBuffer* buffer : buffersOf(camera).at(Water::evt)) {
                // A buffer without drawings prints as [ ], while an empty text means that there is
                // no buffer at all.
                text += "[";
                for (const auto& [renderer, material] : buffer->drawings())
                    text += fmt::format(" {}:{}", *renderer->name(), material->shader->renderQueue);
                text += " ]";
            }
            return text;
        };
        EXPECT_EQ(drawnBy("mirror"), drawnBy("eye")) << change;
        return drawnBy("eye");
    }

private:
    std::vector<Ref<Shader>> m_shaders;
};

TEST_F(Wading, CharactersEnterAndLeave) {
    EXPECT_EQ(drawnAfter("GameUtil.EnterClearWater(ann, true)"), "[ ]"); // no camera had seen the water
    // Ann enters with her children and bob twice, yet each renderer is drawn once.
    EXPECT_EQ(drawnAfter("GameUtil.EnterClearWater(ann, true) GameUtil.EnterClearWater(bob) "
                         "GameUtil.EnterClearWater(bob)"),
              "[ ann:3000 hat:3000 bob:3000 ]");
    // The two share a material whose own queue stays at 2010, so the raised queue must belong to
    // materials of their own; the next exit can thus restore ann and leave bob.
    EXPECT_EQ(run("return queue(ann), queue(bob), skin.renderQueue"), "2910, 2910, 2010");
    // Without the second argument ann leaves alone, and the hat that entered with her stays.
    EXPECT_EQ(drawnAfter("GameUtil.ExitClearWater(ann)"), "[ hat:3000 bob:3000 ]");
    EXPECT_EQ(run("return queue(ann), queue(bob)"), "2010, 2910");

    buffersOf("eye").add(Water::evt, *make<CommandBuffer>());
    // Switching off must clear the event for both cameras, with the extra buffer given to the eye.
    // Bob's exit has no effect meanwhile: he is drawn again once the function is back on.
    EXPECT_EQ(drawnAfter("Water.functionEnabled = false GameUtil.ExitClearWater(bob)"), "");
    EXPECT_EQ(drawnAfter("Water.functionEnabled = true"), "[ hat:3000 bob:3000 ]");
    // With the limit lowered to 2000, ann is drawn with the shader of queue 2000. The check drops
    // the destroyed hat and the inactive bob.
    EXPECT_EQ(drawnAfter("Water.rendererQueueInWater = 2000 GameUtil.EnterClearWater(ann) "
                         "destroy(ann:FindDirect('hat')) bob:SetActive(false) GameUtil.CheckClearWater()"),
              "[ ann:2000 ]");
    EXPECT_EQ(drawnAfter("GameUtil.ExitClearWaterAll()"), "[ ]");
    EXPECT_EQ(drawnAfter("blur = find('pond'):GetComponent('CommandBuffer_ClearWater').m_Material "
                         "assert(blur.name == 'Blur') find('pond'):SetActive(false)"),
              "");
    // The material belongs to the water and must go with it, so a call on it fails.
    check({{"return pcall(blur.GetFloat, blur, 'x') or 'gone'", "gone"}});
}

TEST_F(Wading, TheScreenIsCopiedInTheFirstFrameAndAtItsPresentSize) {
    // With the mirror gone, the copy can only come from the eye.
    run("destroy(SceneNode.Find('mirror'))");
    for (const float part : {1.0f, 0.5f}) {
        Camera& eye = componentOf<Camera>("eye");
        eye.viewportRect.width = part;
        // One frame has to be enough, both for the first copy and for a new one when the view is
        // half as wide.
        frame();
        const Texture* copy = Shader::globals().GetTexture("_GrabBlurTexture");
        ASSERT_TRUE(copy);
        EXPECT_EQ(copy->width(), eye.pixelWidth());
    }
}

TEST_F(Wading, TheMapSaysWhereTheWaterIs) {
    // In may, ann is the one who asks and bob the host she is compared with. In height, ann stands
    // at z and the number of tries and their reach vary, while the other arguments stay fixed.
    run(R"(function may(x, y, z, hostZ) ann.position, bob.position = v3(x, y, z), v3(0, 0, hostZ)
               return GameUtil.CanEnterClearWater(ann, bob) end
           function height(z, tries, reach) ann.position = v3(0, 0, z) GameUtil.CalcClearWaterHeight(ann, tries, reach, 5, 10, -1) end)");
    // Ann may enter at height 5 but not at 6, and with the host 20 away but not 21; at z = 0 there
    // is no water. With the camera moved to z = 13 she may not enter, though she is still in the
    // water.
    check({
        {"return may(0, 5, 12, 12), may(0, 6, 12, 12), may(0, 0, 12, -8), may(0, 0, 12, -9), may(0, 0, 0, 0)",
         "true, false, true, false, false"},
        {"eye.position = v3(0, 0, 13) return may(0, 0, 12, 12), GameUtil.InClearWater(ann)", "false, true"},
    });
    // From the shore the water lies in the third direction.
    for (const auto& [arguments, expected] :
         {std::pair{"4, 2, 9", 0.0f}, {"4, 3, 2", 0}, {"4, -1, 9", 0}, {"4, 99, 9", 0.75f}}) {
        EXPECT_EQ(run(fmt::format("height({})", arguments)), "");
        // Two directions, or a reach of 2, find no water and give 0, as does a negative number of
        // tries. With 99 tries and a reach of 9 the third direction finds it at 0.75.
        EXPECT_NEAR(Shader::globals().GetFloat("QX_WATER_HEIGHT"), expected, 1e-3) << arguments;
    }
}

} // namespace
