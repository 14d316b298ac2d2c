/*
 * Records pictures as lists of commands and turns them into GPU calls, joining neighbours whose
 * materials agree. begin() or beginTexture() opens a session, quads() and the like write into the
 * innermost open list, and end() or endTexture() has a Player walk the lists and hands its steps
 * to the Gpu. Sessions nest, so a texture can be made in the middle of another picture; tip_ is
 * the write position of the innermost and is kept in its session meanwhile. Stencil shapes, groups
 * and pages have lists of their own, played where a command names them.
 */
#include "engine/draw/Painter.h"

#include "engine/base/Log.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Mesh3D.h"
#include "engine/draw/textureFacts.h"
#include "engine/node/Node.h"

#include <cstring>
#include <deque>

namespace engine {

struct Painter::Command {
	enum Kind : uint8_t { quads, triangles, mesh, custom, clip, stencil, unclip, list, page } kind;
	Material material;
	// Counted from the start of the session's corners; the Player turns this into a position
	// within a page.
	uint32_t first = 0, count = 0;           // corners
	uint32_t firstIndex = 0, indexCount = 0; // of triangles
	size_t extra = 0;                        // which mesh, function, clip, list or page
};

namespace {

// Can be drawn in one call. Plain colours go with any texture of the sprite program.
bool fit(const Material &a, const Material &b)
{
	// Asking only a for its program is enough, as both must have the same one. Masks aren't
	// compared here, so callers do that themselves.
	return (a.texture == b.texture || (!a.program && (!a.texture || !b.texture))) && a.program == b.program && a.blend == b.blend;
}

void join(Material &all, const Material &next)
{
	// One picture that needs adjusting makes the whole call do so, and plain colours take over the
	// first texture that joins them.
	all.adjusts |= next.adjusts;
	if (!all.texture)
		all.texture = next.texture;
}

struct Clip {
	Affine world;
	Size size;
	SoftSides soft{};
	bool inverted = false;
	double alphaThreshold = -1;
	size_t shape = 0; // the list that draws a stencil
};

} // namespace

// What is being drawn into one target.
struct Painter::Session {
	size_t stream = 0;
	Ref<Texture> target;
	Rect view;
	int width = 0, height = 0;
	std::optional<Color> clear;

	std::vector<Vertex> corners; // outlive the frame
	uint64_t frame = 0;
	Tip tip; // while a nested one is open

	// A deque, because list points at one of its elements and newList() may add others meanwhile;
	// growth at the end doesn't move them.
	std::deque<std::vector<Command>> lists; // the first is the picture itself
	size_t listsUsed = 0;
	std::vector<size_t> open; // lists being written, the innermost last
	std::vector<Command> *list = nullptr;
	std::unordered_map<const Node *, size_t> groups;
	std::vector<uint16_t> triangleIndices;
	std::deque<SeenMesh> meshes;
	std::vector<std::function<void()>> customs;
	std::vector<Clip> clips;
	struct Page {
		Ref<Texture> texture;
		size_t list;
	};
	std::vector<Page> pages;
	const Node *formerRoot = nullptr;

	size_t newList()
	{
		// Lists of earlier pictures are emptied and used again, so their room is kept.
		if (listsUsed == lists.size())
			lists.emplace_back();
		lists[listsUsed].clear();
		return listsUsed++;
	}
	void enter(size_t which)
	{
		open.push_back(which);
		list = &lists[which];
	}
	void leave()
	{
		open.pop_back();
		list = open.empty() ? nullptr : &lists[open.back()];
	}
};

// Turns the lists of a session into GPU calls, as few as the order allows.
struct Painter::Player {
	struct Step {
		enum Kind { draw, clearStencil, custom } kind;
		GpuCall call;
		size_t custom_ = 0;
	};
	// What is in force at one point of the list. Clips push a changed copy and unclip takes it
	// off; the lowest entry has no limits.
	struct Limits {
		std::optional<PixelRect> scissor;
		std::optional<SoftBox> soft;
		uint8_t stencil = 0;
		bool nothing = false;
	};

