/*
 * Checks how material effects change a model's colours and numbers over time and give them back.
 * The constructor builds a model with linear clips, so each value can be worked out from the
 * number of frames. Tests play effects through the model's MaterialFxPlayer, step frames and
 * compare look, which lists rim red, dissolve and fadeout; untouched, that is "0.2 0.1 0". They
 * combine effects with renewed collecting of renderers, clones, models that carry each other,
 * pooled instances and destroyed components, and mostly ask whose values come back in the end.
 */
#include "tests/app/effects/EffectsFixture.h"

#include "engine/gui/GUI.h"

using namespace OmbraEngine;

namespace {

// A model whose skin has the red 0.2 in its rim and a dissolve of 0.1, and effects whose clips run from 0 up.
class MaterialFxTest : public EffectsFixture {
protected:
    MaterialFxTest() {
        std::string effects, clips;
        // Each effect becomes a child node and a clip of the same name. The clip has two keys,
        // from 0 at time 0 to the given value, and both tangents are value / seconds, which makes
        // it a straight line. A field that ends in .r marks its property as a colour.
        const auto addFx = [&](std::string_view name, std::string_view settings, std::string_view property,
                               std::string_view field, float seconds, float to) {
            effects += fmt::format(R"(<child name="{0}"><component class="MaterialFx" clip="{0}" {1}>
                <propertyNames><item value="{2}"/></propertyNames><isColor><item value="{3:d}"/></isColor></component></child>)",
                                   name, settings, property, field.ends_with(".r"));
            clips += fmt::format(
                R"(<asset class="AnimationClip" as="{0}"><curves><item type="MaterialParameters" property="{1}">
                <curve><keys><item outTangent="{4}"/><item time="{2}" value="{3}" inTangent="{4}"/></keys></curve></item></curves></asset>)",
                name, field, seconds, to, to / seconds);
        };
        // Per frame of 0.1 seconds hit adds 1 / 0.25 / 10 = 0.4, glow 1, melt 0.2 and fade 0.1.
        // Hit is over in its third frame, glow in its sixth and fade after a second. Melt has
        // wrapMode 1 and stays at 0.9 from its fifth frame on.
        addFx("hit", "", "_RimColor", "_RimColor.r", 0.25f, 1);
        addFx("glow", "", "_RimColor", "_RimColor.r", 0.55f, 5.5f);
        addFx("melt", "wrapMode='1'", "_Dissolve", "_Dissolve", 0.45f, 0.9f);
        addFx("fade", "mode='1'", "_Fadeout", "_FxFadeout", 1, 1);
        // Body and cloak share one material asset, but the cloak starts inactive. The skin sets no
        // rim, dissolve or fadeout itself, so these come from the shader's defaults.
        addEffect(
            "model",
            R"(<child name="body"><component class="MeshRenderer" sharedMaterial="skin"/></child>
            <child name="cloak" active="0"><component class="MeshRenderer" sharedMaterial="skin"/></child>
            <child name="tint"><component class="MaterialFxPlayer"/>
              <component class="PlayerFxTexture"><textures><item value="one"/><item value="two"/></textures></component></child>)" +
                effects,
            clips +
                R"(<asset class="Material" as="skin" shader="toon"><properties><item name="_NoiseTex" texture="one"/></properties></asset>
            <asset class="Texture2D" as="one" name="one"/><asset class="Texture2D" as="two" name="two"/>
            <asset class="Shader" as="toon"><properties><item name="_RimColor" color="0.2 0 0 1"/>
              <item name="_Dissolve" number="0.1"/><item name="_Fadeout" number="0"/></properties></asset>)");
        warmUp("model");
        // The helpers look up model at each call, so a test can point them at a clone by assigning
        // that global. tint doesn't follow and must be set anew.
        run(R"(model = play('model') tint = part(model, 'tint'):GetComponent('MaterialFxPlayer')
               function fx(name) return part(model, name):GetComponent('MaterialFx') end
               function skin(name) return part(model, name or 'body'):GetComponent('MeshRenderer').sharedMaterial end
               function look(name) return text(skin(name):GetColor('_RimColor').r, skin(name):GetFloat('_Dissolve'), skin(name):GetFloat('_Fadeout')) end)");
    }

    // The chunk must return nothing. With a count of 0 the look is read before any frame has
    // passed.
    void expectAfter(const char* chunk, int count, const char* look) {
        EXPECT_EQ(run(chunk), "");
        frames(count);
        EXPECT_EQ(run("return look()"), look) << chunk << " after " << count;
    }
};

