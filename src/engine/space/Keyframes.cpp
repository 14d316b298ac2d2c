/*
 * Turns a clip record into tracks and timed events, then moves the nodes of a tree by them. The
 * constructor only reads; start finds each track's node by its path, and advance carries the frame
 * on, halting at events on the way and at the clip's end. Whenever the nodes must follow, apply
 * asks valueAt for each track that has a node and writes the result there.
 */
#include "engine/space/Keyframes.h"

#include "engine/base/Log.h"
#include "engine/draw/Program.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/space/Node3D.h"

namespace engine {

KeyframeAction::KeyframeAction(const Value &clip)
	: clip_(clip), length_(clip["duration"].toReal()), clipSpeed_(clip["speed"].toReal(1))
{
	constexpr std::pair<const char *, Track::Kind> kinds[] = {{"position3D", Track::position}, {"rotation3D", Track::rotation},
															  {"scale3D", Track::scale},       {"positionX", Track::x},
															  {"positionY", Track::y},         {"material", Track::material}};
	for (auto &[name, kind] : kinds)
		for (const Value &record : clip[name].items()) {
			Track track{kind, record["path"].toText(), record["attr"].toText(), {}, {}};
			for (const Value &key : record["frames"].items()) {
				Key read{key["index"].toReal(), {}, key["inTangent"].toReal(), key["outTangent"].toReal()};
				const Value &value = key["value"];
				// Lists count from 1 here. A plain number fills all four places, so positionX and
				// positionY find theirs in the first.
				for (size_t i = 0; i < 4; i++)
					read.value[i] = value.isList() ? value.at(int64_t(i) + 1).toReal() : value.toReal();
				track.keys.push_back(read);
			}
			// valueAt reads a key without asking whether there is one, so a track without keys
			// must not get in.
			if (!track.keys.empty())
				tracks_.push_back(std::move(track));
		}
	for (const Value &record : clip["event"].items())
		for (const Value &key : record["frames"].items())
			events_.push_back({key["index"].toReal(), key["func"].toText()});
	std::stable_sort(events_.begin(), events_.end(), [](auto &a, auto &b) { return a.frame < b.frame; });
}

Ref<KeyframeAction> KeyframeAction::named(const std::string &clip)
{
	auto record = Json::decode(files().read("clips/" + clip + ".json"));
	if (!record || !record.value)
		reportOnce("clip " + clip, "missing or broken clip: " + clip + " " + record.error);
	return make<KeyframeAction>(record.value);
}

void KeyframeAction::start(Node &node)
{
	Action::start(node);
	for (Track &track : tracks_) {
		track.node = Ref<Node>(&node);
		// "Ground/Plane" looks up "Ground", then "Plane" below it. Empty names are passed over, so
		// "/" stays at the node itself; a failed lookup ends the walk with null.
		for (size_t at = 0; track.node && at < track.path.size();) {
			size_t end = std::min(track.path.find('/', at), track.path.size());
			if (end > at)
				track.node = track.node->childByName(track.path.substr(at, end - at));
			at = end + 1;
		}
		if (!track.node)
			reportOnce("clip node " + track.path, "a clip moves a node that isn't there: " + track.path);
	}
	apply();
}

void KeyframeAction::play(double frame)
{
	frame_ = frame;
	paused_ = false;
	apply();
}

double KeyframeAction::advance(double seconds)
{
	double left = seconds * framesASecond * clipSpeed_ * speed_;
	while (left > 0 && !paused_) {
		// Strictly later, so an event at which the last step halted isn't told twice.
		auto event = std::find_if(events_.begin(), events_.end(), [&](auto &one) { return one.frame > frame_; });
		double next = event == events_.end() ? length_ : std::min(event->frame, length_);
		if (frame_ + left < next) {
			frame_ += left;
			break;
		}
		// From frame 10 with 6 left and an event at 12, the handler is called at 12 and the other
		// 4 lead on to 16.
		left -= next - frame_;
		frame_ = next;
		apply();
		for (; event != events_.end() && event->frame == next; ++event)
			if (handler_)
				handler_(event->name);
		if (!alive() || paused_)
			return -1;
		if (frame_ < length_)
			continue;
		// The end gives back the unused time in seconds: 3 frames at speed 2 are 0.025. A looped
		// clip without length ends too, as it could never use up its time.
		if (!loops_ || length_ <= 0)
			return left / framesASecond / std::max(0.001, clipSpeed_ * speed_);
		frame_ = 0;
	}
	if (!paused_)
		apply();
	return -1;
}

std::array<double, 4> KeyframeAction::valueAt(const Track &track, double frame)
{
	auto next = std::find_if(track.keys.begin(), track.keys.end(), [&](auto &key) { return key.frame > frame; });
	if (next == track.keys.begin())
		return next->value;
	// Here from.frame <= frame < next->frame, so the division below can't meet zero, even when two
	// keys share a frame.
	const Key &from = *std::prev(next);
	if (next == track.keys.end())
		return from.value;
	double t = (frame - from.frame) / (next->frame - from.frame);
	std::array<double, 4> value{};
	if (track.kind == Track::x || track.kind == Track::y) {
		// A cubic Hermite curve; tangents are changes a second, hence the factor. From 0 at frame
		// 0, left with 10, to 10 at frame 30, entered with 0, frame 15 gives 5 + 0.5 * 0.125 * 10
		// = 5.625.
		double seconds = (next->frame - from.frame) / framesASecond, t2 = t * t, t3 = t2 * t;
		value[0] = (2 * t3 - 3 * t2 + 1) * from.value[0] + (3 * t2 - 2 * t3) * next->value[0] +
				   seconds * ((t3 - 2 * t2 + t) * from.out + (t3 - t2) * next->in);
	} else {
		for (size_t i = 0; i < 4; i++)
			value[i] = from.value[i] + (next->value[i] - from.value[i]) * t;
	}
	return value;
}

void KeyframeAction::apply()
{
	for (const Track &track : tracks_) {
		if (!track.node)
			continue;
		auto value = valueAt(track, frame_);
		Vec3 place{value[0], value[1], value[2]};
		auto space = dynamic_cast<Node3D *>(track.node.get());
		switch (track.kind) {
		case Track::position:
			if (space)
				space->setPosition3D(place);
			break;
		case Track::scale:
			if (space)
				space->setScale3D(place);
			break;
		case Track::rotation: track.node->setRotation3D(place); break;
		case Track::x: track.node->setPositionX(value[0]); break;
		case Track::y: track.node->setPositionY(value[0]); break;
		case Track::material:
			if (auto &state = track.node->getProgramState())
				state->set(track.attribute, std::array{float(value[0]), float(value[1]), float(value[2]), float(value[3])});
			break;
		}
	}
}

// The copy begins at frame 0, not paused, and without the handler, which has to be set again.
Ref<Action> KeyframeAction::copy() const
{
	auto other = make<KeyframeAction>(clip_);
	other->speed_ = speed_;
	other->loops_ = loops_;
	return other;
}

void KeyframeAction::onDispose()
{
	handler_ = nullptr;
	for (Track &track : tracks_)
		track.node = nullptr;
}

} // namespace engine
