#pragma once
#include "engine/callback.h"

// A callback of an element. Killing the element closes it: what is set on it afterwards (by a late reply, say) is
// dropped, and with it all that it would have kept alive.
template <class Signature>
class Slot {
    Callback<Signature> callback;
    bool closed = false;

public:
    Slot() = default;
    Slot& operator=(const Slot& other) { return *this = other.callback; }
    Slot& operator=(Callback<Signature> next) {
        if (!closed) std::swap(callback, next);
        return *this;
    }
    template <class F>
    requires std::convertible_to<F, Callback<Signature>> Slot& operator=(F f) {
        return *this = Callback<Signature>(std::move(f));
    }
    void close() {
        closed = true;
        callback = nullptr;
    }

    explicit operator bool() const { return bool(callback); }
    operator const Callback<Signature>&() const { return callback; }
    template <class... A>
    auto operator()(A... a) const {
        return callback(a...);
    }
};
