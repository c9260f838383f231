#pragma once

// The desktop's file picker runs as a program of its own beside the game.
void poll_file_picker();  // raises "filebrowser_select" once the player has chosen
void close_file_picker(); // at the game's end, when it is still open
