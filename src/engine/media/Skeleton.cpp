#include "engine/media/Skeleton.h"

#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr double length = 1; // of every animation

// "spine/action_hero_10011.skel" -> "Avatar_full_hero_10011"; what is no person is a symbol
std::string pictureOf(std::string_view file)
{
	if (auto slash = file.rfind('/'); slash != file.npos)
		file.remove_prefix(slash + 1);
	file = file.substr(0, file.find('.'));
	if (file.starts_with("action_"))
		file.remove_prefix(7);
	for (std::string_view person : {"hero", "partner", "npc", "boss", "monster", "child", "prince", "beauty", "guard", "lord", "king", "queen"})
		if (file.starts_with(person))
			return "Avatar_full_" + std::string(file);
	return "image_" + std::string(file);
}

struct Pose {
	Point move, scale{1, 1};
	double turn = 0, opacity = 255;
};

// How an animation of that name stands after a part of its time, 0 to 1.
Pose poseAt(const std::string &name, double t)
{
	Pose pose;
	std::string word = name;
	std::transform(word.begin(), word.end(), word.begin(), [](unsigned char c) { return std::tolower(c); });
	auto has = [&](std::initializer_list<const char *> words) { return std::any_of(words.begin(), words.end(), [&](auto w) { return word.find(w) != word.npos; }); };
	double wave = std::sin(2 * std::numbers::pi * t), arc = std::sin(std::numbers::pi * t);
	if (has({"attacked", "wound", "hurt", "hit"})) {
		pose.move.x = -30 * arc + 8 * std::sin(20 * t) * (1 - t);
		pose.turn = -4 * arc;
	} else if (has({"die", "death", "dead"})) {
		pose.turn = -70 * t * t;
		pose.opacity = 255 * (1 - t);
	} else if (has({"attack", "skill", "special"})) {
		pose.move = {90 * arc * arc, 20 * arc};
		pose.turn = 6 * arc;
	} else if (has({"move", "walk", "run"})) {
		pose.move.y = 14 * std::abs(wave);
	} else if (has({"appear", "show", "open", "come"})) {
		double grown = std::min(1.0, t * 2.5);
		pose.scale = {grown, grown};
		pose.opacity = 255 * grown;
	} else if (has({"happy", "click", "grow"})) {
		pose.move.y = 40 * std::abs(wave) * (1 - t);
	} else if (has({"ready"})) {
		pose.move.y = 34 * std::abs(wave); // from one foot to the other
		pose.turn = 5 * wave;
	} else {
		pose.scale = {1 - 0.004 * wave, 1 + 0.008 * wave}; // breathes
	}
	return pose;
}

} // namespace

Skeleton::Skeleton(std::string file, std::string atlas, double scale)
{
	load(std::move(file), std::move(atlas), scale);
	schedule([this](double seconds) { advance(seconds * timeScale_); });
}

Skeleton::~Skeleton() = default;

void Skeleton::load(std::string file, std::string atlas, double scale)
{
	file_ = std::move(file);
	atlas_ = std::move(atlas);
	scale_ = scale;
	if (file_.empty())
		return;
	if (!figure_) {
		figure_ = make<Sprite>();
		addPart(figure_);
	}
	figure_->setSpriteFrame(pictureOf(file_));
	figure_->setAnchorPoint({0.5, 0});
	pose();
}

void Skeleton::setAnimation(int track, const std::string &name, bool loop)
{
	Track before = std::exchange(tracks_[track], Track{{name, loop}});
	version_++;
	if (!before.empty() && before[0].begun)
		tell(EventKind::end, track, before[0]);
	pose();
}

void Skeleton::addAnimation(int track, const std::string &name, bool loop, double delay)
{
	auto &entries = tracks_[track];
	entries.push_back({name, loop, false, -std::max(delay, 0.0)});
}

void Skeleton::clearTrack(int track)
{
	auto at = tracks_.find(track);
	if (at == tracks_.end())
		return;
	Track before = std::move(at->second);
	tracks_.erase(at);
	version_++;
	if (!before.empty() && before[0].begun)
		tell(EventKind::end, track, before[0]);
	pose();
}

void Skeleton::clearTracks()
{
	while (!tracks_.empty())
		clearTrack(tracks_.begin()->first);
}

bool Skeleton::findAnimation(const std::string &name) const { return !name.empty(); }

std::vector<std::string> Skeleton::getAnimationNames() const
{
	std::vector<std::string> names{"idle", "attack", "skill", "wound", "move"};
	for (auto &[track, entries] : tracks_)
		for (auto &entry : entries)
			if (std::find(names.begin(), names.end(), entry.name) == names.end())
				names.push_back(entry.name);
	return names;
}

std::string Skeleton::getCurrentAnimation(int track) const
{
	auto at = tracks_.find(track);
	return at == tracks_.end() || at->second.empty() ? std::string() : at->second[0].name;
}

