/*
 * Checks the texts and plates that float over characters on the HUD. Texts are entries on a board
 * node, taken from a shared pool and placed below the HUD root, while HUDFollowTarget keeps a
 * canvas at the screen position of its target. The Lua helpers find boards and labels by child
 * index and compare screen positions, so the order of creation matters to the tests. They play
 * frames between a change and its check, and cover the entries' ages, hidden or changed canvases,
 * and missing cameras, canvases and targets.
 */
#include "tests/app/hud/ScreenGame.h"
#include "ui/hud/HUDFollowTarget.h"
#include "ui/hud/HUDText2.h"
#include "ui/text/Text.h"

using namespace OmbraEngine;

namespace {

class OverHeadsTest : public ScreenGame {
protected:
    // A text lives for 1.05 seconds unless a test sets liftTime. covers() looks at the element
    // through its canvas's camera and at the point through the eye, and allows a tenth of a pixel.
    // Hidden elements stay active and are moved to x = -100000, which isHidden() tests.
    OverHeadsTest() {
        EXPECT_EQ(run(R"lua(
            Pate, Follow = KZPateTextComponent, HUDFollowTarget
            Pate.set_gameCamera(eye) Pate.set_hudRoot(root.transform) Follow.set_gameCamera(eye)
            hero, other = node('hero'):AddComponent('KZPateTextComponent'), node('other', 1):AddComponent('KZPateTextComponent')
            function say(who, text, settings)
                local item = HUDTextItem.HUDTextItem()
                item.text, item.liftTime = text, 1.05
                for key, value in pairs(settings or {}) do item[key] = value end
                who:SetHudTextString2(item)
            end
            function board(index) return Pate.get_hudRoot():GetChild(index or 0) end
            function label(index) return board():GetChild(index) end
            function heights()
                local all = {}
                for i = 1, board().childCount do all[i] = rounded(label(i - 1).localPosition.y) end
                return unpack(all)
            end
            function isHidden(element) return element.transform.localPosition.x == -100000 end
            function covers(element, camera, point) -- on the screen
                local a, b = camera:WorldToScreenPoint(element.transform.position), eye:WorldToScreenPoint(point)
                return math.abs(a.x - b.x) + math.abs(a.y - b.y) < 0.1
            end
            function plate(canvas, target)
                local follower = with(add('Canvas', canvas), 'HUDFollowTarget')
                follower.target = target and target.transform
                return follower
            end
            function looks(follower)
                return rounded(follower.transform.localScale.x), follower:GetComponent('Canvas').sortingOrder
            end)lua"),
                  "");
    }
};

TEST_F(OverHeadsTest, TextsRiseFallStackAndExpire) {
    // Five frames make half a second: the thrown text moves 10 units a second and reaches x = 5,
    // while its z speed of 7 has no effect.
    runAndPlay(R"(say(hero, 'thrown', {moveSpeed = v3(10, 100, 7), useGravity = true, liftTime = 2})
                  say(hero, 'oldest', {canOverlapped = false})
                  say(hero, 'middle', {canOverlapped = false, fontSize = 15})
                  say(hero, 'loose', {offset = v3(0, 5), useShadow = true})
                  say(hero, 'newest', {canOverlapped = false, fontSize = 17}))",
               5);
    // Texts that may not overlap are stacked with the newest at the bottom. The heights fit one
    // and a half times the font size: 17 lifts the middle one by 25.5, and 15 lifts the oldest by
    // 22.5 more, to 48. The thrown one is at 25 instead of 50 because gravity pulls it back.
    check(
        {{"return heights()", "25, 48, 26, 5, 0"},
         {"local at = label(0).localPosition return rounded(at.x, at.z, label(0).localScale.x)", "5, 0, 1"}});
    const auto alpha = [&](const char* name) {
        return SceneNode::Find(name)->GetComponent<CanvasRenderer>()->color.a;
    };
    run("label(1).name = 'oldest'");
    EXPECT_NEAR(alpha("oldest"), 1, 1e-4);

    // Switching the board off and on must not start the texts anew; the oldest goes on fading from
    // its age.
    runAndPlay("board().sceneNode:SetActive(false) board().sceneNode:SetActive(true)", 3);
    EXPECT_NEAR(alpha("oldest"), 0.352, 1e-3);
    // While a text fades, its shadow is already off.
    check({{"return label(3):GetComponent('Text').enabled, label(3):GetComponent('Shadow').enabled",
            "true, false"}});

