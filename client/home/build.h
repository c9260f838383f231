#pragma once

// What the frame is handed.
namespace MVMenu {
void buildUserBar();
void buildBottomBar(bool leftOnly);
}
