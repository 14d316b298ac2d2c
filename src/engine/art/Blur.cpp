#include "engine/art/Blur.h"

#include <cmath>

namespace engine {

void blur(std::vector<uint8_t> &cover, int width, int height, double radius)
{
	int reach = int(std::lround(radius * 0.45));
	if (reach < 1 || width < 1 || height < 1)
		return;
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
