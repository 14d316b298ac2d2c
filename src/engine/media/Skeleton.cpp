#include "engine/media/Skeleton.h"

#include "engine/art/Recipes.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/media/FigurePages.h"
#include "engine/node/Director.h"

#include <numbers>

namespace engine {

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
	std::string who = Recipes::whoIn(file_);
	figure_ = director().pictures().figures().figure(who);
	skins_ = {{who, nullptr}};
	skin_ = "default";
	slotSkins_.assign(figure_ ? figure_->slots.size() : 0, 0);
	sharpness_ = 0;
	pose_ = {};
	for (auto &[track, entries] : tracks_)
		for (Entry &playing : entries) {
			playing.movement = figure_ ? figure_->movement(playing.name) : nullptr;
			playing.before = {};
		}
	bool isPicture = !figure_ || figure_->slots.empty();
	if (isPicture && !picture_) {
		picture_ = make<Sprite>();
		addPart(picture_);
	}
	if (picture_) {
		picture_->setVisible(isPicture);
		picture_->setAnchorPoint({0.5, 0});
		if (isPicture)
			picture_->setSpriteFrame("image_" + who);
	}
	posedAnew();
}

// --- playing

Skeleton::Entry Skeleton::entry(const std::string &name, bool loop) const
{
	Entry made{.name = name, .loop = loop};
	made.movement = figure_ ? figure_->movement(name) : nullptr;
	if (figure_ && !made.movement && !name.empty())
		reportOnce("movement " + figure_->name + name, "figure " + figure_->name + " has no movement " + name);
	return made;
}

void Skeleton::poseOf(const Entry &entry, Figure::Pose &pose) const
{
	figure_->clear(pose);
	if (entry.movement)
		figure_->add(*entry.movement, std::max(entry.elapsed, 0.0), pose);
	double since = entry.elapsed + entry.passes * entry.length();
	if (!entry.before.bones.empty() && since < figure_->mix) {
		double part = std::clamp(since / figure_->mix, 0.0, 1.0);
		Figure::Pose mixed = entry.before;
		mixed.mix(pose, float(part * part * (3 - 2 * part)));
		pose = std::move(mixed);
	}
}

// The next movement grows out of how this one stands now.
void Skeleton::follow(const Entry &former, Entry &next) const
{
	if (figure_ && former.begun && former.name != next.name)
		poseOf(former, next.before);
}

void Skeleton::setAnimation(int track, const std::string &name, bool loop)
{
	Track before = std::exchange(tracks_[track], Track{entry(name, loop)});
	if (!before.empty())
		follow(before[0], tracks_[track][0]);
	version_++;
	posedAnew();
	if (!before.empty() && before[0].begun)
		tell(EventKind::end, track, before[0]);
	placeAttached();
}

void Skeleton::addAnimation(int track, const std::string &name, bool loop, double delay)
{
	Entry next = entry(name, loop);
	next.elapsed = -std::max(delay, 0.0);
	tracks_[track].push_back(std::move(next));
}

void Skeleton::clearTrack(int track)
{
	auto at = tracks_.find(track);
	if (at == tracks_.end())
		return;
	Track before = std::move(at->second);
	tracks_.erase(at);
	version_++;
	posedAnew();
	if (!before.empty() && before[0].begun)
		tell(EventKind::end, track, before[0]);
	placeAttached();
}

void Skeleton::clearTracks()
{
	while (!tracks_.empty())
		clearTrack(tracks_.begin()->first);
}

bool Skeleton::findAnimation(const std::string &name) const { return !name.empty() && figure_ && figure_->movement(name); }

std::vector<std::string> Skeleton::getAnimationNames() const
{
	std::vector<std::string> names;
	if (figure_)
		for (auto &movement : figure_->movements)
			names.push_back(movement.name);
	return names;
}

double Skeleton::getAnimationLength(const std::string &name) const { return entry(name, false).length(); }

double Skeleton::getEventTime(const std::string &name, const std::string &event) const
{
	Entry playing = entry(name, false);
	if (playing.movement)
		for (auto &told : playing.movement->events)
			if (told.name == event)
				return told.time;
	return playing.length();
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
	if (tracks_.empty())
		return;
	Ref<Node> self(this);
	int playing[8];
	size_t count = 0;
	for (auto &entry : tracks_)
		if (count < std::size(playing))
			playing[count++] = entry.first;
	for (size_t i = 0; i < count && alive(); i++)
		advanceTrack(playing[i], seconds);
	if (alive())
		placeAttached();
}

