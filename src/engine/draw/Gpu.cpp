/*
 * Records a pass instead of drawing it: begin() empties the list of calls, while the counters run
 * on across passes.
 */
#include "engine/draw/Gpu.h"

namespace engine {

void RecordingGpu::begin(const Texture *, const Rect &, int width, int height, std::optional<Color>)
{
	width_ = width;
	height_ = height;
	calls.clear();
}

void RecordingGpu::corners(size_t, const std::vector<Vertex> &all, size_t, size_t firstNew, size_t endNew)
{
	lastCorners = &all;
	// endNew is exclusive: 4 to 12 adds 8.
	cornersUploaded += endNew - firstNew;
}

void RecordingGpu::indices(const std::vector<uint16_t> &) {}

void RecordingGpu::draw(const GpuCall &call)
{
	drawCalls++;
	calls.push_back(call);
}

} // namespace engine
