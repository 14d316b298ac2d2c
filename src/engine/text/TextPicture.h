#pragma once

#include "engine/draw/DrawState.h"
#include "engine/text/TextLayout.h"

namespace engine {

// The quads of a laid-out text. Made when it is drawn for the first time and after a change; until then
// an unchanged text writes nothing.
class TextPicture {
public:
	void textChanged() { pixelsPerPoint_ = -std::abs(pixelsPerPoint_); }
	void draw(Painter &painter, const DrawState &state, bool changed, const TextLayout &layout, Point origin);

private:
	struct Quad {
		float left, low, right, high; // points
		float u0, v0, u1, v1;
		Color top, bottom;
	};
	struct Batch {
		Ref<Texture> texture;
		size_t first, count;
		Kept kept;
	};
	void build(const TextLayout &layout, double pixelsPerPoint);
	void add(const Ref<Texture> &texture, const Quad &quad);

	std::vector<Quad> quads_;
	std::vector<Batch> batches_;
	double pixelsPerPoint_ = 0; // for which the glyphs were drawn; 0: not yet; below 0: the text has changed since
};

} // namespace engine
