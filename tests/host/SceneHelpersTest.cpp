/*
 * Checks the helpers that search, name, copy and relayer scene nodes, mostly on one small tree.
 * The tree holds two nodes called item, one deep under first and one directly under top, so that
 * the result tells in which order a search went. The fixture builds the tree anew for each test,
 * which may therefore move or destroy its nodes.
 */
#include "engine/Engine.h"
#include "host/KZOmbraHelper.h"
#include "host/OmbraDebugHelper.h"
#include "host/OmbraExtensions.h"
#include "host/SceneLookup.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

class SceneHelpersTest : public testing::Test {
protected:
    static SceneNode* below(SceneNode* parent, const char* name) {
        return SceneNode::Create(name, parent->transform());
    }

    // Declared before the nodes, since members are built in this order and each node needs its
    // parent.
    Engine engine;
    SceneNode* top = SceneNode::Create("top");
    SceneNode* first = below(top, "first");
    SceneNode* deep = below(first, "item");
    SceneNode* deeper = below(below(first, "box"), "item box");
    SceneNode* item = below(top, "item");
};

TEST_F(SceneHelpersTest, LookUpsPreferWhatTheyPromise) {
    using namespace SceneLookup;
    EXPECT_EQ(FindChildDirect(*top, ".", true), top);
    EXPECT_EQ(FindChildDirect(*top, "..", true), nullptr);
    EXPECT_EQ(FindChildDirect(*item, "..", false), top);
    // A direct child wins, although the deep item comes earlier in the tree.
    EXPECT_EQ(FindChildDirect(*top, "item", true), item);
    EXPECT_EQ(FindChildDirect(*top, "item box", false), nullptr);
    // A path may start further down; here box lies under first.
    EXPECT_EQ(FindChildDirect(*top, "box/item box", true), deeper);
    EXPECT_EQ(FindChildByPrefix(*top, "it", false), item);
    // By prefix the recursive search goes depth first, so the item under first comes before the
    // later direct child.
    EXPECT_EQ(FindChildByPrefix(*top, "it", true), deep);
    EXPECT_EQ(FindChildRecursively(*top, "item box"), deeper);
    // This search compares plain names, so a path matches nothing.
    EXPECT_EQ(FindChildRecursively(*top, "box/item box"), nullptr);
    EXPECT_EQ(FindChildRecursively(*top, "/first"), nullptr);

    using namespace KZOmbraHelper;
    EXPECT_EQ(FindChildSceneNodeRecursively(*top, "item"), deep);
    // The last name is one to keep out of: without the branch of first, the direct item is left.
    EXPECT_EQ(FindChildSceneNodeRecursively(*top, "item", "first"), item);
    EXPECT_EQ(FindChildSceneNodeRecursively(*top, "top", "top"), nullptr);
    EXPECT_EQ(RequireChild(*top, ""), top);
    EXPECT_EQ(RequireChildComponent<Transform>(*top, "first/item"), deep->transform());
    try {
        RequireChild(*top, "none");
        FAIL();
    } catch (const HostException& failure) {
        EXPECT_EQ(failure.message(), "Child with name none not found in top (OmbraEngine.SceneNode)");
    }
}

TEST_F(SceneHelpersTest, ThePathNamesTheSceneOnlyAmongSeveral) {
    EXPECT_EQ(OmbraDebugHelper::FormatSceneNodePath(*deep), "top/first/item");
    // A second scene makes the path ambiguous, so the scene's name goes in front.
    engine.scenes.MoveSceneNodeToScene(top, engine.scenes.CreateScene("town"));
    EXPECT_EQ(OmbraDebugHelper::FormatSceneNodePath(*deep), "town::top/first/item");
}

TEST_F(SceneHelpersTest, NodesAnswerForTheirTransforms) {
    using namespace OmbraExtensions;
    // Climbs from the node to the ancestor right below top; a node already there is its own
    // answer, and one outside the branch gives null.
    EXPECT_EQ(SceneNodeExtension::FindInParentChildOf(*deeper, *top), first);
    EXPECT_EQ(SceneNodeExtension::FindInParentChildOf(*item, *top), item);
    EXPECT_EQ(SceneNodeExtension::FindInParentChildOf(*item, *first), nullptr);
    EXPECT_FALSE(SceneNodeExtension::IsChildOf(*item, nullptr));
    top->transform()->setPosition({5, 0, 0});
    item->transform()->setLocalPosition({1, 0, 0});
    // With true the copy keeps its world position, 5 + 1 = 6; with false it keeps the local 1.
    EXPECT_EQ(SceneNodeExtension::InstantiateIntoParent(*item, *first, true)->transform()->position(),
              Vector3(6, 0, 0));
    EXPECT_EQ(SceneNodeExtension::InstantiateIntoParent(*item, *first, false)->transform()->localPosition(),
              Vector3(1, 0, 0));

    TransformExtension::setLocalRight(*item->transform(), {0, 0, 1});
    EXPECT_EQ(TransformExtension::localRight(*item->transform()), Vector3(0, 0, 1));
    // The reference keeps the object's memory, so that the helper can be asked about a destroyed
    // node.
    const Ref<SceneNode> gone = item;
    EngineObject::DestroyImmediate(item);
    EXPECT_THROW(SceneNodeExtension::parent(*gone), ArgumentNullException);
}

TEST_F(SceneHelpersTest, LayersChangeExceptThoseInTheMask) {
    first->setLayer(5);
    item->SetActive(false);
    // The node on layer 5 is spared by the mask; the inactive item is reached all the same.
    KZOmbraHelper::SetComponentsLayer<Transform>(*top, 9, 1 << 5);
    EXPECT_EQ(first->layer(), 5);
    EXPECT_EQ(item->layer(), 9);
}

TEST(KZOmbraHelper, ColoursAndTheLogFilter) {
    using namespace KZOmbraHelper;
    EXPECT_EQ(RGBHexString({255, 128, 0, 7}), "ff8000");
    // The bytes run alpha, red, green, blue: 80 = 128, ff = 255, 40 = 64, 20 = 32.
    EXPECT_EQ(UInt32ToColor32(0x80FF4020), (Color32{255, 64, 32, 128}));
    AddIgoredLog("known");
    AddIgoredLogStart("noise: ");
    // A known text must match whole and a noise at its start; plain logs and exceptions are kept
    // even when the text is known.
    const struct {
        LogType type;
        const char* text;
        bool isKept;
    } cases[] = {
        {LogType::Error, "known", false},
        {LogType::Warning, "known", false},
        {LogType::Log, "known", true},
        {LogType::Exception, "known", true},
        {LogType::Error, "known and more", true},
        {LogType::Error, "noise: 5", false},
        {LogType::Warning, "other noise: 5", true},
    };
    for (const auto& [type, text, isKept] : cases) EXPECT_EQ(PreprocessLog({type, text, ""}), isKept) << text;
}

} // namespace
