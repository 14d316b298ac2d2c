#pragma once

#include "engine/draw/Painter.h"

#include <array>

namespace engine {

struct SeenMesh;

// Things fade away towards the sides of a box. Both count in shares of the target, from the lower left.
struct SoftBox {
	std::array<float, 4> sides{-9, -9, 9, 9}; // left, bottom, right, top
	std::array<float, 4> slopes{1, 1, 1, 1};  // how quickly a thing comes into sight behind each
	friend bool operator==(const SoftBox &, const SoftBox &) = default;
};

// One call to the GPU with everything that it depends on.
struct GpuCall {
	Material material;
	const Texture *mask = nullptr;    // of the size of the target; its alpha multiplies
	float alphaThreshold = -1;        // pixels up to that alpha are left out; below 0: none
	std::optional<PixelRect> scissor; // from the lower left
	std::optional<SoftBox> soft;
	uint8_t stencilTest = 0;  // these bits must be set
	uint8_t stencilWrite = 0; // draws into that bit alone, and no colour
	bool stencilValue = true; // what is written there
	bool ownIndices = false;  // from the indices() of this pass; else quads of consecutive corners
	uint32_t firstCorner = 0; // what index 0 means
	uint32_t firstIndex = 0, indexCount = 0;
	const SeenMesh *mesh = nullptr; // instead of corners
};

// The GL calls that the painter needs. One kind really draws; the other only records, for benches, tests
// and machines without a window.
class Gpu {
public:
	static constexpr size_t cornersAPage = 65536; // as many as an index reaches

	virtual ~Gpu() = default;
	// Starts drawing into a target, or the window. The view is the part of the world that fills it.
	virtual void begin(const Texture *target, const Rect &view, int width, int height, std::optional<Color> clear) = 0;
	// The corners of the pass; those outside the given range are as in its last pass.
	virtual void corners(size_t stream, const std::vector<Vertex> &all, size_t used, size_t firstNew, size_t endNew) = 0;
	virtual void indices(const std::vector<uint16_t> &all) = 0;
	virtual void clearStencil(uint8_t bits, bool value, const std::optional<PixelRect> &scissor) = 0;
	virtual void draw(const GpuCall &call) = 0;
	virtual void custom(const GpuCall &limits, const std::function<void()> &drawWithGl) = 0;
	virtual void end() = 0;
	virtual Pixels read(const Texture *target) = 0;

	int drawCalls = 0; // since the painter set it to 0

	// What is drawn for the first time costs the driver milliseconds: it compiles, and makes room for large textures. Once a
	// picture of the window has taken so many seconds of that, the rest of what is new is left out of it, and it isn't whole.
	double patience = 1e9;
	bool isWhole = true;
};

// Keeps what would have been drawn.
class RecordingGpu : public Gpu {
public:
	void begin(const Texture *, const Rect &, int width, int height, std::optional<Color>) override;
	void corners(size_t, const std::vector<Vertex> &all, size_t used, size_t firstNew, size_t endNew) override;
	void indices(const std::vector<uint16_t> &all) override;
	void clearStencil(uint8_t, bool, const std::optional<PixelRect> &) override {}
	void draw(const GpuCall &call) override;
	void custom(const GpuCall &, const std::function<void()> &) override {}
	void end() override {}
	Pixels read(const Texture *) override { return Pixels(width_, height_); }

	std::vector<GpuCall> calls;                       // of the last pass
	const std::vector<Vertex> *lastCorners = nullptr; // of the last pass, while the painter lives
	size_t cornersUploaded = 0;                       // in all

private:
	int width_ = 0, height_ = 0;
};

// Draws with the OpenGL ES 2 context that is current on this thread, and ends before that does.
std::unique_ptr<Gpu> makeGlGpu();

} // namespace engine
