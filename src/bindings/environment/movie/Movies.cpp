/*
 * Builds the Lua class tables for a movie texture and a UI movie background, pairing C++ members
 * with the names that scripts use. A field binding reaches the data member itself, while a
 * property runs accessor functions: a write to playSpeed only stores a value, but a write to
 * playPosition goes through setPlayPosition. The name strings are the contract with scripts and
 * must stay as they are when a C++ member is renamed.
 */
#include "environment/movie/MovieTexture.h"
#include "environment/movie/UIMovieBackground.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

// playOnStart is a plain data member, so FieldOf supplies the setter that writeOnlyProperty needs.
// Scripts can assign it but get no getter.
ClassTable movieTexture() {
    return Class<MovieTexture>()
        .field<&MovieTexture::moviePath>("moviePath")
        .field<&MovieTexture::AbsolutePath>("AbsolutePath")
        .property<&MovieTexture::movieMaterial>("movieMaterial")
        .writeOnlyProperty<&Wrapping::FieldOf<&MovieTexture::playOnStart>::set>("playOnStart")
        .field<&MovieTexture::loopCount>("loopCount")
        .field<&MovieTexture::playSpeed>("playSpeed")
        .field<&MovieTexture::scanDuration>("scanDuration")
        .field<&MovieTexture::seekToKeyFrame>("seekToKeyFrame")
        .property<&MovieTexture::width>("width")
        .property<&MovieTexture::height>("height")
        .property<&MovieTexture::aspectRatio>("aspectRatio")
        .property<&MovieTexture::frameRate>("frameRate")
        .property<&MovieTexture::isPlaying>("isPlaying")
        .field<&MovieTexture::paused>("paused")
        .property<&MovieTexture::playPosition, &MovieTexture::setPlayPosition>("playPosition")
        .property<&MovieTexture::duration>("duration")
        .method<&MovieTexture::Play>("Play")
        .method<&MovieTexture::Stop>("Stop")
        .method<&MovieTexture::SetMovieMaterial>("SetMovieMaterial")
        .method<&MovieTexture::SetPictureTextures>("SetPictureTextures")
        .method<&MovieTexture::RemovePictureTextures>("RemovePictureTextures");
}

// Cam is bound with a setter alone, so a script that needs the camera again must keep its own
// reference.
ClassTable uiMovieBackground() {
    return Class<UIMovieBackground>()
        .writeOnlyProperty<&UIMovieBackground::setCam>("Cam")
        .property<&UIMovieBackground::Dist2Came, &UIMovieBackground::setDist2Came>("Dist2Came")
        .property<&UIMovieBackground::Aspect, &UIMovieBackground::setAspect>("Aspect");
}

} // namespace Bindings
