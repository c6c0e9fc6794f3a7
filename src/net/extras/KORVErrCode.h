#pragma once

#include <cstdint>

namespace KORV {

// The results that servers report. The host itself passes them on unread.
enum KORVErrCode : std::int32_t {
    ERR_SUCCESS = 0,
    ERR_TOBECONTINUE = 1,
    ERR_INVALID_ACCOUNT = 2,
    ERR_TIMEOUT = 4,
    ERR_INVALID_ARGUMENT = 5,
    ERR_FRIEND_SYNCHRONIZE = 6,
    ERR_SERVERNOTSUPPLY = 7,
    ERR_COMMUNICATION = 8,
    ERR_ACCOUNTLOCKED = 9,
    ERR_INVALID_NONCE = 11,
    ERR_DELIVER_SEND = 21,
    ERR_DELIVER_TIMEOUT = 22,
    ERR_LOGINFAIL = 31,
    ERR_KICKOUT = 32,
    ERR_CREATEROLE = 33,
    ERR_DELETEROLE = 34,
    ERR_ROLELIST = 35,
    ERR_UNDODELROLE = 36,
    ERR_LINKISFULL = 39,
};

} // namespace KORV
