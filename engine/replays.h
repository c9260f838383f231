#pragma once
#include <optional>
#include <string>
#include <string_view>

// Replay files and folders, named below the replay folder. Nothing on success, else an error text for the player.

using ReplayError = std::optional<std::string>;

ReplayError rename_replay(std::string_view path, std::string_view newPath); // another folder moves it
ReplayError delete_replay(std::string_view path);
ReplayError add_replay_subfolder(std::string_view path);
ReplayError remove_replay_subfolder(std::string_view path);
ReplayError rename_replay_subfolder(std::string_view path, std::string_view newPath);
