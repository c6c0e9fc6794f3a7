#include "bindings/Always.h"
#include "bindings/Via.h"
#include "engine/WWW.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

template <auto Field> constexpr auto getApp = getterOf<Field, &engine<&Engine::application>>;
template <auto Field> constexpr auto setApp = setterOf<Field, &engine<&Engine::application>>;
template <auto Member> constexpr auto ofApp = ofEngine<&Engine::application, Member>;
template <auto Member> constexpr auto scenes = ofEngine<&Engine::scenes, Member>;

// Every scene of the build counts as streamed.
bool isStreamed(std::string_view name) { return Engine::current().scenes.buildIndexOf(name) >= 0; }
float streamProgress(std::string_view name) { return isStreamed(name) ? 1 : 0; }

template <LoadSceneMode Mode> Ref<AsyncOperation> LoadLevelAsync(std::string_view name) {
    return Engine::current().scenes.LoadSceneAsync(name, Mode);
}
template <LoadSceneMode Mode> void LoadLevel(std::string_view name) { LoadLevelAsync<Mode>(name); }

template <auto Convert> std::optional<std::string> unlessNil(std::optional<std::string_view> text) {
    return text ? std::optional(Convert(*text)) : std::nullopt;
}

} // namespace

ClassTable application() {
    return Class<Application>()
        .staticProperty<getApp<&Application::absoluteURL>>("absoluteURL")
        .staticProperty<getApp<&Application::backgroundLoadingPriority>,
                        setApp<&Application::backgroundLoadingPriority>>("backgroundLoadingPriority")
        .staticProperty<getApp<&Application::dataPath>>("dataPath")
        .staticProperty<getApp<&Application::internetReachability>>("internetReachability")
        .staticProperty<&always<false>>("isEditor")
        .staticProperty<scenes<&SceneManager::isLoading>>("isLoadingLevel")
        .staticProperty<&always<true>>("isPlaying")
        .staticProperty<scenes<&SceneManager::sceneCountInBuildSettings>>("levelCount")
        .staticProperty<scenes<&SceneManager::lastLoadedIndex>>("loadedLevel")
        .staticProperty<scenes<&SceneManager::lastLoadedName>>("loadedLevelName")
        .staticProperty<getApp<&Application::persistentDataPath>>("persistentDataPath")
        .staticProperty<getApp<&Application::platform>>("platform")
        .staticProperty<getApp<&Application::runInBackground>, setApp<&Application::runInBackground>>(
            "runInBackground")
        .staticProperty<&always<0>>("streamedBytes")
        .staticProperty<getApp<&Application::streamingAssetsPath>>("streamingAssetsPath")
        .staticProperty<getApp<&Application::systemLanguage>>("systemLanguage")
        .staticProperty<getApp<&Application::targetFrameRate>, setApp<&Application::targetFrameRate>>(
            "targetFrameRate")
        .staticProperty<getApp<&Application::temporaryCachePath>>("temporaryCachePath")
        .readOnlyStaticField<&Application::ombraVersion>("ombraVersion")
        .function<via<&Engine::current, &Engine::CancelQuit>>("CancelQuit")
        .function<&isStreamed>("CanStreamedLevelBeLoaded")
        .function<&streamProgress>("GetStreamProgressForLevel")
        .function<ofApp<&Application::HasUserAuthorization>>("HasUserAuthorization")
        .function<&LoadLevel<LoadSceneMode::Single>>("LoadLevel")
        .function<&LoadLevel<LoadSceneMode::Additive>>("LoadLevelAdditive")
        .function<&LoadLevelAsync<LoadSceneMode::Additive>>("LoadLevelAdditiveAsync")
        .function<&LoadLevelAsync<LoadSceneMode::Single>>("LoadLevelAsync")
        .function<ofApp<&Application::OpenURL>>("OpenURL")
        .function<via<&Engine::current, &Engine::Quit>>("Quit")
        .function<ofApp<&Application::RequestUserAuthorization>>("RequestUserAuthorization");
}

ClassTable www() {
    return Class<WWW>()
        .function<&unlessNil<&WWW::EscapeURL>>("EscapeURL")
        .function<&unlessNil<&WWW::UnEscapeURL>>("UnEscapeURL");
}

} // namespace Bindings
