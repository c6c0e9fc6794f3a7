#include "audio/clips/SoundCacheMan.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace {

// The name of a clip or of a type, which nil can't be.
struct SoundName : std::string_view {};

} // namespace

template <> struct LuaInterface::LuaValue<SoundName> : LuaValue<std::string_view> {
    static SoundName read(lua_State* L, int index) {
        if (lua_isnil(L, index)) throw ArgumentNullException("name");
        return {checkText(L, index)};
    }
};

namespace Bindings {

namespace {

SoundOne* requestSound(SoundCacheMan& cache, SoundName name, SoundName type, std::int32_t priority) {
    return cache.RequestSound(name, type, priority);
}
void removeSound(SoundCacheMan& cache, SoundName name) { cache.RemoveSound(name); }
bool getTypeMute(SoundCacheMan& cache, SoundName type) { return cache.GetMute(type); }
void setTypeMute(SoundCacheMan& cache, SoundName type, bool mute, bool instant) {
    cache.SetMute(type, mute, instant);
}
void setTypeMaxCount(SoundCacheMan& cache, SoundName type, std::int32_t count) {
    cache.SetVolumeMaxCount(type, count);
}

} // namespace

ClassTable soundCacheMan() {
    using Cache = SoundCacheMan;
    return Class<Cache>()
        .staticProperty<&Cache::Instance>("Instance")
        .property<&Cache::maxUnusedSoundCount, &Cache::setMaxUnusedSoundCount>("maxUnusedSoundCount")
        .staticField<&Cache::goPrefab>("goPrefab")
        .function<&Cache::ClearStaticState>("ClearStaticState")
        .method<&requestSound>("RequestSound")
        .method<&Cache::GiveBack>("GiveBack")
        .method<&removeSound>("RemoveSound")
        .method<&getTypeMute>("GetMute")
        .method<&setTypeMute>("SetMute")
        .method<&setTypeMaxCount>("SetVolumeMaxCount");
}

ClassTable soundOne() {
    return Class<SoundOne>()
        .field<&SoundOne::IsPlaying>("IsPlaying")
        .field<&SoundOne::volume>("volume")
        .property<&SoundOne::currentVolume, &SoundOne::setCurrentVolume>("currentVolume")
        .property<&SoundOne::mute, &SoundOne::setMute>("mute")
        .field<&SoundOne::minDistance>("minDistance")
        .field<&SoundOne::maxDistance>("maxDistance")
        .field<&SoundOne::IsPlaying>("m_playing")
        .field<&SoundOne::m_type>("m_type")
        .method<&SoundOne::Play>("Play")
        .method<&SoundOne::Stop>("Stop");
}

} // namespace Bindings
