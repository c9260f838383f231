#pragma once
#include <algorithm>
#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

// Things in order, which may come and go while the list is walked: what is removed isn't reached any more, what is
// added waits for the next walk. T keeps its place in `place[Slot]`, so that nothing is searched.
template <class T, int Slot>
class LiveList {
    std::vector<std::shared_ptr<T>> items;    // with gaps where some were removed
    std::vector<std::shared_ptr<T>> released; // during a walk, which still uses them
    int walks = 0;
    size_t gaps = 0;

    void tidy() {
        if (walks) return;
        released.clear();
        if (gaps * 2 <= items.size()) return;
        size_t to = 0;
        for (auto& item : items) {
            if (!item) continue;
            item->place[Slot] = to;
            if (&items[to] != &item) items[to] = std::move(item);
            ++to;
        }
        items.resize(to);
        gaps = 0;
    }

public:
    static constexpr size_t nowhere = size_t(-1);

    bool has(const T& t) const { return t.place[Slot] != nowhere; }
    size_t count() const { return items.size() - gaps; }

    void add(std::shared_ptr<T> t) {
        if (has(*t)) return;
        t->place[Slot] = items.size();
        items.push_back(std::move(t));
    }
    void remove(T& t) {
        if (!has(t)) return;
        released.push_back(std::move(items[t.place[Slot]]));
        t.place[Slot] = nowhere;
        ++gaps;
        tidy();
    }

    // Lets those that belong below others come first; equals keep their order. A walk isn't disturbed.
    template <class Less>
    void order(Less isBelow) {
        const T* last = nullptr;
        const auto isInPlace = [&](const auto& item) {
            const T* before = item ? std::exchange(last, item.get()) : nullptr;
            return !before || !isBelow(*item, *before);
        };
        if (walks || std::ranges::all_of(items, isInPlace)) return;
        std::erase(items, nullptr);
        gaps = 0;
        std::ranges::stable_sort(items, [&](const auto& a, const auto& b) { return isBelow(*a, *b); });
        for (size_t i = 0; i < items.size(); ++i) items[i]->place[Slot] = i;
    }

    // Calls f with each. One that returns true ends the walk, and so the result is true.
    template <class F>
    bool walk(F f) {
        return walkOver(f, [](size_t i, size_t) { return i; });
    }
    template <class F>
    bool walkNewestFirst(F f) {
        return walkOver(f, [](size_t i, size_t n) { return n - 1 - i; });
    }

    // Calls f with each and then with those that were added on the way, but not with what these add.
    template <class F>
    void walkWithAdded(F f) {
        const Walk walk(*this);
        size_t i = 0;
        for (int round = 0; round < 2; ++round)
            for (const size_t n = items.size(); i < n; ++i)
                if (T* item = items[i].get()) f(*item);
    }

private:
    struct Walk {
        LiveList& list;
        explicit Walk(LiveList& l) : list(l) { ++list.walks; }
        ~Walk() {
            --list.walks;
            list.tidy();
        }
    };

    template <class F, class Order>
    bool walkOver(F& f, Order order) {
        const Walk walk(*this);
        for (size_t i = 0, n = items.size(); i < n; ++i)
            if (T* item = items[order(i, n)].get()) {
                if constexpr (std::is_void_v<decltype(f(*item))>)
                    f(*item);
                else if (f(*item))
                    return true;
            }
        return false;
    }
};