void Skeleton::advanceTrack(int track, double seconds)
{
	while (true) {
		auto at = tracks_.find(track);
		if (at == tracks_.end() || at->second.empty())
			return;
		Entry &playing = at->second[0];
		if (!playing.begun && playing.elapsed + seconds < 0) {
			playing.elapsed += seconds;
			return;
		}
		if (!playing.begun) {
			seconds += std::min(playing.elapsed, 0.0);
			playing.elapsed = 0;
			playing.begun = true;
			posedAnew();
			if (!tell(EventKind::start, track, Entry(playing)))
				return;
		}
		if (!playing.loop && playing.passes > 0 && at->second.size() == 1)
			return; // rests in its last pose
		double length = playing.length(), before = playing.elapsed, after = std::min(before + seconds, length);
		playing.elapsed = after;
		if (after != before)
			posedAnew();
		if (playing.movement)
			for (size_t i = 0; i < playing.movement->events.size(); i++) {
				const Figure::Event &event = playing.movement->events[i];
				if (before < event.time && after >= event.time && !tell(EventKind::event, track, Entry(playing), event.name))
					return;
			}
		if (after < length)
			return;
		seconds -= after - before;
		Entry done = playing;
		playing.passes++;
		if (!tell(EventKind::complete, track, done))
			return;
		if (at->second.size() > 1) {
			done.passes = playing.passes - 1;
			follow(done, at->second[1]);
			at->second.erase(at->second.begin());
			if (!tell(EventKind::end, track, done))
				return;
		} else if (playing.loop) {
			playing.elapsed = 0;
		}
	}
}

// --- how it stands

void Skeleton::pose() const
{
	if (std::exchange(isPosed_, true) || !figure_)
		return;
	pose_ = figure_->atRest();
	for (auto &[track, entries] : tracks_)
		if (!entries.empty() && (entries[0].begun || track == 0)) {
			poseOf(entries[0], layer_);
			pose_.add(layer_);
		}
	figure_->place(pose_, bones_);
	if (!picture_ || !picture_->isVisible())
		return;
	const float *v = pose_.bones.data();
	picture_->setPosition(Point{double(v[Figure::x]), -double(v[Figure::y])} * scale_);
	picture_->setScale((1 + double(v[Figure::scaleX])) * scale_, (1 + double(v[Figure::scaleY])) * scale_);
	picture_->setRotation(double(v[Figure::turn]));
}

std::optional<Affine> Skeleton::getBone(const std::string &name) const
{
	int at = figure_ ? figure_->bone(name) : -1;
	if (at < 0)
		return {};
	pose();
	Affine board = figure_->toNode(), node{scale_, 0, 0, scale_, 0, 0};
	const Figure::Bone &bone = figure_->bones[size_t(at)];
	return node * board * bones_[size_t(at)] * Affine{1 / figure_->unit, 0, 0, -1 / figure_->unit, bone.at.x, bone.at.y};
}

void Skeleton::placeAttached()
{
	if (attached_.empty())
		return;
	std::erase_if(attached_, [](auto &one) { return !one.node; });
	for (auto &one : attached_) {
		if (!one.node->getParent())
			continue;
		Affine at = figure_ ? *getBone(figure_->bones[size_t(one.bone)].name) : Affine();
		if (one.node->getParent() != this)
			at = one.node->getParent()->worldTransform().inverse() * worldTransform() * at;
		double wide = std::hypot(at.a, at.b), tall = wide > 0 ? (at.a * at.d - at.b * at.c) / wide : 0;
		one.node->setPosition(at.tx, at.ty);
		one.node->setRotation(-std::atan2(at.b, at.a) * 180 / std::numbers::pi);
		one.node->setScale(wide, tall);
	}
}

void Skeleton::attachToBone(const Ref<Node> &node, const std::string &bone)
{
	int at = figure_ ? figure_->bone(bone) : -1;
	if (figure_ && at < 0) {
		reportOnce("bone " + figure_->name + bone, "figure " + figure_->name + " has no bone " + bone);
		at = std::max(0, figure_->bone("chest"));
	}
	attached_.push_back({node, std::max(at, 0)});
	placeAttached();
}

std::vector<double> Skeleton::getBoundingBoxVertices(const std::string &slot, const std::string &attachment) const
{
	if (!figure_)
		return {};
	auto outline = figure_->outlines.find(attachment);
	if (outline == figure_->outlines.end())
		outline = figure_->outlines.find(slot);
	if (outline == figure_->outlines.end())
		return {};
	std::vector<double> flat;
	double unit = figure_->unit * scale_;
	Point bone = figure_->bones[size_t(outline->second.bone)].at;
	for (Point corner : outline->second.corners)
		flat.insert(flat.end(), {(corner.x - bone.x) * unit, (bone.y - corner.y) * unit});
	return flat;
}

