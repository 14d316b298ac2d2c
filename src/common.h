// Precompiled: the standard headers that nearly every source includes anyway, and nothing of our own
// but the one line that lets the game name the engine's types without their namespace.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {
}
namespace game {
using namespace engine;
}
