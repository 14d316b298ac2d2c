// What editors read before each source (.clangd), as they can't read GCC's precompiled header.
#include "common.h"

#if !__has_builtin(__builtin_source_location) // clangd-14, with which the library has no std::source_location
#include <experimental/source_location>
namespace std {
using experimental::source_location;
}
#endif
