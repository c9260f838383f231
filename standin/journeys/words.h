#pragma once
#include "standin/journeys/script.h"
#include <optional>
#include <span>

// The words of a command as it runs, taken from the left. What is missing or makes no sense stops the journey.
class Words {
    std::span<const Word> words;
    const Word& next();

public:
    explicit Words(std::span<const Word> words) : words(words) {}
    bool empty() const { return words.empty(); }
    void end() const; // nothing may follow

    bool take(std::string_view keyword); // if it is the next word
    bool isNumber() const;               // whether the next word is one, and no text in quotes
    std::string pattern();               // as journal.h understands it, texts in the place of their {KEY}s
    std::string text();
    double number();

    struct Field {
        std::string name, value; // the value as a pattern
    };
    // If the next word is NAME=VALUE, with one of these names or any.
    std::optional<Field> field(std::span<const std::string_view> names = {});
};

// The text that the game shows for a key, in the language in force. Throws when no language file has it.
std::string language_text(std::string_view key);
void set_language_text(std::string_view key, std::string_view text);
