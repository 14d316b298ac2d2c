/*
 * Shows a figure that moves: tracks hold queues of movements, time runs through them, and the
 * poses of all tracks are added up into one. Each frame advance() moves the tracks on and tells
 * the handlers, which may change the tracks at that very moment. Nothing is computed until
 * somebody asks: isPosed says whether the bones fit the tracks, isWritten whether the corners fit
 * the bones and skins. draw() brings both up to date, fetches pages painted sharply enough and
 * hands the corners to the painter in runs of one skin. A figure without slots is shown as a plain
 * sprite instead.
 */
#include "engine/media/Skeleton.h"

#include "engine/art/Recipes.h"
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/media/FigurePages.h"
#include "engine/node/Director.h"

#include <deque>
#include <numbers>

namespace engine {

// All that a figure consists of while it is shown.
struct Skeleton::Inside {
	explicit Inside(Skeleton &figureNode) : node(figureNode) {}

	struct Entry {
		std::string name;
		bool loop = false, begun = false;
		double elapsed = 0; // below 0: it is delayed
		// How often it has been played to its end. Together with elapsed this gives the time since
		// it began, which poseOf needs.
		int passes = 0;
		// Points into the figure, so load() must look it up anew whenever the figure changes.
		const Figure::Movement *movement = nullptr;
		Figure::Pose before = {}; // what it grows out of; nothing: it begins at once
		// An unknown movement lasts one second, so it still starts, completes and ends for those
		// who wait for it.
		double length() const { return movement ? movement->length : 1; }
	};
	using Track = std::deque<Entry>; // the first one plays; it stays where it is when others are added while it tells of an event
	struct Skin {
		std::string who;
		Ref<FigurePage> page; // nothing while it is painted for the first time
		double sharpness = 0; // that its page is for
	};
	struct Attached {
		Ref<Node> node;
		// An index into the figure's bones.
		int bone;
	};
	struct Run { // corners on one texture
		// An index into skins, or SIZE_MAX for the drawn bones, which have no texture.
		size_t skin;
		size_t first, quads;
		Kept kept;
	};
	Entry entry(const std::string &name, bool loop) const;
	void poseOf(const Entry &entry, Figure::Pose &pose) const; // apart from other tracks
	void follow(const Entry &former, Entry &next) const;
	bool tell(EventKind kind, int track, const Entry &entry, const std::string &event = {}); // false: the tracks have changed
	void advanceTrack(int track, double seconds);
	void posedAnew() { isPosed = false; }
	void pose();
	Affine placeOf(size_t bone); // from the bone to the node
	void placeAttached();
	size_t skinNumber(const std::string &who);
	bool findPages(bool waits); // true: one has come
	// A skin whose page hasn't come yet is stood in for by the figure's own. Callers must have
	// made sure that the first skin has a page.
	size_t skinShown(size_t slot) const { return skins[slotSkins[slot]].page ? slotSkins[slot] : 0; }
	void write(const DrawState &state);
	void writeSlot(size_t slot, int picture, const DrawState &state);
	void writeBones(const DrawState &state);

	Skeleton &node;
	std::string file, atlas, skinName = "default";
	double scale = 1, timeScale = 1;
	std::shared_ptr<const Figure> figure;
	std::map<int, Track> tracks;
	// Goes up when a track is replaced or cleared, but not when a movement is queued behind, for
	// that leaves the playing one where it is.
	uint64_t version = 0; // of the tracks
	std::map<EventKind, std::pair<Owner::Life, std::function<void(const Event &)>>> handlers;
	std::vector<Attached> attached;
	Ref<Sprite> plain; // of what has no drawn parts

	std::vector<Skin> skins;       // the first one is its own
	// New skins are only added at the end of the list, so these numbers stay right while the
	// figure is the same.
	std::vector<size_t> slotSkins; // which of them each slot wears
	double sharpness = 0;          // of its pages, in pixels a unit of the drawing board

