#include <cstddef>
#include <cstdlib>
#include <new>

// What the sanitizers tell of memory, for a build without them.

namespace {
void (*allocated)(const volatile void*, size_t) = nullptr;
size_t live = 0; // bytes
}

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, size_t),
                                                         void (*)(const volatile void*)) {
    allocated = onMalloc;
    return 1;
}
extern "C" size_t __sanitizer_get_current_allocated_bytes() { return live; }

// Each block begins with its size.
constexpr size_t head = alignof(std::max_align_t);

void* operator new(size_t size) {
    auto* block = static_cast<char*>(std::calloc(1, head + size));
    if (!block) throw std::bad_alloc();
    *reinterpret_cast<size_t*>(block) = size;
    live += size;
    if (allocated) allocated(block, size);
    return block + head;
}
void operator delete(void* memory) noexcept {
    if (!memory) return;
    char* block = static_cast<char*>(memory) - head;
    live -= *reinterpret_cast<size_t*>(block);
    std::free(block);
}
void operator delete(void* memory, size_t) noexcept { operator delete(memory); }
