#include "client/ui/image.h"
#include "client/base/files.h"
#include "client/base/text.h"
#include "client/ui/element.h"
#include "client/ui/element3d.h"
#include "engine/draw.h"
#include <algorithm>
#include <map>

namespace {

std::map<int, int> UIElementTextureCache; // how many elements hold each texture
int UIElementTextureIndex = 0;            // the highest id so far, less one for each unload: no more above the limit
constexpr int lastTexture = 253;

HeldImage hold(int texture, bool isDefault) {
    if (texture >= 0) ++UIElementTextureCache[texture];
    UIElementTextureIndex = std::max(UIElementTextureIndex, texture);
    return {texture, isDefault};
}

// What both kinds of element do with theirs.
template <class Element>
void release(Element& e) {
    if (e.disableUnload) return;
    releaseImage(e.bgImage);
    e.bgImage = -1;
    e.bgImageDefault = false;
}
template <class Element>
void take(Element& e, const HeldImage& image) {
    e.bgImage = image.texture;
    e.bgImageDefault = image.isDefault;
}
template <class Element>
void update(Element& e, const ImagePath& image, bool noreload) {
    if (!noreload) release(e);
    if (!image.path.empty() && !e.destroyed) take(e, holdImage(image));
}
template <class Element>
void updateGradient(Element& e, const Color& from, const Color& to, int body) {
    release(e);
    if (!e.destroyed) take(e, holdGradient(from, to, body));
}
}

std::string pathBelowRoot(std::string path) {
    if (path.find("../", 3) != path.npos) return replaced(path, "../../", "");
    if (path.find("../") != path.npos) return replaced(path, "../", "data/");
    return "data/script/" + path.substr(path.starts_with('/'));
}

HeldImage holdImage(const ImagePath& image) {
    if (UIElementTextureIndex > lastTexture) return hold(load_texture(UIElementDefaultTexture), true);
    const int texture = Files::Exists("../" + pathBelowRoot(image.path)) ? load_texture(image.path) : -1;
    if (texture >= 0) return hold(texture, false);
    return hold(load_texture(image.fallback.empty() ? UIElementDefaultTexture : image.fallback), true);
}
HeldImage holdGradient(const Color& from, const Color& to, int body) {
    if (UIElementTextureIndex > lastTexture) return {};
    return hold(std::max(generate_texture_gradient(from, to, body), -1), false);
}
void releaseImage(int texture) {
    const auto held = UIElementTextureCache.find(texture);
    if (held == UIElementTextureCache.end() || --held->second > 0) return;
    UIElementTextureCache.erase(held);
    unload_texture(texture);
    --UIElementTextureIndex;
}

void UIElement::updateImage(const ImagePath& image, bool noreload) { update(*this, image, noreload); }
void UIElement::updateImageGradient(const Color& from, const Color& to, int body) {
    updateGradient(*this, from, to, body);
}
void UIElement3D::updateImage(const ImagePath& image, bool noreload) { update(*this, image, noreload); }
void UIElement3D::updateImageGradient(const Color& from, const Color& to, int body) {
    updateGradient(*this, from, to, body);
}
