#pragma once
#include <filesystem>

// Plays a journey, a text file that tells what a player does and sees. Returns the program's exit code: 0 when all was
// as expected; otherwise the line, what was expected and what was there have been printed.
int run_journey(const std::filesystem::path& file);
