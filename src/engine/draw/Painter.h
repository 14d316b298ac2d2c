#pragma once

#include "engine/draw/DrawState.h"
#include "engine/draw/Texture.h"

#include <functional>
#include <memory>

namespace engine {

// A corner as it goes to the GPU: in world points, colour premultiplied.
struct Vertex {
	float x, y, u, v;
	uint8_t r, g, b, a;
	int16_t hue, saturation, lightness, unused;
};

// What corners must have in common to be drawn in one call.
struct Material {
	const Texture *texture = nullptr; // none: plain colour
	Blend blend;
	ProgramState *program = nullptr;  // none: the sprite program
	const Node *mask = nullptr;
};

// The GL calls, so that benches and tests can record them and machines without a window need none.
class Gpu;

// Collects what the nodes draw into as few GL calls as possible.
class Painter {
public:
	explicit Painter(std::unique_ptr<Gpu> gpu);
	~Painter();

	void begin(Size points, Size pixels, Color clear = {0, 0, 0, 255});
	void end();

	void quads(const Material &material, const Vertex *corners, size_t quadCount); // each: lower left, lower right, upper left, upper right
	void triangles(const Material &material, const Vertex *corners, size_t count, const uint16_t *indices, size_t indexCount);
	void custom(std::function<void()> drawWithGl); // own GL calls at this place
	void pushClip(const Affine &world, Size size);  // nothing outside that rectangle is drawn
	void popClip();

	int drawCalls() const { return drawCalls_; } // of the last frame
	Pixels read();                               // the picture as it stands

private:
	struct Inside;
	std::unique_ptr<Inside> inside_;
	int drawCalls_ = 0;
};

} // namespace engine