TEST_F(MaterialFxTest, EffectsStackAndEndEachInItsWay) {
    expectAfter("tint:Play(fx('hit')) tint:Play(fx('melt'))", 1, "0.4 0.2 0");
    // Melt is now in its third frame, 3 * 0.2 = 0.6. Hit shows 2 * 0.4 = 0.8 only because it began
    // again; otherwise it would be over.
    expectAfter("tint:Play(fx('hit'))", 2, "0.8 0.6 0"); // rewound
    expectAfter("", 1, "0.2 0.8 0");
    expectAfter("", 3, "0.2 0.9 0"); // the clamped one has reached its last key
    // The player is disabled although melt still shows its last value. The cloak was inactive when
    // the effects began and has kept its look.
    check({{"return tint.enabled, look('cloak')", "false, 0.2 0.1 0"}});
    // With true the value goes back at once, without a frame.
    expectAfter("tint:Stop(fx('melt'), true)", 0, "0.2 0.1 0");

    // Hit ended in the third frame, but must not reset the rim that glow has brought to 4.
    expectAfter("tint:Play(fx('hit')) tint:Play(fx('glow'))", 4, "4 0.1 0"); // the other still uses the rim
    expectAfter("", 2, "0.2 0.1 0");                                         // the last one goes back too

    expectAfter("tint:Play(fx('melt')) tint:Play(fx('glow'))", 2, "2 0.4 0");
    expectAfter("tint:Stop(fx('glow'))", 1, "0.2 0.6 0"); // the other one goes on
    // Stopped without true, the clamped melt leaves its value in place.
    expectAfter("tint:Stop(fx('melt'))", 1, "0.2 0.6 0"); // and stays as it was
    expectAfter("tint:Play(fx('melt')) tint:Play(fx('glow'))", 2, "2 0.4 0");
    // Fade has mode 1 and ends the others: rim and dissolve are back while it has reached 2 * 0.1.
    expectAfter("tint:Play(fx('fade'))", 2, "0.2 0.1 0.2");
    expectAfter("tint:Stop()", 1, "0.2 0.1 0");
    expectAfter("tint:Play(fx('glow'))", 1, "1 0.1 0");
    // Stopping the model in the middle of a glow must not hand the glow on to whoever plays it
    // next.
    expectAfter("model:Stop() model = play('model')", 1, "0.2 0.1 0");
}

TEST_F(MaterialFxTest, ARunningEffectNeverBecomesTheModelsOwnLook) {
    expectAfter("tint:Play(fx('glow'))", 2, "2 0.1 0");
    // The cloak joins while glow runs, and both show its third frame. The 2 seen on the body must
    // not be collected as its own colour.
    expectAfter("part(model, 'cloak'):SetActive(true) tint:OnModelChanged()", 1, "3 0.1 0");
    // Once the list names only the body, the cloak is dropped and gets its own 0.2 back, though
    // the glow goes on.
    check({
        {"return look('cloak')", "3 0.1 0"},
        {"tint.meshRenders = {part(model, 'body'):GetComponent('MeshRenderer')} tint:OnModelChanged() return "
         "look('cloak')",
         "0.2 0.1 0"},
    });
    // An effect destroyed in the middle of its run gives its value back, and the player can still
    // play others.
    expectAfter("SceneNode.DestroyImmediate(fx('glow'))", 3, "0.2 0.1 0");
    expectAfter("tint:Play(fx('melt'))", 2, "0.2 0.4 0");
    // Destroying the player while melt is running restores the dissolve at once.
    expectAfter("SceneNode.DestroyImmediate(tint.sceneNode)", 0, "0.2 0.1 0");
}