    frames(4); // the last to be freed was the oldest
    runAndPlay("say(hero, 'again')");
    // The new text takes the freed label, so there are still five. The thrown one is 1.3 seconds
    // old by now; 100 t - 100 t² gives its 25 at 0.5 seconds and its -39 here. A new text starts
    // small and grows.
    check({{"return board().childCount, label(1):GetComponent('Text').text, (heights())", "5, again, -39"},
           {"return rounded(label(1).localScale.x)", "0.42"}});
    // Labels destroyed from outside, one of them in use, must not break the next text.
    runAndPlay("destroy(label(0).sceneNode) destroy(label(1).sceneNode) say(hero, 'mended')", 2);
    EXPECT_EQ(log, emptyLog);
}

TEST_F(OverHeadsTest, WhatIsSaidWhileTheHudIsHiddenShowsWithItAndRunsOutInTime) {
    // One owner is inactive itself, the other is active below a hidden root; in neither case may
    // old texts pile up.
    run(R"(asleep = node('asleep'):AddComponent('KZPateTextComponent')
           asleep.sceneNode:SetActive(false)
           root.sceneNode:SetActive(false))");
    // 15 frames last 1.5 seconds, longer than a text lives, so each round can use the labels of
    // the last one.
    for (int i = 0; i < 4; ++i)
        runAndPlay("for _, who in ipairs{other, asleep} do say(who, 'a') say(who, 'b') end", 15);
    // Two boards with two labels each, as after the first round.
    check({{R"(local labels = 0
               for i = 1, root.transform.childCount do labels = labels + board(i - 1).childCount end
               return root.transform.childCount, labels)",
            "2, 4"}});

    // The text ages for three frames unseen, so it is at full size as soon as the root is shown,
    // not just starting to grow.
    runAndPlay("say(hero, '+100 gold', {useShadow = true})", 3);
    runAndPlay("root.sceneNode:SetActive(true)");
    check({{R"(for _, text in ipairs(root.sceneNode:GetComponentsInChildren('Text')) do
                   if text.text == '+100 gold' then
                       return text.enabled, rounded(text.transform.localScale.x),
                              text:GetComponent('Shadow').enabled, covers(text, ui, v3(0, 2))
                   end
               end)",
            "true, 1, true, true"}});
    EXPECT_EQ(log, emptyLog);
}

TEST_F(OverHeadsTest, TextsFollowAWalkingCharacterOnEveryKindOfCanvas) {
    // The board's position has to be worked out for the camera of its canvas, be it the GUI's, the
    // eye itself or one that looks from elsewhere.
    for (const auto& [camera, scale] :
         {std::pair{"ui", "1"}, {"eye", "2"}, {"node('side', 50, 9):AddComponent('Camera')", "2"}}) {
        SCOPED_TRACE(camera);
        run(std::string("camera = ") + camera + R"(
            Pate.set_hudRoot(canvasOf(camera).transform) hero.enabled = false hero.enabled = true say(hero, 'a'))");
        for (const std::string x : {"-3", "4"}) {
            runAndPlay("hero.transform.position = v3(" + x + ")");
            EXPECT_EQ(run("return covers(board(), camera, v3(" + x + ", 2)), rounded(board().localScale.x)"),
                      std::string("true, ") + scale);
        }
    }
    // While held, the board stays over x = 4 although the character has gone to 1.
    runAndPlay("hero:HoldOnCurPos() hero.transform.position = v3(1)");
    check({{"return covers(board(), camera, v3(4, 2))", "true"}});
    // A new text ends the hold, and the board follows again.
    runAndPlay("say(hero, 'b') hero.transform.position = v3(0, 0, -15)");
    check({{"return covers(board(), camera, v3(0, 1.5, -15))", "true"}}); // lower, so near the camera
    // First far to the side of the view, then behind the camera.
    for (const std::string place : {"30", "0, 0, -40"}) {
        runAndPlay("hero.transform.position = v3(" + place + ")");
        check({{"return isHidden(board())", "true"}});
    }
    EXPECT_EQ(log, emptyLog);
}

