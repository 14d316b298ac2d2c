/*
 * Samples the old picture at four points inside each new pixel and averages them; each sample is
 * in turn mixed from the four old pixels around its point.
 */
#include "engine/draw/Resize.h"

namespace engine {

namespace {

// Between the four pixels around a point.
void add(const Pixels &from, double x, double y, double (&sum)[4])
{
	// Pixel centres lie at halves, so 2.5 becomes 2.0, exactly pixel 2. The clamp lets edge pixels
	// stand for what lies beyond.
	x = std::clamp(x - 0.5, 0.0, from.width - 1.0);
	y = std::clamp(y - 0.5, 0.0, from.height - 1.0);
	int left = int(x), top = int(y), right = std::min(left + 1, from.width - 1), below = std::min(top + 1, from.height - 1);
	double across = x - left, down = y - top;
	const uint32_t corners[] = {from.at(left, top), from.at(right, top), from.at(left, below), from.at(right, below)};
	const double weights[] = {(1 - across) * (1 - down), across * (1 - down), (1 - across) * down, across * down};
	for (int i = 0; i < 4; i++)
		for (int part = 0; part < 4; part++)
			sum[part] += weights[i] * double(corners[i] >> 8 * part & 255);
}

} // namespace

Pixels resized(const Pixels &from, int width, int height)
{
	if (from.width <= 0 || from.height <= 0 || (width == from.width && height == from.height))
		return from;
	Pixels made(width, height);
	double stepX = double(from.width) / width, stepY = double(from.height) / height;
	for (int y = 0; y < height; y++)
		for (int x = 0; x < width; x++) {
			double sum[4] = {};
			// Halving a width of 4 makes stepX 2, and new pixel 0 samples at 0.5 and 1.5, the
			// centres of old pixels 0 and 1.
			for (double down : {0.25, 0.75})
				for (double across : {0.25, 0.75})
					add(from, (x + across) * stepX, (y + down) * stepY, sum);
			uint32_t mixed = 0;
			for (int part = 0; part < 4; part++)
				mixed |= uint32_t(sum[part] / 4 + 0.5) << 8 * part;
			made.at(x, y) = mixed;
		}
	return made;
}

} // namespace engine
