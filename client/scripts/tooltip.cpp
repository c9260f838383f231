#include "client/scripts/internal.h"
#include "client/ui/stage.h"
#include "client/ui/text.h"
#include "engine/camera.h"
#include "engine/draw.h"
#include "engine/hooks.h"
#include "engine/text.h"
#include "engine/world.h"
#include <memory>
#include <optional>

// A plain box that stays where a joint was selected, with the joint's name and its state.

namespace {

struct Selected {
    int player, joint;
    std::string name;
    Vector3Base at;
};

void draw(const Selected& selected) {
    const double x = selected.at.x, y = selected.at.y;
    set_color(0.5, 0.5, 0.5, 0.4);
    draw_quad(x + 30, y + 10, 160, 30);
    set_color(0, 0, 0, 1);
    draw_text(asSeen(selected.name), x + 40, y + 15);
    set_color(0.7, 0.7, 0.7, 0.3);
    draw_quad(x + 30, y + 40, 160, 30);
    set_color(0, 0.3, 0, 1);
    draw_text(asSeen(get_joint_info(selected.player, selected.joint).screen_state), x + 40, y + 45);
}
}

void ShelfScripts::tooltip() {
    constexpr const char* set = "tooltip";
    const auto selected = std::make_shared<std::optional<Selected>>();
    Stage::hear("joint_select", set, [selected](int player, int joint) {
        selected->reset();
        if (joint >= 0)
            *selected = {player, joint, get_joint_info(player, joint).name, get_joint_screen_pos(player, joint)};
    });
    Stage::hear("draw2d", set, [selected] {
        const WorldState world = get_world_state();
        if (*selected && (*selected)->player < world.num_players && world.replay_mode == 0) draw(**selected);
    });
}
