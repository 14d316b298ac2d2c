#include "engine/draw/Backdrop.h"

#include "engine/draw/DrawState.h"

namespace engine {

// As a sprite it would be stretched. So it is drawn enlarged about its middle, as far as that evens the stretching out, and only
// the part of it that stays inside.
void Backdrop::draw(Painter &painter, const DrawState &state, bool changed)
{
	Size size = getContentSize(), picture = getPictureSize();
	bool isWhole = getMiddle().width > 0 || size.width <= 0 || size.height <= 0 || picture.width <= 0 || picture.height <= 0;
	double across = isWhole ? 1 : size.width / picture.width, up = isWhole ? 1 : size.height / picture.height;
	double cover = std::max(across, up), x = cover / across, y = cover / up;
	setShownPart({(1 - 1 / x) / 2, (1 - 1 / y) / 2, 1 / x, 1 / y});
	DrawState enlarged = state;
	enlarged.world = state.world * Affine{x, 0, 0, y, size.width / 2 * (1 - x), size.height / 2 * (1 - y)};
	Sprite::draw(painter, enlarged, changed);
}

} // namespace engine
