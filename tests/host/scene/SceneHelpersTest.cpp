/*
 * Checks the helpers that search, print, count and change a tree of scene nodes, and a few that
 * deal with colours and textures. Each fixture builds the same small tree, in which two nodes are
 * called "item": one directly below the top and one deeper, in the branch that comes first. Which
 * of the two a search returns tells whether it prefers direct children or goes down branch by
 * branch. Counts and printed trees further down rest on these six nodes, so a new node here
 * changes their numbers.
 */
#include "engine/Engine.h"
#include "host/scene/KZOmbraHelper.h"
#include "host/scene/ObjectsCounter.h"
#include "host/scene/OmbraDebugHelper.h"
#include "host/scene/OmbraExtensions.h"
#include "host/scene/TextureHelpers.h"
#include "util/image/ImageCodec.h"
#include "util/object/Array.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

using namespace OmbraEngine;

namespace {

class SceneHelpersTest : public testing::Test {
protected:
    static SceneNode* below(SceneNode* parent, const char* name) {
        return SceneNode::Create(name, parent->transform());
    }

    // The order of these members matters: the engine must exist before the first node, and the
    // initialisers below use the nodes above them. The box between first and deeper has no member
    // of its own.
    Engine engine;
    SceneNode* top = SceneNode::Create("top");
    SceneNode* first = below(top, "first");
    SceneNode* deep = below(first, "item");
    SceneNode* deeper = below(below(first, "box"), "item box");
    SceneNode* item = below(top, "item");
};

TEST_F(SceneHelpersTest, LookUpsPreferWhatTheyPromise) {
    using namespace OmbraExtensions::SceneNodeExtension;
    // One dot is the node itself and two are its parent, which the top does not have.
    EXPECT_EQ(FindChildDirect(*top, ".", true), top);
    EXPECT_EQ(FindChildDirect(*top, "..", true), nullptr);
    EXPECT_EQ(FindChildDirect(*item, "..", false), top);
    // Even when it may go deeper, this search tries the direct children first. A path is also
    // looked for further down, so box is found although it lies below first.
    EXPECT_EQ(FindChildDirect(*top, "item", true), item);
    EXPECT_EQ(FindChildDirect(*top, "item box", false), nullptr);
    EXPECT_EQ(FindChildDirect(*top, "box/item box", true), deeper);
    // By prefix the order is different: with the deep search on, the branch of first is gone
    // through before the direct item is reached.
    EXPECT_EQ(FindChildByPrefix(*top, "it", false), item);
    EXPECT_EQ(FindChildByPrefix(*top, "it", true), deep);
    EXPECT_EQ(FindChildRecursively(*top, "item box"), deeper);
    // This search compares whole names and does not take a slash as a path.
    EXPECT_EQ(FindChildRecursively(*top, "box/item box"), nullptr);
    EXPECT_EQ(FindChildRecursively(*top, "/first"), nullptr);

    using namespace KZOmbraHelper;
    EXPECT_EQ(FindChildSceneNodeRecursively(*top, "item"), deep);
    // The last argument names a branch to leave out. Without first, the direct item is the next
    // match; with the start itself left out, nothing remains.
    EXPECT_EQ(FindChildSceneNodeRecursively(*top, "item", "first"), item);
    EXPECT_EQ(FindChildSceneNodeRecursively(*top, "top", "top"), nullptr);
    EXPECT_EQ(RequireChild(*top, ""), top);
    EXPECT_EQ(RequireChildComponent<Transform>(*top, "first/item"), deep->transform());
    try {
        RequireChild(*top, "none");
        // Reached when nothing was thrown, and it ends the test as failed.
        FAIL();
    } catch (const HostException& failure) {
        EXPECT_EQ(failure.message(), "Child with name none not found in top (OmbraEngine.SceneNode)");
    }
}

TEST_F(SceneHelpersTest, ThePathNamesTheSceneOnlyAmongSeveral) {
    EXPECT_EQ(OmbraDebugHelper::FormatSceneNodePath(*deep), "top/first/item");
    // The whole branch moves with its top, so the deep node reports the new scene. Now that there
    // is a second scene, its name is put in front.
    engine.scenes.MoveSceneNodeToScene(top, engine.scenes.CreateScene("town"));
    EXPECT_EQ(OmbraDebugHelper::FormatSceneNodePath(*deep), "town::top/first/item");
}

TEST_F(SceneHelpersTest, ABranchAsTextAndObjectsThatAreWatched) {
    using namespace OmbraDebugHelper;
    first->transform()->setPosition({1, 0, -2.5f});
    // A depth of 1 prints the node and its direct children, indented by two spaces a level.
    // Without a limit all six nodes appear, one a line.
    EXPECT_EQ(FormatSceneNodeTree(top, 1),
              "top ((0.0, 0.0, 0.0))\n  first ((1.0, 0.0, -2.5))\n  item ((0.0, 0.0, 0.0))\n");
    EXPECT_EQ(std::ranges::count(FormatSceneNodeTree(top), '\n'), 6);
    EXPECT_EQ(FormatSceneNodeTree(nullptr, 0), "(null)\n");
    using Objects = std::vector<Ref<Object>>;
    EXPECT_EQ(FormatCollection(Array(Objects{item, make<Box<int>>(5)})), "item (OmbraEngine.SceneNode)\n5\n");
    EXPECT_THROW(FormatCollection(Array(Objects{item, nullptr})), NullReferenceException);

    // The node given twice is listed once. Destroying first takes deep with it, and just item is
    // left; the list drops dead objects by itself.
    for (SceneNode* node : {deep, item, deep}) AddWeakReference(node);
    EXPECT_EQ(GetAllWeakLiveObjs(), (std::vector<Object*>{deep, item}));
    EngineObject::DestroyImmediate(first);
    EXPECT_EQ(GetAllWeakLiveObjs(), std::vector<Object*>{item});
}

TEST_F(SceneHelpersTest, TheObjectCountIsReportedAndForgotten) {
    const std::filesystem::path folder = testing::TempDir() + "object-count";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder / "data");
    // The report is written to the folder above dataPath, that is, beside data.
    engine.application.dataPath = (folder / "data").string();
    std::string log;
    const auto heard = Log::received().add([&](const LogEntry& entry) { log = entry.text; });

