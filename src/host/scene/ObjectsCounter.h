#pragma once

#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"

// Counts all that the engine has loaded, for a look at what grows. A report goes to a file beside the
// application's data folder, and its beginning to the log. Sorted by "count", by "name", or not at all.
class ObjectsCounter final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void UpdateCount() { count("count"); }
    void LogToFile() { LogToFileEx("count"); }
    void LogToFileEx(std::string_view sortType);
    void CleanUp(); // forgets the details, and has unused assets unloaded

    struct Detail final : Object { // of one root node, with all below it
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }

        Weak<OmbraEngine::SceneNode> sceneNode;
        int sceneNodeCount = 0;
        int componentCount = 0;
        bool isHide = false;
        bool isInScene = false; // not a template
    };
    struct TypeCounter {
        const TypeInfo* t;
        int count;
    };
    using Details = std::vector<Ref<Detail>>;
    std::optional<Details> details; // of the last count
    std::vector<TypeCounter> typeCounts;
    int sceneNodesInScene = 0;
    int componentsInScene = 0;
    int totalOjbectsCount = 0;

    void OnDestroy() override { CleanUp(); }

private:
    void count(std::string_view sortType);
    std::string GetLogContent(bool full) const;
    void SaveToLog() const;
};
