/*
 * These tests run scripts against the bound scene engine: nodes and their transforms, components,
 * scenes, events, waiting, arrays, time and files. A component defined here, without a binding
 * table of its own, stands for host classes that scripts know only through a base. C++ often sets
 * up objects, hands them to Lua as globals and steps the engine, since loading, unloading and
 * delayed destruction take effect in a step. Nodes and globals last through a whole test, so later
 * scripts build on what earlier ones left.
 */
#include "bindings/engine/module.h"
#include "engine/SceneNode.h"
#include "engine/TextAsset.h"
#include "host/lua/LuaOmbraEventHandler.h"
#include "host/tasks/WaitHandle.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"
#include "util/object/Array.h"

#include <filesystem>
#include <fstream>

using namespace LuaInterface;
using namespace OmbraEngine;
using OmbraEngineEx::Events::CustomOmbraEvent;
using OmbraEngineEx::Events::OwnEvent;

namespace {

// A component of the host's own, whose class has no table: scripts know it by its base.
struct Gate : LuaOmbraEventHandler {
    static TypeInfo Type;
    // The override reports the real class, which is why messages name Test.Gate even though
    // scripts look the component up as LuaOmbraEventHandler.
    TypeInfo& type() const override { return Type; }
    OwnEvent<CustomOmbraEvent<Vector3, std::string>> onPass;
    // A plain C++ field that scripts don't see; it serves to show whether cloning copies the
    // component's state.
    int width = 3;
};
// constinit makes the compiler refuse any initialisation at run time, so the description is ready
// before other static objects are built.
constinit TypeInfo Gate::Type{describe<Gate, LuaOmbraEventHandler>("Test.Gate")};

class SceneScriptsTest : public LuaTest<Bindings::engineModule> {
protected:
    // Defines the helpers that the scripts below share. refused calls a function under pcall and
    // returns the first line of the error, which cuts off the traceback, or 'went through' if
    // nothing was raised. That makes a failure an ordinary value that can stand in a list of
    // results.
    void SetUp() override {
        EXPECT_EQ(run(R"(
            function node(name, parent)
                local n = SceneNode.SceneNode(name)
                if parent then n:SetParent(parent) end
                return n
            end
            Object = package.loaded['OmbraEngine.Object']
            System = package.loaded['System.Object']
            function refused(f, ...)
                local ok, message = pcall(f, ...)
                return ok and 'went through' or message:match('^[^\n]*')
            end
        )"),
                  "");
    }
};

// The copy is placed at (1, 0, 0) while the original town stands at (10, 0, 0). The copied lamp,
// two units above its parent, must therefore be at (1, 2, 0). It isn't the original lamp, and the
// branch has three transforms: copy, gate and lamp.
TEST_F(SceneScriptsTest, BuildAndCloneABranch) {
    auto* gate = SceneNode::Create("gate")->AddComponent<Gate>();
    gate->width = 5;
    give("gate", gate->sceneNode());
    EXPECT_EQ(run(R"(
        local town = node('town')
        gate.parent = town
        node('lamp', gate).localPosition = v3(0, 2, 0)
        town.position = v3(10, 0, 0)
        local copy = Object.InstantiateEx(town, v3(1, 0, 0), town.rotation)
        copy.name = 'copy'
        local lamp = copy:FindChildDirect('gate/lamp', false)
        return lamp.position, lamp.root.name, lamp == gate:GetChild(0), #copy:GetComponentsInChildren('Transform')
    )"),
              "Vector3(1, 2, 0), copy, false, 3");
    // 5 was set before cloning, so the default of 3 here would mean that the component had been
    // made anew instead of copied.
    EXPECT_EQ(SceneNode::Find("copy/gate")->GetComponent<Gate>()->width, 5);
}

// The event's vector reaches the listener as three numbers, followed by the string. The first
// listener destroys the node in the middle of the call and can still finish; using the component
// after that is an error, and the second listener is no longer called.
TEST_F(SceneScriptsTest, AComponentDestroysItsNodeInItsOwnCallback) {
    auto* gate = SceneNode::Create("gate")->AddComponent<Gate>();
    give("gate", gate);
    give("onPass", gate->onPass.get());
    run(R"(
        heard = ''
        gate:AddOmbraEventListener(onPass, function(x, y, z, who)
            heard = heard .. x .. y .. z .. who
            Object.DestroyImmediate(gate.sceneNode)
            heard = heard .. refused(function() return gate.sceneNode end)
        end)
        gate:AddOmbraEventListener(onPass, function() heard = heard .. 'never' end)
    )");
    gate->onPass->Invoke({1, 2, 3}, "me");
    // From here on only Lua is asked about the component, because the C++ pointer no longer has an
    // object behind it.
    EXPECT_EQ(run("return heard, gate.isnil"),
              "123meNullReferenceException: the Test.Gate was destroyed, true");
}

// The same function can be added more than once, and each removal takes away one entry, the
// earliest. The listener b is added from a coroutine that has ended before the event fires, so
// calling it can't depend on that coroutine.
TEST_F(SceneScriptsTest, ListenersAreCountedAndMayComeFromACoroutine) {
    auto* gate = SceneNode::Create("gate")->AddComponent<Gate>();
    give("gate", gate);
    give("onPass", gate->onPass.get());
    // Clears heard before firing, so each result shows one firing alone.
    const auto fire = [&] {
        run("heard = ''");
        gate->onPass->Invoke({}, "");
        return run("return heard");
    };
    run(R"(
        function a() heard = heard .. 'a' end
        function b() heard = heard .. 'b' gate:RemoveOmbraEventListener(onPass, a) end
        gate:AddOmbraEventListener(onPass, a, 'ignored')
        coroutine.wrap(function() gate:AddOmbraEventListener(onPass, b) end)()
        gate:AddOmbraEventListener(onPass, a)
        gate:AddOmbraEventListener(onPass, function() error('mine') end)
    )");
    EXPECT_EQ(fire(), "aba"); // b took away only the first a
    EXPECT_TRUE(logged("LuaError: LuaOmbraEventHandler failed to call callback: test:7: mine"));
    // Now b comes before the remaining a and removes it before its turn.
    EXPECT_EQ(fire(), "b");
    // After all listeners of the node are dropped, removing a once more gives false. The refused
    // calls cover a wrong receiver, a wrong event and a wrong callback, each reported in its own
    // way.
    EXPECT_EQ(run(R"(
        gate.sceneNode:RemoveOmbraEventListeners()
        return gate:IsLuaOmbraEventHandler(), gate.transform:IsLuaOmbraEventHandler(),
            gate:RemoveOmbraEventListener(onPass, a), refused(gate.AddOmbraEventListener, gate.transform, onPass, a),
            refused(gate.AddOmbraEventListener, gate, gate, a), refused(gate.AddOmbraEventListener, gate, onPass, 5)
    )"),
              "true, false, false, bad argument #1 to '?' (ILuaOmbraEventHandler expected, got "
              "OmbraEngine.Transform), ArgumentException: LuaOmbraEventHandler got unknown ombraEvent type: "
              "Test.Gate, bad argument #3 to '?' (function expected, got number)");
    EXPECT_EQ(fire(), "");
}

// Assigning parent keeps the world position: a box at 1 under a cart at 5 gets the local position
// -4. SetParent without its flag keeps the local position instead: the box, back at 1 after being
// detached with true, lands at 5 + 1 = 6. Assigning nil to transform.parent then leaves it at 6.
TEST_F(SceneScriptsTest, ParentsChangeWithAndWithoutTheWorldPose) {
    EXPECT_EQ(run(R"(
        local cart, box = node('cart'), node('box')
        cart.position, box.position = v3(5, 0, 0), v3(1, 0, 0)
        box.parent = cart
        local kept = box.localPosition
        box:SetParent(nil, true)
        box:SetParent(cart)
        local followed = box.position
        box.transform.parent = nil
        return kept, followed, box.parent, box.position, refused(cart.SetParent, cart, cart)
    )"),
              "Vector3(-4, 0, 0), Vector3(6, 0, 0), nil, Vector3(6, 0, 0), "
              "InvalidOperationException: a node can't be put below itself");
    // The cart and the box are still there from the script above and come first; the detached
    // children follow top in their old order.
    EXPECT_EQ(run(R"(
        local top = node('top')
        for _, name in ipairs {'a', 'b', 'c'} do node(name, top) end
        top:DetachChildren()
        local names = ''
        for _, root in ipairs(top.scene:GetRootSceneNodes()) do names = names .. root.name .. ' ' end
        return names, top.childCount
    )"),
              "cart box top a b c , 0");
    // The moon is 2 to the right of the pivot at x = 1. A quarter turn about the y axis carries
    // that offset to z = -2, and the moon itself turns by the same 90 degrees. Two decimals hide
    // the rounding of the trigonometry.
    EXPECT_EQ(run(R"(
        local moon = node('moon')
        moon.position = v3(3, 0, 0)
        moon:RotateAround(v3(1, 0, 0), v3(0, 1, 0), 90)
        local place = moon.position
        return ('%.2f %.2f %.2f'):format(place.x, place.z, moon.eulerAngles.y)
    )"),
              "1.00 -2.00 90.00");
}

// An inactive node is skipped by SceneNode.Find and by component searches unless true is passed,
// but FindDirect still returns it. The component's own enabled stays true, since switching off the
// node doesn't change it. Gate can't be asked for by name, as it has no table.
TEST_F(SceneScriptsTest, SearchesPassOverInactivePartsUnlessAsked) {
    SceneNode* top = SceneNode::Create("top");
    SceneNode* hidden = SceneNode::Create("hidden", top->transform());
    hidden->AddComponent<Gate>();
    hidden->SetActive(false);
    give("top", top);
    EXPECT_EQ(
        run(R"(
        local hidden = top:FindDirect('hidden')
        return SceneNode.Find('hidden'), hidden.name, #top:GetComponentsInChildren('LuaOmbraEventHandler'),
            #top:GetComponentsInChildren('LuaOmbraEventHandler', true), top:GetComponentInChildren('ScriptBehaviour'),
            hidden:GetComponent('LuaOmbraEventHandler').enabled, hidden:GetComponent('OmbraEngine.Behaviour').name,
            refused(top.GetComponent, top, 'Gate'), refused(top.GetComponent, top, {})
    )"),
        "nil, hidden, 0, 1, nil, true, hidden, ArgumentException: LuaStringToTypeMapper::RequireTypeByName, "
        "ArgumentException: LuaStringToTypeMapper::RequireTypeByName");
    // The search upwards follows the same rule: below sits under the inactive node, so its handler
    // is found only on request. Once hidden is active, the handler is found without it, and the
    // three transforms are those of below, hidden and top.
    check({
        {"hidden = top:FindDirect('hidden') below = node('below', hidden).transform "
         "return below:GetComponentInParent('LuaOmbraEventHandler'), "
         "#below:GetComponentsInParent('LuaOmbraEventHandler', true)",
         "nil, 1"},
        {"hidden:SetActive(true) return below:GetComponentInParent('LuaOmbraEventHandler').sceneNode == "
         "hidden, "
         "#below.sceneNode:GetComponentsInParent('Transform')",
         "true, 3"},
    });
}

// Destroy cuts the script's userdata at once, but the node lives until the next step. Until then
// it can be found by name, which gives a usable userdata again, and its transform still answers.
TEST_F(SceneScriptsTest, DestroyForgetsTheUserdataAtOnceAndTheNodeLater) {
    EXPECT_EQ(run(R"(
        a, b = node('a'), node('b')
        local place = a.transform
        Object.Destroy(a)
        Object.DestroyEx(b, 0.15)
        return refused(a.get_name, a), SceneNode.Find('a').name, place.name, refused(Object.DestroyEx, place)
    )"),
              "bad argument #1 to '?' (OmbraEngine.Object expected, got invalid userdata), a, a, "
              "bad argument #2 to '?' (number expected, got no value)");
    engine.Step(0.1f);
    // Only 0.1 of the 0.15 seconds given for b have passed; the next step brings the total to 0.2
    // and removes it.
    EXPECT_EQ(run("return SceneNode.Find('a'), SceneNode.Find('b').name"), "nil, b");
    engine.Step(0.1f);
    EXPECT_EQ(run("return SceneNode.Find('b')"), "nil");
}

// The errors carry the line of the calling script, 5, 6 and 7, counted from the empty first line
// of the raw string. In the second failure the child is missing as well as the type name None, and
// the child is what gets reported, so it is looked up first.
TEST_F(SceneScriptsTest, WhatIsRequiredIsThereOrAnErrorAtTheCallersLine) {
    EXPECT_EQ(run(R"(
        local top = node('top')
        local child = node('child', top)
        return top:RequireChild('child') == child, top:RequireChildComponent('child', 'Transform') == child.transform,
            refused(function() top:RequireChild('none') end),
            refused(function() top:RequireChildComponent('none', 'None') end),
            refused(function() top:RequireChildComponent('child', 'LuaOmbraEventHandler') end)
    )"),
              "true, true, test:5: RequireChild failed to find child with path: none, on: top, "
              "test:6: RequireChildComponent failed to find child with path: none, on: top, "
              "test:7: RequireChildComponent failed to get component with type name: LuaOmbraEventHandler, "
              "on: top/child");
}

// The three groups treat nil differently: SceneNode.Find returns nil, the Find methods on a node
// throw for a null argument, and the Require methods demand a string.
TEST_F(SceneScriptsTest, NilIsNoNameOfAnything) {
    // The node made with a nil name is there so that a search for nil or an empty name has
    // something it could match by mistake.
    run("top = node('top') node('child', top) node(nil)");
    check({{"return SceneNode.Find(nil), SceneNode.Find(''), SceneNode.Find('/')", "nil, nil, nil"},
           {"top:FindDirect(nil)", "ArgumentNullException: path", error},
           {"top:FindChildDirect(nil, true)", "ArgumentNullException: path", error},
           {"top:FindChildByPrefix(nil)", "ArgumentNullException: prefix", error},
           {"top:RequireChild(nil)", "string expected, got nil", error},
           {"top:RequireComponent(nil)", "string expected, got nil", error},
           {"top:RequireChildComponent('child', nil)", "string expected, got nil", error},
           {"Directory.GetFiles('.', nil, 0)", "ArgumentNullException: searchPattern", error}});
}

// Covers destroyed objects, wrong types, a property without a setter and numbers out of range, 0/0
// being NaN. After the refused attempt to destroy the transform, the node must still be whole.
TEST_F(SceneScriptsTest, MistakesAreToldWhereTheyAreMade) {
    run("top, gone = node('top'), node('gone') place = gone.transform Object.DestroyImmediate(gone)");
    // In the last row each round hangs a copy of the whole chain below its deepest node, which
    // doubles the depth: 2, 4, 8 and so on up to 512. The tenth round would reach 1024 and is
    // refused, so the loop never gets to 20. The copy's transforms are listed before it is
    // attached, and the last one is its deepest.
    check({{"return gone.position", "ArgumentNullException: go: the node was destroyed", error},
           {"return place.localUp", "ArgumentNullException: self", error},
           {"Object.Destroy(top.transform)", "a transform goes with its node", error},
           {"top:FindInParentChildOf(nil)", "nil was given where a OmbraEngine.SceneNode is needed", error},
           {"top:set_position(5)", "bad argument #1 to 'set_position' (table expected, got number)", error},
           {"top:set_position('up')", "table expected, got string", error},
           {"return top.transform.isnil, top.name", "false, top"},
           {"top.scene = 5", "test:1: OmbraEngine.SceneNode has no property scene that can be set", error},
           {"Time.timeScale = 0/0", "ArgumentOutOfRangeException", error},
           {"Time.captureFramerate = -1", "ArgumentOutOfRangeException", error},
           {R"(
                local deepest = top
                for i = 1, 20 do
                    local copy = Object.Instantiate(top)
                    local all = copy:GetComponentsInChildren('Transform', true)
                    copy:SetParent(deepest)
                    deepest = all[#all].sceneNode
                end
            )",
            "InvalidOperationException: the tree of nodes would be deeper than 1000 levels", error}});
}

// SetLayer(5) reaches both nodes and SetLayer(6, false) only the top, so the joined text is 65.
// Without arguments the layer is 0 for the whole branch. BringUIPanelTopDepth cuts 3.7 down to 3,
// accepts a numeric string and refuses a missing argument.
TEST_F(SceneScriptsTest, SetLayerReachesTheBranchUnlessToldNotTo) {
    EXPECT_EQ(run(R"(
        local top = node('top')
        local child = node('child', top)
        top:SetLayer(5)
        top:SetLayer(6, false)
        local layers = top.layer .. child.layer
        top:SetLayer()
        return layers, top.layer + child.layer, top:BringUIPanelTopDepth(3.7), top:BringUIPanelTopDepth('5'),
            refused(top.BringUIPanelTopDepth, top)
    )"),
              "65, 0, 3, 5, BringUIPanelTopDepth #2 must be a integer");
}

// Each call returns a new userdata for a scene, so rawequal fails while == compares the scene
// behind it. LoadScene accepts the short name, and the scene can be found right away but isn't
// loaded before the next step; until then its roots can't be read.
TEST_F(SceneScriptsTest, ScenesAreEqualByWhatTheyName) {
    engine.scenes.addToBuild("scenes/town.scene", [] { SceneNode::Create("town root"); });
    EXPECT_EQ(run(R"(
        local first = SceneManager.GetActiveScene()
        SceneManager.LoadScene('town')
        town = SceneManager.GetSceneByName('town')
        return first == SceneManager.GetActiveScene(), rawequal(first, SceneManager.GetActiveScene()), first == town,
            first:Equals(nil), first:Equals(node('x')), town.isLoaded, SceneManager.LoadSceneAsync('nowhere'),
            refused(town.GetRootSceneNodes, town)
    )"),
              "true, false, false, false, false, false, nil, ArgumentException: the scene isn't loaded");
    engine.Step(0.1f);
    check({
        {"return town.isLoaded, town:GetRootSceneNodes()[1].name, #town:GetRootSceneNodes_2({})",
         "true, town root, 1"},
        {"harbour = SceneManager.CreateScene('harbour') SceneManager.MergeScenes(town, harbour) "
         "return harbour:GetRootSceneNodes()[1].name, harbour == SceneManager.GetSceneAt(1)",
         "town root, true"},
    });
    // The merge has already moved the root node; this step takes the emptied scene away. The
    // harbour moves from index 1 to 0, and index 1 becomes an error.
    engine.Step(0.1f);
    check({
        {"return SceneManager.sceneCount, SceneManager.GetSceneAt(0).name, town.isLoaded, "
         "SceneNode.Find('town root').name",
         "1, harbour, false, town root"},
        {"SceneManager.GetSceneAt(1)", "there is no such scene", error},
    });
}

// Two scenes share the name map. As soon as the first is set to unload it is passed over by name,
// so the search gives the second, and neither a node nor a merge may go into the first.
TEST_F(SceneScriptsTest, ASceneThatIsUnloadingIsNoLongerFoundOrMovedTo) {
    check({{"old = SceneManager.CreateScene('map') SceneManager.UnloadScene(old) "
            "return SceneManager.GetSceneByName('map'):IsValid()",
            "false"},
           {"new = SceneManager.CreateScene('map') hero = node('hero') "
            "SceneManager.MoveSceneNodeToScene(hero, SceneManager.GetSceneByName('map')) "
            "return SceneManager.GetSceneByName('map') == new",
            "true"},
           {"SceneManager.MoveSceneNodeToScene(hero, old)", "the scene is unloading", error},
           {"SceneManager.MergeScenes(new, old)", "the scene is unloading", error}});
    // Now the unloading is carried out; the hero survives because it was moved to the new scene.
    engine.Step(0.1f);
    check({{"return old:IsValid(), hero.name, new.rootCount", "false, hero, 1"}});
}

// The numbered names select overloads. A wait that runs out gives false, or 258 from WaitAny_4,
// the same number as WaitTimeout.
TEST_F(SceneScriptsTest, ScriptsWaitForWorkersAndReadArrays) {
    const Ref<WaitHandle> done = make<WaitHandle>();
    const Ref<Array> grid = make<Array>(ValueType<std::int32_t>::get(), std::vector<std::int32_t>{2, 3});
    const Ref<Array> things = make<Array>(Object::Type, std::vector<std::int32_t>{1});
    give("done", done.get());
    give("grid", grid.get());
    give("things", things.get());
    EXPECT_EQ(run("return done:WaitOne_3(0), WaitHandle.WaitAny_4({done}, 0), done.WaitTimeout"),
              "false, 258, 258");
    done->Set();
    // WaitAny returns the index of the signalled handle, counted from 0. That wait uses up the
    // signal, so the next one on the same handle fails.
    EXPECT_EQ(run("return WaitHandle.WaitAny({done}), done:WaitOne_2(0, true)"), "0, false");
    EXPECT_EQ(run(R"(
        local span = ReflectionUtils.GetMethodInfo('System.TimeSpan', 'FromMilliseconds'):Invoke(0.5)
        return done:WaitOne_4(span), refused(done.WaitOne_4, done, nil)
    )"),
              "false, bad argument #2 to '?' (System.TimeSpan expected, got nil)");
    // The grid holds integers, so 2.5 is stored as 2 and 3.5 as 4, while the array of objects
    // keeps 2.5 as it is. Indices start at 0, and a grid of two dimensions refuses a single index.
    EXPECT_EQ(run(R"(
        grid:SetValue(1, 2, 2.5)
        local even = grid:GetValue(1, 2)
        grid:SetValue(1, 2, 3.5)
        things:SetValue(0, 2.5)
        return even, grid:GetValue(1, 2), things:GetValue(0), refused(grid.GetValue, grid, 1),
            grid:GetType().FullName, grid:GetType().BaseType.Name, grid:GetType().IsArray
    )"),
              "2, 4, 2.5, ArgumentException: an array takes one index for each of its dimensions, "
              "System.Int32[,], Array, true");
}

// A destroyed object counts as nil: it equals nil and also another destroyed object, but not a
// live one. get_isnil is true for a plain number as well.
TEST_F(SceneScriptsTest, ObjectsKnowTheirTypeAndWhetherTheyAreThere) {
    EXPECT_EQ(run(R"(
        local n = node('n')
        local place = n.transform
        Object.DestroyImmediate(n)
        return System.get_isnil(nil), System.get_isnil(5), n.isnil, place.isnil, node('m').isnil,
            System.Equals_2(nil, nil), System.Equals_2(node('m'), nil), node('m'):GetType().FullName,
            n:Equals(nil), n:Equals(place), n:Equals(node('m')), node('m'):Equals(nil)
    )"),
              "true, true, true, true, false, true, false, OmbraEngine.SceneNode, true, true, false, false");
    // _Get_ returns a boxed value and _Set_ accepts only such a box, which is why the plain 5 is
    // refused. Passing the box of up, (0, 1, 0), on to localPosition puts n at y = 1.
    EXPECT_EQ(
        run(R"(
        local n = node('n')
        local layer = n:_Get_('layer')
        n.transform:_Set_('localPosition', n.transform:_Get_('up'))
        return type(layer), layer:ToString(), n.y, refused(n._Get_, n, 'none'), refused(n._Set_, n, 'layer', 5)
    )"),
        "userdata, 0, 1, ArgumentException: Can not find field or property: none, bad argument #3 to '?' "
        "(userdata expected, got number)");
    // Unlinking invalidates only the userdata; the node stays in the scene and gets a working one
    // when it is found again.
    EXPECT_EQ(
        run("local n = node('n') System.unlink(n) return refused(n.get_name, n), SceneNode.Find('n').name"),
        "bad argument #1 to '?' (OmbraEngine.Object expected, got invalid userdata), n");
}

// The globals R and n from the first row are used by the ones after it. Translate is asked for
// with its parameter types to pick one overload, and the sweep's state is read through _Get_,
// whose boxes print in the host's style, hence False with a capital.
TEST_F(SceneScriptsTest, ReflectionReachesFactoriesTypeNamesAndOpaqueObjects) {
    check({
        {"R = ReflectionUtils n = R.NewInstance('SceneNode', 'a') return n.name", "a"},
        {"return R.GetMethodInfo('SceneNode', 'GetComponent'):Invoke(n, 'Transform') == n.transform", "true"},
        {"return R.GetMethodInfo('Transform', 'Translate', 'OmbraEngine.Vector3', 'OmbraEngine.Space') ~= "
         "nil",
         "true"},
        {"local sweep = Resources.UnloadUnusedAssets() return sweep:_Get_('isDone'):ToString(), "
         "sweep:_Get_('progress'):ToString()",
         "False, 0"},
    });
}

// linked names the groups of properties that are allowed to move each other. localToWorldMatrix
// and its inverse stand in two of them, because position as well as rotation changes them.
TEST_F(SceneScriptsTest, PropertiesReadBackAndLeaveTheOthersAlone) {
    PairOptions options{.values = "parent = node('p').transform",
                        .linked = "position localPosition localScale lossyScale localToWorldMatrix "
                                  "worldToLocalMatrix, parent root, "
                                  "rotation localRotation eulerAngles localEulerAngles forward up right "
                                  "localForward localUp localRight localToWorldMatrix worldToLocalMatrix",
                        .skipped =
                            "forward up right localForward localUp localRight eulerAngles localEulerAngles"};
    EXPECT_EQ(run(eachPair(Transform::Type, "node('n').transform", options)), "");
    EXPECT_EQ(run(eachPair(Time::Type, "Time", {.skipped = "realtimeSinceStartup fixedUnscaledDeltaTime"})),
              "");

    // Without the declared links the same check must complain, which shows that it does notice
    // when one property moves another.
    options.linked = {};
    EXPECT_TRUE(run(eachPair(Transform::Type, "node('n').transform", options))
                    .starts_with("position moves localPosition\n"));
}

// The zero byte inside the asset must not end the text, so its length is 3. 0.1 is kept as a float
// and prints as 0.10000000149012 once Lua shows it as a double.
TEST_F(SceneScriptsTest, AssetsTimeAndFolders) {
    engine.resources.add("help", [] { return make<TextAsset>(TextAsset::Bytes{'h', 0, 'i'}); });
    // This step runs before the script lowers timeScale, so Time.time is the full 0.25.
    engine.Step(0.25f);
    const std::filesystem::path folder = testing::TempDir() + "scene-scripts";
    std::filesystem::create_directories(folder / "below");
    // The pattern a?.*t should match a1.txt and, in the folder below, a2.txt. It leaves out a.dat
    // because the question mark stands for exactly one character. The 1 passed to GetFiles is what
    // includes subfolders.
    for (const char* name : {"a1.txt", "a.dat", "below/a2.txt"}) std::ofstream(folder / name) << name;
    run("folder = '" + folder.string() + "'");
    EXPECT_EQ(run(R"(
        Time.timeScale = 0.1
        local files = Directory.GetFiles(folder, 'a?.*t', 1)
        return Resources.Load('help').text:len(), Resources.Load('none'), Time.timeScale, Time.time,
            refused(Time.set_timeScale, 'x'), SystemInfo.unsupportedIdentifier, SystemInfo.supportsStencil,
            #files, files[2] == folder .. '/below/a2.txt', Directory.Exists(nil), Directory.Exists(folder)
    )"),
              "3, nil, 0.10000000149012, 0.25, bad argument #1 to '?' (number expected, got string), n/a, 1, "
              "2, true, false, true");
}

} // namespace