    auto* counter = SceneNode::Create("Counter")->AddComponent<ObjectsCounter>();
    // The template counts among all objects but not among those in the scene.
    const Ref<SceneNode> hiddenTemplate = SceneNode::CreateTemplate("a template");
    hiddenTemplate->setHideFlags(1);
    for (const char* name : {"3", "4", "5", "6", "7", "8"}) SceneNode::Create(name);
    counter->UpdateCount();
    EXPECT_EQ(counter->details->front()->sceneNode, top);
    // Sorts the rows by name without regard to case, so "a template" comes before "Counter". It
    // also lets go of the details gathered by UpdateCount.
    counter->LogToFileEx("name");
    EXPECT_FALSE(counter->details);
    Log::received().remove(heard);

    // The words searched for are 13 characters long, and the path is all that follows them.
    const std::filesystem::path file = log.substr(log.rfind("log to file: ") + 13);
    EXPECT_EQ(file.parent_path(), folder);
    std::ifstream stream(file);
    const std::string report(std::istreambuf_iterator<char>(stream), {});
    // In the scene are the six nodes of the fixture, the counter and six numbered ones: 13. Their
    // transforms and the counter component make 14. With the template there are 14 nodes and 14
    // transforms, and one counter more gives 29.
    EXPECT_TRUE(report.starts_with("sceneNodesInScene:\t13\ntotalComponentsInScene:\t14\n"
                                   "totalOjbectsCount:\t29\n\n3\tnodeCount\t1\tcompCount\t1\thide\tFalse\t"
                                   "inScene:\tTrue\n"))
        << report;
    EXPECT_TRUE(report.ends_with("a template\tnodeCount\t1\tcompCount\t1\thide\tTrue\tinScene:\tFalse\n"
                                 "Counter\tnodeCount\t1\tcompCount\t2\thide\tFalse\tinScene:\tTrue\n"
                                 "top\tnodeCount\t6\tcompCount\t6\thide\tFalse\tinScene:\tTrue\n\n"
                                 "ObjectsCounter\t1\nOmbraEngine.SceneNode\t14\nOmbraEngine.Transform\t14\n"))
        << report;
    // The six numbered rows and the template fill the seven, so Counter is the first to be left
    // out.
    EXPECT_EQ(log.find("Counter"), log.npos); // seven lines only
}

