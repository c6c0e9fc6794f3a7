#include "effects/FxCache.h"
#include "effects/FxCacheMan.h"
#include "effects/FxOne.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {
namespace {

// The player's handlers are the host's own. Scripts can't make one, so all that they can give is nil.
struct EndHandler final : Object {
    static TypeInfo Type;
};
struct BeginHandler final : Object {
    static TypeInfo Type;
};
constinit TypeInfo EndHandler::Type{describeStatic("KZGFXEventHandler")};
constinit TypeInfo BeginHandler::Type{describeStatic("KZGFXBeginPlayEventHandler")};

template <class Handler> void takeNoHandler(FxOne&, Handler*) {}

FxOne* RequestFxEx(FxCacheMan& pool, std::string_view path, int priority, Out<bool>& isResourceInCache) {
    return pool.RequestFxEx(path, priority, isResourceInCache.value);
}

LuaOmbraEventHandlerImpl& listenersOf(FxOne& player) { return player.GetLuaOmbraEventHandlerImpl(); }

} // namespace

ClassTable fxCacheMan() {
    return Class<FxCacheMan>()
        .staticProperty<&FxCacheMan::Instance>("Instance")
        .staticField<&FxCacheMan::EnabledCulling>("EnabledCulling")
        .field<&FxCacheMan::RenderHide>("RenderHide")
        .field<&FxCacheMan::averageFxCost>("averageFxCost")
        .property<&FxCacheMan::currentFxCost>("currentFxCost")
        .field<&FxCacheMan::maxFxCount>("maxFxCount")
        .field<&FxCacheMan::maxUnusedFxCount>("maxUnusedFxCount")
        .staticProperty<&FxCacheMan::lodLevel, &FxCacheMan::setLodLevel>("lodLevel")
        .staticField<&FxCacheMan::HighLodLevel>("HighLodLevel")
        .staticField<&FxCacheMan::MidLodLevel>("MidLodLevel")
        .staticField<&FxCacheMan::CacheTime>("CacheTime")
        .function<&FxCacheMan::ClearStaticState>("ClearStaticState")
        .method<&FxCacheMan::ClearUnusedCache>("ClearUnusedCache")
        .method<&FxCacheMan::RequestFx>("RequestFx")
        .method<&RequestFxEx>("RequestFxEx")
        .method<&FxCacheMan::CreateUnusedFxCache>("CreateUnusedFxCache")
        .method<&FxCacheMan::GiveBack>("GiveBack")
        .method<&FxCacheMan::RemoveFx>("RemoveFx")
        .method<&FxCacheMan::GetFxList>("GetFxList")
        .method<&FxCacheMan::GetStableFxList>("GetStableFxList")
        .method<&FxCacheMan::onCostInc>("onCostInc")
        .method<&FxCacheMan::onCostDec>("onCostDec");
}

ClassTable fxOne() {
    return Class<FxOne>()
        .property<&FxOne::FxScale, &FxOne::setFxScale>("FxScale")
        .property<&FxOne::Stable>("Stable")
        .field<&FxOne::mName>("mName")
        .field<&FxOne::id>("id")
        .field<&FxOne::resId>("resId")
        .field<&FxOne::mDuration>("mDuration")
        .field<&FxOne::priority>("priority")
        .field<&FxOne::mFx>("mFx")
        .field<&FxOne::mOldLayer>("mOldLayer")
        .method<&FxOne::OnTouch>("OnTouch")
        .method<&FxOne::ClearTouch>("ClearTouch")
        .method<&FxOne::GetStartTime>("GetStartTime")
        .method<&FxOne::GetParticleSystemsMaxLifeTime>("GetParticleSystemsMaxLifeTime")
        .method<&FxOne::GetCost>("GetCost")
        .method<&FxOne::IsPlaying>("IsPlaying")
        .method<&takeNoHandler<EndHandler>>("AddEndHandler")
        .method<&takeNoHandler<EndHandler>>("RemoveEndHandler")
        .method<&takeNoHandler<BeginHandler>>("AddBeginPlayEventHander")
        .method<&takeNoHandler<BeginHandler>>("RemoveBeginPlayEventHander")
        .method<&FxOne::OnBeginPlay>("OnBeginPlay")
        .method<&FxOne::ClearAllOnBeginCallbackForLua>("ClearAllOnBeginCallbackForLua")
        .method<&FxOne::ClearAllBeforeLifeEndCallbackForLua>("ClearAllBeforeLifeEndCallbackForLua")
        .method<&FxOne::PlayWithCallback>("PlayWithCallback")
        .method<&FxOne::AddBeginPlayCallback>("AddBeginPlayCallback")
        .method<&FxOne::AddBeforeLifeEndCallback>("AddBeforeLifeEndCallback")
        .method<&FxOne::CallLuaAfterBeginPlay>("CallLuaAfterBeginPlay")
        .method<&FxOne::Play2>("Play2")
        .method<&FxOne::Play>("Play")
        .method<&FxOne::DelayLifeEnd>("DelayLifeEnd")
        .method<&FxOne::PlayDo>("PlayDo")
        .method<&FxOne::StopPlay>("StopPlay")
        .method<&FxOne::Stop>("Stop")
        .method<&listenersOf>("GetLuaOmbraEventHandlerImpl");
}

} // namespace Bindings
