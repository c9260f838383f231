#pragma once
#include "client/ui/look.h"
#include <string>
#include <string_view>

// One picture of a sheet.
struct AtlasData {
    std::string filename;
    Rect atlas; // in its pixels
};

namespace FlagManager {
inline constexpr const char* ver = "5.60";
AtlasData GetFlagInfoByCode(std::string_view code); // the first flag for a code that there isn't
}
