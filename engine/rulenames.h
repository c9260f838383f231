#pragma once
#include <string_view>

// The names of all rules but "mod", which sets them all.
namespace GameRuleName {
// clang-format off
inline constexpr std::string_view all[] = {
    "matchframes", "flags", "grip", "dismemberment", "fracture", "disqualification", "dqtimeout", "dqflag",
    "dismemberthreshold", "fracturethreshold", "pointthreshold", "winpoint", "dojotype", "dojosize", "engagedistance",
    "engageheight", "engagerotation", "damage", "sumo", "reactiontime", "drawwinner", "maxcontacts", "ghostlength",
    "ghostspeed", "ghostcustom", "grabmode", "tearthreshold", "numplayers", "turnframes", "gravity", "engageplayerpos",
    "engageplayerrot"};
// clang-format on
}
