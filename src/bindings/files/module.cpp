/*
 * Gathers the file class tables into one module. The builders are declared here by hand, so a
 * signature that differs from the definition shows up as a compile or link error.
 */
#include "bindings/files/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable extractZipFileForLua();
ClassTable fileDownloaderForLua();
ClassTable fileMd5ForLua();
ClassTable packageDiffUtility();
ClassTable streamingAssetHelper();

const Module& filesModule() {
    static const Module module{
        .classes{
            extractZipFileForLua(),
            fileDownloaderForLua(),
            fileMd5ForLua(),
            packageDiffUtility(),
            streamingAssetHelper(),
        },
    };
    return module;
}

} // namespace Bindings
