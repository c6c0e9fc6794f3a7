/*
 * Packs small XML texts and files into bundles, loads them, and checks the objects that come out,
 * the messages logged on the way and the lifetime of both. The test classes near the top list
 * their stored fields in tables, which tie names in the text to members. The fixture owns an
 * engine and collects log entries, so a test can demand silence or one certain complaint. Later
 * tests open the packed bytes directly, to reload, unload, damage or load them on a worker thread.
 */
#include "tests/support/Bundle.h"

#include "engine/RectTransform.h"
#include "engine/TextAsset.h"
#include "util/math/Stored.h"

#include <gtest/gtest.h>

#include <thread>

using namespace OmbraEngine;

namespace {

// Content made from a file's bytes. It keeps the thread on which decode ran, which lets the last
// test prove that decoding happened elsewhere, and it throws on an empty file so that a failing
// decoder can be tried too.
struct Profile {
    std::size_t size = 0;
    std::thread::id decodedOn;
    static Profile decode(std::vector<std::uint8_t> file) {
        if (file.empty()) throw FormatException("no profile");
        return {file.size(), std::this_thread::get_id()};
    }
};

} // namespace

// The unnamed namespace is closed around this because a template can't be specialized from inside
// an unrelated namespace. It must also stand before the field table of Lamp, which is the first to
// need it.
template <> struct StoredForm<Profile> : StoredContent<Profile, Profile::decode> {};

namespace {

// A list of its own kind makes the stored form recursive: a step may hold echoes, which are steps
// again.
struct Step {
    float time = 0, value = 0;
    std::vector<std::uint8_t> sound;
    std::vector<Step> echoes;
    static std::span<const Field> fields() {
        static constexpr Field all[]{stored<&Step::time>("time"), stored<&Step::value>("value"),
                                     stored<&Step::sound>("sound"), stored<&Step::echoes>("echoes")};
        return all;
    }
};

// Not a component, so it is written as an element inside the field that owns it.
struct Wire : Object {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields() {
        static constexpr Field all[]{stored<&Wire::length>("length")};
        return all;
    }
    double length = 0;
};
constinit TypeInfo Wire::Type{describe<Wire, Object>("Test.Wire")};

struct Lamp : Behaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();
    // Takes the name at the moment of the call, which shows later that references were already
    // joined when OnLoaded ran.
    void OnLoaded() override { bulbWhenLoaded = bulb ? bulb->name().value_or("") : ""; }
    // Not in the field table, so only a real call of Awake can set it.
    void Awake() override { isAwake = true; }

    float range = 1;
    std::int16_t id = 0;
    bool on = false, isAwake = false;
    Space kind = Space::World;
    std::string label, bulbWhenLoaded;
    Vector3 offset;
    Quaternion tilt;
    Color color;
    Rect window;
    Ref<TextAsset> manual;
    Ref<SceneNode> spare;
    Ref<Wire> wire;
    Weak<SceneNode> bulb;
    std::vector<Weak<Transform>> joints;
    std::vector<Ref<TextAsset>> papers;
    std::vector<Step> steps;
    std::vector<std::string> tags;
    std::vector<Profile> profiles;
};
constinit TypeInfo Lamp::Type{describe<Lamp, Behaviour>("Test.Lamp")};

// The text uses the names in this table and not those of the members: kind is written as "type". A
// new member stays at its default until it is listed here.
std::span<const Field> Lamp::fields() {
    static constexpr Field all[]{
        stored<&Lamp::range>("range"),   stored<&Lamp::id>("id"),         stored<&Lamp::on>("on"),
        stored<&Lamp::kind>("type"),     stored<&Lamp::label>("label"),   stored<&Lamp::offset>("offset"),
        stored<&Lamp::tilt>("tilt"),     stored<&Lamp::color>("color"),   stored<&Lamp::window>("window"),
        stored<&Lamp::manual>("manual"), stored<&Lamp::spare>("spare"),   stored<&Lamp::wire>("wire"),
        stored<&Lamp::bulb>("bulb"),     stored<&Lamp::joints>("joints"), stored<&Lamp::papers>("papers"),
        stored<&Lamp::steps>("steps"),   stored<&Lamp::tags>("tags"),     stored<&Lamp::profiles>("profiles"),
    };
    return all;
}

struct Shade : Component {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    // Makes the node replace its Transform by a RectTransform, even when references to the old one
    // have already been read.
    bool needsRectangle() const override { return true; }
};
constinit TypeInfo Shade::Type{describe<Shade, Component>("Test.Shade")};