// Also in the middle of an effect that drives the same property, and where another player has its own copy.
TEST_F(MaterialFxTest, EffectsGoBackToWhatAScriptHasSetByTheLastChangeOfTheModel) {
    // dye writes to the shared material and then has the player collect, which makes the new
    // values the ones to go back to.
    run(R"(function dye(red, dissolve)
               skin():SetColor('_RimColor', Color.Color(red, 0, 0, 1)) skin():SetFloat('_Dissolve', dissolve)
               tint:OnModelChanged()
           end)");
    expectAfter("tint:Play(fx('hit'))", 4, "0.2 0.1 0");
    expectAfter("dye(0.5, 0.3) tint:Play(fx('hit'))", 1, "0.4 0.3 0");
    // Collecting while hit shows 0.4 must keep 0.5, the value set by the last dye.
    expectAfter("tint:OnModelChanged()", 4, "0.5 0.3 0"); // without what the hit shows
    expectAfter("tint:Play(fx('fade'))", 1, "0.5 0.3 0.1");
    expectAfter("dye(0.6, 0.4)", 10, "0.6 0.4 0");

    expectAfter("tint:Play(fx('glow'))", 2, "2 0.4 0");
    // Glow is in its third frame and covers the 0.7 just set, which appears only when glow is
    // over. The dissolve isn't driven by it and changes at once.
    expectAfter("dye(0.7, 0.5)", 1, "3 0.5 0");
    expectAfter("", 5, "0.7 0.5 0");
    expectAfter("tint:Play(fx('melt'))", 6, "0.7 0.9 0");
    // The clamped 0.9 is what melt shows, not what a script has set, so collecting again still
    // leads back to 0.5.
    expectAfter("tint:OnModelChanged() tint:Stop(fx('melt'), true)", 0, "0.7 0.5 0");

    // A rider, whose mount has been collected before.
    run(R"(mount = model.mFx:Instantiate() model.mFx:SetParent(mount, false)
           saddle = mount.transform:Find('tint'):GetComponent('MaterialFxPlayer') saddle:OnModelChanged())");
    // The rider's own player takes in the dye, yet saddle must later go back to these new values
    // as well.
    expectAfter("dye(0.8, 0.6) saddle:Play(fx('fade'))", 1, "0.8 0.6 0.1");
    expectAfter("saddle:Stop()", 0, "0.8 0.6 0");
    // The model returns to its player first, or it would be destroyed along with the mount.
    run("model.mFx:SetParent(model.sceneNode, false) mount:DestroyImmediate()");
}

TEST_F(MaterialFxTest, AModelThatIsDressedWhileItIsHiddenFlashesWhenItIsShown) {
    expectAfter("model.mFx:SetActive(false) skin():SetFloat('_Dissolve', 0.3) tint:OnModelChanged()", 1,
                "0.2 0.3 0");
    // The 0.3 set while hidden counts as the model's own, so hit changes only the rim.
    expectAfter("model.mFx:SetActive(true) tint:Play(fx('hit'))", 1, "0.4 0.3 0");
    expectAfter("", 4, "0.2 0.3 0");
}

