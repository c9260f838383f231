// Stands in for what isn't built yet; a real definition replaces it. Goes away when nothing is left.
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/frame.h"
#include "standin/input.h"
#include "standin/journeys/journeys.h"
#include "standin/picture/gpu.h"
#include "standin/picture/picture.h"
#include "standin/picture/scene.h"
#include "standin/service/account.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "standin/window.h"
#include "engine/appearance.h"
#include "engine/camera.h"
#include "engine/chat.h"
#include "engine/console.h"
#include "engine/downloads.h"
#include "engine/draw.h"
#include "engine/draw3d.h"
#include "engine/files.h"
#include "engine/game.h"
#include "engine/keyboard.h"
#include "engine/network.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "engine/purchases.h"
#include "engine/replays.h"
#include "engine/rooms.h"
#include "engine/scripts.h"
#include "engine/sound.h"
#include "engine/text.h"
#include "engine/window.h"
#include "engine/world.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

[[gnu::weak]] void load_player(int player, std::string_view name) {}
[[gnu::weak]] JointColors get_joint_colors(int player, int joint) { return {}; }
[[gnu::weak]] JointColor get_joint_color(int player, int joint) { return {}; }
[[gnu::weak]] void set_joint_color(int player, int relax, int force, std::optional<int> joint) {}
[[gnu::weak]] void set_joint_relax_color(int player, int color) {}
[[gnu::weak]] void set_joint_force_color(int player, int color) {}
[[gnu::weak]] void set_selected_joint_relax_color(int player, int joint, int color) {}
[[gnu::weak]] void set_selected_joint_force_color(int player, int joint, int color) {}
[[gnu::weak]] void set_joint_replay_color(int player, int color) {}
[[gnu::weak]] void set_blood_color(int player, int color) {}
[[gnu::weak]] void set_torso_color(int player, int color) {}
[[gnu::weak]] void set_ghost_color(int player, int color) {}
[[gnu::weak]] void set_ground_impact_color(int player, int color) {}
[[gnu::weak]] void set_gradient_primary_color(int player, int color) {}
[[gnu::weak]] void set_gradient_secondary_color(int player, int color) {}
[[gnu::weak]] void set_gradient_color(int player, int primary, int secondary) {}
[[gnu::weak]] void set_hair_color(int player, int color) {}
[[gnu::weak]] void set_body_color(int player, int body, int color) {}
[[gnu::weak]] void set_timex_color(int player, int color) {}
[[gnu::weak]] void set_body_effect(int player, int slot, const DrawEffect& effect) {}
[[gnu::weak]] void set_trail_color(int player, int color) {}
[[gnu::weak]] void set_separate_trail_color(int player, int limb, int color) {}
[[gnu::weak]] void set_separate_trail_color(int player, int limb, double r, double g, double b, double a) {}
[[gnu::weak]] void add_trail_particle(int player, int limb, const Vector3Base& from, const Vector3Base& to) {}
[[gnu::weak]] void set_hair_settings(int player, const HairSettings& settings) {}
[[gnu::weak]] void reset_hair(int player) {}
[[gnu::weak]] int get_flame_setting(int player, int flame, int setting) { return {}; }
[[gnu::weak]] void set_flame_setting(int setting, int value, int flame, int player) {}
[[gnu::weak]] bool get_flame_playback() { return {}; }
[[gnu::weak]] void set_flame_playback(bool playing) {}
[[gnu::weak]] void set_flame_texture(int player, std::string_view folder, std::string_view name) {}
[[gnu::weak]] bool load_flame_texture(std::string_view path, int flame) { return {}; }
[[gnu::weak]] void step_flames() {}
[[gnu::weak]] MorvashopPlayerColors set_morvashop(int player) { return {}; }
[[gnu::weak]] void uninit_morvashop() {}
[[gnu::weak]] void set_body_texture(int body, std::string_view file) {}
[[gnu::weak]] CameraInfo get_camera_info() { return {}; }
[[gnu::weak]] void set_camera_pos(double x, double y, double z) {}
[[gnu::weak]] void set_camera_lookat(double x, double y, double z) {}
[[gnu::weak]] CameraState get_camera_mode() { return {}; }
[[gnu::weak]] void set_camera_mode(int mode) {}
[[gnu::weak]] void reset_camera(double transition) {}
[[gnu::weak]] void start_morvashop_camera(double angle) {}
[[gnu::weak]] void enable_camera_movement() {}
[[gnu::weak]] void disable_camera_movement() {}
[[gnu::weak]] void enable_mouse_camera_movement() {}
[[gnu::weak]] void disable_mouse_camera_movement() {}
[[gnu::weak]] void set_fov(double degrees) {}
[[gnu::weak]] void set_camera_range(double minimum, double maximum, double speed) {}
[[gnu::weak]] void set_camera_angle(double degrees) {}
[[gnu::weak]] CameraDepthOfFieldInfo enable_depth_of_field(double focalLength, double fstop) { return {}; }
[[gnu::weak]] CameraDepthOfFieldInfo disable_depth_of_field() { return {}; }
[[gnu::weak]] std::vector<CameraKeyFrame> get_camera_keyframes() { return {}; }
[[gnu::weak]] int get_camera_keyframes_count() { return {}; }
[[gnu::weak]] void save_camera_keyframe() {}
[[gnu::weak]] void save_camera_keyframe(int frame, double speed, bool updatePosition, bool interpolate) {}
[[gnu::weak]] bool delete_camera_keyframe(int frame) { return {}; }
[[gnu::weak]] Vector3Base get_screen_pos(double x, double y, double z) { return {}; }
[[gnu::weak]] Vector3Base get_joint_screen_pos(int player, int joint) { return {}; }
[[gnu::weak]] Vector3Base get_body_screen_pos(int player, int body) { return {}; }
[[gnu::weak]] void chat_input_activate() {}
[[gnu::weak]] void chat_input_deactivate() {}
[[gnu::weak]] bool chat_input_is_active() { return {}; }
[[gnu::weak]] void chat_input_clear() {}
[[gnu::weak]] std::vector<std::string> get_chat_history() { return {}; }
[[gnu::weak]] void add_chat_history(std::string_view text) {}
[[gnu::weak]] void send_chat_message(std::string_view text, int tab) {}
[[gnu::weak]] std::string get_chat_tab_name(int tab) { return {}; }
[[gnu::weak]] void close_chat_tab(int tab) {}
[[gnu::weak]] void hide_chat_button() {}
[[gnu::weak]] void draw_chat_messages(double x, double y) {}
[[gnu::weak]] void draw_chat_message(int message, double x, double y) {}
[[gnu::weak]] int get_chat_type(int message) { return {}; }
[[gnu::weak]] int get_total_chat_lines() { return {}; }
[[gnu::weak]] int get_cur_chat_lines() { return {}; }
[[gnu::weak]] int get_compact_chat_lines() { return {}; }
[[gnu::weak]] int get_full_mode_chat_lines() { return {}; }
[[gnu::weak]] void set_discord_rpc(std::string_view state, std::string_view detail) {}
[[gnu::weak]] void discord_accept_join(std::string_view user) {}
[[gnu::weak]] void discord_reject_join(std::string_view user) {}
[[gnu::weak]] std::vector<IgnoreListEntry> get_ignore_list() { return {}; }
[[gnu::weak]] void add_ignore_list(std::string_view name, int mode) {}
[[gnu::weak]] void remove_ignore_list(std::string_view name, int mode) {}
[[gnu::weak]] void echo(std::string_view text, int tab, bool nocallback) {}
[[gnu::weak]] void run_cmd(std::string_view command, bool online, bool silent) {}
[[gnu::weak]] void open_menu(int menu) {}
[[gnu::weak]] void close_menu() {}
[[gnu::weak]] void open_dialog_box(int action, std::string_view message, std::string_view data, bool network) {}
[[gnu::weak]] void set_hint_override(std::string_view text) {}
[[gnu::weak]] void set_mouse_cursor(int state, bool now) {}
[[gnu::weak]] std::string get_language() { return {}; }
[[gnu::weak]] void set_language(std::string_view language, bool deferred) {}
[[gnu::weak]] void set_build_version(std::string_view version) {}
[[gnu::weak]] void usage_event(std::string_view name, double value) {}
[[gnu::weak]] void reset_server() {}
[[gnu::weak]] int get_errno() { return {}; }
[[gnu::weak]] void run_tutorial(int tutorial) {}
[[gnu::weak]] std::vector<std::string> get_downloads() { return {}; }
[[gnu::weak]] void clear_download() {}
[[gnu::weak]] void download_morvashop() {}
[[gnu::weak]] void download_inventory(std::string_view name) {}
[[gnu::weak]] void download_clan() {}
[[gnu::weak]] void download_clan_logo(int clan) {}
[[gnu::weak]] void download_quest(std::string_view name) {}
[[gnu::weak]] void download_global_quests() {}
[[gnu::weak]] void download_head(std::string_view name) {}
[[gnu::weak]] void download_mod(std::string_view name) {}
[[gnu::weak]] void download_replay(int replay, std::string_view name) {}
[[gnu::weak]] void set_color(double r, double g, double b, double a) {}
[[gnu::weak]] void draw_quad(double x, double y, double width, double height, int texture) {}
[[gnu::weak]] void draw_quad(double x, double y, double width, double height, int texture, int mode, const Color& tint, const QuadRegion& region) {}
[[gnu::weak]] void draw_line(double x1, double y1, double x2, double y2, double width) {}
[[gnu::weak]] void draw_triangle(const Vector3Base& a, const Vector3Base& b, const Vector3Base& c) {}
[[gnu::weak]] void draw_disk(double x, double y, double inner, double outer, int slices, int loops, double start, double sweep, int blend) {}
[[gnu::weak]] int load_texture(std::string_view path) { return {}; }
[[gnu::weak]] void unload_texture(int texture) {}
[[gnu::weak]] std::optional<std::string> set_texture_wrapmode(int texture, int mode) { return {}; }
[[gnu::weak]] int generate_texture_gradient(const Color& from, const Color& to, int body) { return {}; }
[[gnu::weak]] int generate_texture_gradient(int fromColor, int toColor, int body) { return {}; }
[[gnu::weak]] ColorInfo get_color_info(int color) { return {}; }
[[gnu::weak]] Color get_color_rgba(int color) { return {}; }
[[gnu::weak]] void set_viewport(double x, double y, double width, double height) {}
[[gnu::weak]] void set_draw_effect(const DrawEffect& effect) {}
[[gnu::weak]] void draw_box_m(const Vector3Base& pos, const Vector3Base& sides, const MatrixMV& rot, int texture, bool nodepth) {}
[[gnu::weak]] void draw_sphere_m(const Vector3Base& pos, double radius, const MatrixMV& rot, int texture, bool nodepth) {}
[[gnu::weak]] void draw_capsule_m(const Vector3Base& pos, double length, double radius, const MatrixMV& rot, int texture, bool nodepth) {}
[[gnu::weak]] void draw_obj_m(int model, const Vector3Base& pos, const Vector3Base& scale, const MatrixMV& rot, bool nodepth) {}
[[gnu::weak]] void draw_box(const Vector3Base& pos, const Vector3Base& sides, const Vector3Base& angles, int texture, bool nodepth) {}
[[gnu::weak]] void draw_sphere(const Vector3Base& pos, double radius, const Vector3Base& angles, int texture, bool nodepth) {}
[[gnu::weak]] void draw_capsule(const Vector3Base& pos, double length, double radius, const Vector3Base& angles, int texture, bool nodepth) {}
[[gnu::weak]] void draw_obj(int model, const Vector3Base& pos, const Vector3Base& scale, const Vector3Base& angles, bool nodepth) {}
[[gnu::weak]] void draw_disk_3d(const Vector3Base& pos, double inner, double outer, int slices, int loops, double start, double sweep, int blend) {}
[[gnu::weak]] void draw_line_3d(const Vector3Base& from, const Vector3Base& to, double width) {}
[[gnu::weak]] bool load_obj(int model, std::string_view path, bool absolute) { return {}; }
[[gnu::weak]] void unload_obj(int model) {}
[[gnu::weak]] void draw_ground_impact(int player, double age) {}
[[gnu::weak]] void clear_ground_impact(std::optional<int> player) {}
[[gnu::weak]] std::FILE* io_open(std::string_view path, std::string_view mode, bool root, std::string& error) { return {}; }
[[gnu::weak]] std::optional<int> file_open(std::string_view path, std::string_view mode, bool root) { return {}; }
[[gnu::weak]] std::string file_read(int file) { return {}; }
[[gnu::weak]] bool file_write(int file, std::string_view text) { return {}; }
[[gnu::weak]] void file_close(int file) {}
[[gnu::weak]] std::vector<std::string> get_files(std::string_view folder, std::string_view suffix) { return {}; }
[[gnu::weak]] std::vector<std::string> get_folders(std::string_view folder) { return {}; }
[[gnu::weak]] bool is_folder(std::string_view path) { return {}; }
[[gnu::weak]] std::optional<std::string> find_mod(std::string_view file) { return {}; }
[[gnu::weak]] bool export_mod(std::string_view path) { return {}; }
[[gnu::weak]] void delete_mod(std::string_view file) {}
[[gnu::weak]] void delete_shader(std::string_view file) {}
[[gnu::weak]] int remove_cache() { return {}; }
[[gnu::weak]] std::optional<int> remove_customs() { return {}; }
[[gnu::weak]] bool open_file_browser(const std::vector<std::string>& descriptionsAndExtensions) { return {}; }
[[gnu::weak]] void share_file(std::string_view path) {}
[[gnu::weak]] void screenshot(std::string_view file, int type) {}
[[gnu::weak]] void start_new_game(bool safe) {}
[[gnu::weak]] void freeze_game() {}
[[gnu::weak]] void unfreeze_game() {}
[[gnu::weak]] void toggle_game_pause(bool singleFrame) {}
[[gnu::weak]] bool is_game_paused() { return {}; }
[[gnu::weak]] int is_game_frozen() { return {}; }
[[gnu::weak]] bool players_accept_input() { return {}; }
[[gnu::weak]] void step_game(bool singleFrame) {}
[[gnu::weak]] void run_frames(int frames) {}
[[gnu::weak]] void edit_game() {}
[[gnu::weak]] void select_player(int player, bool mute) {}
[[gnu::weak]] void disable_player_select(int player) {}
[[gnu::weak]] void set_gameover_timelimit(double limit) {}
[[gnu::weak]] void set_gameover(int type, int winner) {}
[[gnu::weak]] void set_dq(int player) {}
[[gnu::weak]] int get_turn_frame(int turn) { return {}; }
[[gnu::weak]] void step_to_end() {}
[[gnu::weak]] void speedgraph_reset() {}
[[gnu::weak]] void open_replay(std::string_view path, int cache, double maxPositionError, double maxVelocityError) {}
[[gnu::weak]] void rewind_replay() {}
[[gnu::weak]] void rewind_replay_to_frame(int frame) {}
[[gnu::weak]] void play_next_replay() {}
[[gnu::weak]] void play_prev_replay() {}
[[gnu::weak]] double get_replay_cache() { return {}; }
[[gnu::weak]] ReplaySpeed get_replay_speed() { return {}; }
[[gnu::weak]] void set_replay_speed(double speed, bool now) {}
[[gnu::weak]] GameRules get_game_rules() { return {}; }
[[gnu::weak]] std::string get_gamerule(std::string_view rule) { return {}; }
[[gnu::weak]] void set_gamerule(std::string_view rule, std::string_view value) {}
[[gnu::weak]] void set_default_rules() {}
[[gnu::weak]] void enable_menu_keyboard() {}
[[gnu::weak]] void enable_menu_keyboard(const KeyboardField& field) {}
[[gnu::weak]] void disable_menu_keyboard() {}
[[gnu::weak]] void set_menu_keyboard(int type, bool autocompletion, int returnkey) {}
[[gnu::weak]] void keyboard_learn_word(std::string_view word) {}
[[gnu::weak]] int get_shift_key_state() { return {}; }
[[gnu::weak]] int get_keyboard_ctrl() { return {}; }
[[gnu::weak]] int get_keyboard_alt() { return {}; }
[[gnu::weak]] int get_right_alt_key_state() { return {}; }
[[gnu::weak]] int get_keyboard_shift() { return {}; }
[[gnu::weak]] int get_keyboard_capslock() { return {}; }
[[gnu::weak]] int get_keyboard_numlock() { return {}; }
[[gnu::weak]] int get_keyboard_scrolllock() { return {}; }
[[gnu::weak]] int get_keyboard_gui() { return {}; }
[[gnu::weak]] std::optional<std::string> get_clipboard_text() { return {}; }
[[gnu::weak]] int get_network_task() { return {}; }
[[gnu::weak]] std::string get_network_response() { return {}; }
[[gnu::weak]] std::string get_network_error() { return {}; }
[[gnu::weak]] void download_server_info(std::string_view request) {}
[[gnu::weak]] void download_market_info(std::string_view parameters) {}
[[gnu::weak]] void download_server_file(std::string_view request, int mode) {}
[[gnu::weak]] void get_latest_version() {}
[[gnu::weak]] void get_player_userinfo(std::string_view name) {}
[[gnu::weak]] void download_payments_history() {}
[[gnu::weak]] void fetch_replay_results(int list, int offset, std::string_view search) {}
[[gnu::weak]] void fetch_replay_comments(int replay) {}
[[gnu::weak]] void fetch_ranking_toplist(std::string_view mod) {}
[[gnu::weak]] void fetch_ranking_trends() {}
[[gnu::weak]] void claim_quest(const std::vector<int>& quests) {}
[[gnu::weak]] void claim_quest_global(int quest) {}
[[gnu::weak]] void claim_reward() {}
[[gnu::weak]] void battlepass_claim_reward() {}
[[gnu::weak]] void check_color_achievement(int color) {}
[[gnu::weak]] void report_player(std::string_view name, std::string_view reason, std::string_view message, std::string_view replay) {}
[[gnu::weak]] void upload_replay(std::string_view name, std::string_view description, std::string_view tags, std::string_view file) {}
[[gnu::weak]] void upload_event_replay(std::string_view name, std::string_view description, std::string_view tags, std::string_view file) {}
[[gnu::weak]] void upload_item_texture(int inventid, std::string_view image) {}
[[gnu::weak]] void upload_texture_image(std::string_view target, std::string_view image) {}
[[gnu::weak]] void submit_texture_item_mode(int inventid, int mode) {}
[[gnu::weak]] void buy_qc(std::string_view itemAndPrice) {}
[[gnu::weak]] void buy_st(std::string_view itemAndPrice) {}
[[gnu::weak]] void get_notifications_count() {}
[[gnu::weak]] void get_notifications(int after) {}
[[gnu::weak]] void get_notifications_pmtext(int message) {}
[[gnu::weak]] void delete_notification(int message) {}
[[gnu::weak]] void update_qc_balance(bool reward) {}
[[gnu::weak]] void refresh_reward() {}
[[gnu::weak]] void initiate_delete_account() {}
[[gnu::weak]] void download_replay_result(int list, int offset, std::string_view search) {}
[[gnu::weak]] void download_replay_comments(int replay) {}
[[gnu::weak]] void download_fetch_bounties() {}
[[gnu::weak]] void check_global_achievements() {}
[[gnu::weak]] int get_option(std::string_view name) { return {}; }
[[gnu::weak]] void set_option(std::string_view name, int value) {}
[[gnu::weak]] void save_custom_config() {}
[[gnu::weak]] void set_graphics_option(int id, int value) {}
[[gnu::weak]] void reload_graphics() {}
[[gnu::weak]] Color get_shader_option(int id) { return {}; }
[[gnu::weak]] bool set_shader_option(int id, const Color& value, bool rebuildSky, int skyResolution) { return {}; }
[[gnu::weak]] bool is_mobile() { return {}; }
[[gnu::weak]] bool is_steam() { return {}; }
[[gnu::weak]] bool is_steam_logon() { return {}; }
[[gnu::weak]] std::optional<double> get_steam_stat(std::string_view name) { return {}; }
[[gnu::weak]] PlayerMaster get_master() { return {}; }
[[gnu::weak]] bool enable_blur() { return {}; }
[[gnu::weak]] void disable_blur() {}
[[gnu::weak]] void play_haptics(double strength, int kind) {}
[[gnu::weak]] void request_app_review() {}
[[gnu::weak]] void open_achievements() {}
[[gnu::weak]] bool is_gamecenter_available() { return {}; }
[[gnu::weak]] void open_gamecenter_dashboard() {}
[[gnu::weak]] void award_achievement(int achievement) {}
[[gnu::weak]] int get_tutorial_level() { return {}; }
[[gnu::weak]] void set_tutorial_level(int tutorial) {}
[[gnu::weak]] void set_ranking_qualifygames(int games) {}
[[gnu::weak]] void register_platform_mtx(const std::vector<int>& items) {}
[[gnu::weak]] std::string get_platform_item_price(int item) { return {}; }
[[gnu::weak]] std::optional<int> buy_platform_mtx(int item) { return {}; }
[[gnu::weak]] int get_purchase_done() { return {}; }
[[gnu::weak]] std::string get_purchase_message() { return {}; }
[[gnu::weak]] void open_url(std::string_view address, bool login) {}
[[gnu::weak]] ReplayError rename_replay(std::string_view path, std::string_view newPath) { return {}; }
[[gnu::weak]] ReplayError delete_replay(std::string_view path) { return {}; }
[[gnu::weak]] ReplayError add_replay_subfolder(std::string_view path) { return {}; }
[[gnu::weak]] ReplayError remove_replay_subfolder(std::string_view path) { return {}; }
[[gnu::weak]] ReplayError rename_replay_subfolder(std::string_view path, std::string_view newPath) { return {}; }
[[gnu::weak]] void refresh_roomlist() {}
[[gnu::weak]] std::optional<int> get_roomlist_num_rooms() { return {}; }
[[gnu::weak]] std::optional<RoomListInfo> get_roomlist_room_info(int index) { return {}; }
[[gnu::weak]] std::vector<std::string> get_bouts() { return {}; }
[[gnu::weak]] std::optional<QueuePlayerInfo> get_bout_info(int index) { return {}; }
[[gnu::weak]] std::vector<std::string> get_spectators() { return {}; }
[[gnu::weak]] std::optional<QueuePlayerInfo> get_spectator_info(int index) { return {}; }
[[gnu::weak]] int get_current_netid() { return {}; }
[[gnu::weak]] std::optional<OnlineRoomInfo> get_room_info() { return {}; }
[[gnu::weak]] BetInfo get_bet_info(int player) { return {}; }
[[gnu::weak]] MatchmakerData get_matchmaker() { return {}; }
[[gnu::weak]] void add_script(std::string_view path, Callback<void()> script) {}
[[gnu::weak]] SoundCategory get_sound_category(int category) { return {}; }
[[gnu::weak]] void set_sound_category(int category, int enabled, int default_) {}
[[gnu::weak]] void play_sound(int sound, double volume) {}
[[gnu::weak]] int get_volume() { return {}; }
[[gnu::weak]] void set_volume(int volume) {}
[[gnu::weak]] void disable_sound() {}
[[gnu::weak]] void enable_sound() {}
[[gnu::weak]] void draw_text(std::string_view text, double x, double y, int font) {}
[[gnu::weak]] void draw_right_text(std::string_view text, double right, double y, int font) {}
[[gnu::weak]] void draw_centered_text(std::string_view text, double y, int font) {}
[[gnu::weak]] void draw_text_angle_scale(std::string_view text, double x, double y, double angle, double scale, int font) {}
[[gnu::weak]] void draw_boxed_text(std::string_view text, double x, double y, double width, double height, double lineHeight, int font) {}
[[gnu::weak]] void draw_text_3d(std::string_view text, double x, double y, double z, double angleX, double angleY, double angleZ, double size, int font) {}
[[gnu::weak]] int generate_font(int font, double scale, double thickness) { return {}; }
[[gnu::weak]] double get_string_length(std::string_view text, int font, bool raw) { return {}; }
[[gnu::weak]] std::string localize_rtl(std::string_view text) { return {}; }
[[gnu::weak]] std::string convert_rtl(std::string_view text) { return {}; }
[[gnu::weak]] WindowSize get_window_size() { return {}; }
[[gnu::weak]] WindowSafeSize get_window_safe_size() { return {}; }
[[gnu::weak]] WindowMaximumSize get_maximum_window_size() { return {}; }
[[gnu::weak]] int get_maximum_dpi_scale() { return {}; }
[[gnu::weak]] DpiAwarenessInfo get_dpiawareness() { return {}; }
[[gnu::weak]] WorldState get_world_state() { return {}; }
[[gnu::weak]] BodyInfo get_body_info(int player, int body) { return {}; }
[[gnu::weak]] void set_body_pos(int player, int body, double x, double y, double z) {}
[[gnu::weak]] void set_body_sides(int player, int body, double x, double y, double z) {}
[[gnu::weak]] void set_body_rotation(int player, int body, double x, double y, double z) {}
[[gnu::weak]] void set_body_rotation_m(int player, int body, const MatrixMV& rot) {}
[[gnu::weak]] Vector3Base get_body_linear_vel(int player, int body) { return {}; }
[[gnu::weak]] void set_body_linear_vel(int player, int body, double x, double y, double z) {}
[[gnu::weak]] Vector3Base get_body_angular_vel(int player, int body) { return {}; }
[[gnu::weak]] void set_body_angular_vel(int player, int body, double x, double y, double z) {}
[[gnu::weak]] void set_body_force(int player, int body, double x, double y, double z) {}
[[gnu::weak]] void set_body_torque(int player, int body, double x, double y, double z) {}
[[gnu::weak]] JointInfo get_joint_info(int player, int joint) { return {}; }
[[gnu::weak]] std::string get_joint_state_name(int joint, int state) { return {}; }
[[gnu::weak]] void set_joint_state(int player, int joint, int state, bool effects) {}
[[gnu::weak]] void undo_move_changes() {}
[[gnu::weak]] bool get_joint_dismember(int player, int joint) { return {}; }
[[gnu::weak]] bool get_joint_fracture(int player, int joint) { return {}; }
[[gnu::weak]] void dismember_joint(int player, int joint) {}
[[gnu::weak]] void fracture_joint(int player, int joint) {}
[[gnu::weak]] Vector3Base get_joint_pos(int player, int joint) { return {}; }
[[gnu::weak]] Vector3Base get_joint_pos2(int player, int joint) { return {}; }
[[gnu::weak]] void set_joint_pos(int player, int joint, double x, double y, double z) {}
[[gnu::weak]] double get_joint_radius(int player, int joint) { return {}; }
[[gnu::weak]] void set_joint_radius(int player, int joint, double radius) {}
[[gnu::weak]] int get_grip_info(int player, int hand) { return {}; }
[[gnu::weak]] void set_grip_info(int player, int hand, int grip) {}
[[gnu::weak]] GripLock get_grip_lock(int player, int hand) { return {}; }
[[gnu::weak]] std::optional<FightPlayerInfo> get_player_info(int player) { return {}; }
[[gnu::weak]] double get_score(int player) { return {}; }
[[gnu::weak]] void set_score(int player, double score) {}
[[gnu::weak]] void set_player_relax(int player) {}
[[gnu::weak]] int get_ghost() { return {}; }
[[gnu::weak]] void set_ghost(int mode) {}
[[gnu::weak]] GhostFrameCache get_ghost_cache(int frame) { return {}; }
[[gnu::weak]] FrameBodyInfo get_body_on_frame_info(int player, int body, int frame) { return {}; }
[[gnu::weak]] FrameJointInfo get_joint_on_frame_info(int player, int joint, int frame) { return {}; }
[[gnu::weak]] double get_body_bruise(int player, int body) { return {}; }
[[gnu::weak]] std::vector<double> get_body_bruise(int player) { return {}; }
[[gnu::weak]] double get_joint_bruise(int player, int joint) { return {}; }
[[gnu::weak]] std::vector<double> get_joint_bruise(int player) { return {}; }
[[gnu::weak]] std::vector<int> get_active_bloods() { return {}; }
[[gnu::weak]] Vector3Base get_blood_pos(int blood) { return {}; }
[[gnu::weak]] double get_blood_radius(int blood) { return {}; }
[[gnu::weak]] Vector3Base get_blood_vel(int blood) { return {}; }
[[gnu::weak]] double get_blood_age(int blood) { return {}; }
[[gnu::weak]] Vector3Base get_obj_pos(int object) { return {}; }
[[gnu::weak]] void set_obj_pos(int object, double x, double y, double z) {}
[[gnu::weak]] Vector3Base get_obj_sides(int object) { return {}; }
[[gnu::weak]] void set_obj_sides(int object, double x, double y, double z) {}
[[gnu::weak]] MatrixMV get_obj_rot(int object) { return {}; }
[[gnu::weak]] void set_obj_rot(int object, double x, double y, double z) {}
[[gnu::weak]] void set_obj_rot_m(int object, const MatrixMV& rot) {}
[[gnu::weak]] void set_obj_force(int object, double x, double y, double z) {}
[[gnu::weak]] Color get_obj_color(int object) { return {}; }
[[gnu::weak]] void set_obj_color(int object, double r, double g, double b, double a) {}
[[gnu::weak]] Vector3Base get_obj_linear_vel(int object) { return {}; }
[[gnu::weak]] void set_obj_linear_vel(int object, double x, double y, double z) {}
[[gnu::weak]] Vector3Base get_obj_angular_vel(int object) { return {}; }
[[gnu::weak]] void set_obj_angular_vel(int object, double x, double y, double z) {}
[[gnu::weak]] int get_obj_flag(int object) { return {}; }
[[gnu::weak]] void set_obj_flag(int object, int flags) {}
[[gnu::weak]] int get_obj_vis(int object) { return {}; }
[[gnu::weak]] void set_obj_vis(int object, int visibility) {}
[[gnu::weak]] double get_obj_bounce(int object) { return {}; }
[[gnu::weak]] void set_obj_bounce(int object, double bounce) {}
[[gnu::weak]] double get_obj_mass(int object) { return {}; }
[[gnu::weak]] void set_obj_mass(int object, double mass) {}
[[gnu::weak]] int get_obj_shape(int object) { return {}; }
[[gnu::weak]] std::optional<int> create_raycast_body(int shape, const Vector3Base& pos, const Vector3Base& sides, const Vector3Base& angles) { return {}; }
[[gnu::weak]] void set_raycast_body_pos(int body, const Vector3Base& pos) {}
[[gnu::weak]] void set_raycast_body_rot(int body, const Vector3Base& angles) {}
[[gnu::weak]] void set_raycast_body_rot_m(int body, const MatrixMV& rot) {}
[[gnu::weak]] void set_raycast_body_sides(int body, const Vector3Base& sides) {}
[[gnu::weak]] void destroy_raycast_body(int body) {}
[[gnu::weak]] std::optional<RayHit> shoot_ray(const Vector3Base& from, const Vector3Base& to, const std::vector<int>& ignored) { return {}; }
[[gnu::weak]] std::optional<RayHit> shoot_camera_ray(double x, double y, double length) { return {}; }
namespace fighters {
[[gnu::weak]] void setObjects(const std::vector<std::string>& modLines) {}
[[gnu::weak]] void place(const GameRules& rules) {}
[[gnu::weak]] void step() {}
[[gnu::weak]] Moment moment() { return {}; }
[[gnu::weak]] void restore(const Moment& moment) {}
}
namespace match {
[[gnu::weak]] void begin() {}
[[gnu::weak]] void advance() {}
[[gnu::weak]] void draw() {}
[[gnu::weak]] bool loadMod(std::string_view name) { return {}; }
[[gnu::weak]] bool saveReplay(std::string_view name) { return {}; }
[[gnu::weak]] bool keyAction(int code) { return {}; }
[[gnu::weak]] void select(int player, int joint, int body) {}
}
[[gnu::weak]] void start_game(std::string_view arg, std::string_view arg1) {}
[[gnu::weak]] void play_frame(const Callback<void()>& player) {}
namespace input {
[[gnu::weak]] void move(double x, double y) {}
[[gnu::weak]] void button(int button, bool down) {}
[[gnu::weak]] void wheel(int steps) {}
[[gnu::weak]] void key(int code, int scancode, bool down) {}
[[gnu::weak]] void text(std::string_view text) {}
[[gnu::weak]] void dropFile(std::string_view path) {}
[[gnu::weak]] bool held(int code) { return {}; }
[[gnu::weak]] int keyCode(int sdlKey) { return {}; }
}
[[gnu::weak]] int run_journey(const std::filesystem::path& file) { return {}; }
namespace gpu {
[[gnu::weak]] bool begin() { return {}; }
[[gnu::weak]] void end() {}
[[gnu::weak]] unsigned program(const char* vertexShader, const char* fragmentShader) { return {}; }
[[gnu::weak]] unsigned texture(int id) { return {}; }
}
namespace picture {
[[gnu::weak]] void begin() {}
[[gnu::weak]] void show() {}
[[gnu::weak]] bool save(const std::filesystem::path& file) { return {}; }
[[gnu::weak]] void reload() {}
}
namespace scene {
[[gnu::weak]] void begin() {}
[[gnu::weak]] void enter(Pass pass) {}
[[gnu::weak]] void renderWorld() {}
[[gnu::weak]] void renderViewports() {}
[[gnu::weak]] void unload() {}
[[gnu::weak]] void aimCamera() {}
[[gnu::weak]] void dragCamera(double dx, double dy) {}
[[gnu::weak]] void zoomCamera(double steps) {}
[[gnu::weak]] Picked pick(double x, double y) { return {}; }
}
namespace account {
[[gnu::weak]] void login(std::string_view name) {}
[[gnu::weak]] void refresh() {}
}
namespace network {
[[gnu::weak]] void start(Call call, std::function<void(const Answer&)> done) {}
[[gnu::weak]] void startQuietly(Call call, std::function<void(const Answer&)> done) {}
[[gnu::weak]] void download(std::vector<std::string> files) {}
[[gnu::weak]] void finishTask() {}
[[gnu::weak]] void finishDownloads() {}
[[gnu::weak]] void reply(Call call, Answer answer) {}
[[gnu::weak]] void hold(Call call) {}
[[gnu::weak]] void free(Call call) {}
[[gnu::weak]] std::optional<Answer> replyFor(const Call& call) { return {}; }
[[gnu::weak]] void serve(std::string path, std::optional<std::string> content) {}
[[gnu::weak]] void deliver(std::string path) {}
}
namespace console {
[[gnu::weak]] void print(std::string_view text, int type, int tab) {}
[[gnu::weak]] bool runScript(std::string_view path, std::string_view arg) { return {}; }
[[gnu::weak]] void runStartupCommands() {}
[[gnu::weak]] void toggleMainMenu() {}
[[gnu::weak]] void draw() {}
}
namespace dialog {
[[gnu::weak]] bool isOpen() { return {}; }
[[gnu::weak]] void draw() {}
[[gnu::weak]] void click(double x, double y) {}
[[gnu::weak]] void answer(bool yes) {}
}
[[gnu::weak]] double layoutWidth() { return {}; }
[[gnu::weak]] double layoutHeight() { return {}; }
[[gnu::weak]] void resize_window(int width, int height) {}
[[gnu::weak]] bool open_window(const std::string& title) { return {}; }
[[gnu::weak]] bool pump_window() { return {}; }
[[gnu::weak]] void close_window() {}