Rect Skeleton::getBoundingBox() const
{
	if (picture_ && picture_->isVisible()) {
		pose();
		return transform().box(picture_->box());
	}
	if (!figure_)
		return box();
	return transform().box((Affine{scale_, 0, 0, scale_, 0, 0} * figure_->toNode()).box(figure_->box));
}

// --- skins

size_t Skeleton::skinNumber(const std::string &who)
{
	std::string wanted = who == "default" && !skins_.empty() ? skins_[0].who : who;
	for (size_t i = 0; i < skins_.size(); i++)
		if (skins_[i].who == wanted)
			return i;
	skins_.push_back({wanted, nullptr});
	return skins_.size() - 1;
}

std::vector<std::string> Skeleton::getSkinNames() const
{
	return figure_ && !figure_->skins.empty() ? figure_->skins : std::vector<std::string>{"default"};
}

std::vector<std::string> Skeleton::getPartNames() const
{
	std::vector<std::string> names;
	if (figure_)
		for (auto &slot : figure_->slots)
			names.push_back(slot.name);
	return names;
}

void Skeleton::setSkin(const std::string &skin)
{
	skin_ = skin;
	slotSkins_.assign(slotSkins_.size(), skinNumber(skin));
	isWritten_ = false;
}

void Skeleton::replacePart(const std::string &skin, const std::string &part)
{
	int slot = figure_ ? figure_->slot(part) : -1;
	if (slot < 0) {
		reportOnce("part " + file_ + part, "figure " + file_ + " has no part " + part);
		return;
	}
	slotSkins_[size_t(slot)] = skinNumber(skin);
	isWritten_ = false;
}

void Skeleton::setDebugBones(bool drawn)
{
	drawsBones_ = drawn;
	isWritten_ = false;
}

Ref<Texture> Skeleton::getTexture()
{
	if (!figure_ || figure_->slots.empty())
		return picture_ ? picture_->getTexture() : nullptr;
	if (!skins_[0].page) {
		if (sharpness_ <= 0)
			sharpness_ = figure_->unit * scale_;
		skins_[0].page = director().pictures().figures().page(*figure_, skins_[0].who, sharpness_);
	}
	return skins_[0].page->texture;
}

// --- drawing

void Skeleton::draw(Painter &painter, const DrawState &state, bool changed)
{
	if (!figure_)
		return;
	bool isMoved = !isPosed_;
	pose();
	if (picture_ && picture_->isVisible()) {
		picture_->setBlendFunc(state.blend);
		if (picture_->getProgramState() != getProgramState())
			picture_->setProgramState(getProgramState());
		return drawParts(painter, state);
	}
	// how many pixels a unit of the drawing board covers; while it grows from nothing, its own size tells that
	const Affine &w = state.world;
	double grown = std::sqrt(std::abs(w.a * w.d - w.b * w.c)), own = std::max(std::abs(getScaleX()), std::abs(getScaleY()));
	double wanted = std::max(grown, own * 0.3) * scale_ * figure_->unit * std::clamp(director().screen().contentScaleFactor, 1.0, 2.0);
	if (wanted > sharpness_ * 1.3) {
		sharpness_ = wanted;
		for (Skin &skin : skins_)
			skin.page = nullptr;
		changed = true;
	}
	if (isMoved || changed || !std::exchange(isWritten_, true)) {
		write(state);
		changed = true;
		isWritten_ = true;
	}
	for (Run &run : runs_) {
		const Texture *texture = run.skin < skins_.size() ? skins_[run.skin].page->texture.get() : nullptr;
		painter.quads(state.material(texture), &corners_[run.first], run.quads, &run.kept, changed);
	}
}

