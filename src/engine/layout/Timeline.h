#pragma once

#include "engine/node/Action.h"
#include "engine/node/Easing.h"

#include <array>
#include <functional>
#include <memory>

namespace engine {

// What a timeline does, as it stands in a layout or comes as a keyframe clip: tracks of values over
// frames, 60 a second, and named events. Shared by all timelines that are made from it.
struct Clip {
	enum class Property : uint8_t {
		// from the place, size and turn that the node has of its own, so that a clip fits any node
		x,
		y,
		position,
		scale,
		rotation,
		opacity,
		skew,
		color,
		hidden,
		position3D,
		rotation3D, // outright
		material,   // a uniform of four numbers
		picture,    // another frame at each key
	};
	using Numbers = std::array<double, 4>;
	struct Key {
		double frame = 0;
		Numbers value{};
		std::string text;                                // of a picture
		std::optional<std::pair<double, double>> slopes; // a second, entering and leaving; none: straight on
	};
	struct Track {
		std::string path; // of the node below the one that it runs on: a name or names joined by "/"; "": that one itself
		Property property = Property::x;
		std::string uniform;
		Easing easing; // from key to key; none: even
		std::vector<Key> keys;
		Numbers at(double frame) const;
		const Key &keyAt(double frame) const; // the last one that has been reached
	};
	struct Event {
		double frame = 0;
		std::string name;
	};

	std::string name;
	bool servesAll = false; // stands for every name that its layout hasn't
	double frames = 30, speed = 1;
	std::vector<Track> tracks;
	std::vector<Event> events; // by frame
	static constexpr double rate = 60;
};

// Plays a clip on the node that it runs on: node.run(timeline), before or after play(); the first frame
// shows in the call. It may be played again at any time, also after its end.
//
// However long a frame takes, every event and every pass is told once and in order; at the last frame
// first its events, then the last-frame callback. Callbacks may do anything, ending the node included.
class Timeline : public Action {
public:
	enum class Wrap { standard = 0, normal = 1, loop = 2, pingPong = 22, reverse = 36, loopReverse = 38, pingPongReverse = 54 };

	explicit Timeline(std::shared_ptr<const Clip> clip);

	void play(bool loop = false) { play(0, clip_->frames, loop); }
	void play(double from, double to, bool loop = false);
	void hold(double frame); // shows it and stays there
	void pause() { playing_ = false; }
	void resume();
	bool isPlaying() const { return playing_; }
	void setWrapMode(Wrap wrap);
	void setSpeed(double speed) { speed_ = speed; }
	double getSpeed() const { return speed_; }
	void setDuration(double seconds); // of a pass, by another speed
	double duration() const override;

	double getCurrentFrame() const { return at_; }
	const std::string &getName() const { return clip_->name; }
	const Clip &clip() const { return *clip_; }

	// One of each, the latest counts; an empty function clears it. They go with their owner.
	void setFrameEventCallback(const Owner &owner, std::function<void(const std::string &event)> callback);
	void setLastFrameCallback(const Owner &owner, std::function<void()> callback); // at the end of every pass
	void setFrameEvents(std::vector<Clip::Event> events);                          // instead of the clip's own
	const std::vector<Clip::Event> &getFrameEvents() const { return events_; }

	void start(Node &node) override;
	double advance(double seconds) override;
	Ref<Action> copy() const override;
	bool canRunAgain() const override { return true; }

protected:
	void onDispose() override;

private:
	bool loops() const
	{
		return wrap_ == Wrap::loop || wrap_ == Wrap::pingPong || wrap_ == Wrap::loopReverse || wrap_ == Wrap::pingPongReverse;
	}
	void begin();
	void show();
	bool moveTo(double frame); // tells the events on the way; false: a callback has changed the course

	std::shared_ptr<const Clip> clip_;
	std::vector<Clip::Event> events_;
	std::pair<Owner::Life, std::function<void(const std::string &)>> onEvent_;
	std::pair<Owner::Life, std::function<void()>> onLastFrame_;
	Ref<Node> on_;
	std::vector<Ref<Node>> targets_; // by track
	double from_, to_, at_ = 0, speed_;
	bool playing_ = true, attached_ = false, backwards_ = false;
	bool fresh_ = true; // the events of the frame it stands on are still to come
	int course_ = 0;    // another number after every play() and hold()
	Wrap wrap_ = Wrap::normal;
};

// A layout's child "_animationManager": knows the layout's timelines in the order of the file. Copies of
// the layout share them. Keyframe clips may be added as JSON text.
class AnimationManager : public Node {
public:
	const char *kind() const override { return "AnimationManager"; }

	std::vector<std::string> getAnimationNames() const;
	using Node::find;
	bool has(std::string_view name) const;
	Ref<Timeline> getAnimation(std::string_view name) const; // a new one each time; empty: no such name
	void add(std::shared_ptr<const Clip> clip);              // in place of one of that name
	bool addClip(std::string_view json);                     // false, and a line on the console, when it can't be read

protected:
	Ref<Node> makeClone() const override;

private:
	const std::shared_ptr<const Clip> *find(std::string_view name) const;
	std::vector<std::shared_ptr<const Clip>> clips_;
};

std::shared_ptr<const Clip> readClip(std::string_view json); // null when it can't be read

} // namespace engine