// One asset with each form of field. Single values are attributes, while lists and the wire are
// child elements. The word after "as" is what references use, and they may point ahead: "bulb" and
// "foot" are used before the elements that define them. The empty joint is deliberate, and so is
// the escaped line break in the label.
constexpr std::string_view lampsText = R"(<bundle name="lamps">
  <asset class="SceneNode" as="lamp" name="Lamp" layer="12">
    <component class="Lamp" range="12" id="-7" on="1" type="1" label="a&#10;b" offset="1 2 3" tilt="0 1 0 0"
               color="1 0.5 0 1" window="1 2 3 4" manual="notes" bulb="bulb" enabled="0">
      <wire length="2.5"/>
      <joints><item value="foot"/><item value=""/></joints>
      <papers><item value="notes"/></papers>
      <steps><item time="0.5" value="2"/><item value="3"><echoes><item sound="click"/></echoes></item></steps>
      <tags><item value="old"/><item value="brass"/></tags>
      <profiles><item value="notes.txt"/></profiles>
    </component>
    <component class="OmbraEngine.Transform" as="foot" localPosition="0 2 0"/>
    <child as="bulb" name="Bulb" active="0"><child name="Wick"/></child>
  </asset>
  <asset class="TextAsset" as="notes" name="notes" bytes="notes.txt"/>
</bundle>)";
// The keys are the names used in the text. "notes.txt" has 8 bytes and is used twice, as the text
// of an asset and as the content of a profile.
const TestBundle::Files lampsFiles{{"notes.txt", "Dust it."}, {"click", "ck"}};

class BundleTest : public testing::Test {
protected:
    // The log is declared before heard, so it exists when the listener is added. The destructor
    // removes the listener before any member goes, so messages from the ending engine can't reach
    // a dead vector.
    BundleTest() : heard(Log::received().add([this](const LogEntry& entry) { log.push_back(entry); })) {}
    ~BundleTest() override { Log::received().remove(heard); }

    static Ref<AssetBundle> open(const std::string& data) {
        return AssetBundle::LoadFromStream(std::make_shared<std::istringstream>(data));
    }
    // A step of zero seconds follows the request, so that a frame passes without game time moving
    // on.
    void sweep() {
        engine.resources.UnloadUnusedAssets();
        engine.Step(0);
    }
    // Requests finish in frames, so waiting alone would never end one; yielding gives the worker a
    // chance to run between them.
    void playUntilDone(const AsyncOperation& operation) {
        while (!operation.isDone()) engine.Step(0), std::this_thread::yield();
    }

    Engine engine;
    // SceneNode and Transform are not listed although the texts use them, so they are known
    // without it. Physical classes beyond these must be given to the bundle by the test that uses
    // them.
    const std::vector<TypeInfo*> classes{&Lamp::Type, &TextAsset::Type, &Wire::Type};
    std::vector<LogEntry> log;
    Signal<const LogEntry&>::Id heard;
};

