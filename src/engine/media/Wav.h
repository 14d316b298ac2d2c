/*
 * Builds the bytes of an uncompressed 16-bit sound file in memory: a header of 44 bytes, then the
 * samples, low byte first.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// A .wav file of two channels, whose samples take turns.
inline std::string writeWav(const std::vector<int16_t> &samples, uint32_t rate)
{
	std::string file;
	auto add = [&file](uint32_t value, int bytes) {
		for (int i = 0; i < bytes; i++)
			file += static_cast<char>((value >> (8 * i)) & 255);
	};
	auto size = static_cast<uint32_t>(samples.size() * 2);
	file += "RIFF";
	// The first 8 bytes don't count: 4 samples make 8 bytes, so 44 is told for a file of 52.
	add(size + 36, 4);
	file += "WAVEfmt ";
	for (auto [value, bytes] : {std::pair(16u, 4), {1u, 2}, {2u, 2}, {rate, 4}, {rate * 4, 4}, {4u, 2}, {16u, 2}})
		add(value, bytes);
	file += "data";
	add(size, 4);
	for (int16_t sample : samples)
		add(static_cast<uint16_t>(sample), 2);
	return file;
}

} // namespace engine
