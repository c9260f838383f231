#pragma once
#include <string_view>

// Whether a file that the server sent is what its name says: a picture, a mod, a replay ... An error page or an empty
// file that came in its place isn't. Of other files only error pages are known.
bool isOfItsKind(std::string_view path, std::string_view content);