TEST_F(BundleTest, FillsEveryFormOfField) {
    const TestBundle lamps(lampsText, classes, lampsFiles);
    EXPECT_TRUE(log.empty()) << log[0].text;
    const SceneNode& node = *lamps.asset<SceneNode>();
    const Lamp& lamp = *node.GetComponent<Lamp>();
    // An asset is a pattern: it belongs to no scene and has not been awakened.
    EXPECT_TRUE(node.name() == "Lamp" && node.layer() == 12 && !node.scene().IsValid() && !lamp.isAwake);
    // The Transform element fills the transform that the node already has, so there are two
    // components and not three.
    EXPECT_EQ(node.components().size(), 2u);
    EXPECT_EQ(node.transform()->localPosition(), (Vector3{0, 2, 0}));
    EXPECT_TRUE(node.transform()->Find("Bulb/Wick") && !lamp.bulb->activeSelf());

    // Space::Self comes from the number 1 in the text, and differs from the default World.
    EXPECT_TRUE(lamp.range == 12 && lamp.id == -7 && lamp.on && lamp.kind == Space::Self && !lamp.enabled());
    EXPECT_EQ(lamp.label, "a\nb");
    EXPECT_TRUE(lamp.offset.z == 3 && lamp.tilt.y == 1 && lamp.color.g == 0.5f && lamp.window.height == 4);
    EXPECT_EQ(lamp.manual->text(), "Dust it.");
    EXPECT_EQ(lamp.papers, std::vector{lamp.manual});
    EXPECT_EQ(lamp.wire->length, 2.5);
    // An empty reference keeps its place in the list, so the second joint exists and is null.
    EXPECT_TRUE(lamp.joints.at(0) == node.transform() && !lamp.joints.at(1));
    EXPECT_TRUE(lamp.steps.at(0).time == 0.5f && lamp.steps.at(0).value == 2 && lamp.steps.at(1).value == 3);
    // The text only names the file "click"; the field receives that file's bytes.
    EXPECT_EQ(lamp.steps.at(1).echoes.at(0).sound, (std::vector<std::uint8_t>{'c', 'k'}));
    EXPECT_EQ(lamp.tags, (std::vector<std::string>{"old", "brass"}));
    EXPECT_EQ(lamp.profiles.at(0).size, 8u);
    EXPECT_EQ(lamp.bulbWhenLoaded, "Bulb");

    // In a clone, references to parts of the asset lead to the clone's own parts, while the text
    // asset outside the tree is shared.
    const SceneNode& clone = *lamps.clone();
    const Lamp& copy = *clone.GetComponent<Lamp>();
    EXPECT_TRUE(copy.isAwake && copy.manual == lamp.manual && copy.joints.at(0) == clone.transform());
    EXPECT_EQ(copy.bulb->transform()->parent(), clone.transform());
}

TEST_F(BundleTest, NamesWhatItDoesNotUnderstandAndLoadsTheRest) {
    // Each part is set into an otherwise sound node and must cause exactly one log entry with the
    // given level and words. For example, 40000 is a fine number but exceeds 32767, the most that
    // the 16-bit id can hold. The field spare is a strong reference and may not lead into its own
    // asset, whereas bulb, a weak one, may.
    const struct {
        std::string part, complaint;
        LogType type;
    } cases[]{
        {"<component class='Lamp' watt='3'/>", "Test.Lamp, field \"watt\": there is no such field",
         LogType::Warning},
        {"<component class='Lamp'><steps><item at='3'/></steps></component>",
         "field \"at\": there is no such field; there are time", LogType::Warning},
        {"<component class='Lamp' bulb='none'/>", "\"none\" leads nowhere", LogType::Warning},
        {"<component class='Lamp' manual='wood/bark'/>", "\"wood/bark\" leads nowhere", LogType::Warning},
        {"<component class='Lamp' manual='root'/>", "not a OmbraEngine.TextAsset", LogType::Warning},
        {"<component class='Lamp' spare='root'/>", "a part of the same asset", LogType::Warning},
        {"<child as='root'/>", "the word \"root\" is taken", LogType::Warning},
        {"<component class='Torch'/>", "class Torch: there is no such class", LogType::Error},
        {"<component class='TextAsset'/>", "can't be made as <component>", LogType::Error},
        {"<component class='Lamp' id='40000'/>", "\"40000\" is not an integer", LogType::Error},
        {"<component class='Lamp' on='2'/>", "field \"on\"", LogType::Error},
        {"<component class='Lamp' offset='1 2'/>", "is not 3 numbers", LogType::Error},
        {"<component class='Lamp' tags='old'/>", "a list is an element", LogType::Error},
        {"<component class='Lamp'><profiles><item value='empty'/></profiles></component>", "no profile",
         LogType::Error},
        {"<child layer='32'/>", "a layer is a number", LogType::Error},
    };
    for (const auto& [part, complaint, type] : cases) {
        log.clear();
        // The file "empty" is there for the profile case, which must fail in decode and not for
        // want of a file. The child "last" comes after the odd part and proves that reading went
        // on.
        const TestBundle odd("<bundle name='odd'><asset class='SceneNode' as='root'>" + part +
                                 "<child name='last'/></asset></bundle>",
                             classes, {{"empty", ""}});
        // Asserted and not merely expected, because the next lines read the first entry.
        ASSERT_EQ(log.size(), 1u) << part;
        EXPECT_TRUE(log[0].type == type && log[0].text.starts_with("bundle \"odd\", class ")) << log[0].text;
        EXPECT_NE(log[0].text.find(complaint), std::string::npos) << log[0].text;
        EXPECT_TRUE(odd.asset<SceneNode>()->transform()->Find("last")) << part;
    }

    const TestBundle odd(
        "<bundle><asset class='Lamp'/><asset class='Wire'/><asset class='TextAsset'/></bundle>", classes);
    // What can't be an asset leaves a null in its place, so the positions of the others still
    // match the text.
    EXPECT_TRUE(!odd.assets.at(0) && !odd.assets.at(1) && odd.assets.at(2));

    log.clear();
    const TestBundle inn("<bundle name='inn'><asset class='SceneNode' name='Room'><child name='Desk'>"
                         "<component class='Lamp' watt='3'/></child></asset></bundle>",
                         classes);
    // The class is followed by the path of the node, which leads a reader to the right one among
    // many.
    EXPECT_TRUE(log.at(0).text.starts_with("bundle \"inn\", class Test.Lamp at /Room/Desk, field \"watt\""))
        << log[0].text;
}

