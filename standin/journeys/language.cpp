#include "engine/console.h"
#include "engine/text.h"
#include "standin/folder.h"
#include "standin/journeys/words.h"
#include <algorithm>

// Texts lie in files of lines: the key, a TAB and the text. The menu's are in one folder, tutorials and events bring
// their own; what a language lacks is shown in English.

namespace {

std::string menuFile(std::string_view language) {
    return "data/script/system/language/" + std::string(language) + ".txt";
}

std::vector<std::string> filesOf(const std::string& language) {
    std::vector<std::string> files{menuFile(language)};
    for (const std::string folder : {"data/tutorials/", "data/script/events/"})
        for (const std::string& name : folder::list(folder))
            if (name.ends_with("_" + language + ".txt")) files.push_back(folder + name);
    return files;
}

bool hasKey(std::string_view line, std::string_view key) {
    return line.starts_with(key) && (line.size() == key.size() || line[key.size()] == '\t');
}

std::optional<std::string> find(const std::string& file, std::string_view key) {
    std::optional<std::string> found; // a later line replaces an earlier one
    const std::string content = folder::read(file).value_or("");
    for (std::string_view rest = content; !rest.empty();) {
        std::string_view line = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        if (line.ends_with('\r')) line.remove_suffix(1);
        if (!hasKey(line, key)) continue;
        line.remove_prefix(std::min(key.size() + 1, line.size()));
        found = line.substr(0, line.find('\t'));
    }
    return found;
}
}

std::string language_text(std::string_view key) {
    for (const std::string& language : {get_language(), std::string("english")})
        for (const std::string& file : filesOf(language)) {
            auto text = find(file, key);
            if (!text) continue;
            for (size_t lineBreak; (lineBreak = text->find("\\n")) != text->npos;) text->replace(lineBreak, 2, "\n");
            return localize_rtl(*text); // as it is seen
        }
    throw JourneyError("no language file has the text {" + std::string(key) + "}");
}

void set_language_text(std::string_view key, std::string_view text) {
    const std::string file = menuFile(get_language());
    std::string content = folder::read(file).value_or("");
    if (!content.empty() && !content.ends_with('\n')) content += '\n';
    content += std::string(key) + '\t';
    for (const char c : text)
        if (c == '\n')
            content += "\\n";
        else
            content += c;
    folder::write(file, content + '\n');
}
