#pragma once
#include <string>
#include <string_view>

// Texts and their measures. Font ids are 0 to 19, or what generate_font returned:
//   0 a heavy comic display face, big; 2 medium; 9 giant      1 Arial, small; 4 Arial Bold, medium
//   3 a second display face, medium                           5 and 6, 7 and 8: faces with CJK, small and medium
// 10 to 19 are the same ten at twice the size. Colour codes change the colour of what follows and aren't drawn.

void draw_text(std::string_view text, double x, double y, int font = 1);
void draw_right_text(std::string_view text, double right, double y, int font = 1); // ends that far from the right edge
void draw_centered_text(std::string_view text, double y, int font = 1);            // across the window
void draw_text_angle_scale(std::string_view text, double x, double y, double angle, double scale, int font);
void draw_boxed_text(std::string_view text, double x, double y, double width, double height, double lineHeight,
                     int font = 1);
void draw_text_3d(std::string_view text, double x, double y, double z, double angleX, double angleY, double angleZ,
                  double size, int font = 1);

// An outlined version of a face, thickness in pixels; -1 on failure. The same arguments give the same id. Colour codes
// leave the outlines as they are.
int generate_font(int font, double scale, double thickness);

double get_string_length(std::string_view text, int font, bool raw = false); // at scale 1
std::string localize_rtl(std::string_view text);                             // ready to be drawn from left to right
std::string convert_rtl(std::string_view text);