TEST_F(SceneHelpersTest, NodesAnswerForTheirTransforms) {
    using namespace OmbraExtensions;
    // Climbs from the node until the parent is the one given, and returns the last step: from the
    // item box over box to first. A node outside that branch gives null.
    EXPECT_EQ(SceneNodeExtension::FindInParentChildOf(*deeper, *top), first);
    EXPECT_EQ(SceneNodeExtension::FindInParentChildOf(*item, *top), item);
    EXPECT_EQ(SceneNodeExtension::FindInParentChildOf(*item, *first), nullptr);
    EXPECT_FALSE(SceneNodeExtension::IsChildOf(*item, nullptr));
    top->transform()->setPosition({5, 0, 0});
    item->transform()->setLocalPosition({1, 0, 0});
    // With true the copy keeps its place in the world, 5 + 1 = 6; with false it keeps the position
    // relative to its parent.
    EXPECT_EQ(SceneNodeExtension::InstantiateIntoParent(*item, *first, true)->transform()->position(),
              Vector3(6, 0, 0));
    EXPECT_EQ(SceneNodeExtension::InstantiateIntoParent(*item, *first, false)->transform()->localPosition(),
              Vector3(1, 0, 0));

    TransformExtension::setLocalRight(*item->transform(), {0, 0, 1});
    EXPECT_EQ(TransformExtension::localRight(*item->transform()), Vector3(0, 0, 1));
    // Held across the destruction, so that there is still an object to ask for its parent.
    const Ref<SceneNode> gone = item;
    EngineObject::DestroyImmediate(item);
    EXPECT_THROW(SceneNodeExtension::parent(*gone), ArgumentNullException);
}

TEST_F(SceneHelpersTest, LayersChangeExceptThoseInTheMask) {
    first->setLayer(5);
    item->SetActive(false);
    // The mask has bit 5 set, so nodes now on layer 5 keep it. Inactive nodes are changed as well.
    KZOmbraHelper::SetComponentsLayer<Transform>(*top, 9, 1 << 5);
    EXPECT_EQ(first->layer(), 5);
    EXPECT_EQ(item->layer(), 9);
}

TEST(KZOmbraHelper, ColoursAsTextAndFromNumbers) {
    // The opacity, 7, is left out of the text.
    EXPECT_EQ(KZOmbraHelper::RGBHexString({255, 128, 0, 7}), "ff8000");
    // The highest byte is the opacity: 0x80 is 128, then follow 255, 64 and 32 for red, green and
    // blue.
    EXPECT_EQ(KZOmbraHelper::UInt32ToColor32(0x80FF4020), (Color32{255, 64, 32, 128}));
}

TEST_F(SceneHelpersTest, AJpegAndAPlaneOfOpacitiesBecomeOneTexture) {
    const ImageCodec::Bytes jpeg = ImageCodec::encodeJpeg(ColorImage(2, 2, {255, 255, 255, 255}));
    // One byte a pixel, row by row. The pixel at x 0, y 1 has the index 1 * 2 + 0 = 2 and so the
    // opacity 30. Three bytes are too few for four pixels.
    const ImageCodec::Bytes plane{10, 20, 30, 40}, tooShort{10, 20, 30};
    const Ref<Texture2D> texture = KZOmbraHelper::GenAlphaTexFromJPG(&jpeg, &plane);
    EXPECT_EQ(texture->format(), TextureFormat::ARGB32);
    EXPECT_EQ(texture->level().at(0, 1), (Color32{255, 255, 255, 30}));

    EXPECT_FALSE(KZOmbraHelper::GenAlphaTexFromJPG(&jpeg, &tooShort));
    EXPECT_FALSE(KZOmbraHelper::GenAlphaTexFromJPG(&plane, &plane));
    EXPECT_FALSE(KZOmbraHelper::GenAlphaTexFromJPG(&jpeg, nullptr));
    // The failed calls have left no texture behind; the one counted is the good one from above.
    EXPECT_EQ(EngineObject::FindObjectsOfType(&Texture2D::Type).size(), 1u);
}

} // namespace