TEST_F(BundleTest, ReferencesLeadToTheRectangleThatANodeEndsUpWith) {
    // The joint "first" is joined to a plain Transform, which Shade then causes to be replaced.
    // The reference must lead to the replacement, and the scale must have moved over with it. The
    // second child asks for its RectTransform outright.
    const TestBundle panel(R"(<bundle><asset class="SceneNode">
        <component class="Lamp" as="lamp"><joints><item value="first"/><item value="second"/></joints></component>
        <child><component class="Transform" as="first" localScale="2 2 2"/><component class="Shade"/></child>
        <child><component class="RectTransform" as="second" sizeDelta="30 40"/></child>
    </asset></bundle>)",
                           {&Lamp::Type, &Shade::Type, &RectTransform::Type});
    const SceneNode& clone = *panel.clone();
    const auto& joints = clone.GetComponent<Lamp>()->joints;
    EXPECT_TRUE(log.empty() && joints.at(0) == clone.transform()->GetChild(0));
    ASSERT_TRUE(as<RectTransform>(joints.at(0).get()) && as<RectTransform>(joints.at(1).get()));
    EXPECT_EQ(joints[0]->localScale(), (Vector3{2, 2, 2}));
    EXPECT_EQ(as<RectTransform>(joints[1].get())->sizeDelta(), (Vector2{30, 40}));
}

TEST_F(BundleTest, AShortNameCountsOnlyWhenOneClassHasIt) {
    TypeInfo other{describeStatic("Other.Lamp")};
    // Two different classes end in Lamp, so the short name finds neither. Wire is listed twice,
    // but as it is the same class its short name stays clear.
    const StoredClasses both(std::array{&Lamp::Type, &other, &Wire::Type, &Wire::Type});
    EXPECT_TRUE(!both.find("Lamp") && both.find("Other.Lamp") == &other && both.find("Wire") == &Wire::Type);
}

TEST_F(BundleTest, GivesLivingAssetsAgainAndMakesTheOthersAnew) {
    Ref<AssetBundle> bundle = open(TestBundle::pack(lampsText, classes, lampsFiles));
    AssetBundle::Assets assets = bundle->LoadAllAssets();
    // The assets are still alive, so loading again returns the same objects and no copies.
    EXPECT_EQ(bundle->LoadAllAssets(), assets);

    // The strong reference carries the notes through the sweep, while the weak one only watches
    // the lamp. Once the list is cleared nothing holds the lamp.
    const Ref<EngineObject> notes = assets[1];
    const Weak<EngineObject> lamp = assets[0];
    assets.clear();
    sweep();
    EXPECT_TRUE(!lamp && notes);
    assets = bundle->LoadAllAssets();
    // The new lamp must be joined to the notes that survived, not to a second copy of them.
    EXPECT_TRUE(assets[1] == notes &&
                as<SceneNode>(assets[0].get())->GetComponent<Lamp>()->manual.get() == notes.get());

    bundle->Unload(true);
    // The references are still held, but Unload(true) destroyed the objects, so they all read as
    // null.
    EXPECT_TRUE(!bundle && !assets[0] && !notes && log.empty());
}