void Skeleton::write(const DrawState &state)
{
	for (Skin &skin : skins_)
		if (!skin.page)
			skin.page = director().pictures().figures().page(*figure_, skin.who, sharpness_);
	Affine board = state.world * Affine{scale_, 0, 0, scale_, 0, 0} * figure_->toNode();
	toWorld_.resize(bones_.size());
	for (size_t i = 0; i < bones_.size(); i++)
		toWorld_[i] = board * bones_[i];
	corners_.clear();
	for (Run &run : runs_)
		run.quads = 0;
	size_t runs = 0;
	auto begin = [&](size_t skin) -> Run & {
		if (runs > 0 && runs_[runs - 1].skin == skin)
			return runs_[runs - 1];
		if (runs == runs_.size())
			runs_.emplace_back();
		runs_[runs].skin = skin;
		runs_[runs].first = corners_.size();
		return runs_[runs++];
	};
	for (size_t slot = 0; slot < figure_->slots.size(); slot++) {
		if (pose_.pictures[slot] < 0)
			continue;
		size_t before = corners_.size();
		Run &run = begin(slotSkins_[slot]);
		writeSlot(slot, pose_.pictures[slot], state);
		run.quads += (corners_.size() - before) / 4;
	}
	if (drawsBones_) {
		size_t before = corners_.size();
		Run &run = begin(SIZE_MAX);
		writeBones(state);
		run.quads = (corners_.size() - before) / 4;
	}
	runs_.resize(runs);
	std::erase_if(runs_, [](const Run &run) { return run.quads == 0; });
}

void Skeleton::writeSlot(size_t number, int picture, const DrawState &state)
{
	const Figure::Slot &slot = figure_->slots[number];
	const FigurePage::Mesh &mesh = skins_[slotSkins_[number]].page->mesh(*figure_, number, picture);
	const float *shade = &pose_.slots[number * Figure::shades];
	auto byte = [&](int which) { return uint8_t(std::clamp(1 + shade[which], 0.0f, 1.0f) * 255 + 0.5f); };
	Color color{byte(Figure::red), byte(Figure::green), byte(Figure::blue), byte(Figure::alpha)};
	if (mesh.corners.empty() || color.a == 0)
		return;
	Tint tint = color == Color() ? state.tint : state.tintOf(color);
	grid_.resize(mesh.corners.size());
	const float *weights = mesh.weights.data();
	for (size_t i = 0; i < grid_.size(); i++) {
		const FigurePage::Corner &corner = mesh.corners[i];
		double x = 0, y = 0;
		for (int bone : slot.bones) {
			const Affine &m = toWorld_[size_t(bone)];
			double part = double(*weights++);
			x += part * (m.a * corner.at.x + m.c * corner.at.y + m.tx);
			y += part * (m.b * corner.at.x + m.d * corner.at.y + m.ty);
		}
		grid_[i] = {float(x), float(y), corner.u, corner.v, tint};
	}
	auto columns = size_t(mesh.columns);
	for (size_t row = 0; row < size_t(mesh.rows); row++)
		for (size_t column = 0; column < columns; column++) {
			size_t upper = row * (columns + 1) + column, lower = upper + columns + 1;
			corners_.insert(corners_.end(), {grid_[lower], grid_[lower + 1], grid_[upper], grid_[upper + 1]});
		}
}

// Each as a wedge from its joint to where it ends.
void Skeleton::writeBones(const DrawState &state)
{
	Tint tint = state.tintOf({60, 255, 120, 200});
	for (size_t i = 0; i < bones_.size(); i++) {
		const Figure::Bone &bone = figure_->bones[i];
		Point along = bone.tip - bone.at;
		double length = std::max(3.0, along.length());
		Point side = along.length() > 0 ? Point{-along.y, along.x} * (2.5 / length) : Point{2.5, 0};
		for (Point at : {bone.at - side, bone.at + side, bone.tip, bone.tip + side * 0.2}) {
			Point p = toWorld_[i](at);
			corners_.push_back({float(p.x), float(p.y), Vertex::plain, 0, tint});
		}
	}
}

void Skeleton::copyTo(Node &copy) const
{
	Node::copyTo(copy);
	auto &other = static_cast<Skeleton &>(copy);
	other.timeScale_ = timeScale_;
	other.skin_ = skin_;
	other.skins_ = skins_;
	other.slotSkins_ = slotSkins_;
	other.sharpness_ = sharpness_;
	other.drawsBones_ = drawsBones_;
	for (auto &[track, entries] : tracks_)
		if (!entries.empty())
			other.setAnimation(track, entries[0].name, entries[0].loop);
}

void Skeleton::onDispose()
{
	handlers_.clear();
	attached_.clear();
	skins_.clear();
	runs_.clear();
	slotSkins_.clear();
	figure_ = nullptr;
	picture_ = nullptr;
	Node::onDispose();
}

void preloadSkeleton(const Owner &owner, const std::string &file, const std::string &, std::function<void()> done)
{
	director().pictures().figures().figure(Recipes::whoIn(file));
	director().scheduler().after(owner, 0, std::move(done));
}

} // namespace engine
