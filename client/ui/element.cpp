#include "client/ui/element.h"
#include "client/base/guard.h"
#include "client/ui/element3d.h"
#include "client/ui/registry.h"
#include <algorithm>
#include <climits>
#include <memory_resource>

namespace {

// Stands in a list where a killed child was, so that the others keep their places.
const ElementRef& gone() {
    static const ElementRef element = [] {
        auto root = UIElement::make({});
        root->kill();
        return root;
    }();
    return element;
}

Rect atlasOf(const UIElementOptions& o, const UIElementSize& size) {
    return {o.atlas.x, o.atlas.y, o.atlas.w ? o.atlas.w : size.w, o.atlas.h ? o.atlas.h : size.h};
}
}

namespace {
// Elements that are made one after another lie so, too: a frame goes through thousands of them in that order.
auto nearby() {
#ifdef __SANITIZE_ADDRESS__ // which watches each by itself
    static auto* const memory = std::pmr::new_delete_resource();
#else
    static auto* const memory = new std::pmr::unsynchronized_pool_resource; // some elements outlive all else
#endif
    return std::pmr::polymorphic_allocator<UIElement>(memory);
}
}

ElementRef UIElement::make(UIElementOptions o, const ElementRef& parent) {
    const auto e = std::allocate_shared<UIElement>(nearby(), Private());
    e->globalid = o.globalid.value_or(parent ? parent->globalid : MV_MENU_HUB_GLOBALID);
    e->viewport = o.viewport;
    e->isWindow = o.window;
    (parent && !parent->viewport ? e->shift : e->pos) = o.pos;
    if (o.size && !(parent && parent->viewport)) e->size = *o.size;
    if (parent) {
        e->uiColor = parent->uiColor;
        e->uiShadowColor = parent->uiShadowColor;
        e->parent = parent;
        if (!o.window) e->window = parent->window;
        e->destroyed = parent->destroyed || parent->emptying; // what is built on a killed element is born killed
    }
    if (o.uiColor) e->uiColor = std::move(*o.uiColor);
    if (o.uiShadowColor) e->uiShadowColor = std::move(*o.uiShadowColor);
    e->shadowOffset = o.shadowOffset;

    if (!o.bgGradient) e->bgColor = std::move(o.bgColor);
    e->disableUnload = o.disableUnload;
    e->drawMode = o.imageAtlas ? 2 : o.imagePatterned ? 1 : 0;
    e->imageColor = std::move(o.imageColor);
    e->atlas = atlasOf(o, e->size);
    if (o.bgGradient)
        e->updateImageGradient(o.bgGradient->from, o.bgGradient->to, o.bgGradientMode);
    else if (!o.bgImage.path.empty())
        e->updateImage(o.bgImage);
    if (o.shadowColor) {
        e->innerShadow = o.innerShadow;
        e->shadowColor = std::move(*o.shadowColor);
    }
    if (o.shapeType == ROUNDED && (o.rounded.top || o.rounded.bottom)) {
        e->setRounded(o.rounded);
        if (!lightUIMode || e->rounded > e->size.w / 4) e->shapeType = ROUNDED;
    }

    if (o.textfield) e->becomeTextfield(o);
    if (o.toggle) {
        e->toggle = true;
        e->keyUp = [self = e.get()](int key) { self->textfieldKeyUp(key); };
    }
    e->permanentListener = o.keyboard && o.permanentListener;

    if (o.interactive) {
        e->interactive = true;
        e->isactive = !e->destroyed;
        e->inactiveColor = std::move(o.inactiveColor);
        e->hoverColor = std::move(o.hoverColor);
        e->pressedColor = std::move(o.pressedColor);
        e->animateColor = *e->bgColor;
        e->imageAnimateColor = *e->imageColor;
        e->imageHoverColor = std::move(o.imageHoverColor);
        e->imagePressedColor = std::move(o.imagePressedColor);
        e->imageInactiveColor = std::move(o.imageInactiveColor);
        e->hoverClock = clock;
        e->scrollEnabled = o.scrollEnabled;
        e->clickThrough = o.clickThrough;
        e->hoverThrough = o.hoverThrough;
        e->hoverSound = o.hoverSound;
        e->upSound = o.upSound;
        e->downSound = o.downSound;
    }
    e->updateChildPos();
    e->destroyed ? e->close() : e->enter(o.textfield || o.toggle || o.keyboard);
    return e;
}

