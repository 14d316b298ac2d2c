#pragma once

#include "engine/node/Node.h"

#include <functional>

namespace engine {

class Sprite;
class Timeline;

// What is known of a video: res/media/videos.txt lists them, a line each.
struct VideoInfo {
	Size size{480, 480};
	int frames = 30;
	static constexpr double rate = 30; // frames a second
};
std::string videoPath(std::string_view name); // "media/name.usm"
bool isVideoThere(const std::string &path);   // as a file, or in the list
std::vector<std::string> videoNames();        // of the list

// A video. Its pictures are the layout of its name, whose timeline lasts as long as the video does; without one it is light that
// turns and glows. A video that comes on demand brings its layout.
//
// It runs in real time at its own speed, seen or not, and tells in order what happens: prepared, frame
// events, completion. Nothing is told inside the call that asked for it. A video whose file is missing
// waits until it is replaced.
class VideoSprite : public Node {
public:
	VideoSprite();
	~VideoSprite() override;
	const char *kind() const override { return "Video"; }

	void setFile(const std::string &path) { setFileQueue({path}); }
	void setFileQueue(std::vector<std::string> paths); // one after another
	void replaceFile(const std::string &path);         // keeps place, callbacks and playing
	void setQuad(double width, double height);
	void setLoop(bool loop) { loop_ = loop; } // a queue as a whole

	void start();
	void prepare(const Owner &owner, std::function<void()> ready = nullptr); // start() begins it
	void pausePlaying(bool paused = true) { paused_ = paused; }
	void stop();
	void setStopOnLastFrame(bool stays) { staysOnLast_ = stays; } // else it is gone when it has ended
	void setPlayCompletePause(bool pauses) { staysOnLast_ = pauses; }
	void setPlayFrame(int frame) { limit_ = frame; } // ends there; -1: no limit
	void setPlayTime(double seconds) { limit_ = seconds < 0 ? -1 : static_cast<int>(seconds * VideoInfo::rate); }
	void seekFrame(int frame);
	void setSpeed(int numerator, int denominator) { speed_ = denominator > 0 ? double(numerator) / denominator : 1; }
	void setMaxChunkSize(int) {}

	struct FrameEvent {
		int frame;
		std::string name;
	};
	void addFrameEvent(int frame, const std::string &name);
	void clearFrameEvents() { events_.clear(); }
	void setFrameEventCallback(const Owner &owner, std::function<void(const std::string &name)> callback)
	{
		onFrame_ = {owner.life(), std::move(callback)};
	}
	void setTimeEventCallback(const Owner &owner, std::function<void(double seconds)> callback)
	{
		onTime_ = {owner.life(), std::move(callback)};
	}
	void setCompleteCallback(const Owner &owner, std::function<void()> callback)
	{
		onComplete_ = {owner.life(), std::move(callback)};
	}

	int getFrameCount() const; // of all its files
	int getCurrentFrame() const { return static_cast<int>(at_); }
	bool isPlaying() const { return state_ == State::playing && !paused_; }
	int getUsedBytes() const;
	int getCodec() const { return 0; }
	Size getVideoSize() const;

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<VideoSprite>(); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	enum class State { idle, prepared, playing, ended };
	template <class... Args> using Callback = std::pair<Owner::Life, std::function<void(Args...)>>;
	bool isThere() const;
	void advance(double seconds);

	std::vector<std::string> files_;
	std::vector<std::optional<VideoInfo>> parts_; // of each file; none: it is missing
	std::vector<FrameEvent> events_;
	Callback<const std::string &> onFrame_;
	Callback<double> onTime_;
	Callback<> onComplete_, onReady_;
	State state_ = State::idle;
	bool loop_ = false, paused_ = false, staysOnLast_ = false, fresh_ = true, readyToTell_ = false, sized_ = false;
	double at_ = 0, speed_ = 1; // in frames
	int limit_ = -1, startFrame_ = 0, course_ = 0;
	void drawLight(const DrawState &state);
	Ref<Node> picture_;
	Ref<Timeline> timeline_; // of the picture
	Ref<Sprite> glow_, rays_;
};

} // namespace engine
