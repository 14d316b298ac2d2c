#pragma once

#include "engine/base/Value.h"
#include "engine/node/Action.h"

#include <functional>

namespace engine {

// Moves the nodes of a tree in space as a clip tells, 60 frames a second; node.run(action) names the node its paths start from.
//
// A clip is a record, mostly a file of res/clips: name, speed, duration (the last frame), and lists of tracks.
//
//	position3D, rotation3D, scale3D   {path, frames: [{index, value: [x, y, z]}]}   path: "/", or names: "Ground/Plane_Ground"
//	positionX, positionY              value is a number, and the curve enters and leaves it with inTangent and outTangent
//	material                          attr: the uniform of the node's program state that gets the value, of four numbers
//	event                             func: what the handler is told at that frame
//
// Between two keys values change evenly. An event may pause the action, which then stands exactly at its frame.
class KeyframeAction : public Action {
public:
	explicit KeyframeAction(const Value &clip);
	static Ref<KeyframeAction> named(const std::string &clip); // of res/clips

	void setFrameEventHandler(std::function<void(const std::string &name)> handler) { handler_ = std::move(handler); }
	void setLooping(bool loops) { loops_ = loops; } // starts again at its end; events come each time
	void setSpeed(double speed) { speed_ = speed; } // times the clip's own
	void play(double frame = 0);                    // from there
	void pause() { paused_ = true; }
	void resume() { paused_ = false; }
	double frame() const { return frame_; }
	double lastFrame() const { return length_; }
	double duration() const override { return loops_ ? 0 : length_ / framesASecond; }

	void start(Node &node) override;
	double advance(double seconds) override;
	Ref<Action> copy() const override;

protected:
	void onDispose() override;

private:
	static constexpr double framesASecond = 60;
	struct Key {
		double frame = 0;
		std::array<double, 4> value{};
		double in = 0, out = 0; // change a second, when it is a curve
	};
	struct Track {
		enum Kind { position, rotation, scale, x, y, material } kind;
		std::string path, attribute;
		std::vector<Key> keys;
		Ref<Node> node;
	};
	struct Event {
		double frame;
		std::string name;
	};
	static std::array<double, 4> valueAt(const Track &track, double frame);
	void apply();

	Value clip_;
	std::vector<Track> tracks_;
	std::vector<Event> events_; // by frame
	double length_ = 0, clipSpeed_ = 1, speed_ = 1, frame_ = 0;
	bool loops_ = false, paused_ = false;
	std::function<void(const std::string &)> handler_;
};

} // namespace engine
