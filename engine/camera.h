#pragma once
#include "engine/types.h"
#include <vector>

// The camera, and where things of the world are seen.

struct CameraInfoMisc {
    double hyp = 0, angle = 0;
};
struct CameraInfo {
    Vector3Base pos, lookat, perp; // from where, at what
    CameraInfoMisc other;
};
CameraInfo get_camera_info(); // of the view that is drawn
// For this frame, from a handler of "camera".
void set_camera_pos(double x, double y, double z);
void set_camera_lookat(double x, double y, double z);

struct CameraState {
    int mode = 0;  // CAMERA_MODE
    int cache = 0; // CAMERA_CACHE_MODE, of the keyframe recorder
};
CameraState get_camera_mode();
void set_camera_mode(int mode);            // with a look of its own, or the view that the client has just placed
void reset_camera(double transition = 1);  // to the default mode, gliding for longer the higher that is
void start_morvashop_camera(double angle); // tori from the front, turned by that many degrees

// What the player may do with it, by the keyboard and touch and by dragging. Whoever forbids it allows it again.
void enable_camera_movement();
void disable_camera_movement();
void enable_mouse_camera_movement();
void disable_mouse_camera_movement();

void set_fov(double degrees);
void set_camera_range(double minimum, double maximum, double speed = 1);
void set_camera_angle(double degrees);
struct CameraDepthOfFieldInfo {
    int supported = 0;
    double focal_length = 0, fstop = 0;
};
CameraDepthOfFieldInfo enable_depth_of_field(double focalLength, double fstop);
CameraDepthOfFieldInfo disable_depth_of_field();

// Camera keyframes of the loaded replay, one a frame at most.
struct CameraKeyFrame {
    int frame = 0;
    double speed = 1;
    bool interpolate = true; // glides to the next one
    Vector3Base pos, lookat;
};
std::vector<CameraKeyFrame> get_camera_keyframes();
int get_camera_keyframes_count();
void save_camera_keyframe(); // here and now
void save_camera_keyframe(int frame, double speed, bool updatePosition = true, bool interpolate = true);
bool delete_camera_keyframe(int frame);

// Places in the window, in layout units. Valid during "draw3d"; elsewhere as they were last drawn. For get_screen_pos z
// is 0 when the point lies in view; for joints and bodies it is their depth.
Vector3Base get_screen_pos(double x, double y, double z);
Vector3Base get_joint_screen_pos(int player, int joint);
Vector3Base get_body_screen_pos(int player, int body);
