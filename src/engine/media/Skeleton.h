#pragma once

#include "engine/node/Node.h"

#include <functional>
#include <map>

namespace engine {

class Sprite;

// An animated figure, of which the game has a still picture and a few movements by name: it breathes,
// lunges, shakes, falls, appears. Its feet stand at its origin.
//
// Animations last a second each, whatever they are called; half-way through they send "skillaction1".
// They run on the node's own scheduler, also while it is hidden, and may be advanced by hand.
class Skeleton : public Node {
public:
	explicit Skeleton(std::string file = {}, std::string atlas = {}, double scale = 1);
	~Skeleton() override;
	const char *kind() const override { return "Skeleton"; }
	void load(std::string file, std::string atlas, double scale = 1);

	// --- playing; tracks count from 0, and what is queued begins when a pass of the one before it ends
	void setAnimation(int track, const std::string &name, bool loop);
	void addAnimation(int track, const std::string &name, bool loop, double delay = 0);
	void clearTrack(int track);
	void clearTracks();
	bool findAnimation(const std::string &name) const; // any name but ""
	std::vector<std::string> getAnimationNames() const; // the usual ones, and those that have been played
	std::string getCurrentAnimation(int track = 0) const;
	void setTimeScale(double scale) { timeScale_ = scale; } // 0 freezes
	double getTimeScale() const { return timeScale_; }
	void advance(double seconds); // 0 shows the first pose

	// --- what it tells: one handler of each kind, the latest counts; an empty one removes it
	struct Event {
		std::string animation, event;
		int track = 0, loop = 0; // passes that have ended before
	};
	enum class EventKind { start, end, complete, event }; // complete: each pass
	void setHandler(EventKind kind, const Owner &owner, std::function<void(const Event &)> handler);

	// --- skins and bones
	void setSkin(const std::string &skin);
	const std::string &getSkin() const { return skin_; }
	std::vector<std::string> getSkinNames() const { return {"default"}; }
	void replacePart(const std::string &skin, const std::string &part); // as that skin has it
	// The node follows the bone, whoever its parent is. All bones are at the figure's centre.
	void attachToBone(const Ref<Node> &node, const std::string &bone);
	std::vector<double> getBoundingBoxVertices(const std::string &slot, const std::string &attachment) const; // x, y, x, y...
	Rect getBoundingBox() const; // in the parent's space
	void setDebugBones(bool) {}

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<Skeleton>(file_, atlas_, scale_); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	struct Entry {
		std::string name;
		bool loop = false, begun = false;
		double elapsed = 0; // below 0: it is delayed
		int passes = 0;
	};
	using Track = std::vector<Entry>; // the first one plays
	bool tell(EventKind kind, int track, const Entry &entry, const std::string &event = {}); // false: the tracks have changed
	void advanceTrack(int track, double seconds);
	void pose();

	std::string file_, atlas_, skin_ = "default";
	double scale_ = 1, timeScale_ = 1;
	std::map<int, Track> tracks_;
	uint64_t version_ = 0; // of the tracks
	std::map<EventKind, std::pair<Owner::Life, std::function<void(const Event &)>>> handlers_;
	Ref<Sprite> figure_;
	std::vector<Ref<Node>> attached_;
};

// Skeletons are made at once, so there is nothing to load ahead; callers wait for the answer all the same.
void preloadSkeleton(const Owner &owner, const std::string &file, const std::string &atlas, std::function<void()> done);

} // namespace engine
