/*
 * Describes sprite selection, sprite lists, their animator and the video player to Lua. The video
 * player has three ways to start, two of which are local functions that adapt the arguments of
 * UIVideoPlayer::Play.
 */
#include "host/lua/Class.h"
#include "ui/graphics/ImageSpriteSelector.h"
#include "ui/graphics/SpriteListAnimator.h"
#include "ui/graphics/UIVideoPlayer.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;

namespace Bindings {

namespace {

// Starts with two empty callbacks, so the script need not pass any.
void play(UIVideoPlayer& player) { player.Play({}, {}); }

// The numbers of references that the script has made itself. They are the player's once it starts.
void playWithReferences(UIVideoPlayer& player, lua_State* L, int onPrepared, int onFinished) {
    // Asked before anything is taken over: if the player may not start, both numbers remain the
    // script's to release. The two takeOver calls may run in either order, which does not matter
    // since each handles its own number.
    if (player.mayStart())
        player.Play(LuaRegistryRef::takeOver(L, onPrepared), LuaRegistryRef::takeOver(L, onFinished));
}

} // namespace

ClassTable imageSpriteSelector() {
    using S = ImageSpriteSelector;
    return Class<S>()
        .property<&S::spriteName, &S::setSpriteName>("spriteName")
        .property<&S::Sprites, &S::setSprites>("Sprites")
        .field<&S::SpriteToTest>("SpriteToTest")
        .method<&S::GetSpriteByName>("GetSpriteByName");
}

ClassTable spriteList() {
    return Class<SpriteList>().property<&SpriteList::sprites, &SpriteList::setSprites>("sprites");
}

// The element type is nested in SpriteList but needs a table of its own for its name and sprite.
ClassTable oneSprite() {
    using S = SpriteList::OneSprite;
    return Class<S>().field<&S::name>("name").field<&S::sprite>("sprite");
}

ClassTable spriteListAnimator() {
    using A = SpriteListAnimator;
    return Class<A>()
        .field<&A::fps>("fps")
        .field<&A::spriteNamePrefix>("spriteNamePrefix")
        .method<&A::Refresh>("Refresh")
        .method<&A::ReplaceSpriteList>("ReplaceSpriteList")
        .method<&A::RefreshAndPlay>("RefreshAndPlay");
}

// "Play" takes no callbacks, "Play_2" takes two reference numbers, and "PlayWithCallbacks" is the
// member itself.
ClassTable uiVideoPlayer() {
    using P = UIVideoPlayer;
    return Class<P>()
        .field<&P::videoName>("videoName")
        .field<&P::isLoop>("isLoop")
        .method<&play>("Play")
        .method<&playWithReferences>("Play_2")
        .method<&P::Stop>("Stop")
        .method<&P::Play>("PlayWithCallbacks");
}

} // namespace Bindings
