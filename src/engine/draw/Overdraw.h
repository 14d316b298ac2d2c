#pragma once

namespace engine {

// For developers: in place of the picture, how often each of its pixels has been drawn. Dark red is once or twice, red some 7
// times, yellow 20, white 60 and more. What fades or is clear costs as much as what one sees.
bool &showsOverdraw();

} // namespace engine
