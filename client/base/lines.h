#pragma once
#include "client/base/text.h"
#include <string>
#include <string_view>
#include <vector>

// How the server writes: lines of values with tabs between them, lines "WORD 0;value", and answers to actions.

std::vector<std::string_view> linesOf(std::string_view text);  // without line ends
std::vector<std::string_view> valuesOf(std::string_view text); // with blanks between them

std::optional<int> digitsIn(std::string_view text); // all of them as one number: 12 of "NEWSID 0;12"

// What another player wrote, as the one line that it is: with line breaks in it he could write lines of others.
std::string oneLine(std::string_view text);

// Reads the values of a line one after the other. Each ends with a tab; what follows the last tab is none.
//
//     LineReader line(text);
//     line.skip() >> item.itemid >> item.itemname;
//     if (!line.ok) return {};
class LineReader {
    std::string_view rest;

public:
    bool ok = true; // false once a value was missing, or a number none

    explicit LineReader(std::string_view line) : rest(line) {}

    std::string_view next();
    LineReader& skip(int values = 1);
    LineReader& operator>>(std::string& field);
    LineReader& operator>>(bool& field); // a 1
    LineReader& operator>>(double& field);
    LineReader& operator>>(int& field); // within two billions
};

// "SUBSCRIPTION 12;90000 Supporter": the word, the number and what follows it. Of any other line all is the word.
struct WordLine {
    std::string_view word, value;
    int number = 0;
    explicit WordLine(std::string_view line);
    bool is(std::string_view w) const { return word == w; }
    bool is(std::string_view w, int n) const { return word == w && number == n; }
};

// The server's word on what it was asked for: "GATEWAY 0; 0 1234" or "SUCCESS 0;1234" when that was done, "GATEWAY 0; 1
// No such player" or "ERROR 0;No such player" when it was refused. Numbers and texts may be missing. Of several lines a
// GATEWAY line decides.
struct GatewayAnswer {
    std::optional<bool> isDone; // nothing for a reply that doesn't tell
    std::string text;           // what it says besides
    std::string refused;        // why a part of it wasn't done, when the rest was
    explicit GatewayAnswer(std::string_view reply);
};

// A refusal in place of what was asked for: its text. Only the beginning tells: players' texts may hold any word.
std::optional<std::string> refusalIn(std::string_view reply);

// "<html>502 Bad Gateway</html>", or the like, in place of a reply. What a player has written may begin with a number.
bool isErrorPage(std::string_view text, bool isWritten = false);
