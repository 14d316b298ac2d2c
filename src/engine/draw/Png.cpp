/*
 * Converts between encoded picture bytes and Pixels, whose colours are premultiplied by alpha.
 * Reading multiplies after decoding and writing with alpha divides before encoding, so files hold
 * straight colours. loadPicture() and savePng() put file access around this and tell of failure by
 * an empty result or false.
 */
#include "engine/draw/Png.h"

#include "engine/base/Log.h"
#include "engine/draw/Jpeg.h"
#include "engine/files/FileUtils.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <png.h>
#include <sstream>

namespace engine {

namespace {

// Between straight colours, as files have them, and premultiplied ones.
uint32_t premultiplied(uint32_t p)
{
	uint32_t a = p >> 24;
	if (a == 255)
		return p;
	// Adding 127 rounds to the nearest: a part of 255 at alpha 128 gives 32767 / 255 = 128.
	auto part = [&](int shift) { return ((p >> shift & 255) * a + 127) / 255 << shift; };
	return part(0) | part(8) | part(16) | a << 24;
}

uint32_t straight(uint32_t p)
{
	uint32_t a = p >> 24;
	if (a == 255 || a == 0)
		return p;
	// Alpha 0 has returned above, so nothing divides by zero. A part above its alpha, such as 200
	// at 100, comes to 510 and would spill into the next part's bits without the limit of 255.
	auto part = [&](int shift) { return std::min(255u, ((p >> shift & 255) * 255 + a / 2) / a) << shift; };
	return part(0) | part(8) | part(16) | a << 24;
}

} // namespace

std::optional<Pixels> readPng(std::string_view bytes, uint32_t longestSide)
{
	png_image image{};
	image.version = PNG_IMAGE_VERSION;
	if (bytes.empty() || !png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()))
		return {};
	if (image.width > longestSide || image.height > longestSide || image.width == 0 || image.height == 0) {
		// Once reading has begun, leaving early must release what libpng holds;
		// png_image_finish_read() does that itself.
		png_image_free(&image);
		return {};
	}
	image.format = PNG_FORMAT_RGBA;
	Pixels pixels(int(image.width), int(image.height));
	if (!png_image_finish_read(&image, nullptr, pixels.rgba.data(), 0, nullptr))
		return {};
	for (uint32_t &pixel : pixels.rgba)
		pixel = premultiplied(pixel);
	return pixels;
}

std::string writePng(const Pixels &pixels, bool alpha)
{
	std::vector<uint8_t> rows;
	rows.reserve(pixels.rgba.size() * 4);
	for (uint32_t pixel : pixels.rgba) {
		uint32_t p = alpha ? straight(pixel) : pixel;
		rows.insert(rows.end(), {uint8_t(p), uint8_t(p >> 8), uint8_t(p >> 16)});
		if (alpha)
			rows.push_back(uint8_t(p >> 24));
	}
	png_image image{};
	image.version = PNG_IMAGE_VERSION;
	image.width = uint32_t(pixels.width);
	image.height = uint32_t(pixels.height);
	image.format = alpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
	png_alloc_size_t size = 0;
	// Without a buffer this only finds the size; the second call fills the string.
	if (!png_image_write_to_memory(&image, nullptr, &size, 0, rows.data(), 0, nullptr))
		return {};
	std::string bytes(size, '\0');
	if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, rows.data(), 0, nullptr))
		return {};
	bytes.resize(size);
	return bytes;
}

std::optional<Pixels> readPicture(std::string_view bytes, uint32_t longestSide)
{
	return bytes.starts_with("\xFF\xD8\xFF") ? readJpeg(bytes, longestSide) : readPng(bytes, longestSide);
}

std::optional<Pixels> loadPicture(const std::string &path)
{
	std::string bytes = hasFiles() ? files().read(path) : std::string();
	if (bytes.empty())
		return {};
	auto pixels = readPicture(bytes);
	if (!pixels)
		reportOnce("picture " + path, "broken picture: " + path);
	return pixels;
}

bool savePng(const std::string &path, const Pixels &pixels, bool alpha)
{
	std::string bytes = writePng(pixels, alpha);
	if (bytes.empty())
		return false;
	// These paths bypass files(). The folder's error is ignored because a file that can't be
	// opened leaves the stream failed, which flush() passes on.
	if (path.starts_with('/') || path.starts_with("./")) {
		std::error_code unknown;
		std::filesystem::create_directories(std::filesystem::path(path).parent_path(), unknown);
		std::ofstream file(path, std::ios::binary);
		file.write(bytes.data(), std::streamsize(bytes.size()));
		return bool(file.flush());
	}
	return bool(files().write(path, bytes));
}

} // namespace engine