	bool isPosed = false, isWritten = false, drawsBones = false, isAsync = true;
	Figure::Pose now, layer; // the second is for working it out
	std::vector<Affine> bones, toWorld;
	std::vector<Vertex> corners, grid;
	std::vector<Run> runs;
};

Skeleton::Skeleton(std::string file, std::string atlas, double scale) : in_(std::make_unique<Inside>(*this))
{
	load(std::move(file), std::move(atlas), scale);
	schedule([this](double seconds) { advance(seconds * in_->timeScale); });
}

Skeleton::~Skeleton() = default;

void Skeleton::load(std::string file, std::string atlas, double scale)
{
	in_->file = std::move(file);
	in_->atlas = std::move(atlas);
	in_->scale = scale;
	// Without a file whatever was shown before stays.
	if (in_->file.empty())
		return;
	std::string who = Recipes::whoIn(in_->file);
	in_->figure = director().pictures().figures().figure(who);
	in_->skins = {{.who = who}};
	in_->skinName = "default";
	in_->slotSkins.assign(in_->figure ? in_->figure->slots.size() : 0, 0);
	// Nothing is asked for yet; the next drawing decides how sharp the pages must be.
	in_->sharpness = 0;
	in_->now = {};
	// What plays goes on at the same time in the new figure, by name. The poses it grew out of
	// belong to the old figure's bones and are dropped, so a mix under way is cut short.
	for (auto &[track, entries] : in_->tracks)
		for (Inside::Entry &playing : entries) {
			playing.movement = in_->figure ? in_->figure->movement(playing.name) : nullptr;
			playing.before = {};
		}
	bool isPicture = !in_->figure || in_->figure->slots.empty();
	if (isPicture && !in_->plain) {
		in_->plain = make<Sprite>();
		addPart(in_->plain);
	}
	if (in_->plain) {
		in_->plain->setVisible(isPicture);
		in_->plain->setAnchorPoint({0.5, 0});
		if (isPicture)
			in_->plain->setSpriteFrame("image_" + who);
	}
	in_->posedAnew();
}

void Skeleton::setAsyncLoad(bool async)
{
	in_->isAsync = async;
}
bool Skeleton::hasBones() const
{
	return in_->figure && !in_->figure->slots.empty();
}

// --- playing

Skeleton::Inside::Entry Skeleton::Inside::entry(const std::string &name, bool loop) const
{
	Entry made{.name = name, .loop = loop};
	made.movement = figure ? figure->movement(name) : nullptr;
	// An empty name isn't a mistake: it is a way to let the track add nothing.
	if (figure && !made.movement && !name.empty())
		reportOnce("movement " + figure->name + name, "figure " + figure->name + " has no movement " + name);
	return made;
}

void Skeleton::Inside::poseOf(const Entry &entry, Figure::Pose &pose) const
{
	figure->clear(pose);
	if (entry.movement)
		figure->add(*entry.movement, std::max(entry.elapsed, 0.0), pose);
	// Counts earlier passes too. Otherwise a loop shorter than the mix would go back to the old
	// pose at each turn.
	double since = entry.elapsed + entry.passes * entry.length();
	if (!entry.before.bones.empty() && since < figure->mix) {
		double part = std::clamp(since / figure->mix, 0.0, 1.0);
		Figure::Pose mixed = entry.before;
		// Starts and stops gently: a quarter of the way gives 0.16, half gives 0.5. Before the
		// beginning the share is 0, which leaves the former pose.
		mixed.mix(pose, float(part * part * (3 - 2 * part)));
		pose = std::move(mixed);
	}
}

// The next movement grows out of how this one stands now.
void Skeleton::Inside::follow(const Entry &former, Entry &next) const
{
	// The former pose is taken with its own mix, so interrupting one change by another makes no
	// jump. The same movement set again starts afresh without a mix, and one that hasn't begun
	// leaves nothing to grow out of.
	if (figure && former.begun && former.name != next.name)
		poseOf(former, next.before);
}

void Skeleton::setAnimation(int track, const std::string &name, bool loop)
{
	// Throws away the waiting movements too, not only the playing one.
	Inside::Track before = std::exchange(in_->tracks[track], Inside::Track{in_->entry(name, loop)});
	if (!before.empty())
		in_->follow(before[0], in_->tracks[track][0]);
	// Must come before anybody is told. If this is called from a handler, the advanceTrack that
	// told it sees the new number and lets go of its references.
	in_->version++;
	in_->posedAnew();
	if (!before.empty() && before[0].begun)
		in_->tell(EventKind::end, track, before[0]);
	in_->placeAttached();
}

void Skeleton::addAnimation(int track, const std::string &name, bool loop, double delay)
{
	Inside::Entry next = in_->entry(name, loop);
	// The delay runs only once this entry is the first in its track, since advanceTrack moves no
	// other.
	next.elapsed = -std::max(delay, 0.0);
	in_->tracks[track].push_back(std::move(next));
}

void Skeleton::clearTrack(int track)
{
	auto at = in_->tracks.find(track);
	if (at == in_->tracks.end())
		return;
	// Taken out before the handler hears of the end, so the handler finds the track gone and may
	// begin it again.
	Inside::Track before = std::move(at->second);
	in_->tracks.erase(at);
	in_->version++;
	in_->posedAnew();
	if (!before.empty() && before[0].begun)
		in_->tell(EventKind::end, track, before[0]);
	in_->placeAttached();
}

void Skeleton::clearTracks()
{
	// Begins anew at the first track each time, because a handler may have changed the map
	// meanwhile.
	while (!in_->tracks.empty())
		clearTrack(in_->tracks.begin()->first);
}

bool Skeleton::findAnimation(const std::string &name) const
{
	return !name.empty() && in_->figure && in_->figure->movement(name);
}

std::vector<std::string> Skeleton::getAnimationNames() const
{
	std::vector<std::string> names;
	if (in_->figure)
		for (auto &movement : in_->figure->movements)
			names.push_back(movement.name);
	return names;
}

double Skeleton::getAnimationLength(const std::string &name) const
{
	return in_->entry(name, false).length();
}

double Skeleton::getEventTime(const std::string &name, const std::string &event) const
{
	Inside::Entry playing = in_->entry(name, false);
	if (playing.movement)
		for (auto &told : playing.movement->events)
			if (told.name == event)
				return told.time;
	// Without such an event its end is the answer, so waiting for it still comes to something.
	return playing.length();
}

void Skeleton::setTimeScale(double scale)
{
	in_->timeScale = scale;
}
double Skeleton::getTimeScale() const
{
	return in_->timeScale;
}
const std::string &Skeleton::getSkin() const
{
	return in_->skinName;
}
Ref<Node> Skeleton::makeClone() const
{
	return make<Skeleton>(in_->file, in_->atlas, in_->scale);
}

std::string Skeleton::getCurrentAnimation(int track) const
{
	auto at = in_->tracks.find(track);
	return at == in_->tracks.end() || at->second.empty() ? std::string() : at->second[0].name;
}

void Skeleton::setHandler(EventKind kind, const Owner &owner, std::function<void(const Event &)> handler)
{
	// One handler for each kind: a new one takes the old one's place. It is no longer called once
	// the owner's life is over.
	in_->handlers[kind] = {owner.life(), std::move(handler)};
}

bool Skeleton::Inside::tell(EventKind kind, int track, const Entry &entry, const std::string &event)
{
	// Compared again after the call. On false the caller must return at once, for its references
	// into the tracks may be dead.
	uint64_t asked = version;
	auto at = handlers.find(kind);
	if (at != handlers.end() && at->second.second && !at->second.first.expired()) {
		auto handler = at->second.second; // it may set another one
		handler({entry.name, event, track, entry.passes});
	}
	return node.alive() && asked == version;
}

void Skeleton::advance(double seconds)
{
	if (in_->tracks.empty())
		return;
	// A handler may let go of the last reference to this node, and the loop still needs it.
	Ref<Node> self(this);
	// Who is told of an event may begin and end tracks, so the next one is looked up each time.
	for (auto at = in_->tracks.begin(); at != in_->tracks.end() && alive();) {
		int track = at->first;
		in_->advanceTrack(track, seconds);
		// A track that a handler begins with a higher number is moved on in this same call; one
		// with a lower number waits for the next.
		at = in_->tracks.upper_bound(track);
	}
	if (alive())
		in_->placeAttached();
}

void Skeleton::Inside::advanceTrack(int track, double seconds)
{
	while (true) {
		auto at = tracks.find(track);
		if (at == tracks.end() || at->second.empty())
			return;
		Entry &playing = at->second[0];
		if (!playing.begun && playing.elapsed + seconds < 0) {
			playing.elapsed += seconds;
			return;
		}
		if (!playing.begun) {
			// Only what is left after the delay counts for the movement: with 0.02 to wait and a
			// step of 0.05 it gets 0.03.
			seconds += std::min(playing.elapsed, 0.0);
			playing.elapsed = 0;
			playing.begun = true;
			posedAnew();
			// Handed over as a copy, since the handler may remove the entry while it is still
			// reading it.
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
				// An event that falls exactly on the end of one step belongs to that step and not
				// to the next, so it isn't told twice.
				if (before < event.time && after >= event.time && !tell(EventKind::event, track, Entry(playing), event.name))
					return;
			}
		if (after < length)
			return;
		// What is left over goes into the next pass or movement. At 0.95 of 1 second a step of 0.1
		// leaves 0.05, so loops don't lag behind.
		seconds -= after - before;
		// Keeps the count from before this pass: the first completion is told with 0 passes.
		Entry done = playing;
		playing.passes++;
		if (!tell(EventKind::complete, track, done))
			return;
		if (at->second.size() > 1) {
			done.passes = playing.passes - 1;
			// Before the erasing, as the next one grows out of the last pose of this one. A loop
			// also gives way here, at the end of its pass, as soon as something waits behind it.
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

void Skeleton::Inside::pose()
{
	// Marked as done first, so further calls in the same frame cost nothing until posedAnew().
	if (std::exchange(isPosed, true) || !figure)
		return;
	now = figure->atRest();
	for (auto &[track, playing] : tracks)
		if (!playing.empty() && (playing[0].begun || track == 0)) {
			poseOf(playing[0], layer);
			now.add(layer);
		}
	figure->place(now, bones);
	if (!plain || !plain->isVisible())
		return;
	// A plain picture has no parts, so the first bone alone moves it. Scales are kept as
	// differences from 1, and y runs the other way than in the node.
	const float *v = now.bones.data();
	plain->setPosition(Point{double(v[Figure::x]), -double(v[Figure::y])} * scale);
	plain->setScale((1 + double(v[Figure::scaleX])) * scale, (1 + double(v[Figure::scaleY])) * scale);
	plain->setRotation(double(v[Figure::turn]));
}

std::optional<Affine> Skeleton::getBone(const std::string &name) const
{
	int at = in_->figure ? in_->figure->bone(name) : -1;
	if (at < 0)
		return {};
	return in_->placeOf(size_t(at));
}

Affine Skeleton::Inside::placeOf(size_t number)
{
	pose();
	const Figure::Bone &bone = figure->bones[number];
	// Read from the right: from the bone's own units, with y turned over and its joint as origin,
	// to the board at rest, then to where the bone stands now, then to the node and its scale.
	return Affine{scale, 0, 0, scale, 0, 0} * figure->toNode() * bones[number] *
		   Affine{1 / figure->unit, 0, 0, -1 / figure->unit, bone.at.x, bone.at.y};
}

void Skeleton::Inside::placeAttached()
{
	if (attached.empty())
		return;
	std::erase_if(attached, [](auto &one) { return !one.node; });
	for (auto &one : attached) {
		// Stays on the list, and is placed again when it has a parent.
		if (!one.node->getParent())
			continue;
		Affine at = figure ? placeOf(size_t(one.bone)) : Affine();
		if (one.node->getParent() != &node)
			at = one.node->getParent()->worldTransform().inverse() * node.worldTransform() * at;
		// The height comes from the determinant, so a mirrored bone gives a negative one: axes (2,
		// 0) and (0, -3) are 2 wide and -3 tall. A slant can't be expressed this way and is lost.
		double wide = std::hypot(at.a, at.b), tall = wide > 0 ? (at.a * at.d - at.b * at.c) / wide : 0;
		one.node->setPosition(at.tx, at.ty);
		one.node->setRotation(-std::atan2(at.b, at.a) * 180 / std::numbers::pi);
		one.node->setScale(wide, tall);
	}
}

void Skeleton::attachToBone(const Ref<Node> &node, const std::string &bone)
{
	int at = in_->figure ? in_->figure->bone(bone) : -1;
	if (in_->figure && at < 0) {
		reportOnce("bone " + in_->figure->name + bone, "figure " + in_->figure->name + " has no bone " + bone);
		// What hangs on an unknown bone goes to the chest, or to the first bone where there is
		// none.
		at = std::max(0, in_->figure->bone("chest"));
	}
	in_->attached.push_back({node, std::max(at, 0)});
	in_->placeAttached();
}

std::vector<double> Skeleton::getBoundingBoxVertices(const std::string &slot, const std::string &attachment) const
{
	if (!in_->figure)
		return {};
	// The attachment's name goes before the slot's.
	auto outline = in_->figure->outlines.find(attachment);
	if (outline == in_->figure->outlines.end())
		outline = in_->figure->outlines.find(slot);
	if (outline == in_->figure->outlines.end())
		return {};
	std::vector<double> flat;
	double unit = in_->figure->unit * in_->scale;
	Point bone = in_->figure->bones[size_t(outline->second.bone)].at;
	for (Point corner : outline->second.corners)
		flat.insert(flat.end(), {(corner.x - bone.x) * unit, (bone.y - corner.y) * unit});
	return flat;
}

Rect Skeleton::getBoundingBox() const
{
	if (in_->plain && in_->plain->isVisible()) {
		// The movements shift the picture itself, so its box is right only after posing. The box
		// of a figure with parts, below, is a fixed one and doesn't follow them.
		in_->pose();
		return transform().box(in_->plain->box());
	}
	if (!in_->figure)
		return box();
	return transform().box((Affine{in_->scale, 0, 0, in_->scale, 0, 0} * in_->figure->toNode()).box(in_->figure->box));
}

Rect Skeleton::getStandingBox() const
{
	if (!hasBones())
		return getBoundingBox();
	Rect board = director().pictures().figures().standing(in_->skins[0].who);
	return transform().box((Affine{in_->scale, 0, 0, in_->scale, 0, 0} * in_->figure->toNode()).box(board));
}

Rect Skeleton::getDrawnBox()
{
	if (!hasBones())
		return getBoundingBox();
	// write() needs the meshes of the pages, so they must be there even if nothing has been drawn
	// yet.
	getTexture(); // paints what is missing
	in_->pose();
	DrawState state;
	// Without the parents' places, so the corners come out in the terms of the parent, as with the
	// other boxes.
	state.world = transform();
	in_->write(state);
	// The corners now lie in the wrong place for the screen, so the next drawing has to write them
	// again.
	in_->isWritten = false;
	if (in_->corners.empty())
		return getBoundingBox();
	auto [left, right] = std::ranges::minmax(in_->corners, {}, &Vertex::x);
	auto [low, high] = std::ranges::minmax(in_->corners, {}, &Vertex::y);
	return {left.x, low.y, right.x - left.x, high.y - low.y};
}

// --- skins

size_t Skeleton::Inside::skinNumber(const std::string &who)
{
	// "default" means the figure's own skin, which is the first.
	std::string wanted = who == "default" && !skins.empty() ? skins[0].who : who;
	for (size_t i = 0; i < skins.size(); i++)
		if (skins[i].who == wanted)
			return i;
	skins.push_back({.who = wanted});
	return skins.size() - 1;
}

std::vector<std::string> Skeleton::getSkinNames() const
{
	return in_->figure && !in_->figure->skins.empty() ? in_->figure->skins : std::vector<std::string>{"default"};
}

std::vector<std::string> Skeleton::getPartNames() const
{
	std::vector<std::string> names;
	if (in_->figure)
		for (auto &slot : in_->figure->slots)
			names.push_back(slot.name);
	return names;
}

void Skeleton::setSkin(const std::string &skin)
{
	in_->skinName = skin;
	// Dresses all slots alike and so undoes earlier calls of replacePart, which must come
	// afterwards.
	in_->slotSkins.assign(in_->slotSkins.size(), in_->skinNumber(skin));
	in_->isWritten = false;
}

void Skeleton::replacePart(const std::string &skin, const std::string &part)
{
	int slot = in_->figure ? in_->figure->slot(part) : -1;
	if (slot < 0) {
		reportOnce("part " + in_->file + part, "figure " + in_->file + " has no part " + part);
		return;
	}
	in_->slotSkins[size_t(slot)] = in_->skinNumber(skin);
	in_->isWritten = false;
}

void Skeleton::setDebugBones(bool drawn)
{
	in_->drawsBones = drawn;
	in_->isWritten = false;
}

Ref<Texture> Skeleton::getTexture()
{
	if (!hasBones())
		return in_->plain ? in_->plain->getTexture() : nullptr;
	// Asked before the first drawing, nobody knows yet how large it will appear, so one pixel for
	// each unit of the node is assumed.
	if (in_->sharpness <= 0)
		in_->sharpness = in_->figure->unit * in_->scale;
	in_->findPages(true);
	return in_->skins[0].page->texture;
}

bool Skeleton::Inside::findPages(bool waits)
{
	bool hasCome = false;
	for (Skin &skin : skins)
		if (skin.sharpness != sharpness)
			if (auto page = director().pictures().figures().page(*figure, skin.who, sharpness, waits)) {
				skin.page = page;
				skin.sharpness = sharpness;
				hasCome = true;
			}
	return hasCome;
}

// --- drawing

void Skeleton::draw(Painter &painter, const DrawState &state, bool changed)
{
	if (!in_->figure)
		return;
	// Must be read before pose(), which sets the flag.
	bool isMoved = !in_->isPosed;
	in_->pose();
	if (in_->plain && in_->plain->isVisible()) {
		in_->plain->setBlendFunc(state.blend);
		if (in_->plain->getProgramState() != getProgramState())
			in_->plain->setProgramState(getProgramState());
		return drawParts(painter, state);
	}
	// how many pixels a unit of the drawing board covers; while it grows from nothing, its own size tells that
	const Affine &w = state.world;
	double grown = std::sqrt(std::abs(w.a * w.d - w.b * w.c)), own = std::max(std::abs(getScaleX()), std::abs(getScaleY()));
	double wanted = std::max(grown, own * 0.3) * in_->scale * in_->figure->unit *
					std::clamp(director().screen().contentScaleFactor, 1.0, 2.0);
	bool waits = !in_->isAsync || director().pictures().figures().areAwaited;
	// Asked for, but its page hasn't come. Unless waiting is allowed, no sharper one is ordered
	// meanwhile, so a growing figure doesn't order a page for each frame.
	bool isPainting = in_->sharpness > 0 && in_->skins[0].sharpness != in_->sharpness; // one after another while it grows
	// Small growth is left to stretching: a page for 1.0 still serves at 1.2, and at 1.4 a new one
	// is ordered. Shrinking orders none.
	if (wanted > in_->sharpness * 1.3 && (waits || !isPainting))
		in_->sharpness = wanted;
	changed |= in_->findPages(waits);
	if (!in_->skins[0].page) {
		in_->isWritten = false;
		return;
	}
	if (isMoved || changed || !in_->isWritten) {
		in_->write(state);
		changed = true;
		in_->isWritten = true;
	}
	for (Inside::Run &run : in_->runs) {
		if (run.quads == 0)
			continue;
		const Texture *texture = run.skin < in_->skins.size() ? in_->skins[run.skin].page->texture.get() : nullptr;
		painter.quads(state.material(texture), &in_->corners[run.first], run.quads, &run.kept, changed);
	}
}

void Skeleton::Inside::write(const DrawState &state)
{
	Affine board = state.world * Affine{scale, 0, 0, scale, 0, 0} * figure->toNode();
	toWorld.resize(bones.size());
	for (size_t i = 0; i < bones.size(); i++)
		toWorld[i] = board * bones[i];
	corners.clear();
	size_t begun = 0; // what the runs of the last time have kept stays with them
	auto begin = [&](size_t skin) -> Run & {
		// Neighbouring slots of one skin share a run. The slots keep their order, so the skins 0 0
		// 2 0 make three runs and not two.
		if (begun > 0 && runs[begun - 1].skin == skin)
			return runs[begun - 1];
		if (begun == runs.size())
			runs.emplace_back();
		Run &next = runs[begun++];
		next.skin = skin;
		next.first = corners.size();
		next.quads = 0;
		return next;
	};
	for (size_t slot = 0; slot < figure->slots.size(); slot++) {
		if (now.pictures[slot] < 0)
			continue;
		size_t before = corners.size();
		Run &run = begin(skinShown(slot));
		writeSlot(slot, now.pictures[slot], state);
		run.quads += (corners.size() - before) / 4;
	}
	if (drawsBones) {
		size_t before = corners.size();
		// No skin has this number, so the bones get a run of their own after all the slots and lie
		// on top.
		Run &run = begin(SIZE_MAX);
		writeBones(state);
		run.quads = (corners.size() - before) / 4;
	}
	// Lets go of runs left from a time when more were needed.
	runs.resize(begun);
}

void Skeleton::Inside::writeSlot(size_t number, int picture, const DrawState &state)
{
	const Figure::Slot &slot = figure->slots[number];
	const FigurePage::Mesh &mesh = skins[skinShown(number)].page->mesh(*figure, number, picture);
	const float *shade = &now.slots[number * Figure::shades];
	// Shades are differences from full: 0 gives 255 and -0.5 gives 128. Whatever leads beyond
	// either end is cut off.
	auto byte = [&](int which) { return uint8_t(std::clamp(1 + shade[which], 0.0f, 1.0f) * 255 + 0.5f); };
	Color color{byte(Figure::red), byte(Figure::green), byte(Figure::blue), byte(Figure::alpha)};
	// An invisible slot writes no corners. Its run may stay empty, which draw() passes over.
	if (mesh.corners.empty() || color.a == 0)
		return;
	Tint tint = color == Color() ? state.tint : state.tintOf(color);
	grid.resize(mesh.corners.size());
	// One long row: for each corner a weight for each of the slot's bones, in their order. The
	// pointer has to move on with every bone, or all later corners are bent wrongly.
	const float *weights = mesh.weights.data();
	for (size_t i = 0; i < grid.size(); i++) {
		const FigurePage::Corner &corner = mesh.corners[i];
		double x = 0, y = 0;
		for (int bone : slot.bones) {
			const Affine &m = toWorld[size_t(bone)];
			double part = double(*weights++);
			x += part * (m.a * corner.at.x + m.c * corner.at.y + m.tx);
			y += part * (m.b * corner.at.x + m.d * corner.at.y + m.ty);
		}
		grid[i] = {float(x), float(y), corner.u, corner.v, tint};
	}
	auto columns = size_t(mesh.columns);
	for (size_t row = 0; row < size_t(mesh.rows); row++)
		for (size_t column = 0; column < columns; column++) {
			// The grid has one corner more than columns in each row. With 2 columns and 1 row, the
			// second quad has its upper left at 1 and its lower left at 4, and takes 4, 5, 1 and
			// 2.
			size_t upper = row * (columns + 1) + column, lower = upper + columns + 1;
			corners.insert(corners.end(), {grid[lower], grid[lower + 1], grid[upper], grid[upper + 1]});
		}
}

// Each as a wedge from its joint to where it ends.
void Skeleton::Inside::writeBones(const DrawState &state)
{
	Tint tint = state.tintOf({60, 255, 120, 200});
	for (size_t i = 0; i < bones.size(); i++) {
		const Figure::Bone &bone = figure->bones[i];
		Point along = bone.tip - bone.at;
		// At least 3, so a very short bone isn't divided by nearly nothing. One 10 long is 2.5
		// wide to each side of its joint, one 1 long about 0.8.
		double length = std::max(3.0, along.length());
		Point side = along.length() > 0 ? Point{-along.y, along.x} * (2.5 / length) : Point{2.5, 0};
		for (Point at : {bone.at - side, bone.at + side, bone.tip, bone.tip + side * 0.2}) {
			Point p = toWorld[i](at);
			corners.push_back({float(p.x), float(p.y), Vertex::plain, 0, tint});
		}
	}
}

void Skeleton::copyTo(Node &copy) const
{
	Node::copyTo(copy);
	// The copy must be a skeleton with the same file already loaded, as makeClone gives it,
	// because load() would reset what is set below.
	auto &other = static_cast<Skeleton &>(copy);
	other.in_->timeScale = in_->timeScale;
	other.in_->skinName = in_->skinName;
	// The pages are shared with the original, so the copy needn't paint them again. slotSkins has
	// to come along, since its numbers mean places in this list.
	other.in_->skins = in_->skins;
	other.in_->slotSkins = in_->slotSkins;
	other.in_->sharpness = in_->sharpness;
	other.in_->isAsync = in_->isAsync;
	other.in_->drawsBones = in_->drawsBones;
	// Only the first movement of each track is taken over, and it starts from its beginning.
	// Waiting ones, handlers and attached nodes stay with the original.
	for (auto &[track, entries] : in_->tracks)
		if (!entries.empty())
			other.setAnimation(track, entries[0].name, entries[0].loop);
}

void Skeleton::onDispose()
{
	// Lets go of whatever the handlers have captured and of the attached nodes, even if somebody
	// still holds this one.
	in_->handlers.clear();
	in_->attached.clear();
	in_->skins.clear();
	in_->runs.clear();
	in_->slotSkins.clear();
	// Much of the above asks for the figure first, so drawing and posing then do nothing.
	in_->figure = nullptr;
	in_->plain = nullptr;
	Node::onDispose();
}

} // namespace engine
