#include "standin/journeys/script.h"
#include "standin/folder.h"
#include <charconv>
#include <optional>

namespace fs = std::filesystem;

namespace {

constexpr int deepestInclude = 20;

bool isSpecial(char c) { return c == '*' || c == '{' || c == '\\'; }
void append(std::string& word, char c) {
    if (isSpecial(c)) word += '\\';
    word += c;
}

struct Reader {
    std::string_view rest;
    fs::path file;
    int line = 0;

    [[noreturn]] void fail(const std::string& what) const {
        throw JourneyError(file.string() + ":" + std::to_string(line) + ": " + what);
    }

    std::string_view nextLine() {
        const size_t end = std::min(rest.find('\n'), rest.size());
        std::string_view text = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        ++line;
        if (text.ends_with('\r')) text.remove_suffix(1);
        return text;
    }

    // What follows a backslash within quotes.
    void escape(std::string_view& text, std::string& word) const {
        const char c = text.empty() ? '\0' : text[0];
        const size_t kind = std::string_view("nrt\"\\{*").find(c);
        if (c && kind != std::string_view::npos) {
            append(word, "\n\r\t\"\\{*"[kind]);
            text.remove_prefix(1);
            return;
        }
        unsigned byte = 0;
        if (c != 'x' || text.size() < 3 || std::from_chars(&text[1], &text[1] + 2, byte, 16).ptr != &text[1] + 2)
            fail("there is no \\" + std::string(text.substr(0, 1)) + ": write \\\\ for a backslash");
        append(word, static_cast<char>(byte));
        text.remove_prefix(3);
    }

    // A `{KEY}` stays as it is, and is read when the command runs.
    void key(std::string_view& text, std::string& word) const {
        const size_t end = text.find('}');
        if (end == text.npos || end == 0) fail("a { begins a {KEY}: write \"\\{\" for a brace");
        word += '{';
        word += text.substr(0, end + 1);
        text.remove_prefix(end + 1);
    }

    Word word(std::string_view& text) const {
        Word word;
        bool inQuotes = false;
        while (!text.empty()) {
            const char c = text[0];
            if (!inQuotes && (c == ' ' || c == '\t' || c == '#')) break;
            text.remove_prefix(1);
            if (c == '"') {
                inQuotes = !inQuotes;
                word.quoted = true;
            } else if (c == '\\' && inQuotes) {
                escape(text, word.text);
            } else if (c == '{') {
                key(text, word.text);
            } else if (c == '*') {
                word.text += c;
            } else {
                if (c == '=' && !inQuotes && word.equals == std::string::npos) word.equals = word.text.size();
                append(word.text, c);
            }
        }
        if (inQuotes) fail("a quote isn't closed");
        return word;
    }

    std::vector<Word> words(std::string_view text) const {
        std::vector<Word> words;
        while (true) {
            text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
            if (text.empty() || text[0] == '#') return words;
            words.push_back(word(text));
        }
    }

    // The lines that `<<` stands for.
    Word block() {
        const int begin = line;
        Word word;
        word.quoted = true;
        while (!rest.empty()) {
            const std::string_view before = rest, text = nextLine();
            if (text == "end") return word;
            word.text += escaped(before.substr(0, before.size() - rest.size()));
        }
        line = begin;
        fail("no line \"end\" follows this <<");
    }

    void readAll(std::vector<Command>& commands, int depth);
};

void Reader::readAll(std::vector<Command>& commands, int depth) {
    while (!rest.empty()) {
        const std::string written(nextLine());
        Command command{file, line, written, words(written)};
        if (command.words.empty()) continue;
        if (command.words.back().is("<<")) command.words.back() = block();
        if (!command.words[0].is("include")) {
            commands.push_back(std::move(command));
            continue;
        }
        if (command.words.size() != 2) fail("include takes a file");
        if (depth == deepestInclude) fail("this file includes itself");
        const fs::path included = file.parent_path() / plain(command.words[1].text);
        const auto text = folder::contentOf(included);
        if (!text) fail("can't read " + included.string());
        Reader{*text, included}.readAll(commands, depth + 1);
    }
}
}

std::vector<Command> read_script(std::string_view text, const fs::path& file) {
    std::vector<Command> commands;
    Reader{text, file}.readAll(commands, 0);
    return commands;
}
std::vector<Command> read_script(const fs::path& file) {
    const auto text = folder::contentOf(file);
    if (!text) throw JourneyError("can't read " + file.string());
    return read_script(*text, file);
}

std::string escaped(std::string_view text) {
    std::string word;
    for (const char c : text) append(word, c);
    return word;
}
std::string plain(std::string_view word) {
    std::string text;
    for (size_t i = 0; i < word.size(); ++i) {
        if (word[i] == '\\' && i + 1 < word.size()) ++i;
        text += word[i];
    }
    return text;
}
