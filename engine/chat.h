#pragma once
#include "engine/globals.h"
#include <string>
#include <string_view>
#include <vector>

// The engine's chat. Tab 0 is the main chat, higher ones are whispers. Lines arrive as "console" events.

void chat_input_activate();   // the hotkey that opens the chat input works
void chat_input_deactivate(); // it doesn't, and an open input closes; whoever calls it allows it again
bool chat_input_is_active();  // whether the player is writing
void chat_input_clear();

std::vector<std::string> get_chat_history(); // the last 100 messages that the player sent, oldest first
void add_chat_history(std::string_view text);
void send_chat_message(std::string_view text, int tab); // as it stands; commands go to run_cmd
std::string get_chat_tab_name(int tab);                 // the player whom a whisper tab belongs to
void close_chat_tab(int tab);
void hide_chat_button(); // the tabs' buttons, for this game

void draw_chat_messages(double x, double y);
void draw_chat_message(int message, double x, double y);
int get_chat_type(int message);
int get_total_chat_lines();
int get_cur_chat_lines();
int get_compact_chat_lines();
int get_full_mode_chat_lines();

// Discord, on Windows; elsewhere nothing happens. Two empty texts clear the presence.
void set_discord_rpc(std::string_view state, std::string_view detail);
void discord_accept_join(std::string_view user);
void discord_reject_join(std::string_view user);

// The ignore list is kept between runs. Modes are sums of IGNORE_MODE bits.
struct IgnoreListEntry {
    std::string name; // in lower case
    int mode = 0;
};
std::vector<IgnoreListEntry> get_ignore_list();
void add_ignore_list(std::string_view name, int mode = IGNORE_MODE::CHAT);
void remove_ignore_list(std::string_view name, int mode = IGNORE_MODE::ALL);
