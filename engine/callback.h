#pragma once
#include <concepts>
#include <functional>
#include <type_traits>
#include <utility>

// A function that somebody left to be called later. Copies share it. A call holds it while it runs, so that it may
// replace or drop itself; calling an empty one does nothing. The function takes all of the call's arguments or none.
template <class Signature>
class Callback;

template <class R, class... A>
class Callback<R(A...)> {
    // Everything runs on one thread: a plain count is enough, and a call costs no atomic operation.
    struct Held {
        int holders = 1;
        virtual ~Held() = default;
        virtual R call(A... a) = 0;
    };
    template <class F>
    struct HeldFunction final : Held {
        F function;
        explicit HeldFunction(F f) : function(std::move(f)) {}
        R call([[maybe_unused]] A... a) override {
            if constexpr (std::is_invocable_v<F&, A...>)
                return result([&]() -> decltype(auto) { return std::invoke(function, static_cast<A>(a)...); });
            else
                return result(function);
        }
        template <class G>
        static R result(G&& g) {
            if constexpr (std::is_void_v<std::invoke_result_t<G&>> && !std::is_void_v<R>) {
                g(); // one that gives nothing gives R's empty value
                return R();
            } else
                return static_cast<R>(g());
        }
    };
    Held* held = nullptr;

public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    Callback(const Callback& other) : held(other.held) {
        if (held) ++held->holders;
    }
    Callback(Callback&& other) noexcept : held(std::exchange(other.held, nullptr)) {}
    Callback& operator=(Callback other) noexcept {
        std::swap(held, other.held);
        return *this;
    }
    ~Callback() {
        if (held && --held->holders == 0) delete held;
    }

    template <class F>
    requires(!std::same_as<std::decay_t<F>, Callback> && (std::is_invocable_v<F&, A...> || std::is_invocable_v<F&>))
        Callback(F f)
        : held(new HeldFunction<F>(std::move(f))) {}

    explicit operator bool() const { return held != nullptr; }
    bool operator==(const Callback& other) const { return held == other.held; }

    R operator()(A... a) const {
        const Callback running = *this;
        if (running.held) return running.held->call(static_cast<A>(a)...);
        return R();
    }
};
