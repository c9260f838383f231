#include "client/data/filekinds.h"
#include "client/base/lines.h"
#include <algorithm>

namespace {

template <class Is>
bool hasLine(std::string_view content, Is is) {
    return std::ranges::any_of(linesOf(content), is);
}
bool isKeyword(std::string_view text) {
    return !text.empty() && std::ranges::all_of(text, [](char c) { return isDigit(c) || (c >= 'A' && c <= 'Z'); });
}

// All formats have a zero byte early on, and no text has one.
bool isPicture(std::string_view content) {
    constexpr size_t header = 18;
    return content.size() > header && content.substr(0, header).find('\0') != content.npos;
}
bool isModel(std::string_view content) {
    return hasLine(content, [](std::string_view line) { return line.starts_with("v "); });
}
bool isMod(std::string_view content) { // "matchframes 500"
    return hasLine(content, [](std::string_view line) {
        const auto values = valuesOf(line);
        return values.size() > 1 && parseNumber(values[1]) &&
               std::ranges::all_of(values[0], [](char c) { return c == '_' || (c >= 'a' && c <= 'z'); });
    });
}
bool hasKeys(std::string_view content) { // "FRAME 0; 1 2"
    return hasLine(content, [](std::string_view text) {
        const WordLine line(text);
        return line.word.size() < text.size() && isKeyword(line.word);
    });
}
bool hasSteps(std::string_view content) {
    return hasLine(content, [](std::string_view line) { return line.starts_with("STEP"); });
}
bool hasTexts(std::string_view content) { // "MESSAGE1\tHello"
    return hasLine(content, [](std::string_view line) {
        const size_t tab = line.find('\t');
        return tab != line.npos && isKeyword(line.substr(0, tab));
    });
}

struct Kind {
    std::string_view folder, ending; // of the path, where they matter
    bool (*isOne)(std::string_view content);
};
constexpr Kind kinds[] = {{"", ".tga", isPicture},
                          {"", ".png", isPicture},
                          {"", ".jpg", isPicture},
                          {"", ".obj", isModel},
                          {"", ".mvm", isMod},
                          {"", ".rpl", hasKeys},
                          {"custom/", "/item.dat", hasKeys},
                          {"/events/", ".dat", hasSteps},
                          {"/tutorials/", ".dat", hasSteps},
                          {"/events/", ".txt", hasTexts},
                          {"/tutorials/", ".txt", hasTexts}};
}

bool isOfItsKind(std::string_view path, std::string_view content) {
    const auto kind = std::ranges::find_if(
        kinds, [path](const Kind& k) { return path.ends_with(k.ending) && path.find(k.folder) != path.npos; });
    return kind == std::end(kinds) ? !isErrorPage(content) : kind->isOne(content);
}