// It shares the model's materials, until a script dyes it or it is hit itself.
TEST_F(MaterialFxTest, ACloneOfAModelThatFlashesDoesntKeepTheFlash) {
    // This dye goes through material instead of sharedMaterial, which gives the renderer its own
    // copy.
    run(R"(hero = model
           function dye(body) body:GetComponent('MeshRenderer').material:SetFloat('_Fadeout', 0.5) end)");
    expectAfter("tint:Play(fx('hit')) tint:Play(fx('melt'))", 1, "0.4 0.2 0");
    // The clone's rim is back at 0.2 without a frame, while it keeps the 0.2 that melt has
    // reached.
    expectAfter("model = {mFx = hero.mFx:Instantiate()} dye(part(model, 'body'))", 0, "0.2 0.2 0.5");
    // The second clone has a fadeout of 0, so dyeing the first reached neither it nor the hero.
    // Its hit starts from the beginning.
    expectAfter("model = {mFx = hero.mFx:Instantiate()} "
                "part(model, 'tint'):GetComponent('MaterialFxPlayer'):Play(fx('hit'))",
                1, "0.4 0.2 0");
    // The clone's hit ends, and its dissolve stays at 0.2, since the melt that runs on belongs to
    // the hero.
    expectAfter("", 5, "0.2 0.2 0");
    expectAfter("model = hero", 5, "0.2 0.9 0");
}

// Whose renderers both of them tint.
TEST_F(MaterialFxTest, ARiderGetsHisOwnLookBackAfterHisMountHasFlashedToo) {
    for (const char* order : {"rider, mount", "mount, rider"})
        for (const char* name : {"hit", "melt"}) {
            // The mount's player also reaches the renderers of the rider below it. Both orders are
            // tried, as the second player finds the first one's effect already showing.
            run(R"(rider, mount = {mFx = model.mFx:Instantiate()}, {mFx = model.mFx:Instantiate()}
                   rider.mFx:SetParent(mount.mFx, false)
                   function flash(who, name)
                       part(who, 'tint'):GetComponent('MaterialFxPlayer'):Play(part(who, name):GetComponent('MaterialFx'))
                   end
                   function calm(who) part(who, 'tint'):GetComponent('MaterialFxPlayer'):Stop() end)");
            // The order is pasted in as Lua, giving for example "first, second = rider, mount".
            // The first flash is one frame ahead of the second.
            run(fmt::format("first, second = {} flash(first, '{}')", order, name));
            frame();
            run(fmt::format("flash(second, '{}')", name));
            frames(8);
            // The look is read before the mount is destroyed, because the rider goes with it.
            // model is set back so that the next round clones the original.
            run("if part(rider, 'body') then calm(first) calm(second) end local was = model model = rider "
                "shown = look() "
                "model = was SceneNode.DestroyImmediate(mount.mFx)");
            EXPECT_EQ(run("return shown"), "0.2 0.1 0") << order << name;
        }
}

// The rider glows until somebody stops that. His mount is hit, with or without stopping its own effects.
TEST_F(MaterialFxTest, AGlowOutlastsTheFlashesOfWhoCarriesIt) {
    // This play replaces the fixture's function of that name for the rest of the test. With
    // wrapMode 1 the rider's glow stays at 5.5 once its clip is over.
    run(R"(rider, mount = {mFx = model.mFx:Instantiate()}, {mFx = model.mFx:Instantiate()}
           rider.mFx:SetParent(mount.mFx, false)
           part(rider, 'glow'):GetComponent('MaterialFx').wrapMode = 1
           function play(who, name)
               part(who, 'tint'):GetComponent('MaterialFxPlayer'):Play(part(who, name):GetComponent('MaterialFx'))
           end
           model = rider)");
    for (const char* flash : {"hit", "fade"})
        for (const int before : {0, 2, 8}) {
            SCOPED_TRACE(fmt::format("{} after {}", flash, before));
            expectAfter("play(rider, 'glow')", before,
                        before == 0   ? "0.2 0.1 0"
                        : before == 2 ? "2 0.1 0"
                                      : "5.5 0.1 0");
            // After 12 frames both hit and fade are over, and glow has reached its end even if it
            // had only just started.
            expectAfter(fmt::format("play(mount, '{}')", flash).c_str(), 12, "5.5 0.1 0");
            // The newer hit covers the glow with 0.4. Fade drives another property, and its mode
            // doesn't end the glow, which belongs to the rider's player.
            expectAfter(fmt::format("play(mount, '{}')", flash).c_str(), 1,
                        *flash == 'h' ? "0.4 0.1 0" : "5.5 0.1 0.1");
            expectAfter("part(mount, 'tint'):GetComponent('MaterialFxPlayer'):Stop()", 1, "5.5 0.1 0");
            expectAfter("part(rider, 'tint'):GetComponent('MaterialFxPlayer'):Stop()", 1, "0.2 0.1 0");
        }
    check({{"play(rider, 'glow') play(mount, 'fade') return look()", "0.2 0.1 0"}}); // no clip has run yet
}