TEST_F(BundleTest, ReferencesLeadIntoOtherBundlesWhileThoseAreLoaded) {
    Ref<AssetBundle> lamps = open(TestBundle::pack(lampsText, classes, lampsFiles));
    // Packs and loads a new bundle on each call, so the reference "lamps/notes" is resolved
    // against whatever is loaded at that moment. The returned Ref outlives the bundle that led to
    // it.
    const auto manual = [&] {
        const TestBundle shop("<bundle><asset class='SceneNode'><component class='Lamp' as='it' "
                              "manual='lamps/notes'/></asset></bundle>",
                              classes);
        return shop.find<Lamp>("it")->manual;
    };
    lamps->LoadAllAssets();
    EXPECT_EQ(manual()->text(), "Dust it.");
    // Nothing holds the notes now, so the next call must still succeed after unused assets were
    // swept away.
    sweep();
    const Ref<TextAsset> again = manual();
    lamps = nullptr;
    // Letting go of the bundle leaves the notes that are already held, but the name no longer
    // leads anywhere.
    EXPECT_TRUE(again && !manual());
}

TEST_F(BundleTest, RefusesBadData) {
    const std::string data = TestBundle::pack(lampsText, classes, lampsFiles);
    // Cuts the data at each length, from nothing at all to one byte short.
    for (std::size_t size = 0; size < data.size(); ++size)
        EXPECT_THROW(open(data.substr(0, size)), FormatException) << size;

    const std::size_t count = 16 + lampsText.size(); // of the files; the first is "click"
    // Four bytes replace four bytes in a fresh copy, so the length stays right and each refusal is
    // due to that one place.
    for (const std::size_t at :
         {std::size_t{0}, std::size_t{8}, std::size_t{12}, count, count + 4, count + 13, count + 17})
        EXPECT_THROW(open(std::string(data).replace(at, 4, "\xff\xff\xff\xff")), FormatException) << at;

    std::string deep;
    // A hundred thousand levels would exhaust the stack of a reader that recursed without a limit;
    // here the depth must end in an ordinary exception.
    for (int i = 0; i < 100'000; ++i) deep += "<child>";
    for (int i = 0; i < 100'000; ++i) deep += "</child>";
    for (const std::string& text : {"<bundle><asset class='SceneNode'>" + deep + "</asset></bundle>",
                                    std::string("<bundle>"), std::string("<html/>")})
        EXPECT_THROW(TestBundle::pack(text, classes), FormatException);

    // A file that is gone after all gives no half-filled assets.
    const auto stream = std::make_shared<std::istringstream>(data);
    const Ref<AssetBundle> bundle = AssetBundle::LoadFromStream(stream);
    // The bundle is already open, so the loss shows only when the assets are read.
    stream->str("");
    EXPECT_TRUE(bundle->LoadAllAssets().empty() && log.size() == 1 && !bundle->find("none"));
    // Looks through the living objects as well, since a half-made lamp would not appear in the
    // empty list.
    EXPECT_TRUE(EngineObject::FindObjectsOfTypeAll(&Lamp::Type).empty());
}

using BundleThreadsTest = BundleTest;

TEST_F(BundleThreadsTest, RequestsDecodeOnAWorkerAndEndInALaterFrame) {
    const auto opening = AssetBundle::LoadFromStreamAsync(
        std::make_shared<std::istringstream>(TestBundle::pack(lampsText, classes, lampsFiles)));
    const auto failing =
        AssetBundle::LoadFromStreamAsync(std::make_shared<std::istringstream>("something else"));
    // Even if the worker is quick, the request can't end before a frame has passed.
    EXPECT_FALSE(opening->isDone());
    playUntilDone(*failing);
    playUntilDone(*opening);
    // A failed request still becomes done; it reports by its text and an empty bundle, not by an
    // exception.
    EXPECT_TRUE(!failing->assetBundle && failing->failure.ends_with("not that of a bundle"));

    const auto loading = opening->assetBundle->LoadAllAssetsAsync();
    playUntilDone(*loading);
    // Being done means that the data is decoded, not that objects exist. They are made by
    // makeAssets, on the thread that calls it.
    EXPECT_TRUE(EngineObject::FindObjectsOfTypeAll(&Lamp::Type).empty());
    const AssetBundle::Assets assets = loading->makeAssets();
    const Lamp& lamp = *as<SceneNode>(assets.at(0).get())->GetComponent<Lamp>();
    EXPECT_NE(lamp.profiles.at(0).decodedOn, std::this_thread::get_id());
    EXPECT_EQ(lamp.manual->text(), "Dust it.");

    // The bundle is unloaded while this request is under way, so it ends without assets.
    // Unload(false) spares those made earlier.
    const auto tooLate = opening->assetBundle->LoadAllAssetsAsync();
    opening->assetBundle->Unload(false);
    playUntilDone(*tooLate);
    EXPECT_TRUE(tooLate->makeAssets().empty() && assets[0]);
}

} // namespace
