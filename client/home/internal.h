#pragma once

// What loadHome hands the menu's frame.
namespace MVMenu {
void buildUserBar();
void buildBottomBar(bool leftOnly);
}