TEST_F(MaterialFxTest, WhoChangesHisClothesWhileHeIsHiddenLooksAsBefore) {
    // Collecting happens between hiding and showing, while the renderers are inactive.
    run("function change() model.mFx:SetActive(false) tint:OnModelChanged() model.mFx:SetActive(true) end");
    expectAfter("tint:Play(fx('melt'))", 6, "0.2 0.9 0");
    // Melt's 0.9 survives the change. The last line of the test shows that it wasn't taken for the
    // model's own value, as 0.1 comes back.
    expectAfter("change() tint:Play(fx('hit'))", 1, "0.4 0.9 0");
    expectAfter("", 4, "0.2 0.9 0");
    expectAfter("tint:Stop(fx('melt'), true)", 0, "0.2 0.1 0");
}

TEST_F(MaterialFxTest, WithoutItsAnimationNothingPlaysUntilTheNextLife) {
    // The template declares no Animation on this node, so it was added at run time.
    run("SceneNode.DestroyImmediate(tint.sceneNode:GetComponent('Animation'))");
    expectAfter("tint:Play(fx('glow'))", 1, "0.2 0.1 0");
    // Stop must not bring the Animation back either.
    check({{"tint:Stop() return tint.sceneNode:GetComponent('Animation')", "nil"}});
    EXPECT_TRUE(logged("animation destroyed model"));
    // A clone stands for the next life here, and its player works again.
    expectAfter(
        "model = {mFx = model.mFx:Instantiate()} tint = part(model, 'tint'):GetComponent('MaterialFxPlayer') "
        "tint:Play(fx('glow'))",
        1, "1 0.1 0");
    // The clone is destroyed without its Animation, and the fixture's check of the log would show
    // an error from that.
    run("SceneNode.DestroyImmediate(tint.sceneNode:GetComponent('Animation')) model.mFx:DestroyImmediate()");
}

// His walk ends with him, and its callback lets him flash.
TEST_F(MaterialFxTest, WhoFlashesWhileHeDiesIsForgotten) {
    // Destroying the hero ends his walk early, and the callback then plays an effect and collects
    // renderers on a model that is going away. It reads the global hero, so that may be cleared
    // only afterwards.
    run(R"(hero = {mFx = model.mFx:Instantiate()}
           GameUtil.AddKZObjectComponent({OnMoveStyleChange = type, SetDistToHost = type}, hero.mFx, false):AddBehavior(BehaviorType.Move, function()
               local tint = part(hero, 'tint'):GetComponent('MaterialFxPlayer')
               tint:Play(part(hero, 'hit'):GetComponent('MaterialFx')) tint:OnModelChanged() flashed = true
           end):SetData(v3(9, 0, 0), 1))");
    frames(1);
    run("hero.mFx:DestroyImmediate() hero = nil collectgarbage()");
    frames(2);
    expectAfter("tint:Play(fx('glow'))", 1, "1 0.1 0");
    // Without this check the test would also pass if the callback had never run.
    check({{"return flashed", "true"}});
}

