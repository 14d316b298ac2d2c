#pragma once

#include "engine/draw/DrawState.h"
#include "engine/draw/Texture.h"

#include <functional>
#include <memory>
#include <optional>

namespace engine {

class Gpu;
struct SeenMesh;

// A corner as it goes to the GPU: in world points.
struct Vertex {
	static constexpr float plain = -1000; // u of what has no texture, so that it can be drawn together with what has
	float x, y, u, v;
	Tint tint;
};

// How many points before each side of a clip things fade away.
struct SoftSides {
	double left = 0, bottom = 0, right = 0, top = 0;
	explicit operator bool() const { return left > 0 || bottom > 0 || right > 0 || top > 0; }
};

// Collects what the nodes draw into as few GL calls as possible.
//
// Corners go into one array that outlives the frame, so that what has not changed costs nothing; the
// order of drawing is a list beside it. Render groups, masks and textures to draw into are lists too.
class Painter {
public:
	explicit Painter(std::unique_ptr<Gpu> gpu);
	~Painter();

	// One picture of the whole window. The view is the part of the world that fills it.
	void begin(const Rect &view, Size pixels, Color clear = {0, 0, 0, 255});
	void begin(Size points, Size pixels) { begin({0, 0, points.width, points.height}, pixels); }
	void end();
	// The same into a texture; may stand between begin() and end().
	void beginTexture(const Ref<Texture> &target, const Rect &view, std::optional<Color> clear = Color{0, 0, 0, 0});
	void endTexture();

	// Room for the corners of so many quads, each lower left, lower right, upper left, upper right. Null when those
	// of the last frame stand there still: with changed, or without kept, never.
	Vertex *quads(const Material &material, size_t quadCount, Kept *kept = nullptr, bool changed = true)
	{
		// most things are drawn with what is drawn before them, and stand where they stood in the last frame
		auto count = uint32_t(quadCount * 4);
		if (!tip_.command || !(*tip_.material == material) || tip_.used + count > tip_.end)
			return session_ && count > 0 ? room(material, count, kept, changed) : nullptr;
		*tip_.command += count;
		return take(count, kept, changed);
	}
	// The same with corners that the caller keeps.
	void quads(const Material &material, const Vertex *corners, size_t quadCount, Kept *kept = nullptr, bool changed = true);
	void triangles(const Material &material, const Vertex *corners, size_t count, const uint16_t *indices, size_t indexCount);
	void mesh(const Material &material, const SeenMesh &seen); // a thing in space, under the masks that flat ones have
	void custom(std::function<void()> drawWithGl);             // own GL calls at this place

	// Nothing outside that rectangle is drawn. A side that lies at the picture's edge is never soft, nor is a turned rectangle.
	void pushClip(const Affine &world, Size size, const SoftSides &soft = {});
	// What shape draws is where the things that follow are seen, or are not; alpha up to the threshold doesn't count.
	void pushStencil(const std::function<void()> &shape, bool inverted = false, double alphaThreshold = -1);
	void popClip(); // of either

	// What is drawn until popPage() goes into that texture, made as large as the picture, instead.
	// What follows can show it.
	void pushPage(Ref<Texture> &page);
	void popPage();
	Rect view() const;    // the part of the world that fills the picture
	void setUnfinished(); // something isn't ready that belongs to the picture: the window shows its last one for a while instead

	bool sees(const Rect &world) const; // some of it lies in the picture

	int drawCalls() const { return drawCalls_; }       // of the last frame
	size_t cornersWritten() const { return written_; } // in the last frame; what stood there already is not counted
	Pixels read();                                     // the window's picture as it stands
	Pixels read(const Ref<Texture> &target);

	// --- for Node::visit
	const Node *root = nullptr;          // of the tree that is being drawn
	void enterGroup(const Node *anchor); // what follows is drawn at that node's place
	void leaveGroup();
	void groupPlace(const Node *anchor); // that place is here

private:
	struct Session;
	struct Command;
	struct Player;
	struct Tip { // where the next corners go
		uint64_t frame = 0, formerFrame = 0;
		Vertex *corners = nullptr;
		uint32_t used = 0, end = 0; // the second: where this page or the array's room ends
		uint32_t firstNew = UINT32_MAX, endNew = 0;
		uint32_t *command = nullptr; // the count of the last one; null when nothing can be added to it
		const Material *material = nullptr;
	};
	struct Mask {
		MaskChain chain;
		Rect view;
		Ref<Texture> texture;
	};
	Session &open(const Rect &view, int width, int height, std::optional<Color> clear);
	void close();
	void finish(Session &session, size_t list, const Texture *target, std::optional<Color> clear);
	// The next corners of the array; null when they are still there.
	Vertex *take(uint32_t count, Kept *kept, bool changed)
	{
		uint32_t first = tip_.used;
		tip_.used += count;
		if (kept) {
			if (!changed && kept->frame == tip_.formerFrame && kept->first == first && kept->count == count) {
				kept->frame = tip_.frame;
				return nullptr;
			}
			*kept = {tip_.frame, first, count};
		}
		tip_.firstNew = std::min(tip_.firstNew, first);
		tip_.endNew = first + count;
		written_ += count;
		return tip_.corners + first;
	}
	void add(const Command &command);
	Vertex *room(const Material &material, uint32_t count, Kept *kept, bool changed);
	const Texture *maskTexture(Session &session, const MaskChain *chain);

	std::unique_ptr<Gpu> gpu_;
	std::vector<std::unique_ptr<Session>> sessions_; // the window's, then textures drawn meanwhile
	size_t depth_ = 0;                               // how many are open
	Session *session_ = nullptr;                     // the innermost open one
	Tip tip_;
	std::vector<Mask> masks_;
	size_t masksUsed_ = 0, written_ = 0;
	int drawCalls_ = 0;
};

} // namespace engine
