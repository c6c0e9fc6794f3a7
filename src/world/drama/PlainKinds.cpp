/*
 * Describes kinds of drama events as constexpr tables and makes a class of each. A table is itself
 * the template argument of PlainEvent, which takes its type name and its fields from it and passes
 * it down to the base that does the work. plainEventKinds() then collects the type descriptions of
 * these classes for its caller. A new kind therefore needs a table and an entry in that function,
 * and no class of its own.
 */
#include "world/drama/PlainKinds.h"

#include "world/drama/CGLuaEventTrigger.h"

using namespace OmbraEngine;

namespace {

using Ends = EventKind::Ends;

// Any value but 2 and 3 gives "speak": the default 1 as well as 0 or a number out of range.
std::string_view bubbleWord(int type) { return type == 2 ? "think" : type == 3 ? "shout" : "speak"; }

// The array begins at color 2, so 2 reads index 0, "friendly_player_name", and 7 reads index 5,
// "dead_name_color". Everything outside 2 to 7, such as 1, 0 or a negative number, falls back to
// the host player's name and never reaches the array. A longer array needs the upper bound raised
// with it.
std::string_view ColorType2String(int color) {
    constexpr std::string_view fromTwoOn[]{"friendly_player_name",     "enemy_player_name",
                                           "friendly_npc_name",        "enemy_active_npc_name",
                                           "enemy_passivity_npc_name", "dead_name_color"};
    return color >= 2 && color <= 7 ? fromTwoOn[color - 2] : "host_player_name";
}

// Shared by the tables that create an actor. Its initial is the address of a type description
// instead of a plain default value.
constexpr DataKey initPos{.key = "initPos", .initial = &Transform::Type, .onlyWhenSet = true};

// A line a field: its key, its default, and its stored name where that is another.
// clang-format off
constexpr EventKind attachObj{"CGLuaEventAttachObj", {
    {"hostid", ""},
    {"attachmentid", ""},
    {"hp", ""},
    {"bonename", ""},
    {"attach", true},
    {"offset", Vector3{}},
    {"rotation", Vector3{}},
}};
constexpr EventKind cameraAttach{"CGLuaEventCameraAttach", {
    {"id", ""},
}};
constexpr EventKind changeCamera{.name = "CGLuaEventChangeCamera", .keys = {
    {"usePlayerCamera", true},
}, .takesCamera = true};
// The timeKey has to repeat one of the table's own keys, here "continueTime"; rename both
// together.
constexpr EventKind continuing{.name = "CGLuaEventContinue", .keys = {
    {"action", 0},
    {"continueTime", 0.0f},
}, .ends = Ends::OnTime, .timeKey = "continueTime"};
// The third entry of a key is the stored name, so "object" here is stored as "controlObject" while
// the other two keep one name for both.
constexpr EventKind controlInGameObj{"CGLuaEventControlInGameObj", {
    {"action", 0},                  // CONTROLACTION: SHOW, HIDE
    {"object", 0, "controlObject"}, // CONTROLOBJECT: HOSTPLAYER, OTHERPLAYER, NPC
    {"objectId", 0},
}};
constexpr EventKind createHostPlayer{.name = "CGLuaEventCreateHostPlayer", .keys = {
    {"id", "hostplayer"},
    {"isMarried", false},
    {"isMarriedMale", true},
    {"scale", 1.0f},
    {"hide", false},
    initPos,
}, .preloads = true};
constexpr EventKind createNpcByTid{.name = "CGLuaEventCreateNPCByTID", .keys = {
    {"id", ""},
    {"templateID", 0},
    {"scale", 1.0f},
    {"hide", false},
    initPos,
}, .preloads = true};
constexpr EventKind createPlayer{"CGLuaEventCreatePlayer", {
    {"id", ""},
    {"resourceID", 0},
    {"scale", 1.0f},
    {"isHumanoid", true},
    {"hide", false},
    initPos,
}};
constexpr EventKind customer{"CGLuaEventCustomer", {
    {"type", 0},
    {"data", ""},
}};
// The default type 1 passes through bubbleWord and comes out as "speak".
constexpr EventKind displayBubble{.name = "CGLuaEventDisplayBubble", .keys = {
    {"targetID", ""},
    {"duration", 0.0f},
    {"textID", 0},
    {.key = "type", .initial = 1, .wordFor = bubbleWord}, // BUBBLE_TYPE, from 1: SPEAK, THINK, SHOUT
}, .ends = Ends::OnTime, .timeKey = "duration"};
// The default color 1 lies below the array in ColorType2String and so gives "host_player_name".
constexpr EventKind displayName{"CGLuaEventDisplayName", {
    {"targetID", ""},
    {"isHide", false},
    {"npcID", 0},
    {.key = "color", .initial = 1, .wordFor = ColorType2String}, // COLOR_TYPE; 1 is HostPlayer
}};
constexpr EventKind hideMapObj{"CGLuaEventHideMapObj", {
    {"hide", true},
    {"hierarchy", ""},
}};
constexpr EventKind hideObj{"CGLuaEventHideObj", {
    {"hide", true},
    {"id", ""},
}};
constexpr EventKind hideScene{.name = "CGLuaEventHideScene", .keys = {
    {"hide", true},
}, .takesCamera = true};
constexpr EventKind lightmap{"CGLuaEventLightmap", {
    {"id", ""},
    {"sourceHierarchy", ""},
    {"targetHierarchy", ""},
}};
constexpr EventKind playerChangeEquipment{"CGLuaEventPlayerChangeEquipment", {
    {"targetID", ""},
    {"appearanceArmorTid", 0},
}};
constexpr EventKind playerChangeState{.name = "CGLuaEventPlayerChangeState", .keys = {
    {"targetID", ""},
    {"durationTime", 0.0f},
    {"state", 0}, // PLAYER_STATE: Normal, Walk, Run, Sprint, Jump
}, .ends = Ends::AfterTime, .timeKey = "durationTime", .releasesAtFinish = true};
constexpr EventKind playerChangeWeapon{"CGLuaEventPlayerChangeWeapon", {
    {"inHand", false},
    {"hide", false},
    {"id", "", "objectID"},
}};
// The timeKey is "time", the key, and not "duration", the name under which it is stored. The
// default of -1 is not positive, which matters to Ends::OnTimeIfPositive.
constexpr EventKind playFx{.name = "CGLuaEventPlayFx", .keys = {
    {"id", ""},
    {"resourceID", 0},
    {"time", -1.0f, "duration"},
}, .ends = Ends::OnTimeIfPositive, .timeKey = "time", .preloads = true};
constexpr EventKind playMovie{"CGLuaEventPlayMovie", {
    {"isPckPath", false},
    {"streamAssetPath", ""},
    {"isSplitAlpha", false},
    {"disableWhenFinished", true},
    {"playAsFinished", false},
}};
constexpr EventKind rideDown{"CGLuaEventRideDown", {
    {"id", ""},
}};
// The first six keys are copied by index from createPlayer: id, resourceID, scale, isHumanoid,
// hide and initPos. A key added to or moved in that table has to be followed up here, since a
// seventh would not be taken over by itself.
constexpr EventKind rideOn{"CGLuaEventRideOn", {
    createPlayer.keys[0], createPlayer.keys[1], createPlayer.keys[2],
    createPlayer.keys[3], createPlayer.keys[4], createPlayer.keys[5],
    {"driverid", ""},
    {"shadow", true},
}};
// Unlike playFx, the default time is positive, so a text given no time of its own still has one of
// 3.
constexpr EventKind showText{.name = "CGLuaEventShowText", .keys = {
    {"panelId", "ui_cg"},
    {"textIndex", 0},
    {"time", 3.0f},
    {"hasTransition", false},
    {"bgFadeDelayTime", -1.0f},
    {"resourceID", 0},
}, .ends = Ends::OnTimeIfPositive, .timeKey = "time", .releasesAtFinish = true};
constexpr EventKind sound{"CGLuaEventSound", {
    {"sound", ""},
    {"soundType", 0}, // SoundType: SOUND2D, SOUND3D, BGMUSIC
    {"soundId", 0},
}};
constexpr EventKind systemSpeak{"CGLuaEventSystemSpeak", {
    {"speakId", 0},
}};
constexpr EventKind trapTrigger{.name = "CGLuaEventTrapTrigger", .keys = {
    {"id", ""},
    {"isHostPlayer", false},
    {"radius", 2.0f},
}, .waitsForPlayer = true};
constexpr EventKind visualEffect{"CGLuaEventVisualEffect", {
    {"targetID", ""},
    {"durationTime", 0.0f},
    {"effectName", ""},
}};
constexpr EventKind waitLoading{"CGLuaEventWaitLoading", {
    {"suspend", false},
}};
// clang-format on

template <const EventKind& Kind, class Base = CGLuaEvent> class PlainEvent : public Base {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    // The list is built at the first call and kept for the rest of the program, so the returned
    // span stays valid as long as nobody changes the vector.
    static std::span<const Field> fields() {
        static const std::vector<Field> all = Base::fieldsOf(Kind);
        return all;
    }

    // The table is a parameter so that a class built on another PlainEvent can hand its own down.
    // For rideOn, PlainEvent<createPlayer> receives rideOn and passes that on to CGLuaEvent, in
    // place of its default createPlayer.
    explicit PlainEvent(const EventKind& kind = Kind) : Base(kind) {}
};

// constinit has the description ready before any dynamic initialisation, so other static objects
// can use it whatever the order in which they are set up.
template <const EventKind& Kind, class Base>
constinit TypeInfo PlainEvent<Kind, Base>::Type{describe<PlainEvent<Kind, Base>, Base>(Kind.name)};

// Expands to one address for each table given, with the default base CGLuaEvent. A kind with
// another base can't go through here.
template <const EventKind&... Kinds> std::vector<TypeInfo*> classesOf() {
    return {&PlainEvent<Kinds>::Type...};
}

} // namespace

std::vector<TypeInfo*> plainEventKinds() {
    std::vector<TypeInfo*> all =
        classesOf<attachObj, cameraAttach, changeCamera, continuing, controlInGameObj, createHostPlayer,
                  createNpcByTid, createPlayer, customer, displayBubble, displayName, hideMapObj, hideObj,
                  hideScene, lightmap, playerChangeEquipment, playerChangeState, playerChangeWeapon, playFx,
                  playMovie, rideDown, showText, sound, systemSpeak, visualEffect, waitLoading>();
    // The base has to be written out: PlainEvent<rideOn> alone would be a different class, with
    // its own Type and without createPlayer's class beneath it.
    all.push_back(&PlainEvent<rideOn, PlainEvent<createPlayer>>::Type);
    // The trap takes its behaviour from CGLuaEventTrigger, which therefore has to accept an
    // EventKind and offer fieldsOf just as CGLuaEvent does.
    all.push_back(&PlainEvent<trapTrigger, CGLuaEventTrigger>::Type);
    return all;
}
