#pragma once
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A journey as it is written: a command a line, of words.

struct Word {
    // A pattern of journal.h, in which `{KEY}` stands too. What is meant as itself has a backslash before it.
    std::string text;
    bool quoted = false;               // wholly or in part; such a word is no keyword
    size_t equals = std::string::npos; // of FIELD=VALUE
    bool is(std::string_view keyword) const { return !quoted && text == keyword; }
};

struct Command {
    std::filesystem::path file;
    int line = 0;
    std::string written; // as it stands there
    std::vector<Word> words;
    std::string place() const { return file.string() + ":" + std::to_string(line); }
};

// Why a journey stopped.
struct JourneyError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// All commands, those of included files in their place. Throws what is wrong, with its file and line.
std::vector<Command> read_script(const std::filesystem::path& file);
std::vector<Command> read_script(std::string_view text, const std::filesystem::path& file); // for messages and includes

std::string escaped(std::string_view text); // the word that means this text and nothing else
std::string plain(std::string_view word);   // the text that it means; a `*` is then just that
