#pragma once

// The fight on phones and tablets: its buttons, camera, chat, hub and banners. And every player's joint tooltip.

namespace Touch {
void load();
}