void UIElement::enter(bool takesKeys) {
    const ElementRef self = shared_from_this();
    if (parent) {
        auto& siblings = parent->child;
        while (!siblings.empty() && siblings.back()->destroyed) siblings.pop_back();
        placeInParent = siblings.size();
        siblings.push_back(self);
        for (UIElement* e = parent.get(); e; e = e->parent.get()) e->renewed = true;
    } else
        UIElementManager.add(self);
    ++UIArrivals;
    if (window == this) rise();
    if (isWindow) UIWindows.push_back(this);
    if (takesKeys) UIKeyboardHandler.add(self);
    if (interactive) UIMouseHandler.add(self);
    if (isDrawn()) UIVisualManager[globalid].add(self);
    displayed = true;
}

ElementRef UIElement::addChild(UIElementOptions o, bool copyShape) {
    if (o.shift) {
        o.pos = *o.shift;
        o.size = UIElementSize(size.w - 2 * o.shift->x, size.h - 2 * o.shift->y);
    }
    if (!o.size) o.size = size;
    if (copyShape && o.shapeType == SQUARE) o.shapeType = shapeType;
    if (copyShape && !o.rounded.top && !o.rounded.bottom) o.rounded = roundedInternal;
    return make(std::move(o), shared_from_this());
}

void UIElement::kill(bool childOnly) {
    static std::vector<ElementRef> dead; // of the outermost call, whose end drops their callbacks
    static int depth = 0;
    const ElementRef self = shared_from_this();
    ++depth;
    const bool wasEmptying = std::exchange(emptying, true);
    for (size_t i = 0; i < child.size(); ++i) ElementRef(child[i])->kill();
    for (const auto& marker : std::exchange(scene, {})) marker->kill();
    if (childOnly) {
        child.clear();
        emptying = wasEmptying;
    } else if (!std::exchange(dying, true)) { // its killAction may kill what it stands in, and so itself
        guarded([&] { killAction(); });
        for (const auto& ending : std::exchange(endings, {})) guarded([&] { ending(); });
        hide(true);
        deactivate();
        if (menuKeyboardId) disableMenuKeyboard();
        UIMouseHandler.remove(*this);
        UIKeyboardHandler.remove(*this);
        std::erase(UIScrollbarHandler, this);
        std::erase(UIWindows, this);
        updateImage();
        UIElementManager.remove(*this);
        destroyed = true;
        leaveParent();
        dead.push_back(self);
    }
    if (--depth == 0)
        for (const auto& e : std::exchange(dead, {})) e->close();
}

void UIElement::atEnd(Callback<void()> f) {
    if (!destroyed && !dying) return endings.push_back(std::move(f));
    f();
}

void UIElement::leaveParent() {
    if (!parent || parent->emptying) return;
    auto& siblings = parent->child;
    if (placeInParent >= siblings.size() || siblings[placeInParent].get() != this)
        placeInParent = std::ranges::find(siblings, this, &ElementRef::get) - siblings.begin();
    if (placeInParent < siblings.size()) siblings[placeInParent] = gone();
}

// Ends the circles that callbacks make when they hold what holds them.
void UIElement::close() {
    const auto closeAll = [](auto&... slots) { (slots.close(), ...); };
    closeAll(killAction, onShow, customDisplay, customDisplayBefore, btnDown, btnUp, btnRightUp, btnUpOutside, btnHover,
             keyDown, keyUp, keyDownCustom, keyUpCustom, textInput, textInputCustom, onLoseFocus, onReceiveFocus,
             tabswitchaction, tabswitchprevaction, enteraction, tabaction);
    for (auto& e : child) e = gone(); // they hold their parent
    list = nullptr;
    holder = nullptr;
}

