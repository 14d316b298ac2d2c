#include "engine/draw/Jpeg.h"

#include "engine/files/FileUtils.h"

#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <jpeglib.h>

namespace engine {

namespace {

struct Errors : jpeg_error_mgr {
	std::jmp_buf back;
};

// Nothing in here may need a destructor: the library leaves by a jump when it fails.
bool compress(const uint8_t *rows, int width, int height, int quality, unsigned char **bytes, unsigned long *size)
{
	jpeg_compress_struct made{};
	Errors errors{};
	made.err = jpeg_std_error(&errors);
	errors.error_exit = [](j_common_ptr info) { std::longjmp(static_cast<Errors *>(info->err)->back, 1); };
	if (setjmp(errors.back)) {
		jpeg_destroy_compress(&made);
		return false;
	}
	jpeg_create_compress(&made);
	jpeg_mem_dest(&made, bytes, size);
	made.image_width = JDIMENSION(width);
	made.image_height = JDIMENSION(height);
	made.input_components = 3;
	made.in_color_space = JCS_RGB;
	jpeg_set_defaults(&made);
	jpeg_set_quality(&made, quality, TRUE);
	jpeg_start_compress(&made, TRUE);
	while (made.next_scanline < made.image_height) {
		auto *row = const_cast<JSAMPROW>(rows + size_t(made.next_scanline) * size_t(width) * 3);
		jpeg_write_scanlines(&made, &row, 1);
	}
	jpeg_finish_compress(&made);
	jpeg_destroy_compress(&made);
	return true;
}

} // namespace

std::string writeJpeg(const Pixels &pixels, int quality)
{
	std::vector<uint8_t> rows;
	rows.reserve(pixels.rgba.size() * 3);
	for (uint32_t p : pixels.rgba)
		rows.insert(rows.end(), {uint8_t(p), uint8_t(p >> 8), uint8_t(p >> 16)});
	unsigned char *bytes = nullptr;
	unsigned long size = 0;
	std::string file;
	if (!rows.empty() && compress(rows.data(), pixels.width, pixels.height, quality, &bytes, &size))
		file.assign(reinterpret_cast<char *>(bytes), size);
	std::free(bytes);
	return file;
}

bool saveJpeg(const std::string &path, const Pixels &pixels)
{
	std::string bytes = writeJpeg(pixels);
	return !bytes.empty() && files().write(path, bytes);
}

} // namespace engine
