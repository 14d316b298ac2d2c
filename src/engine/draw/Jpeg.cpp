/*
 * Turns JPEG bytes into pixels of four bytes and back, through libjpeg. The library reports a
 * fatal error by calling error_exit, which jumps back into compress() or extract(); these clean up
 * and return false. The functions around them own the vectors and strings, out of reach of the
 * jump.
 */
#include "engine/draw/Jpeg.h"

#include "engine/files/FileUtils.h"

#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <jpeglib.h>

namespace engine {

namespace {

// The library's struct is the base, so the err pointer that error_exit gets can be cast back to
// reach the jump buffer.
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
	// Gives 0 at first and 1 after a jump. It stands before the first call that may fail, and the
	// struct starts zeroed so that destroying it is valid even then.
	if (setjmp(errors.back)) {
		jpeg_destroy_compress(&made);
		return false;
	}
	jpeg_create_compress(&made);
	// As bytes is null and size 0, the library allocates the buffer itself with malloc; that is
	// why writeJpeg() ends with std::free.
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

// As above. Without pixels it only tells the size; then it fills them, each with four bytes.
bool extract(std::string_view bytes, uint32_t longestSide, int *width, int *height, uint8_t *rgba)
{
	jpeg_decompress_struct read{};
	Errors errors{};
	read.err = jpeg_std_error(&errors);
	errors.error_exit = [](j_common_ptr info) { std::longjmp(static_cast<Errors *>(info->err)->back, 1); };
	errors.output_message = [](j_common_ptr) {}; // a broken picture is told by who wanted it
	if (setjmp(errors.back)) {
		jpeg_destroy_decompress(&read);
		return false;
	}
	jpeg_create_decompress(&read);
	jpeg_mem_src(&read, reinterpret_cast<const unsigned char *>(bytes.data()), static_cast<unsigned long>(bytes.size()));
	jpeg_read_header(&read, TRUE);
	// Tested before anything is decoded, so an oversized picture costs only its header.
	bool fits = read.image_width <= longestSide && read.image_height <= longestSide;
	*width = int(read.image_width);
	*height = int(read.image_height);
	if (fits && rgba) {
		// A libjpeg-turbo colour space: the fourth byte is filled with 255, opaque.
		read.out_color_space = JCS_EXT_RGBA;
		jpeg_start_decompress(&read);
		while (read.output_scanline < read.output_height) {
			JSAMPROW row = rgba + size_t(read.output_scanline) * read.output_width * 4;
			jpeg_read_scanlines(&read, &row, 1);
		}
		jpeg_finish_decompress(&read);
	}
	jpeg_destroy_decompress(&read);
	return fits;
}

} // namespace

std::optional<Pixels> readJpeg(std::string_view bytes, uint32_t longestSide)
{
	int width = 0, height = 0;
	// The first pass reads just the header, as the pixels can't be allocated before the size is
	// known.
	if (bytes.empty() || !extract(bytes, longestSide, &width, &height, nullptr))
		return {};
	Pixels pixels(width, height);
	if (!extract(bytes, longestSide, &width, &height, reinterpret_cast<uint8_t *>(pixels.rgba.data())))
		return {};
	return pixels;
}

std::string writeJpeg(const Pixels &pixels, int quality)
{
	std::vector<uint8_t> rows;
	rows.reserve(pixels.rgba.size() * 3);
	// Red is the lowest byte: 0xFF332211 gives 0x11, 0x22, 0x33. Alpha is dropped, not blended.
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