	Painter &painter;
	Session &session;
	std::vector<Step> &steps;
	std::vector<uint16_t> &indices;
	std::vector<Limits> limits{Limits{}};
	std::vector<bool> playing{};
	std::optional<GpuCall> batch{};
	uint32_t batchEnd = 0; // the corner after its last, while they are consecutive
	uint8_t stencilWrite = 0;
	bool stencilValue = true;
	float alphaThreshold = -1;

	void flush()
	{
		if (batch)
			steps.push_back({Step::draw, *batch});
		batch.reset();
	}

	GpuCall callFor(const Material &material)
	{
		GpuCall call;
		call.material = material;
		call.scissor = limits.back().scissor;
		call.soft = limits.back().soft;
		call.stencilTest = limits.back().stencil;
		call.stencilWrite = stencilWrite;
		call.stencilValue = stencilValue;
		call.alphaThreshold = alphaThreshold;
		// May draw the mask in a session of its own. That is possible here since the present pass
		// hasn't begun on the GPU yet.
		if (material.mask)
			call.mask = painter.maskTexture(session, material.mask);
		return call;
	}

	void appendQuads(uint32_t first, uint32_t count)
	{
		size_t at = indices.size();
		indices.resize(at + count / 4 * 6);
		// Two triangles share the edge between corners 1 and 2: a quad at 8 gives 8, 9, 10, 10, 9,
		// 11.
		for (uint32_t i = 0; i < count; i += 4) {
			auto corner = uint16_t(first + i);
			for (int offset : {0, 1, 2, 2, 1, 3})
				indices[at++] = uint16_t(corner + offset);
		}
	}

	void draw(const Command &command)
	{
		if (limits.back().nothing || command.count == 0)
			return;
		const Material &material = command.material;
		// Whole division gives the first corner of the page. Indices are counted from there, so a
		// batch can't reach over two pages.
		uint32_t page = command.first / Gpu::cornersAPage * Gpu::cornersAPage;
		bool quads = command.kind == Command::quads;
		// Masks are compared by their sprites, as two nodes may hold equal chains at different
		// addresses.
		if (batch && fit(batch->material, material) && batch->firstCorner == page &&
			MaskChain::same(batch->material.mask, material.mask)) {
			join(batch->material, material);
			// Quads in a row need no indices written: their range follows from the corner numbers,
			// six indices to four corners.
			if (quads && !batch->ownIndices && command.first == batchEnd) {
				batch->indexCount += command.count / 4 * 6;
				batchEnd += command.count;
				return;
			}
			// Something out of line joins, so the batch needs its own indices and those it had are
			// written out first. Its range is turned back into corners: firstIndex 12 with 6
			// indices is the quad at corner 8.
			if (!batch->ownIndices) {
				uint32_t first = batch->firstIndex / 6 * 4, count = batch->indexCount / 6 * 4;
				batch->ownIndices = true;
				batch->firstIndex = uint32_t(indices.size());
				appendQuads(first, count);
			}
		} else {
			flush();
			batch = callFor(material);
			batch->firstCorner = page;
			if (quads) {
				batch->firstIndex = (command.first - page) / 4 * 6;
				batch->indexCount = command.count / 4 * 6;
				batchEnd = command.first + command.count;
				return;
			}
			batch->ownIndices = true;
			batch->firstIndex = uint32_t(indices.size());
		}
		if (quads)
			appendQuads(command.first - page, command.count);
		else
			for (uint32_t i = 0; i < command.indexCount; i++)
				indices.push_back(uint16_t(session.triangleIndices[command.firstIndex + i] + command.first - page));
		// Only the open batch appends to the indices, so everything from its start to the end is
		// its own.
		batch->indexCount = uint32_t(indices.size()) - batch->firstIndex;
	}

	PixelRect toPixels(const Rect &box) const
	{
		// With a view 480 wide on 960 pixels, 10.3 from the left edge becomes 20.6 and so pixel
		// 21. Clamping to the target leaves a box wholly outside it empty.
		double x = session.width / session.view.width, y = session.height / session.view.height;
		auto pixel = [](double at, int size) { return int(std::clamp(std::round(at), 0.0, double(size))); };
		return {pixel((box.x - session.view.x) * x, session.width), pixel((box.y - session.view.y) * y, session.height),
				pixel((box.right() - session.view.x) * x, session.width),
				pixel((box.top() - session.view.y) * y, session.height)};
	}

