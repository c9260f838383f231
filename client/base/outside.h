#pragma once
#include <string>
#include <string_view>

// What comes from players, files and servers goes through one of these before it becomes part of something that
// others read.

// "&name=value" of a request text. What would end the value or the line is encoded, ordinary text stays as it is.
std::string param(std::string_view name, std::string_view value);
std::string encoded(std::string_view value);
std::string decoded(std::string_view text); // what it says, "%26" being "&"

// A value within a console command: without line breaks and zero bytes, which would begin another one.
std::string commandText(std::string_view text);
// What a history of typed lines may keep of one: no room's password.
std::string withoutPassword(std::string_view line);

// Whether a name can be part of a path: it names something in its folder, and nothing else.
bool isPathName(std::string_view name);
bool isPathBelow(std::string_view path); // or lies in a folder there

// The folder of a player's customs as the file layer names it, "../custom/ann"; empty for a name that is no path name.
std::string customFolder(std::string_view player);