TEST_F(OverHeadsTest, CharactersShareAPoolOfNodes) {
    // With a liftTime of 0 the text ends at once, and its board is free for the next character.
    runAndPlay("say(hero, 'a', {liftTime = 0}) first = board()");
    runAndPlay("say(other, 'b')");
    check({{"return root.transform.childCount, board() == first, covers(first, ui, v3(1, 2))",
            "1, true, true"}});

    // The player's own keeps its node, and its canvas neither stays for the next one nor goes from under him.
    runAndPlay(R"(other.enabled = false other.enabled = true
                  Pate.set_hostSortingOrder(7) hero.isHost = true say(hero, 'c', {liftTime = 0}))",
               2);
    // The host's board gets a canvas for its sorting order. It must be gone once the board is
    // given back, or the next character would inherit it.
    check({{"return board():GetComponent('Canvas').sortingOrder", "7"},
           {"hero.enabled = false return board():GetComponent('Canvas')", "nil"}});
    // The order is set to 0 after the text, and the canvas that is already there keeps 7.
    runAndPlay("hero.enabled = true say(hero, 'd') Pate.set_hostSortingOrder(0)", 2);
    // The asleep character's board goes back to the pool when it is destroyed, so 'f' needs no
    // third node. In the last step one of the two nodes is destroyed from outside and the root is
    // changed: the old root ends up empty, and the new one holds a single board.
    check({{"return root.transform.childCount, board():GetComponent('Canvas').sortingOrder", "1, 7"},
           // A clone has nothing to give back, and one that was never active has.
           {"destroy(hero.sceneNode:Instantiate()) return isHidden(board())", "false"},
           {R"(local asleep = node('asleep') asleep:SetActive(false)
               say(asleep:AddComponent('KZPateTextComponent'), 'e') destroy(asleep) say(other, 'f')
               return root.transform.childCount)",
            "2"},
           {R"(other.enabled, hero.enabled = false, false
               destroy(board(0).sceneNode) Pate.set_hudRoot(canvasOf(ui).transform) say(other, 'g')
               return root.transform.childCount, Pate.get_hudRoot().childCount)",
            "0, 1"}});
    EXPECT_EQ(log, emptyLog);
}

TEST_F(OverHeadsTest, TextsAndPlatesChangeTheirCanvas) {
    // The follower's first target is replaced before a frame is played, so only the second may
    // count.
    runAndPlay(R"(hero.isHost = true say(hero, 'a') say(other, 'b', {liftTime = 9})
                  old, new = canvasOf(ui), canvasOf(eye)
                  target, follower = node('target', 1, 2), plate(old, node('lost'))
                  follower.target = target.transform)",
               2);
    // The old root is hidden before the change, so the move has to work without any help from an
    // active canvas.
    runAndPlay(R"(root.sceneNode:SetActive(false) Pate.set_hudRoot(new.transform)
                  say(hero, 'c') say(other, 'd') follower.transform:SetParent(new.transform, false))",
               2);
    // The three children are two boards and the plate. 'b' would have lasted 9 seconds, yet 'd'
    // stands in the first label, so texts do not come along to a new root.
    check({{"return new.transform.childCount, label(0):GetComponent('Text').text, "
            "board(1):GetChild(0):GetComponent('Text').text",
            "3, c, d"},
           {"return covers(board(0), eye, v3(0, 2)), covers(follower, eye, target.position)", "true, true"}});

    // The old root may also stand below the new one.
    runAndPlay("inner = add('Canvas', new) Pate.set_hudRoot(inner.transform) say(other, 'e')");
    // Hidden and standing below the new root, the old one must still give up its board.
    run("inner.sceneNode:SetActive(false) Pate.set_hudRoot(new.transform) say(other, 'f')");
    check({{"return inner.transform.childCount", "0"}});
}

TEST_F(OverHeadsTest, WhatLacksACameraOrACanvasIsHiddenWithOneLine) {
    runAndPlay("say(hero, 'a') say(other, 'b') a, b = plate(root, hero), plate(root, other)");
    // Three frames with four elements that lack a camera leave two lines: one for the texts and
    // one for the plates.
    runAndPlay("Pate.set_gameCamera(nil) Follow.set_gameCamera(nil)", 3);
    check({{"return isHidden(board(0)), isHidden(board(1)), isHidden(a), isHidden(b)",
            "true, true, true, true"}});
    EXPECT_EQ(log.size(), 2u);

    log.clear();
    // One plate's canvas has no camera, and the other plate has no canvas above it.
    runAndPlay(R"(Pate.set_gameCamera(eye) Follow.set_gameCamera(eye)
                  blind, lost = plate(canvasOf(nil), hero), plate(nil, hero))",
               3);
    check({{"return isHidden(a), isHidden(blind)", "false, true"},
           {"Pate.set_hudRoot(nil) say(hero, 'c')", "hudRoot", error},
           {"Pate.set_hudRoot(root.transform) hero:SetHudTextString2(nil)", "NullReference", error}});
    // The two lines come from the plates; the errors from the script calls go to the caller and
    // not to the log.
    EXPECT_EQ(log.size(), 2u);
}