	// Each soft side takes the place of the one around it.
	void soften(Limits &next, const Clip &clip) const
	{
		Rect box = clip.world.box({0, 0, clip.size.width, clip.size.height}), view = session.view;
		std::array<double, 4> at{(box.x - view.x) / view.width, (box.y - view.y) / view.height,
								 (box.right() - view.x) / view.width, (box.top() - view.y) / view.height};
		// The diagonal of the matrix is enough, as pushClip() sends only worlds with b and c of 0
		// this way.
		double across = std::abs(clip.world.a) / view.width, up = std::abs(clip.world.d) / view.height;
		std::array<double, 4> widths{clip.soft.left * across, clip.soft.bottom * up, clip.soft.right * across,
									 clip.soft.top * up};
		SoftBox soft = next.soft.value_or(SoftBox());
		for (size_t side = 0; side < 4; side++)
			if (constexpr double edge = 0.002; widths[side] > 0 && at[side] > edge && at[side] < 1 - edge) {
				soft.sides[side] = float(at[side]);
				soft.slopes[side] = float(1 / widths[side]);
			}
		if (soft != SoftBox())
			next.soft = soft;
	}

	void clip(const Clip &clip)
	{
		Limits next = limits.back();
		PixelRect box = toPixels(clip.world.box({0, 0, clip.size.width, clip.size.height}));
		// Cut down to the box around it, so an inner clip can't show more than an outer one. Once
		// nothing is left, all clips further in inherit that.
		if (next.scissor)
			box = {std::max(box.left, next.scissor->left), std::max(box.top, next.scissor->top),
				   std::min(box.right, next.scissor->right), std::min(box.bottom, next.scissor->bottom)};
		next.scissor = box;
		next.nothing |= box.empty();
		if (clip.soft)
			soften(next, clip);
		limits.push_back(next);
	}

	void stencil(const Clip &clip)
	{
		Limits next = limits.back();
		// The bits in use are consecutive from the lowest, so adding one gives the next free bit:
		// 0 gives 1, and 3 gives 4.
		uint8_t bit = uint8_t(next.stencil + 1); // they are taken from the lowest on
		if (next.nothing || next.stencil == 0xff) {
			if (!next.nothing)
				reportOnce("stencil depth", "more than 8 stencils in one another: the innermost does not clip");
			// Pushed although nothing changes, since the matching unclip will take one entry off.
			limits.push_back(next);
			return;
		}
		Step clear{Step::clearStencil, {}};
		clear.call.scissor = next.scissor;
		clear.call.stencilWrite = bit;
		// The bit is first set to the opposite of what the shape writes: cleared for an ordinary
		// stencil, set for an inverted one, where the shape then takes it away.
		clear.call.stencilValue = clip.inverted;
		steps.push_back(clear);
		auto formerWrite = std::exchange(stencilWrite, bit);
		auto formerValue = std::exchange(stencilValue, !clip.inverted);
		auto formerThreshold = std::exchange(alphaThreshold, float(clip.alphaThreshold));
		play(clip.shape);
		// Needed before the former values return: draw() doesn't compare stencil settings, so
		// pictures that follow could otherwise join the shape's batch.
		flush();
		stencilWrite = formerWrite;
		stencilValue = formerValue;
		alphaThreshold = formerThreshold;
		// Added only after the shape has been played, which is thus tested against the outer
		// stencils but not against itself.
		next.stencil |= bit;
		limits.push_back(next);
	}

	bool isCover(const Material &material, const Vertex *corners) const
	{
		const Vertex &low = corners[0], &high = corners[3];
		constexpr float nearly = 0.01f; // points
		const Rect &view = session.view;
		// Corners 0 and 3 lie opposite each other. A turned or skewed quad fails here, as its
		// extremes alone wouldn't prove that it fills the view.
		bool isUpright = low.x == corners[2].x && low.y == corners[1].y && high.x == corners[1].x && high.y == corners[2].y;
		if (!isUpright || std::min(low.x, high.x) > view.x + nearly || std::max(low.x, high.x) < view.right() - nearly ||
			std::min(low.y, high.y) > view.y + nearly || std::max(low.y, high.y) < view.top() - nearly)
			return false;
		// Anything that could let the background through rules a cover out: a tint that isn't
		// full, a program, a mask, another blend or a texture not known to be opaque.
		bool isSolid = std::all_of(corners, corners + 4, [](const Vertex &corner) { return corner.tint.a == 255; });
		return isSolid && !material.program && !material.mask && material.blend == Blend() &&
			   (low.u == Vertex::plain || (material.texture && isOpaque(*material.texture)));
	}