// A burning monster dissolves, and the next fire must not.
TEST_F(MaterialFxTest, AnEffectThatLeavesTheModelGetsItsMaterialsBack) {
    addEffect("fire", "<component class='MeshRenderer' sharedMaterial='flame'/>",
              R"(<asset class="Material" as="flame" shader="glowing"/>
              <asset class="Shader" as="glowing"><properties><item name="_Dissolve" number="0.3"/></properties></asset>)");
    warmUp("fire");
    // The fire is hung under the monster before melt begins, so the monster's player dyes its
    // material too. rekindle stops the fire and plays the effect again, which lets the pool hand
    // out the same instance.
    run(R"(local original = model.mFx
           function burn() -- a monster that isn't of the pool
               model = {mFx = original:Instantiate()}
               tint = part(model, 'tint'):GetComponent('MaterialFxPlayer')
               fire = play('fire', -1, -1) fire.sceneNode:SetParent(model.mFx, false)
               tint:Play(fx('melt'))
           end
           function flame() return round(fire.mFx:GetComponent('MeshRenderer').material:GetFloat('_Dissolve')) end
           function rekindle() fire:Stop() fire = play('fire', -1, -1) end)");
    // The frame after the ending still counts for melt: 2 + 1 frames give 0.6. In the last case
    // melt is already over when the player is destroyed, and the model keeps 0.9, unlike a model
    // whose effect is still running.
    const std::tuple<int, const char*, const char*> cases[]{
        {2, "rekindle()", "0.2 0.6 0"}, // while it dissolves
        {6, "rekindle()", "0.2 0.9 0"}, // afterwards
        {6, "SceneNode.DestroyImmediate(tint.sceneNode) rekindle()", "0.2 0.9 0"},
    };
    for (const auto& [count, ending, ofModel] : cases) {
        run("burn()");
        frames(count);
        // This makes sure the fire was dissolved at all before it has to come back.
        EXPECT_NE(run("return flame()"), "0.3");
        run(ending);
        frame();
        EXPECT_EQ(run("return flame()"), "0.3") << ending;
        EXPECT_EQ(run("return look()"), ofModel) << ending;
    }

    // One that starts anew there goes on looking as the monster does.
    run("burn()");
    frames(2);
    // The fire restarts without leaving the monster, so it keeps the 0.4 until the monster's
    // player stops.
    run("fire:Play(-1)");
    check({{"return flame(), look()", "0.4, 0.2 0.4 0"},
           {"tint:Stop() return flame(), look()", "0.3, 0.2 0.1 0"}});

    // A model that is an effect itself comes back undissolved.
    run("model = play('model') tint = part(model, 'tint'):GetComponent('MaterialFxPlayer') "
        "tint:Play(fx('melt'))");
    frames(6);
    check(
        {{"return look()", "0.2 0.9 0"}, {"model:Stop() model = play('model') return look()", "0.2 0.1 0"}});
}

TEST_F(MaterialFxTest, WhatCannotBePlayedChangesNothing) {
    expectAfter("tint:Play(fx('melt'))", 1, "0.2 0.2 0");
    // Fade would end melt by its mode, but it has to fail before that. lonely has no renderers and
    // plays without an error.
    check({
        {"fx('fade').isColor = {} tint:Play(fx('fade'))", "isColor", error},
        {"tint:Play(nil)", "NullReference", error},
        {"return tint.meshRenders", "NullReference", error},
        {"lonely = node('lonely'):AddComponent('MaterialFxPlayer') lonely:Play(fx('hit')) "
         "lonely:OnModelChanged()",
         ""},
    });
    // Melt goes on to its second frame as if none of the failed calls had been made.
    expectAfter("", 1, "0.2 0.4 0");
    check({{"lonely:Stop() return lonely.enabled", "false"}});
}

TEST_F(MaterialFxTest, AButtonTriesTheNextTexture) {
    frame();
    ASSERT_EQ(GUI::drawn().size(), 1u);
    const Vector2 button = GUI::drawn().front().place.center();
    for (const char* expected : {"two", "one"}) {
        // The GUI counts y from the top and the mouse from the bottom: a button at 20 on a screen
        // 600 high is clicked at 580.
        engine.input.setMousePosition({button.x, float(engine.screen.height) - button.y});
        engine.input.pressMouseButton(0);
        frame();
        engine.input.releaseMouseButton(0);
        frame();
        // The skin starts with texture one, so the first click gives two and the second wraps
        // round to one.
        EXPECT_EQ(run("return skin():GetTexture('_NoiseTex').name"), expected);
    }
}

} // namespace
