#pragma once
#include <string>
#include <string_view>
#include <vector>

// UTF-8 text by characters. A byte that belongs to no character counts as one, so that broken text is read to its end.

int countCharacters(std::string_view text);
size_t characterOffset(std::string_view text, int n); // of the n-th, from 0; within the text for any n
std::string_view characterRange(std::string_view text, int from, int count = 1 << 30);
std::vector<std::string_view> splitCharacters(std::string_view text);

char32_t codePoint(std::string_view character);
std::string characterOf(char32_t codePoint);

bool isLetter(std::string_view character);
std::string upperCase(std::string_view text); // Latin, Greek and Cyrillic letters; the rest stays
std::string lowerCase(std::string_view text);