	// The last command with a picture that hides all before it. Such a large one has a texture of its own, so it stands at the
	// beginning of its command, behind a few plain colours at most.
	size_t firstSeen(const std::vector<Command> &list) const
	{
		constexpr uint32_t looked = 4 * 4; // corners
		size_t first = 0;
		int clips = 0;
		for (size_t i = 0; i < list.size(); i++) {
			const Command &command = list[i];
			clips += command.kind == Command::clip || command.kind == Command::stencil;
			clips -= command.kind == Command::unclip;
			// Within a clip even a large picture may be cut, so only those outside every clip
			// count.
			if (command.kind == Command::quads && clips == 0)
				for (uint32_t corner = 0; corner < std::min(command.count, looked); corner += 4)
					if (isCover(command.material, &session.corners[command.first + corner]))
						first = i;
		}
		return first;
	}

	// A whole picture. What lies behind a cover isn't drawn, but textures are: what follows may show them.
	void playAll(size_t which)
	{
		const std::vector<Command> &list = session.lists[which];
		size_t seen = firstSeen(list);
		for (size_t i = 0; i < list.size(); i++) {
			// Set on the lowest limits, from which clips copy it. A cover lies outside all clips,
			// so no such copy is left on the stack when the flag is taken back.
			limits.front().nothing = i < seen;
			obey(list[i]);
		}
		flush();
	}

	// Leaves the last batch open, unlike playAll(), so that pictures of a group can join those
	// around its place.
	void play(size_t which)
	{
		playing.resize(session.listsUsed);
		if (playing[which])
			return; // a group whose place is inside itself
		playing[which] = true;
		for (const Command &command : session.lists[which])
			obey(command);
		playing[which] = false;
	}

