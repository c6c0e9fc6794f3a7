/*
 * Gathers the movie class tables into one module, built on the first call and shared by later
 * ones.
 */
#include "bindings/environment/movie/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable movieTexture();
ClassTable uiMovieBackground();

const Module& environmentMovieModule() {
    static const Module module{
        .classes{
            movieTexture(),
            uiMovieBackground(),
        },
    };
    return module;
}

} // namespace Bindings
