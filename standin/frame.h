#pragma once

// One frame: the clocks, input, finished requests and downloads, one frame of a running fight, then the picture.
void play_frame();
