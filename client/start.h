#pragma once

// Loads the managers, once and in their order. The menu does it when it opens; a script that needs one of them does it
// for itself, also when the menu may not open.
void loadManagers();
