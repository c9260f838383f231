#include <cstddef>

// What the sanitizers tell of memory, for a build without them: nothing is counted there.

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, size_t),
                                                         void (*)(const volatile void*)) {
    return 1;
}
extern "C" size_t __sanitizer_get_current_allocated_bytes() { return 0; }
