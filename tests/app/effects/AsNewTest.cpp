/*
 * Checks that effects taken from a pool show no trace of what scripts did to them in an earlier
 * play. One test lets random scripts change, hide, destroy and nest effects, and then compares a
 * written picture of every template with the picture taken at the start. The others play one
 * effect twice and look at a single part, or follow one awkward case such as an item taken out or
 * a fade cut short. In all of them the order is play, change, stop, play again.
 */
#include "engine/ui/CanvasRenderer.h"
#include "tests/app/effects/EffectsFixture.h"

namespace {

// Scripts do to their effects what they like, in any order; then each template must play as it did at first.
using namespace OmbraEngine;
// The constructor loads five effects and the Lua functions that misuse and describe them. The
// tests of single parts add effects of their own.
class AsNewTest : public EffectsFixture {
protected:
    // These assets are shared by most of the effects. The skin sets no values of its own, so its
    // _Dissolve of 0.1 and its white colour come from the shader, and a value left behind by a
    // script stands out. The clip moves the child "tip" from 0 to 9 in x.
    AsNewTest() {
        const std::string looks = R"(<asset class="Material" as="skin" name="skin" shader="plain"/>
            <asset class="Shader" as="plain" name="Plain"><properties><item name="_Dissolve" number="0.1"/>
              <item name="_Color" color="1 1 1 1"/></properties></asset>
            <asset class="AnimationClip" as="slide" name="slide"><curves>
              <item path="tip" type="Transform" property="localPosition.x"><curve><keys><item/><item time="1" value="9"/></keys></curve></item>
            </curves></asset>)";
        // Much of this template differs from a fresh node on purpose: one renderer is disabled,
        // and one child is inactive and on layer 4. A reset that simply switched everything on or
        // put all nodes on one layer would be caught.
        addEffect("blast",
                  R"(<component class="FxLOD"><allKeySceneNodes><item value="key"/></allKeySceneNodes>
              <priorities><item value="3"/></priorities></component>
            <component class="MeshRenderer" sharedMaterial="skin"/><component class="AudioSource"/>
            <component class="OmbraAssist.AnimationEventTrigger"/>
            <child name="off"><component class="SpriteRenderer" enabled="0"/></child>
            <child name="key" as="key" active="0" layer="4"><component class="SimpleTrail"/></child>
            <child name="tip"><component class="TrailRenderer" startWidth="0.4"/></child>)",
                  looks);
        // The machine rests until `go` is set and then plays the clip that moves the tip, so a
        // trigger left over from an earlier play changes both the state and the position.
        addEffect(
            "machine", R"(<component class="Animator" controller="states"/><child name="tip"/>)",
            looks +
                R"(<asset class="AnimatorController" as="states"><parameters><item name="go" kind="9"/></parameters>
              <layers><item name="Base"><states><item name="rest"><transitions><item destination="fly">
                <conditions><item parameter="go"/></conditions></item></transitions></item><item name="fly" clip="slide"/></states></item></layers></asset>)");
        // The parameter `on` is off in the template. A script turns it on, and the picture reads
        // it back together with the speed.
        addEffect("lit", R"(<component class="Animation"><clips><item value="slide"/></clips></component>
            <component class="LitAnimator"><parameters><item name="on" type="4"/></parameters><layers><item name="Base"><stateMachine>
              <states><item name="Idle" clip="slide"/></states><defaultState name="Idle" clip="slide"/></stateMachine></item></layers></component>
            <child name="tip"/>)",
                  looks);
        addEffect("line", R"(<component class="LineMesh" m_material="skin"/>)", looks);
        addEffect("button", R"(<component class="Image"/><component class="Button"/>)");
        // life() plays 3 to 12 effects and does 1 to 4 random things to each, checking before
        // every one that the player and its effect still exist, since the thing before may have
        // destroyed or stopped them. looks() plays each template twice, so two copies must be
        // right at once, and returns a function that writes the picture later, when frames have
        // passed. That function also fires the animation trigger: a listener left from an earlier
        // life would raise the count of `heard`, which stands at the end of the picture.
        run(R"(
            function isOn(parameter) return ReflectionUtils.GetValueInfo(parameter:GetType(), 'defaultBool'):GetValue(parameter) end
            names = {'blast', 'machine', 'lit', 'line', 'button'}
            local random = math.random
            local function pick(list) return list[random(math.max(#list, 1))] end
            local function sprite(f) return pick(f:GetComponentsInChildren('Renderer', true)) end

            local heard -- by listeners of effects that play no more
            local acts = {
                function(p, f) GameUtil.SetMaterialsFloat(f, '_Dissolve', 0.7) end,
                function(p, f) GameUtil.SetMaterialsColor(p.sceneNode, '_Color', Color.Color(1, 0, 0, 1)) end,
                function(p, f) GameUtil.SetRendererLayer(p.sceneNode, 9) end,
                function(p, f) GameUtil.ShouldNotPlaySoundInChildren(p.sceneNode, true) end,
                function(p, f) local r = sprite(f) if r then r.enabled, r.sortingOrder = not r.enabled, 7 end end,
                function(p, f) local c = f.transform:Find('tip') if c then c.localPosition, c.sceneNode.name = v3(5, 5, 5), 'tip' end end,
                function(p, f) f:SetActive(false) f.tag, p.sceneNode.tag = 'Player', 'Player' end,
                function(p, f) pick{f, p.sceneNode}:AddComponent(pick{'Follow', 'Light', 'MeshRenderer'}) end,
                function(p, f) local c = f.transform:Find('tip') if c then c.sceneNode:Destroy() end end,
                function(p, f) SceneNode.Destroy(pick{f, p.sceneNode}, random(3) / 10) end,
                function(p, f) p.FxScale = random(3) end,
                function(p, f) local a = f:GetComponent('Animator') if a then a:SetTrigger('go') a.speed = 2 end end,
                function(p, f) local a = f:GetComponent('LitAnimator') if a then a:SetBool('on', true) a.speed = 3 end end,
                function(p, f) local b = f:GetComponent('Button') if b then b.interactable = false f:GetComponent('Image').color = Color.Color(1, 0, 0, 1) end end,
                function(p, f)
                    local l = f:GetComponent('LineMesh')
                    if l then l:SetBezierPointList{v3(), v3(0, 0, 1), v3(0, 0, 2), v3(0, 0, 3)} l:RepaintMesh() end
                end,
                function(p, f)
                    local t = f:GetComponent('OmbraAssist.AnimationEventTrigger')
                    if t then t:AddOmbraEventListener(t.onTrigger, function() heard = heard + 1 end) end
                end,
                function(p, f) -- hangs on another one, also when that has ended
                    local other = pick(playing)
                    if not isGone(other) and other.mFx and not other.mFx.transform:IsChildOf(p.sceneNode.transform) then
                        p.sceneNode:SetParent(other.mFx, false)
                    end
                end,
                function(p, f) GameUtil.PlayFx(path(pick(names)), f, v3(), Quaternion.identity, random(4) / 10, 0, -1, 0) end,
                function(p, f) p:Stop() end,
            }
            function life()
                playing, heard = {}, 0
                for _ = 1, random(3, 12) do
                    pool().RenderHide = random(5) == 1
                    local p = play(pick(names), random(4) == 1 and 0.2 or -1, random(-2, 2))
                    playing[#playing + 1] = p
                    for _ = 1, random(4) do
                        if not isGone(p) and p.mFx then pick(acts)(p, p.mFx) end
                    end
                end
                pool().RenderHide = false
            end
            function finish()
                for _, list in ipairs{pool():GetFxList(), pool():GetStableFxList()} do
                    for _, p in ipairs(list) do if not isGone(p) then p:Stop() end end
                end
            end

            local function look(out, node, depth)
                local function say(...) for _, v in ipairs{...} do out[#out + 1] = type(v) == 'number' and round(v) or tostring(v) end end
                local t = node.transform
                say('\n' .. depth .. (node.name or ''), node.activeSelf, node.layer, node.tag, text(t.localPosition, t.localScale))
                for _, c in ipairs(node:GetComponents('Component')) do
                    say(c:ToString():match '%((.*)%)')
                    local ok, enabled = pcall(function() return c.enabled end)
                    if ok then say(enabled) end
                end
                local r = node:GetComponent('Renderer')
                if r then
                    local m = r.sharedMaterial
                    say(r.sortingOrder, m and m.name, m and m:HasProperty('_Dissolve') and m:GetFloat('_Dissolve'), m and m:HasProperty('_Color') and m:GetColor('_Color').g)
                end
                local source, lit, image = node:GetComponent('AudioSource'), node:GetComponent('LitAnimator'), node:GetComponent('Image')
                if source then say(source.volume, source.mute) end
                if lit then say(lit.speed, isOn(lit.parameters[1])) end
                if image then say(image.color.g, node:GetComponent('Button').interactable, node:GetComponent('Button').targetGraphic == image) end
                for i = 0, t.childCount - 1 do look(out, t:GetChild(i).sceneNode, depth .. ' ') end
            end
            function looks()
                local out, players = {}, {}
                for _, name in ipairs(names) do
                    for i = 1, 2 do players[#players + 1] = play(name) end
                end
                return function()
                    for _, p in ipairs(players) do
                        local t = p.mFx:GetComponent('OmbraAssist.AnimationEventTrigger')
                        if t then t:Execute('') end
                        look(out, p.sceneNode, '')
                        p:Stop()
                    end
                    return table.concat(out, ' ') .. '\nheard ' .. (heard or 0)
                end
            end)");
        // They are loaded ahead, so that a play has its effect at once and the scripts find
        // something to act on.
        for (const char* name : {"blast", "machine", "lit", "line", "button"}) warmUp(name);
    }
    // Takes the picture in two calls because the frames between them have to be run from here. The
    // players are stopped again as they are described, so the next picture draws on the same pool.
    std::string looks() {
        EXPECT_EQ(run("ended = looks()"), "");
        frames(3);
        return run("return ended()");
    }
};

// The rule under test is that the picture never changes, whatever came before it.
TEST_F(AsNewTest, AfterAnyLifeEachEffectLooksAsAtFirst) {
    const std::string first = looks();
    // Guards against a picture without any effects in it, which would match itself every time.
    EXPECT_NE(first.find("TrailRenderer"), std::string::npos) << first;
    // A second picture before any life shows that taking one leaves no traces itself, so a later
    // difference must come from the scripts.
    ASSERT_EQ(looks(), first);
    // The seed fixes every random choice of a life, so a failure can be played again from the
    // number in the message.
    for (int seed = 1; seed <= 200; ++seed) {
        ASSERT_EQ(run(fmt::format("math.randomseed({}) life()", seed)), "") << "seed " << seed;
        // Between 0 and 3 frames pass, so some effects are stopped before they have run at all and
        // others in the middle of a fade, a trail or a delayed destruction.
        frames(seed % 4);
        ASSERT_EQ(run("finish()"), "") << "seed " << seed;
        // Every third seed goes straight on to the next picture, which asks for effects that were
        // stopped in the same frame. The others leave four frames for what is still pending.
        frames(seed % 3 == 0 ? 0 : 4);
        ASSERT_EQ(looks(), first) << "seed " << seed;
    }
}

// Each is told something in its first play, and must be found again as it was before.
TEST_F(AsNewTest, NoPartRemembersItsLastPlay) {
    // `before` is Lua that returns what the part shows and may also change it, as long as it reads
    // first what it returns. `change` may be empty if that, or merely playing, is enough.
    struct Case {
        const char *parts, *before, *change; // what it shows, and what a script does to it then
    };
    // Each row is a part that keeps something outside its stored fields, such as the last sprite
    // name, an angle or a copied child. The answers are compared with each other and not with a
    // fixed value, so a row must return something that would differ if the part still remembered
    // its last play.
    const Case cases[]{
        {"<component class='Image'/><component class='ImageSpriteSelector'><Sprites><item name='x' "
         "sprite='s'/></Sprites></component>",
         "f:GetComponent('ImageSpriteSelector').spriteName = 'x' return f:GetComponent('Image').sprite ~= "
         "nil",
         ""},
        {"<component class='Image'/><child name='c'><component class='Image' sprite='s'/></child>",
         "return f:GetComponent('Image').overrideSprite == nil",
         "f:GetComponent('Image').overrideSprite = f.transform:Find('c'):GetComponent('Image').sprite"},
        {"<component class='Animator' controller='states'/><component class='AnimatorStateRecover'/>",
         "return f:GetComponent('Animator'):GetCurrentAnimatorStateInfo(0):IsName('rest')",
         "f:GetComponent('Animator'):Play_2('fly')"},
        {"<component class='UIAnimator'/><component class='LitAnimator'><parameters>"
         "<item name='Open' type='9'/></parameters></component>",
         "return isOn(f:GetComponent('LitAnimator').parameters[1])", ""},
        {"<component class='ScreenOrientationSelector'><portraitElements><item value='c'/></portraitElements>"
         "</component><child as='c' name='c'/>",
         "return f.transform:Find('c').sceneNode.activeSelf", ""},
        {"<component class='FadeText' m_originText='part' m_endRatio='0.5'/>",
         "return f:GetComponent('Text').text", ""},
        {"<component class='SceneNodeCloner' m_itemCount='2' Template='t'/><child as='t' name='t'/>",
         "return f.transform.childCount", ""},
        {"<component class='AnimationSoundHandler'/>",
         "f:GetComponent('AnimationSoundHandler'):OnAnimationSound('step') return notes()",
         "f:GetComponent('AnimationSoundHandler'):SetHandler(note'heard')"},
        {"<component class='KZSubObjectMove'/>", "return f.localPosition.x",
         "f:GetComponent('KZSubObjectMove'):OnMove(v3(9, 0, 0), 0, 0, 100, 9, 0)"},
        {"<component class='ParameterizedCameraShake'/>", "return f.localPosition.x",
         "f:GetComponent('ParameterizedCameraShake'):StartLinearShake(1, 0, v3(1, 0, 0), v3())"},
        // The last value is 0 for one that has lost its animator.
        {"<component class='Animator'/><component class='AvatarControl.AnimatorMovementEnhance'/>",
         "local e = f:GetComponent('AvatarControl.AnimatorMovementEnhance') local wasOn = e.FunctionEnabled "
         "e:Enable() f.transform.localEulerAngles = v3(0, 30, 0) return wasOn, round(e:GetCurrentAngle())",
         ""},
        {"<component class='LookAndTransform' m_baseObj='c' m_lookAtObj='c'><m_onLookAtInvalidate>"
         "<m_PersistentCalls><m_Calls><item m_Target='glow' m_MethodName='Play'/></m_Calls>"
         "</m_PersistentCalls></m_onLookAtInvalidate></component><child as='c' name='c' active='0'/>"
         "<component class='OmbraAssist.PlayGfx' as='glow' m_GfxPath='fx/part0.ombext'/>",
         "return f:GetComponent('OmbraAssist.PlayGfx'):isPlaying()",
         "f.transform:Find('c').sceneNode:SetActive(true)"},
        {"<component class='OmbraAssist.HangPointList'><m_hangPoints><item name='hand' hangObj='c'/>"
         "</m_hangPoints></component><child as='c' name='c'/>",
         "local hand = f:GetComponent('OmbraAssist.HangPointList'):FindHangPoint('hand') local x = "
         "hand.offset.x "
         "hand.offset = v3(5, 0, 0) return x, hand.hangObj == f.transform:Find('c').sceneNode",
         ""},
    };
    // The effects are numbered from 0, and a row above plays fx/part0.ombext, so the numbering
    // must go on starting there.
    for (int i = 0; const auto& [parts, before, change] : cases) {
        const std::string name = fmt::format("part{}", i++);
        addEffect(name, parts, R"(<asset class="Sprite" as="s"/><asset class="AnimatorController" as="states">
            <layers><item name="Base"><states><item name="rest"/><item name="fly"/></states></item></layers></asset>)");
        // Both functions are global and defined anew for each row, so they always belong to the
        // effect that is played next.
        run(fmt::format("function show(f) {} end function change(f) {} end", before, change));
        std::string shown[2];
        // The same steps are run twice with the same effect. The first answer comes from a fresh
        // copy and the second from one that has been shown, changed and stopped.
        for (std::string& each : shown) {
            run("p = play('" + name + "')");
            // These effects are not loaded ahead, so the first play has to wait for its load
            // before there is anything to show.
            finishLoads();
            frames(1);
            each = run("return show(p.mFx)");
            run("change(p.mFx)");
            // A frame passes before the stop, so that the change has taken hold and is not just a
            // value waiting to be used.
            frames(1);
            run("p:Stop()");
        }
        EXPECT_EQ(shown[0], shown[1]) << parts;
    }
}

// The script owns an item from the moment it takes it out of the effect. The pool must neither
// destroy it with the stop nor pull it back for the next play.
TEST_F(AsNewTest, AnItemThatAScriptHasTakenOutStaysWithIt) {
    addEffect("coins",
              "<component class='SceneNodeCloner' m_itemCount='3' Template='t'/><child as='t' name='t'/>");
    warmUp("coins");
    // The second round finds a copy that has already lost and replaced an item once.
    for (int i = 0; i < 2; ++i) {
        run("p = play('coins')");
        frames(1);
        // Taking out, stopping and playing happen in one script with no frame in between, so the
        // item has to be given up at the stop itself.
        check(
            {{"coin = p.mFx:GetComponent('SceneNodeCloner'):GetItem(1) coin.transform.parent = nil p:Stop() "
              "p = play('coins') return coin.isnil",
              "false"}});
        frames(1);
        // Four children are the template and its three items: the gap has been filled with a new
        // item, while the old one still exists.
        check({{"local shown = p.mFx.transform.childCount p:Stop() return shown, coin.isnil", "4, false"}});
    }
}

// A component on an inactive node does not wake, so this copy goes back to the pool without ever
// having been set up. The next play must not take it for one that is ready.
TEST_F(AsNewTest, OneThatHasOnlyPlayedHiddenWakesInItsNextPlay) {
    addEffect("tint", "<component class='MaterialFxPlayer'/>");
    warmUp("tint");
    // `other` goes on playing and keeps its copy, so the hidden play gets a different one. The
    // player is hung on the inactive node before Play, which means that its effect is never active
    // during that play.
    run("other = play('tint') asleep = node('asleep') asleep:SetActive(false) p = request('tint') "
        "p.transform.parent = asleep.transform p:Play(-1)");
    frames(1);
    // The template has no Animation of its own, so finding one shows that the MaterialFxPlayer has
    // woken and added it.
    EXPECT_EQ(run("p:Stop() p = play('tint') return p.mFx:GetComponent('Animation') ~= nil"), "true");
}

// A fade belongs to the play in which it was begun, even if the next play gets the same image.
TEST_F(AsNewTest, APictureThatFadesOutFadesNoOther) {
    addEffect("picture", "<component class='CanvasRenderer'/><component class='Image'/>");
    warmUp("picture");
    // The fade to nothing takes half a second and is cut off after a single frame, so most of it
    // is still to come when the picture stops.
    run("p = play('picture') p.mFx:GetComponent('Image'):CrossFadeAlpha(0, 0.5, false)");
    frames(1);
    run("p:Stop() p = play('picture')");
    // Enough frames for a fade that had been carried over to become visible in the new play.
    frames(6);
    // The alpha is read from the CanvasRenderer, because a cross-fade works there and leaves the
    // colour of the Image as it is.
    EXPECT_EQ(SceneNode::Find("picture")->GetComponent<CanvasRenderer>()->color.a, 1);
}

} // namespace
