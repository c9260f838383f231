#include "client/data/texts.h"
#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/text.h"
#include "engine/console.h"
#include "engine/text.h"
#include <algorithm>
#include <cmath>
#include <functional>
#include <unordered_map>

namespace {

struct KeyHash : std::hash<std::string_view> {
    using is_transparent = void;
};
std::unordered_map<std::string, std::string, KeyHash, std::equal_to<>> texts;
std::string loaded; // the language that they are in

const std::string none;

bool runsFromTheRight(std::string_view language) { return language == "arabic" || language == "hebrew"; }

void setFontsAndAlignments(bool fromTheRight) {
    FONTS::BIG = fromTheRight ? FONTS::LMEDIUM : 0;
    FONTS::MEDIUM = fromTheRight ? FONTS::LMEDIUM : 2;
    LEFT = fromTheRight ? int(RIGHT) : 0;
    LEFTBOT = fromTheRight ? int(RIGHTBOT) : 3;
    LEFTMID = fromTheRight ? int(RIGHTMID) : 6;
}

File fileOf(std::string_view language) {
    return Files::Open("../data/script/system/language/" + std::string(language) + ".txt");
}

// A line is the key, a TAB and the text.
template <class F>
void eachText(File file, F f) {
    for (const std::string& line : file.readAll()) {
        if (line.starts_with('#')) continue;
        const size_t keyEnd = std::min(line.find('\t'), line.size()), from = std::min(keyEnd + 1, line.size());
        f(line.substr(0, keyEnd), line.substr(from, line.find('\t', from) - from));
    }
}
}

const std::string& tr(std::string_view key) {
    const auto text = texts.find(key);
    return text == texts.end() ? none : text->second;
}
bool hasText(std::string_view key) { return texts.contains(key); }

std::string tr(std::string_view key, std::initializer_list<std::string_view> rest) {
    std::string_view left = tr(key);
    std::string text;
    bool hasPlaces = false;
    for (size_t at; (at = left.find('{')) != left.npos && at + 2 < left.size(); left.remove_prefix(at + 3)) {
        const size_t place = size_t(left[at + 1] - '1');
        text += left.substr(0, at);
        if (place < rest.size()) text += rest.begin()[place];
        hasPlaces = true;
    }
    text += left;
    if (hasPlaces) return text;
    for (const std::string_view part : rest)
        if (!part.empty()) text.append(text.empty() ? "" : " ").append(part);
    return text;
}
std::string_view forCount(double count, std::string_view one, std::string_view many) {
    const double last = std::fmod(count, 100);
    const bool isOne = loaded == "arabic" ? count != 2 && (last < 3 || last > 10) : count == 1;
    return isOne ? one : many;
}
std::string counted(double count, std::string_view one, std::string_view many) {
    return num(count) + " " + tr(forCount(count, one, many));
}
std::string withinLine(std::string_view name) { return loaded == "german" ? std::string(name) : lowerCase(name); }
std::string questionMark() { return loaded == "arabic" ? "؟" : "?"; }

double MVMenu::headingScale(double scale) { return scale * getFontMod(0) / getFontMod(FONTS::BIG); }

const std::string& MVMenu::textLanguage() { return loaded; }

bool loadTexts(std::string_view name) {
    const std::string language(name.empty() ? "english" : name); // an engine that knows of no language gives none
    setFontsAndAlignments(runsFromTheRight(language));
    if (loaded == language && !MV_MENU_DEBUG) return true;

    texts.clear();
    loaded.clear();
    File file = fileOf(language);
    if (!file) file = fileOf("english");
    if (!file) return false;
    eachText(std::move(file), [](std::string key, std::string text) { texts[std::move(key)] = std::move(text); });
    if (language != "english")
        eachText(fileOf("english"),
                 [](std::string key, std::string text) { texts.try_emplace(std::move(key), std::move(text)); });
    loaded = language;
    LanguageChanged.tell();
    return true;
}
