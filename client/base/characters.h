#pragma once
#include <string>
#include <string_view>
#include <vector>

// UTF-8 text by characters. A byte that belongs to no character counts as one, so that broken text is read to its end.

int countCharacters(std::string_view text);
size_t characterOffset(std::string_view text, int n); // of the n-th, from 0; within the text for any n
std::string_view characterRange(std::string_view text, int from, int count = 1 << 30);
std::vector<std::string_view> splitCharacters(std::string_view text);

// Several characters may be seen as one: a letter with its marks, a flag, an emoji with its skin tone. Where a text is
// cut and a cursor stands, none is taken apart: these give the nearest place up to the n-th character, and from there
// on.
int wholeUpTo(std::string_view text, int n);
int wholeFrom(std::string_view text, int n);
std::string_view shortened(std::string_view text, int most); // so many characters, or a few less
int backspace(std::string_view text, int cursor);            // where it goes: of a letter only the last mark is lost

char32_t codePoint(std::string_view character);
std::string characterOf(char32_t codePoint);

bool isLetter(std::string_view character);
std::string upperCase(std::string_view text); // Latin, Greek, Cyrillic and Armenian letters; the rest stays
std::string lowerCase(std::string_view text);
