#include "client/base/outside.h"
#include "client/base/text.h"
#include <algorithm>
#include <charconv>

std::string param(std::string_view name, std::string_view value) {
    return "&" + std::string(name) + "=" + encoded(value);
}
std::string encoded(std::string_view value) {
    constexpr char digits[] = "0123456789ABCDEF";
    std::string text;
    for (const char c : value) {
        if (!isControl(c) && std::string_view("&=%#+").find(c) == std::string_view::npos) {
            text += c;
            continue;
        }
        const auto byte = static_cast<unsigned char>(c);
        text += {'%', digits[byte / 16], digits[byte % 16]};
    }
    return text;
}
std::string decoded(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        const char* digits = text.data() + i + 1;
        unsigned byte = 0;
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            plain += static_cast<char>(byte);
            i += 2;
        } else
            plain += text[i];
    }
    return plain;
}

std::string commandText(std::string_view text) {
    std::string command(text);
    std::erase_if(command, [](char c) { return c == '\n' || c == '\r' || c == '\0'; });
    return command;
}

std::string withoutPassword(std::string_view line) {
    constexpr std::pair<std::string_view, int> commands[] = {// with the words that come before the password
                                                             {"/passwd", 1},
                                                             {"/pass", 1},
                                                             {"/pa", 1},
                                                             {"/join", 2},
                                                             {"/jo", 2}};
    const std::string command = lower(line.substr(0, line.find(' ')));
    const auto known = std::ranges::find(commands, command, &std::pair<std::string_view, int>::first);
    if (known == std::end(commands)) return std::string(line);
    size_t end = 0;
    for (int word = 0; word < known->second; ++word) {
        end = std::min(line.find_first_not_of(' ', end), line.size());
        end = std::min(line.find(' ', end), line.size());
    }
    return std::string(line.substr(0, end));
}

bool isPathName(std::string_view name) {
    constexpr size_t longest = 240; // bytes; with an ending a file system takes 255
    if (name.empty() || name.size() > longest || name == "." || name == "..") return false;
    return std::none_of(name.begin(), name.end(),
                        [](char c) { return isControl(c) || c == '/' || c == '\\' || c == ':'; });
}

bool isPathBelow(std::string_view path) {
    const size_t slash = path.find('/');
    if (!isPathName(path.substr(0, slash))) return false;
    return slash == path.npos || isPathBelow(path.substr(slash + 1));
}

std::string customFolder(std::string_view player) { return isPathName(player) ? "../custom/" + lower(player) : ""; }
