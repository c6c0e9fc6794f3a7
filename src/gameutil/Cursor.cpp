/*
 * Gives scripts the cursor by binding them to KZInputUtility; GetCursorPos hands back both
 * coordinates through outputs, next to a bool for the result.
 */
#include "gameutil/GameUtil.h"
#include "host/input/KZInputUtility.h"

using namespace LuaInterface;

namespace GameUtil {

namespace {

bool GetCursorPos(Out<int>& x, Out<int>& y) { return KZInputUtility::GetCursorPos(x.value, y.value); }

} // namespace

Family cursorFunctions() {
    static constexpr Function all[]{
        entry<&GetCursorPos>("GetCursorPos"),
        entry<&KZInputUtility::SetCursorPos>("SetCursorPos"),
        entry<&KZInputUtility::ShowCursor>("ShowCursor"),
    };
    return all;
}

} // namespace GameUtil
