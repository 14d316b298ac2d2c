/*
 * Softens a mask of bytes in place by averaging over a sliding window three times, along the rows
 * and then down the columns. Running sums keep the work per pixel the same for any radius. Wide
 * blurs of masks larger than 8 pixels each way are done at half size and enlarged again.
 */
#include "engine/art/Blur.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// What is blurred widely has no fine detail left: a quarter of the pixels do.
void blurHalved(std::vector<uint8_t> &cover, int width, int height, double radius)
{
	// Rounded up, so 9 pixels become 5, and the last one averages the odd column alone.
	int halfWidth = (width + 1) / 2, halfHeight = (height + 1) / 2;
	std::vector<uint8_t> half(size_t(halfWidth) * size_t(halfHeight));
	auto row = [](std::vector<uint8_t> &all, int y, int stride) { return &all[size_t(y) * size_t(stride)]; };
	for (int y = 0; y < halfHeight; y++) {
		const uint8_t *a = row(cover, y * 2, width), *b = row(cover, std::min(y * 2 + 1, height - 1), width);
		uint8_t *to = row(half, y, halfWidth);
		for (int x = 0; x + 1 < width; x += 2)
			to[x / 2] = uint8_t((a[x] + a[x + 1] + b[x] + b[x + 1] + 2) / 4);
		if (width % 2)
			to[halfWidth - 1] = uint8_t((a[width - 1] + b[width - 1] + 1) / 2);
	}
	// Halves again while the radius is still 4 or more and the size allows: 16 goes to 8, 4 and
	// then 2.
	blur(half, halfWidth, halfHeight, radius / 2);
	// The two spare cells repeat the outermost values, so the reads at x / 2 - 1 and x / 2 + 1
	// stay inside the buffer.
	std::vector<uint16_t> mixed(size_t(halfWidth) + 2);
	for (int y = 0; y < height; y++) { // each new pixel lies a quarter from its nearest old one
		const uint8_t *near = row(half, y / 2, halfWidth),
					  *far = row(half, std::clamp(y / 2 + (y % 2 ? 1 : -1), 0, halfHeight - 1), halfWidth);
		for (int x = 0; x < halfWidth; x++)
			mixed[size_t(x) + 1] = uint16_t(near[x] * 3 + far[x]);
		mixed[0] = mixed[1];
		mixed[size_t(halfWidth) + 1] = mixed[size_t(halfWidth)];
		uint8_t *to = row(cover, y, width);
		const uint16_t *from = mixed.data() + 1;
		for (int x = 0; x + 1 < width; x += 2) {
			to[x] = uint8_t((from[x / 2] * 3 + from[x / 2 - 1] + 8) / 16);
			to[x + 1] = uint8_t((from[x / 2] * 3 + from[x / 2 + 1] + 8) / 16);
		}
		if (width % 2)
			to[width - 1] = uint8_t((from[halfWidth - 1] + 2) / 4);
	}
}

} // namespace

void blur(std::vector<uint8_t> &cover, int width, int height, double radius)
{
	if (radius >= 4 && width > 8 && height > 8) {
		blurHalved(cover, width, height, radius);
		return;
	}
	// Below a radius of about 1.1 this is 0 and the mask stays as it is.
	int reach = int(std::lround(radius * 0.45));
	if (reach < 1 || width < 1 || height < 1)
		return;
	// Division by the window's size as a multiplication. The 1 on top keeps full areas full: with
	// a reach of 1, 765 * 21846 >> 16 is 255, while 21845 would give 254.
	const uint32_t part = 65536u / uint32_t(2 * reach + 1) + 1;
	std::vector<uint8_t> other(cover.size());
	std::vector<uint32_t> sums(static_cast<size_t>(width));
	for (int pass = 0; pass < 3; pass++) {
		for (int y = 0; y < height; y++) { // along the rows
			const uint8_t *from = &cover[size_t(y) * size_t(width)];
			uint8_t *to = &other[size_t(y) * size_t(width)];
			uint32_t sum = 0;
			for (int x = 0; x < reach && x < width; x++)
				sum += from[x];
			for (int x = 0; x < width; x++) {
				// Pixels beyond the edge count as 0 but the divisor stays the same, so cover fades
				// towards the border.
				if (x + reach < width)
					sum += from[x + reach];
				if (x - reach - 1 >= 0)
					sum -= from[x - reach - 1];
				to[x] = uint8_t(std::min(255u, sum * part >> 16));
			}
		}
		std::fill(sums.begin(), sums.end(), 0); // down the columns, a row at a time
		auto row = [&](int y) { return &other[size_t(y) * size_t(width)]; };
		for (int y = 0; y < reach && y < height; y++)
			for (int x = 0; x < width; x++)
				sums[size_t(x)] += row(y)[x];
		for (int y = 0; y < height; y++) {
			if (y + reach < height)
				for (int x = 0; x < width; x++)
					sums[size_t(x)] += row(y + reach)[x];
			if (y - reach - 1 >= 0)
				for (int x = 0; x < width; x++)
					sums[size_t(x)] -= row(y - reach - 1)[x];
			uint8_t *to = &cover[size_t(y) * size_t(width)];
			for (int x = 0; x < width; x++)
				to[x] = uint8_t(std::min(255u, sums[size_t(x)] * part >> 16));
		}
	}
}

} // namespace engine
