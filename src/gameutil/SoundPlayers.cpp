/*
 * Lets scripts mute or unmute the sound players in a whole tree of nodes, leaving out the plain
 * players on buttons.
 */
#include "engine/SceneNode.h"
#include "gameutil/GameUtil.h"
#include "ui/controls/Button.h"
#include "ui/controls/CooldownButton.h"
#include "world/assist/PlaySound.h"
#include "world/assist/PlayToggleSound.h"

using namespace OmbraEngine;

namespace GameUtil {

namespace {

// Buttons keep their sounds.
void ShouldNotPlaySoundInChildren(LuaInterface::Checked<SceneNode> tree, bool mute) {
    // Toggle sounds follow the flag wherever they sit, on buttons too.
    for (auto* player : tree->GetComponentsInChildren<OmbraAssist::PlayToggleSound>(true))
        player->ShouldNotPlay = mute;
    for (auto* player : tree->GetComponentsInChildren<OmbraAssist::PlaySound>(true)) {
        // Only the player's own node is looked at, so a player on a child of a button is still
        // muted.
        const SceneNode& node = *player->sceneNode();
        if (!node.GetComponent<UI::Button>() && !node.GetComponent<UI::CooldownButton>())
            player->ShouldNotPlay = mute;
    }
}

} // namespace

Family soundPlayerFunctions() {
    static constexpr Function all[]{
        entry<&ShouldNotPlaySoundInChildren>("ShouldNotPlaySoundInChildren"),
    };
    return all;
}

} // namespace GameUtil
