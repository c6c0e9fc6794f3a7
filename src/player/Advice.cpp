/*
 * Turns the state of a start that has stopped into one text for whoever runs the game. The cases
 * that are no error come first: an open question, an update that was cut off, scripts that stopped
 * themselves, a start that ran out of frames. What is left is a failed step, and its text comes
 * from the table by the step's number. Nothing is stored here; the game, Ending and the Lua state
 * are asked at each call.
 */
#include "player/Advice.h"

#include "app/HostApplication.h"
#include "host/lua/LuaState.h"
#include "player/Ending.h"
#include "update/KZUpdateUIManager.h"

#include <fmt/format.h>

#include <filesystem>
#include <iterator>

using Step = HostApplication::Step;

namespace {

// By the step that the start came to: what to do. {0} is the game folder, {1} the folder with the scripts.
constexpr const char* advice[] = {
    "{0}/shipped/entrypoint/standard.xml must say how to start. It is one XML element, such as "
    "<entry DevMode=\"True\" SkipMovie=\"True\" RelativeAssetsPath=\"./assets\" WriteLogFile=\"True\" "
    "WriteLogLevel=\"5\"/>.",
    "The error above says what the host misses.",
    "The error above says why there is no Lua state.",
    "{0}/shipped/toskelconfig.xml may be left out. If it is there, it is one XML element, such as "
    "<toskel debug=\"False\" enable=\"True\"/>.",
    "The error above says what is wrong with the expansion files of {0}/shipped/config/obb_config.xml.",
    "The error above says why the update failed. {0}/shipped/config/update_entry.xml must say whom to ask. A "
    "game that is played as it is has an element dir_server without an address there, as the sample game "
    "does.",
    "The error above names the package that is missing.",
    "{1} needs Types/Vector.lua and Types/Rect.lua, as the sample game has them. The error above says what "
    "is wrong.",
    "{1}/preload.lua must return a function that loads the other scripts and then says true. The error "
    "above names the script and the line.",
    "The scripts must define GetGameDataSendFilter(), which returns a table, {{}} for a start."};
// StartGame has no text itself, so its number is the count of the steps before it. This checks the
// count alone: two swapped texts would still compile.
static_assert(std::size(advice) == static_cast<std::size_t>(Step::StartGame),
              "every step before StartGame needs its advice, in the order of the steps");

} // namespace

// Outside the Update step the manager isn't asked at all.
std::optional<std::string> questionOfStart(const HostApplication& game) {
    return game.step() == Step::Update ? KZUpdateUIManager::Instance().openQuestion() : std::nullopt;
}

std::string adviceOnStart(const HostApplication& game, const std::string& folder) {
    const Step step = game.step();
    if (step >= Step::StartGame) return "";
    if (const auto question = questionOfStart(game)) return "The update says: " + *question;
    if (step == Step::Update && Ending::isAsked())
        return "Its update was cut off, and goes on at the next start.";
    if (step >= Step::VectorModules && !LuaInterface::wLua::L) // a start that fails leaves Lua open
        return "Its scripts stopped it with GameUtil.StopGame() before StartGame was called.";
    // No error was logged in this case, so the table's "the error above" would point at nothing.
    if (game.isBusy())
        return step == Step::Preload ? "The function that preload.lua returns has not said true yet."
                                     : "There were not enough frames for the start.";

    // Works on the text alone, without the disk: "game/./assets" becomes "game/assets".
    const std::filesystem::path assets = std::filesystem::path(game.config.AssetsPath).lexically_normal();
    // The format is picked at run time, hence fmt::runtime. A text may leave out either argument,
    // and {{}} comes out as {}.
    std::string text =
        fmt::format(fmt::runtime(advice[static_cast<std::size_t>(step)]), folder, (assets / "Lua").string());
    // The steps before Packages are explained by their own text; the two hints below are about the
    // assets.
    if (step < Step::Packages) return text;
    if (game.config.UsePrologueRes)
        text += fmt::format(" This start was the prologue's, which has its own folder, {}.", assets.string());
    if (!game.config.DevMode)
        text += fmt::format(" Scripts that are loose files are only played when "
                            "{}/shipped/entrypoint/standard.xml is XML and says DevMode=\"True\".",
                            folder);
    return text;
}
