/*
 * Takes a census of loaded engine objects by type, and of root nodes with the nodes and components
 * in their branches. count fills the member fields, GetLogContent turns them into text, and
 * SaveToLog writes the full text to a file and a short one to the log. The report reads what the
 * last count left behind, so count has to run first, as LogToFileEx sees to. After a report the
 * lists are dropped, while the three totals stay.
 */
#include "host/scene/ObjectsCounter.h"

#include "engine/Engine.h"
#include "util/StringUtility.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <unordered_map>

using OmbraEngine::Engine;
using OmbraEngine::EngineObject;
using OmbraEngine::SceneNode;
using OmbraEngine::Transform;

constinit TypeInfo ObjectsCounter::Type{
    describe<ObjectsCounter, OmbraEngine::ScriptBehaviour>("ObjectsCounter")};
constinit TypeInfo ObjectsCounter::Detail::Type{describe<Detail, Object>("ObjectsCounter+Detail")};

namespace {

// Sums over the whole branch: three nodes with 2, 1 and 4 components give a sceneNodeCount of 3
// and a componentCount of 7.
Ref<ObjectsCounter::Detail> detailOf(SceneNode& root) {
    const auto detail = make<ObjectsCounter::Detail>();
    detail->sceneNode = &root;
    detail->isHide = root.hideFlags() != 0;
    detail->isInScene = root.scene().isLoaded();
    for (const SceneNode* node : root.branch()) {
        ++detail->sceneNodeCount;
        detail->componentCount += static_cast<int>(node->components().size());
    }
    return detail;
}

std::string nameOf(const ObjectsCounter::Detail& detail) { return detail.sceneNode->name().value_or(""); }

template <class List, class Count, class Name>
void sort(List& list, std::string_view type, Count count, Name name) {
    // Counts go from high to low, names upwards in the form that BetterToLower gives. Another type
    // leaves the list in the order in which it was gathered. Equal entries have no fixed order, as
    // the sort isn't stable.
    if (type == "count") std::ranges::sort(list, std::greater(), count);
    if (type == "name")
        std::ranges::sort(list, {}, [&](const auto& entry) {
            return StringUtility::BetterToLower(std::string(name(entry)));
        });
}

} // namespace

void ObjectsCounter::count(std::string_view sortType) {
    const std::vector<EngineObject*> objects = FindObjectsOfTypeAll(&EngineObject::Type);
    totalOjbectsCount = static_cast<int>(objects.size());
    typeCounts.clear();
    // Maps a type to its index in typeCounts. An index stays right when the vector grows, where a
    // pointer to an entry would not. The sort below moves the entries, so the map is of no use
    // after it.
    std::unordered_map<const TypeInfo*, std::size_t> places;
    for (const EngineObject* object : objects) {
        const auto [place, isNew] = places.try_emplace(&object->type(), typeCounts.size());
        if (isNew) typeCounts.push_back({place->first, 0});
        ++typeCounts[place->second].count;
    }
    sort(typeCounts, sortType, &TypeCounter::count, [](const auto& entry) { return entry.t->fullName; });

    details.emplace();
    sceneNodesInScene = componentsInScene = 0;
    for (EngineObject* object : objects) {
        auto* node = as<SceneNode>(object);
        // A node with a parent is already counted in the branch of its root. Without this test a
        // chain of three nodes would count as 3 + 2 + 1 = 6.
        if (!node || node->transform()->parent()) continue;
        const Detail& detail = *details->emplace_back(detailOf(*node));
        // A root outside a loaded scene keeps its line in the details but doesn't add to the two
        // scene totals.
        if (!detail.isInScene) continue;
        sceneNodesInScene += detail.sceneNodeCount;
        componentsInScene += detail.componentCount;
    }
    sort(*details, sortType, &Detail::componentCount,
         [](const Ref<Detail>& detail) { return nameOf(*detail); });
}

std::string ObjectsCounter::GetLogContent(bool full) const {
    std::string text =
        fmt::format("sceneNodesInScene:\t{}\ntotalComponentsInScene:\t{}\ntotalOjbectsCount:\t{}\n\n",
                    sceneNodesInScene, componentsInScene, totalOjbectsCount);
    // The short text stops after seven roots and leaves out the types. Which seven they are
    // depends on the sort of the last count.
    for (std::size_t i = 0; i < details->size() && (full || i < 7); ++i) {
        const Detail& detail = *(*details)[i];
        text += fmt::format("{}\tnodeCount\t{}\tcompCount\t{}\thide\t{}\tinScene:\t{}\n", nameOf(detail),
                            detail.sceneNodeCount, detail.componentCount, toText(detail.isHide),
                            toText(detail.isInScene));
    }
    text += '\n';
    if (full)
        for (const TypeCounter& type : typeCounts)
            text += fmt::format("{}\t{}\n", type.t->fullName, type.count);
    return text;
}

void ObjectsCounter::SaveToLog() const {
    const std::tm now = fmt::localtime(std::time(nullptr));
    // canonical throws if the folder doesn't exist. It also drops a trailing slash, with which
    // parent_path would give the data folder itself.
    const std::filesystem::path folder =
        std::filesystem::canonical(Engine::current().application.dataPath).parent_path();
    // The time goes down to the second, so a second report within the same second overwrites the
    // first.
    const std::string path =
        fmt::format("{}/objectCount_{}_{}_{}_{}_{}_{}.txt", folder.string(), now.tm_year + 1900,
                    now.tm_mon + 1, now.tm_mday, now.tm_hour, now.tm_min, now.tm_sec);
    std::ofstream file(path, std::ios::binary);
    // The flush comes before the test, so that a failure to write out buffered text is noticed
    // too.
    if (!(file << GetLogContent(true)).flush()) throw IOException("can't write " + path);
    OmbraEngine::Log::info(GetLogContent(false) + "log to file: " + path);
}

void ObjectsCounter::LogToFileEx(std::string_view sortType) {
    count(sortType);
    SaveToLog();
    // CleanUp leaves typeCounts alone, so it is emptied here.
    typeCounts.clear();
    CleanUp();
}

void ObjectsCounter::CleanUp() {
    details.reset();
    Engine::current().resources.UnloadUnusedAssets();
}