bool UIElement::show(bool force) {
    if (destroyed || (noreload && !force)) return displayed;
    const ElementRef self = shared_from_this();
    noreload = false;
    auto& layer = UIVisualManager[globalid];
    if (!layer.has(*this)) {
        updateChildPos(); // only what is shown follows its parent's moves
        if (window == this) rise();
        ++UIArrivals;
        if (isDrawn()) layer.add(self);
        if (interactive || keyboard) activate();
    }
    displayed = true; // before callbacks, which may hide it again
    for (size_t i = 0; displayed && i < child.size(); ++i) ElementRef(child[i])->show();
    for (size_t i = 0; displayed && i < scene.size(); ++i) std::shared_ptr(scene[i])->show();
    if (displayed) guarded([&] { onShow(); });
    return displayed;
}

void UIElement::hide(bool lock) {
    if (destroyed) return;
    for (size_t i = 0; i < child.size(); ++i) ElementRef(child[i])->hide();
    for (size_t i = 0; i < scene.size(); ++i) std::shared_ptr(scene[i])->hide();
    noreload |= lock;
    if (!displayed) return;
    if (interactive || keyboard) deactivate();
    UIVisualManager[globalid].remove(*this);
    displayed = false;
}

void UIElement::rise() {
    static long highest = 0;
    level = ++highest;
    ++UIArrivals;
}
bool UIElement::isDrawnBefore(const UIElement& a, const UIElement& b) {
    const UIElement &x = *a.window, &y = *b.window;
    return x.isWindow != y.isWindow ? y.isWindow : x.level < y.level;
}
bool UIElement::liesBelow(const UIElement& a, const UIElement& b) {
    const auto layer = [](const UIElement& e) {
        const long drawn = UILayersDrawn[e.globalid];
        return drawn ? drawn : LONG_MAX;
    };
    return layer(a) != layer(b) ? layer(a) < layer(b) : isDrawnBefore(a, b);
}

static bool isRaised = false; // hidden for no more than a moment: what is typed or pressed goes on

void UIElement::reload() {
    const bool before = std::exchange(isRaised, true);
    hide();
    show();
    isRaised = before;
}
void UIElement::setVisible(bool state, bool override) { state ? void(show(override)) : hide(override); }

void UIElement::activate(bool force) {
    if (destroyed || isactive || (noreloadInteractive && !force)) return;
    noreloadInteractive = false;
    if (UIMouseHandler.has(*this)) return;
    ++UIArrivals;
    if (interactive) {
        if (!isRaised) hoverState = BTN_NONE;
        UIMouseHandler.add(shared_from_this());
    }
    if (keyboard) UIKeyboardHandler.add(shared_from_this());
    isactive = true;
}

void UIElement::deactivate(bool lock) {
    if (!isRaised) {
        hoverState = BTN_NONE;
        pressedRight = false;
    }
    isactive = false;
    noreloadInteractive |= lock;
    if (menuKeyboardId && !textfieldkeepfocusonhide && !isRaised) disableMenuKeyboard();
    if (interactive) UIMouseHandler.remove(*this);
    if (keyboard) UIKeyboardHandler.remove(*this);
}
void UIElement::setActive(bool state, bool override) { state ? activate(override) : deactivate(override); }

void UIElement::addCustomDisplay(bool overrideDefault, Callback<void(bool first)> display, bool drawBefore) {
    if (destroyed) return;
    customDisplayOnly = overrideDefault;
    (drawBefore ? customDisplayBefore : customDisplay) = display;
    display(true);
}
void UIElement::addCustomDisplay(Callback<void(bool first)> display, bool drawBefore) {
    addCustomDisplay(false, std::move(display), drawBefore);
}