TEST_F(OverHeadsTest, FollowersStandOnTheirOwnCanvasesAndAreSizedAndSortedByDepth) {
    // The GUI camera is moved far away, since a plate's place must depend on its own canvas and
    // not on where that stands in the world. The nested plate's canvas lies inside another one.
    runAndPlay(R"(target = node('target', 1, 3, -8)
                  ui.transform.position = v3(500, -300, 40)
                  side = node('side', 50, 9):AddComponent('Camera')
                  flat, own, far = plate(root, target), plate(canvasOf(eye), target), plate(canvasOf(side), target)
                  nested = plate(add('Canvas', canvasOf(eye)), target))",
               2);
    check({{"local at = target.position return covers(flat, ui, at), covers(own, eye, at), covers(far, side, "
            "at), covers(nested, eye, at)",
            "true, true, true, true"},
           {"return looks(flat)", "0.5, 30800"},
           {"return looks(own)", "0.6, 30800"}});
    // The sizes fit 6 divided by the depth, held between 0.1 and 10: z = -8 is 12 deep and gives
    // 0.5, z = -14 is 6 deep and gives 1. The order is 32000 less 100 per unit of depth, and at
    // least 2. In the two hidden cases the plate keeps its last size and order.
    for (const auto& [place, expected] : {std::pair{"0, 2, -19.5", "false, 10, 31950"},
                                          {"0, 2, 380", "false, 0.1, 2"},
                                          {"7, 2, -14", "false, 1, 31400"}, // just beside the view
                                          {"8, 2, -14", "true, 1, 31400"},
                                          {"0, 2, -30", "true, 1, 31400"}}) {
        runAndPlay(std::string("target.position = v3(") + place + ")");
        EXPECT_EQ(run("return isHidden(flat), looks(flat)"), expected) << place;
    }
    // 32000 - 320.4 is 31679.6, which is rounded and not cut off.
    EXPECT_EQ(HUDFollowTarget::DepthToSortingOrder(3.204f), 31680);
    // An infinite depth must end at the lower limit instead of being turned into an integer.
    EXPECT_EQ(HUDFollowTarget::DepthToSortingOrder(INFINITY), 2);
    EXPECT_EQ(log, emptyLog);
}

TEST_F(OverHeadsTest, AFollowerWithoutATargetSaysSoOnce) {
    runAndPlay("never, dropped, left = plate(root), plate(root, hero), plate(root, other)");
    // A target that comes too late does not switch the first plate on again. The second loses its
    // target by assignment, the third because the target is destroyed.
    runAndPlay("never.target = hero.transform dropped.target = nil destroy(other.sceneNode)", 3);
    // Taking the target away hides a plate by position, while a destroyed target deactivates its
    // node. With deactivateWhenInvisible off, an invisible plate is moved away too and stays
    // active.
    check({{"return never.enabled, isHidden(dropped), dropped.visible, left.sceneNode.activeSelf",
            "false, false, true, false"},
           {R"(Follow.set_deactivateWhenInvisible(false) dropped.visible = false
               return dropped.sceneNode.activeSelf, dropped.enabled, isHidden(dropped))",
            "true, false, true"}});
    // The plate whose target was set to nil adds no line.
    EXPECT_EQ(log, (std::vector<std::string>{"Expected to have 'target' set to a valid transform",
                                             "HUDFollowTarget target destroyed"}));
}

TEST_F(OverHeadsTest, AnEntryTellsOnceThatItHasDisappeared) {
    HUDText2* texts = SceneNode::Create()->AddComponent<HUDText2>();
    HUDTextItem item;
    item.offset = {1, 2, 3}, item.liftTime = 0.15f;
    std::vector<Vector3> told;
    // The callback belongs to this one entry, not to the item, so the entry added from the item
    // again expires without a word. Clearing and adding inside the callback changes the list while
    // an entry is being removed from it.
    texts->Create(item).onDisappear = [&](Vector3 place) {
        told.push_back(place);
        texts->Clear();
        texts->Add(item);
    };
    // Six frames are 0.6 seconds, enough for the entry and its successor to live their 0.15
    // seconds each.
    frames(6);
    EXPECT_EQ(told, (std::vector<Vector3>{{1, 2, 3}}));
    EXPECT_FALSE(texts->isVisible());

    // An entry added while the component is disabled must not make it visible.
    texts->setEnabled(false);
    texts->Add(item);
    EXPECT_FALSE(texts->isVisible());
}

} // namespace
