/*
 * Builds the class tables through which Lua scripts reach the log filter, the object counter with
 * its details, and the platform configuration. Each function ties native members to the keys a
 * script uses, and returns the finished table. The small adapters before them cover what can't be
 * bound as it is: text that may be nil, and details that may be absent.
 */
#include "host/PlatformConfig.h"
#include "host/log/LogFilter.h"
#include "host/lua/Class.h"
#include "host/scene/ObjectsCounter.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

struct LogFilter { // a table needs a class
    static TypeInfo Type;
};
constinit TypeInfo LogFilter::Type{describeStatic("KZOmbraHelper")};

// Add is a template argument, so each binding gets an instance with its target built in; nil
// leaves the filter as it was.
template <auto Add> void unlessNil(std::optional<std::string> text) { // as "" it would be a prefix of all
    if (text) Add(std::move(*text));
}

// With a throw as its other branch the conditional stays an lvalue, so the result refers to the
// counter's own details and not to a copy that dies on return.
const ObjectsCounter::Details& details(ObjectsCounter& counter) {
    return counter.details ? *counter.details : throw NullReferenceException("nothing has been counted");
}
// Taken by value and then moved, so the counter holds a list of its own.
void setDetails(ObjectsCounter& counter, ObjectsCounter::Details details) {
    counter.details = std::move(details);
}

} // namespace

ClassTable logFilter() {
    return Class<LogFilter>()
        .function<&unlessNil<&KZOmbraHelper::AddIgoredLog>>("AddIgoredLog")
        .function<&unlessNil<&KZOmbraHelper::AddIgoredLogStart>>("AddIgoredLogStart");
}

ClassTable objectsCounter() {
    return Class<ObjectsCounter>()
        .property<&details, &setDetails>("details")
        .field<&ObjectsCounter::sceneNodesInScene>("sceneNodesInScene")
        .field<&ObjectsCounter::componentsInScene>("componentsInScene")
        .field<&ObjectsCounter::totalOjbectsCount>("totalOjbectsCount")
        .method<&ObjectsCounter::CleanUp>("CleanUp")
        .method<&ObjectsCounter::LogToFile>("LogToFile")
        .method<&ObjectsCounter::LogToFileEx>("LogToFileEx")
        .method<&ObjectsCounter::UpdateCount>("UpdateCount");
}

ClassTable countedDetail() {
    using D = ObjectsCounter::Detail;
    return Class<D>()
        .reflectOnly()
        .field<&D::sceneNode>("sceneNode")
        .field<&D::sceneNodeCount>("sceneNodeCount")
        .field<&D::componentCount>("componentCount")
        .field<&D::isHide>("isHide")
        .field<&D::isInScene>("isInScene");
}

ClassTable platformConfig() {
    return Class<PlatformConfig>()
        .function<&PlatformConfig::GetPlatForm>("GetPlatForm")
        .function<&PlatformConfig::GetSpecialRegion>("GetSpecialRegion")
        .function<&PlatformConfig::GetUpdateEntryConfig>("GetUpdateEntryConfig")
        .function<&PlatformConfig::SetResourceUpdateConfig>("SetResourceUpdateConfig")
        .function<&PlatformConfig::GetResourceUpdateConfig>("GetResourceUpdateConfig");
}

} // namespace Bindings
