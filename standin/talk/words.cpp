#include "standin/talk/words.h"
#include "client/base/helpers.h"
#include "client/ui/text.h"
#include "engine/console.h"
#include "standin/folder.h"
#include <algorithm>
#include <map>

namespace {

std::string lastColour(std::string_view line) {
    for (size_t at = line.size(); at-- > 0;)
        if (const auto code = colorCodeAt(line, at); !code.empty()) return std::string(code);
    return {};
}
}

std::string_view takeWord(std::string_view& text) {
    text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
    const std::string_view word = text.substr(0, text.find_first_of(" \t"));
    text.remove_prefix(word.size());
    text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
    return word;
}

std::vector<std::string> linesOfFile(std::string_view path) {
    const std::string text = folder::read(path).value_or("");
    const auto lines = linesOf(text);
    return {lines.begin(), lines.end()};
}

std::vector<std::string> wrapped(std::string_view text, int font, double width) {
    auto lines = textAdapt(text, font, 1, width);
    for (size_t i = 1; i < lines.size(); ++i) lines[i].insert(0, lastColour(lines[i - 1]));
    for (std::string& line : lines) line = asSeen(line);
    return lines;
}

std::string senderOf(std::string_view line) {
    const size_t begin = line.find('<'), end = line.find('>', std::min(begin, line.size()));
    return end == line.npos ? "" : stripColors(line.substr(begin + 1, end - begin - 1));
}

std::string_view bareName(std::string_view name) {
    const size_t tag = name.find_last_of("])}");
    return tag == name.npos || tag + 1 == name.size() ? name : name.substr(tag + 1);
}
bool sameName(std::string_view a, std::string_view b) { return lower(bareName(a)) == lower(bareName(b)); }

std::string spoken(std::string_view english) {
    static std::string language;
    static std::map<std::string, std::string, std::less<>> texts;
    if (language != get_language()) {
        language = get_language();
        texts.clear();
        for (const std::string& line : linesOfFile("data/language/" + language + ".txt"))
            if (const size_t tab = line.find('\t'); tab != line.npos) texts[line.substr(0, tab)] = line.substr(tab + 1);
    }
    const auto text = texts.find(english);
    return std::string(text == texts.end() ? english : text->second);
}
