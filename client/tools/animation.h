#pragma once
#include "engine/types.h"
#include <functional>
#include <optional>
#include <string_view>

// The small language in which an atmosphere's file says how its objects move: "X = X + 1; return math.sin(X / 20)". It
// reckons with numbers and remembers one, and can do nothing else.

class Animation {
public:
    struct Scope {
        double X = 0;          // what it remembers from frame to frame
        Vector3Base pos, size; // of the object
    };
    static std::optional<Animation> read(std::string_view text); // nothing for what isn't of the language
    std::optional<double> run(Scope& scope) const;               // nothing when it doesn't say "return"

private:
    std::function<std::optional<double>(Scope&)> code;
};