void Skeleton::setHandler(EventKind kind, const Owner &owner, std::function<void(const Event &)> handler)
{
	handlers_[kind] = {owner.life(), std::move(handler)};
}

bool Skeleton::tell(EventKind kind, int track, const Entry &entry, const std::string &event)
{
	auto version = version_;
	auto at = handlers_.find(kind);
	if (at != handlers_.end() && at->second.second && !at->second.first.expired()) {
		auto handler = at->second.second; // it may set another one
		handler({entry.name, event, track, entry.passes});
	}
	return alive() && version == version_;
}

void Skeleton::advance(double seconds)
{
	Ref<Node> self(this);
	std::vector<int> playing;
	for (auto &entry : tracks_)
		playing.push_back(entry.first);
	for (int track : playing)
		if (alive())
			advanceTrack(track, seconds);
	if (alive())
		pose();
}

void Skeleton::advanceTrack(int track, double seconds)
{
	while (true) {
		auto at = tracks_.find(track);
		if (at == tracks_.end() || at->second.empty())
			return;
		Entry &entry = at->second[0];
		if (!entry.begun && entry.elapsed + seconds < 0) {
			entry.elapsed += seconds;
			return;
		}
		if (!entry.begun) {
			seconds += std::min(entry.elapsed, 0.0);
			entry.elapsed = 0;
			entry.begun = true;
			if (!tell(EventKind::start, track, Entry(entry)))
				return;
		}
		if (!entry.loop && entry.passes > 0 && at->second.size() == 1)
			return; // rests in its last pose
		double before = entry.elapsed, after = std::min(before + seconds, length);
		entry.elapsed = after;
		if (before < length / 2 && after >= length / 2 && !tell(EventKind::event, track, Entry(entry), "skillaction1"))
			return;
		if (after < length)
			return;
		seconds -= after - before;
		Entry done = entry;
		entry.passes++;
		if (!tell(EventKind::complete, track, done))
			return;
		if (at->second.size() > 1) {
			at->second.erase(at->second.begin());
			if (!tell(EventKind::end, track, done))
				return;
		} else if (entry.loop) {
			entry.elapsed = 0;
		}
	}
}

void Skeleton::pose()
{
	if (!figure_)
		return;
	Pose shown;
	for (auto &[track, entries] : tracks_)
		if (!entries.empty())
			shown = poseAt(entries[0].name, std::max(entries[0].elapsed, 0.0) / length);
	figure_->setPosition(shown.move * scale_);
	figure_->setScale(shown.scale.x * scale_, shown.scale.y * scale_);
	figure_->setRotation(shown.turn);
	figure_->setOpacity(shown.opacity);
	Size size = figure_->getContentSize();
	Point centre = figure_->transform()({size.width / 2, size.height / 2});
	std::erase_if(attached_, [](auto &node) { return !node; });
	for (auto &node : attached_)
		if (node->getParent())
			node->setPosition(node->getParent() == this ? centre : node->getParent()->toNode(toWorld(centre)));
}

void Skeleton::setSkin(const std::string &skin)
{
	skin_ = skin;
	if (figure_ && skin != "default" && pictureOf(file_).starts_with("Avatar_full_"))
		figure_->setSpriteFrame("Avatar_full_" + skin, false);
}

void Skeleton::replacePart(const std::string &, const std::string &) {}

void Skeleton::attachToBone(const Ref<Node> &node, const std::string &)
{
	attached_.push_back(node);
	pose();
}

std::vector<double> Skeleton::getBoundingBoxVertices(const std::string &, const std::string &) const
{
	if (!figure_)
		return {};
	Size half = figure_->getContentSize() * (scale_ / 2);
	return {-half.width, -half.height, half.width, -half.height, half.width, half.height, -half.width, half.height}; // around a bone
}

Rect Skeleton::getBoundingBox() const { return figure_ ? transform().box(figure_->box()) : box(); }

void Skeleton::draw(Painter &painter, const DrawState &state, bool)
{
	if (!figure_)
		return;
	figure_->setBlendFunc(state.blend);
	if (figure_->getProgramState() != getProgramState())
		figure_->setProgramState(getProgramState());
	drawParts(painter, state);
}

void Skeleton::copyTo(Node &copy) const
{
	Node::copyTo(copy);
	auto &other = static_cast<Skeleton &>(copy);
	other.timeScale_ = timeScale_;
	other.setSkin(skin_);
	for (auto &[track, entries] : tracks_)
		if (!entries.empty())
			other.setAnimation(track, entries[0].name, entries[0].loop);
}

void Skeleton::onDispose()
{
	handlers_.clear();
	attached_.clear();
	figure_ = nullptr;
	Node::onDispose();
}

void preloadSkeleton(const Owner &owner, const std::string &, const std::string &, std::function<void()> done)
{
	director().scheduler().after(owner, 0, std::move(done));
}

} // namespace engine
