#include "client/base/files.h"
#include "client/ui/element3d.h"
#include "client/ui/image.h"
#include "engine/draw3d.h"
#include <algorithm>
#include <array>

namespace {

// The engine's model slots. Elements with the same model share one.
struct ModelSlot {
    std::string name;
    int count = 0;
};
std::array<ModelSlot, 128> UIElement3DModelCache;
int UIElement3DModelIndex = 0; // the highest slot so far, less one for each unload: none is given out above the limit
constexpr int lastModel = 126;

int slotOf(std::string_view name) {
    const auto slot = std::ranges::find(UIElement3DModelCache, name, &ModelSlot::name);
    return slot == UIElement3DModelCache.end() ? -1 : int(slot - UIElement3DModelCache.begin());
}
}

void UIElement3D::releaseModel() {
    const int slot = std::exchange(objModel, -1);
    if (slot < 0 || --UIElement3DModelCache[slot].count > 0) return;
    unload_obj(slot);
    UIElement3DModelCache[slot] = {};
    --UIElement3DModelIndex;
}

bool UIElement3D::updateObj(const std::string& model, bool noreload) {
    if (!noreload && !disableUnload) releaseModel();
    if (model.empty()) return true;
    if (destroyed || UIElement3DModelIndex > lastModel) return false;
    const std::string name = pathBelowRoot(model);
    if (!Files::Exists("../" + name + ".obj")) return false;

    int slot = slotOf(name);
    if (slot < 0) {
        slot = slotOf("");
        if (slot < 0 || !load_obj(slot, name, true)) return false; // the slot stays free
        UIElement3DModelCache[slot].name = name;
        UIElement3DModelIndex = std::max(UIElement3DModelIndex, slot);
    }
    ++UIElement3DModelCache[slot].count;
    objModel = slot;
    return true;
}