	void obey(const Command &command)
	{
		switch (command.kind) {
		case Command::quads:
		case Command::triangles: draw(command); break;
		case Command::mesh:
			// What has been gathered comes before the mesh in the list, so it must become a step
			// first or the order would change.
			flush();
			if (!limits.back().nothing) {
				steps.push_back({Step::draw, callFor(command.material)});
				steps.back().call.mesh = &session.meshes[command.extra];
			}
			break;
		case Command::custom:
			flush();
			if (!limits.back().nothing) {
				// A custom function gets just the scissor and stencil of its surroundings; the
				// rest of the call stays at its defaults.
				Step step{Step::custom, {}, command.extra};
				step.call.scissor = limits.back().scissor;
				step.call.stencilTest = limits.back().stencil;
				steps.push_back(step);
			}
			break;
		case Command::clip:
			flush();
			clip(session.clips[command.extra]);
			break;
		case Command::stencil:
			flush();
			stencil(session.clips[command.extra]);
			break;
		case Command::unclip:
			flush();
			// The lowest limits stay even if there are more unclips than clips, as back() needs an
			// entry.
			if (limits.size() > 1)
				limits.pop_back();
			break;
		case Command::list: play(command.extra); break;
		case Command::page: { // a pass of its own, before this one is handed over
			auto &page = session.pages[command.extra];
			painter.finish(session, page.list, page.texture.get(), Color{0, 0, 0, 0});
			break;
		}
		}
	}
};

Painter::Painter(std::unique_ptr<Gpu> gpu) : gpu_(std::move(gpu)) {}
// Defined here because deleting a Session through its unique_ptr needs the complete type.
Painter::~Painter() = default;

Painter::Session &Painter::open(const Rect &view, int width, int height, std::optional<Color> clear)
{
	// One session for each depth, made when first needed and then used again together with its
	// corners and lists.
	if (depth_ == sessions_.size()) {
		sessions_.push_back(std::make_unique<Session>());
		sessions_.back()->stream = depth_;
	}
	// The outer picture's write position waits here until close() brings it back.
	if (session_)
		session_->tip = tip_;
	Session &session = *sessions_[depth_++];
	session.view = view;
	session.width = std::max(1, width);
	session.height = std::max(1, height);
	session.clear = clear;
	// The stamp of this depth's former picture goes into the tip beside the new one. begin() sets
	// it to 0 after an error, which no stamp equals, since they start at 1.
	tip_ = {nextStamp(), session.frame};
	session.frame = tip_.frame;
	session.listsUsed = 0;
	session.open.clear();
	session.groups.clear();
	session.triangleIndices.clear();
	session.meshes.clear();
	session.customs.clear();
	session.clips.clear();
	session.pages.clear();
	// A nested picture starts without a root; close() restores the outer one.
	session.formerRoot = std::exchange(root, nullptr);
	// The picture itself thus is list 0, the one that end() and endTexture() finish.
	session.enter(session.newList());
	session_ = &session;
	return session;
}

void Painter::begin(const Rect &view, Size pixels, Color clear)
{
	while (depth_ > 0) { // an error has left the last picture half drawn, and its corners were never handed over
		session_->frame = 0;
		close();
	}
	gpu_->drawCalls = 0;
	written_ = 0;
	// Masks are shared within a frame only and are drawn anew in the next.
	masksUsed_ = 0;
	open(view, int(pixels.width), int(pixels.height), clear).target = nullptr;
}

void Painter::end()
{
	// Does nothing without a picture or while a nested one is still open.
	if (depth_ != 1)
		return;
	finish(*session_, 0, nullptr, session_->clear);
	drawCalls_ = gpu_->drawCalls;
	close();
}

void Painter::beginTexture(const Ref<Texture> &target, const Rect &view, std::optional<Color> clear)
{
	// Within another picture the masks remain in use, as steps already gathered for it may point
	// at their textures.
	if (depth_ == 0)
		masksUsed_ = 0;
	open(view, target->width(), target->height(), clear).target = target;
}

void Painter::endTexture()
{
	if (depth_ == 0 || !session_->target)
		return;
	finish(*session_, 0, session_->target.get(), session_->clear);
	close();
}

void Painter::close()
{
	Session &session = *session_;
	root = session.formerRoot;
	session.target = nullptr;
	// Meshes and functions are let go at once along with whatever they hold, while corners and
	// lists keep their room.
	session.meshes.clear();
	session.customs.clear();
	depth_--;
	session_ = depth_ > 0 ? sessions_[depth_ - 1].get() : nullptr;
	tip_ = session_ ? session_->tip : Tip();
}

void Painter::finish(Session &session, size_t list, const Texture *target, std::optional<Color> clear)
{
	Tip tip = tip_;
	std::vector<Player::Step> steps;
	std::vector<uint16_t> indices;
	Player player{*this, session, steps, indices};
	// All steps are gathered before the pass begins. Playing may need masks and pages, which are
	// passes of their own and so are complete by then.
	player.playAll(list);

	gpu_->begin(target, session.view, session.width, session.height, clear);
	// The smaller of the two makes the range of new corners empty when firstNew lies beyond
	// endNew.
	gpu_->corners(session.stream, session.corners, tip.used, std::min(tip.firstNew, tip.endNew), tip.endNew);
	gpu_->indices(indices);
	for (auto &step : steps)
		switch (step.kind) {
		case Player::Step::draw: gpu_->draw(step.call); break;
		case Player::Step::clearStencil:
			gpu_->clearStencil(step.call.stencilWrite, step.call.stencilValue, step.call.scissor);
			break;
		case Player::Step::custom: gpu_->custom(step.call, session.customs[step.custom_]); break;
		}
	gpu_->end();
}

const Texture *Painter::maskTexture(Session &session, const MaskChain *chain)
{
	for (size_t i = 0; i < masksUsed_; i++) {
		Mask &mask = masks_[i];
		// A mask fits only the same size and view, as it is drawn in the place it has in the
		// picture.
		if (mask.texture->width() == session.width && mask.texture->height() == session.height && mask.view == session.view &&
			MaskChain::same(&mask.chain, chain))
			return mask.texture.get();
	}
	if (masksUsed_ == masks_.size())
		masks_.emplace_back();
	// Kept as an index: drawing below may need the outer masks as well and add to masks_, which
	// could move its elements.
	size_t index = masksUsed_;
	if (auto &texture = masks_[index].texture;
		!texture || texture->width() != session.width || texture->height() != session.height)
		texture = make<Texture>(session.width, session.height, "mask");
	masks_[index].chain = *chain;
	masks_[index].view = session.view;
	Ref<Texture> texture = masks_[index].texture;
	// Counted before drawing, so that a mask needed meanwhile takes the next slot and not this
	// one. Each round has one link less in its chain, so this comes to an end.
	masksUsed_++;

	// drawn with the outer masks in force, so that they multiply
	beginTexture(texture, session.view);
	DrawState from;
	from.mask = chain->outer;
	from.settle();
	if (chain->sprite)
		chain->sprite->drawAlone(*this, from);
	endTexture();
	return texture.get();
}

// The same as quads() when something has to be made first: a command, a page, more room.
Vertex *Painter::room(const Material &material, uint32_t count, Kept *kept, bool changed)
{
	Session &session = *session_;
	constexpr auto page = uint32_t(Gpu::cornersAPage);
	// A page is the most that one request can get; beyond it callers receive null and must leave
	// the picture out.
	if (count > page)
		return nullptr;
	// A request that would reach over the end of a page starts at the next: with 4 corners left,
	// one for 8 leaves them unused. A new command begins there too, since draw() takes each to lie
	// in a single page.
	if (tip_.used % page == 0 || tip_.used / page != (tip_.used + count - 1) / page) {
		tip_.used = (tip_.used + page - 1) / page * page;
		tip_.command = nullptr;
	}
	if (tip_.used + count > session.corners.size())
		session.corners.resize(std::max<size_t>((tip_.used + count) * 2, 4096));
	// Resizing may have moved the corners, so the pointer is taken anew. The end is that of the
	// page or of the room, whichever comes first.
	tip_.corners = session.corners.data();
	tip_.end = std::min(uint32_t(session.corners.size()), (tip_.used / page + 1) * page);

	Command *last = tip_.command ? &session.list->back() : nullptr;
	// Comparing the mask's address is quick; equal chains at different addresses are still joined
	// later by the Player.
	if (last && last->material.mask == material.mask && fit(last->material, material)) {
		last->count += count;
		join(last->material, material);
	} else {
		session.list->push_back({Command::quads, material, tip_.used, count});
		last = &session.list->back();
		// Points into the last command of the list, which another push_back may move. Whoever adds
		// a command or changes lists must therefore clear tip_.command.
		tip_.command = &last->count;
		tip_.material = &last->material;
	}
	return take(count, kept, changed);
}

// Whatever else is drawn stands between what came before and what follows.
void Painter::add(const Command &command)
{
	// Without this, later quads would be counted into a command that stands before the new one.
	tip_.command = nullptr;
	session_->list->push_back(command);
}

void Painter::quads(const Material &material, const Vertex *corners, size_t quadCount, Kept *kept, bool changed)
{
	if (Vertex *to = quads(material, quadCount, kept, changed))
		std::memcpy(to, corners, quadCount * 4 * sizeof(Vertex));
}

void Painter::triangles(const Material &material, const Vertex *corners, size_t count, const uint16_t *indices, size_t indexCount)
{
	if (!session_ || count == 0 || indexCount == 0 || count > Gpu::cornersAPage)
		return;
	tip_.command = nullptr; // a command of its own
	// room() can't give null here, as the count was checked against the page above.
	std::memcpy(room(material, uint32_t(count), nullptr, true), corners, count * sizeof(Vertex));
	// Cleared again because the command becomes one of triangles below, and quads must not join
	// it.
	tip_.command = nullptr;
	// Five corners used become eight.
	tip_.used = (tip_.used + 3) / 4 * 4; // quads begin at every fourth
	// This is the command that room() has just added, as there was none to join.
	Command &command = session_->list->back();
	command.kind = Command::triangles;
	command.firstIndex = uint32_t(session_->triangleIndices.size());
	command.indexCount = uint32_t(indexCount);
	session_->triangleIndices.insert(session_->triangleIndices.end(), indices, indices + indexCount);
}

void Painter::mesh(const Material &material, const SeenMesh &seen)
{
	if (!session_)
		return;
	Command command{Command::mesh, material};
	command.extra = session_->meshes.size();
	session_->meshes.push_back(seen);
	add(command);
}

// The function is only stored here and runs when the picture is finished, so what it refers to
// must last until then.
void Painter::custom(std::function<void()> drawWithGl)
{
	if (!session_)
		return;
	Command command{Command::custom, {}};
	command.extra = session_->customs.size();
	session_->customs.push_back(std::move(drawWithGl));
	add(command);
}

void Painter::pushClip(const Affine &world, Size size, const SoftSides &soft)
{
	if (!session_)
		return;
	// A scissor is an upright box, so a turned or skewed clip is drawn as a stencil. Both ways add
	// one entry to the limits, and popClip() ends either.
	if (world.b != 0 || world.c != 0) {
		pushStencil([&] {
			Vertex *to = quads(Material{}, 1);
			for (int i = 0; i < 4; i++) {
				// Bit 0 of i picks the right side and bit 1 the upper, the corner order that
				// appendQuads() expects.
				Point at = world({i & 1 ? size.width : 0, i & 2 ? size.height : 0});
				to[i] = {float(at.x), float(at.y), Vertex::plain, 0, {}};
			}
		});
		return;
	}
	Command command{Command::clip, {}};
	command.extra = session_->clips.size();
	session_->clips.push_back({world, size, soft});
	add(command);
}

void Painter::pushStencil(const std::function<void()> &shape, bool inverted, double alphaThreshold)
{
	if (!session_)
		return;
	// The shape is recorded at once but into its own list, and is drawn only when the Player
	// reaches the command below.
	size_t list = session_->newList();
	session_->enter(list);
	tip_.command = nullptr;
	shape();
	session_->leave();
	Command command{Command::stencil, {}};
	command.extra = session_->clips.size();
	session_->clips.push_back({{}, {}, {}, inverted, alphaThreshold, list});
	add(command);
}

void Painter::popClip()
{
	if (session_)
		add({Command::unclip, {}});
}

void Painter::pushPage(Ref<Texture> &page)
{
	if (!session_)
		return;
	// The caller's reference is renewed when the size differs, so it can hand the same texture in
	// again next time.
	if (!page || page->width() != session_->width || page->height() != session_->height)
		page = make<Texture>(session_->width, session_->height, "page");
	size_t list = session_->newList();
	Command command{Command::page, {}};
	command.extra = session_->pages.size();
	session_->pages.push_back({page, list});
	// Must come before enter(): the command belongs to the surrounding list, and what follows to
	// the page's.
	add(command);
	session_->enter(list);
}

void Painter::popPage()
{
	if (!session_)
		return;
	session_->leave();
	tip_.command = nullptr;
}

Rect Painter::view() const
{
	return session_ ? session_->view : Rect();
}

void Painter::setUnfinished()
{
	gpu_->isWhole = false;
}

bool Painter::sees(const Rect &world) const
{
	if (!session_)
		return false;
	const Rect &view = session_->view;
	// Boxes that only touch the border count as seen.
	return world.right() >= view.x && world.x <= view.right() && world.top() >= view.y && world.y <= view.top();
}

void Painter::enterGroup(const Node *anchor)
{
	// Member or anchor, whichever comes first makes the list, so members may be drawn before their
	// anchor. The list is shown only where groupPlace() has put it.
	auto [at, fresh] = session_->groups.try_emplace(anchor, 0);
	if (fresh)
		at->second = session_->newList();
	session_->enter(at->second);
	tip_.command = nullptr;
}

void Painter::leaveGroup()
{
	session_->leave();
	tip_.command = nullptr;
}

void Painter::groupPlace(const Node *anchor)
{
	auto [at, fresh] = session_->groups.try_emplace(anchor, 0);
	// Members already drawn have made the list; those still to come add to it, since it isn't
	// played before the picture is finished.
	if (fresh)
		at->second = session_->newList();
	Command command{Command::list, {}};
	command.extra = at->second;
	add(command);
}

Pixels Painter::read()
{
	return gpu_->read(nullptr);
}
Pixels Painter::read(const Ref<Texture> &target)
{
	return gpu_->read(target.get());
}

} // namespace engine
