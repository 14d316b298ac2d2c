#pragma once

#include "engine/node/Node.h"

#include <functional>
#include <optional>

namespace engine {

class Texture;

// An animated figure: pictures on bones that movements turn and bend. Its feet stand at its origin.
//
// The files of res/spine hold figures and what they can do; those who have none are cast by their names, and what is
// no person or beast is its picture with a few simple movements. All who show a figure share what it is made of, so
// clones are cheap. Movements run on the node's own scheduler, also while it is hidden, and may be advanced by hand.
class Skeleton : public Node {
public:
	explicit Skeleton(std::string file = {}, std::string atlas = {}, double scale = 1);
	~Skeleton() override;
	const char *kind() const override { return "Skeleton"; }
	void load(std::string file, std::string atlas, double scale = 1); // the atlas goes by the file's name
	// Its pictures are painted while the game goes on, and for some frames nothing is seen of it. False: the first drawing waits.
	void setAsyncLoad(bool async);
	bool hasBones() const; // and isn't just one picture

	// --- playing; tracks count from 0, and what is queued begins when a pass of the one before it ends. Each track's
	// movement comes on top of those below it. One that follows another begins softly, one that begins anew doesn't:
	// a pose then depends on the time since the start alone.
	void setAnimation(int track, const std::string &name, bool loop);
	void addAnimation(int track, const std::string &name, bool loop, double delay = 0);
	void clearTrack(int track);
	void clearTracks();
	bool findAnimation(const std::string &name) const;
	std::vector<std::string> getAnimationNames() const;
	double getAnimationLength(const std::string &name) const;                     // seconds
	double getEventTime(const std::string &name, const std::string &event) const; // the first one's; else its end
	std::string getCurrentAnimation(int track = 0) const;
	void setTimeScale(double scale); // 0 freezes
	double getTimeScale() const;
	void advance(double seconds); // 0 shows the first pose

	// --- what it tells: one handler of each kind, the latest counts; an empty one removes it
	struct Event {
		std::string animation, event;
		int track = 0, loop = 0; // passes that have ended before
	};
	enum class EventKind { start, end, complete, event }; // complete: each pass
	void setHandler(EventKind kind, const Owner &owner, std::function<void(const Event &)> handler);

	// --- skins and bones
	void setSkin(const std::string &skin); // "default": its own; another figure's name: that one's looks
	const std::string &getSkin() const;
	std::vector<std::string> getSkinNames() const;
	void replacePart(const std::string &skin, const std::string &part); // as that skin has it
	std::vector<std::string> getPartNames() const;
	// The node follows the bone, whoever its parent is: its place, and how it is turned and stretched.
	void attachToBone(const Ref<Node> &node, const std::string &bone);
	std::optional<Affine> getBone(const std::string &bone) const; // from the bone to this node, as it stands now
	std::vector<double> getBoundingBoxVertices(const std::string &slot,
											   const std::string &attachment) const; // x, y, x, y... from its bone
	Rect getBoundingBox() const; // in the parent's space, however it moves, without hats and weapons that stand out
	Rect getStandingBox() const; // the same with all that stands out while it rests
	Rect getDrawnBox();          // all that it covers now
	void setDebugBones(bool drawn);
	Ref<Texture> getTexture(); // on which its pictures lie, as sharp as they are drawn at this scale

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override;
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	struct Inside;
	std::unique_ptr<Inside> in_;
};

} // namespace engine
