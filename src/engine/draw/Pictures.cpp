/*
 * Finds pictures by name and keeps them, along with sheets, animations and programs. A frame that
 * isn't kept yet is sought as a texture, a file and a place in a sheet, and is otherwise painted,
 * at once or through the queue behind a frame that is filled later. While a listed finer file
 * hasn't come, a coarse placeholder stands in for it; reload() later puts the finer picture into
 * the same frame object, so whoever holds that needn't ask again.
 */
#include "engine/draw/Pictures.h"

#include "engine/art/Recipes.h"
#include "engine/base/Log.h"
#include "engine/draw/Png.h"
#include "engine/draw/Resize.h"
#include "engine/draw/Scenery.h"
#include "engine/files/FileUtils.h"
#include "engine/files/PropertyList.h"
#include "engine/media/FigurePages.h"
#include "engine/node/Director.h"

#include <charconv>

namespace engine {

namespace {

std::optional<Art> drawn(const Recipes &recipes, const std::string &name, double scale)
{
	Recipes::Picture picture;
	if (!recipes.draw(name, scale, picture))
		return {};
	return Art{std::move(picture.pixels), picture.scale, picture.middle};
}

double pixelsPerPoint()
{
	// A screen with a factor of 3 still gets pictures of 2 pixels per point.
	return std::clamp(director().screen().contentScaleFactor, 1.0, 2.0);
}

} // namespace

Pictures::Pictures()
{
	// Given as a function, so that the recipes are made only when they are first needed.
	figures_ = std::make_unique<FigurePages>([this]() -> const Recipes & { return recipes(); });
	scenery_ = std::make_unique<Scenery>([this](const std::string &name) -> Scenery::Painting {
		if (recipe_)
			return [recipe = recipe_, name] { return recipe(name); };
		return prepare(name, HDResMgr::frameEvent);
	});
}

Pictures::~Pictures()
{
	figures_.reset(); // their threads use the recipes
	scenery_.reset();
}

Ref<SpriteFrame> Pictures::frame(std::string_view name)
{
	return look(name, false);
}
Ref<SpriteFrame> Pictures::frameSoon(std::string_view name)
{
	return look(name, isPaintedBeside_);
}

// The common way of frame() and frameSoon(). A kept frame may still be awaited, may need renewing
// in the atlas, or may be a placeholder whose finer file is asked for again; a finished finer one
// is returned as it is. An unknown name goes through find(), and a miss is reported and gives
// null.
Ref<SpriteFrame> Pictures::look(std::string_view name, bool isSoon)
{
	if (name.starts_with('#'))
		name.remove_prefix(1);
	Ref<SpriteFrame> known = loadedFrame(name), found = known;
	if (known && ListedFrame::isAwaitedIn(*known)) {
		// Finishing fills this very object through takeOver(), so known is still the right answer.
		if (!isSoon)
			finish(*known);
		return known;
	}
	const HDResMgr::Picture *finer = hd_.hasList() ? hd_.find(name) : nullptr;
	if (!known)
		found = find(std::string(name), isSoon);
	else if (!finer)
		found = atlas_.renewed(known);
	else if (placeHolder(known->name)) // it may have failed to come
		hd_.check(HDResMgr::frameEvent, finer->path, known->name);
	if (!found)
		reportOnce("picture " + std::string(name), "missing picture: " + std::string(name));
	else if (!(found == known))
		addFrame(name, found);
	// The count has changed since the last call, so the atlas has another page and old frames can
	// go.
	if (std::exchange(pagesSeen_, atlas_.pageCount()) != atlas_.pageCount())
		dropOldPages();
	return found;
}

// Only looks at what is kept; it neither paints nor orders anything.
Ref<SpriteFrame> Pictures::loadedFrame(std::string_view name) const
{
	if (name.starts_with('#'))
		name.remove_prefix(1);
	auto at = frames_.find(name);
	return at == frames_.end() ? nullptr : at->second.frame;
}

Ref<SpriteFrame> Pictures::find(const std::string &name, bool isSoon)
{
	if (name.empty())
		return {};
	// A texture kept under this name comes first and is shown whole, without a place in the atlas.
	if (auto texture = this->texture(name))
		return frameOf(texture);
	if (auto pixels = loadPicture(name))
		return atlas_.add(name, std::move(*pixels));
	if (auto *finer = hd_.find(name); finer && finer->isInSheet)
		return findInSheet(name, *finer);
	HDResMgr::Painting painting = [recipe = recipe_, name] { return recipe(name); };
	// This may ask for a missing file and so let listeners add the frame themselves, which is why
	// the kept frames are looked at once more afterwards.
	if (!recipe_)
		painting = prepare(name, HDResMgr::frameEvent);
	if (Ref<SpriteFrame> made = loadedFrame(name)) // by who has heard that it is missing
		return made;
	if (isSoon)
		return order(name, std::move(painting));
	std::optional<Art> art = painting();
	if (!art)
		return {};
	// Listed art chooses its atlas by whether it is a placeholder; other art goes to the plain
	// one.
	if (art->isListed)
		return art->addTo(atlas_, finer_, name);
	auto frame = atlas_.add(name, std::move(art->pixels), art->scale);
	frame->middle = art->middle;
	return frame;
}

// --- pictures that are still being painted

Ref<SpriteFrame> Pictures::order(const std::string &name, HDResMgr::Painting painting)
{
	// The outline gives size and middle without painting, so the frame can be laid out at once. No
	// width means that there is nothing to order.
	Recipes::Picture outline = recipes().outline(name, pixelsPerPoint());
	if (outline.size.width <= 0)
		return {};
	// Rounded to whole pixels: 10.3 points at scale 2 are 21 pixels and so become 10.5 points.
	auto points = [&](double length) { return static_cast<double>(std::lround(length * outline.scale)) / outline.scale; };
	auto frame = make<ListedFrame>();
	frame->name = name;
	frame->size = {points(outline.size.width), points(outline.size.height)};
	frame->middle = outline.middle;
	frame->isAwaited = true;
	const HDResMgr::Picture *finer = hd_.find(name);
	// wasHere is settled now, as the order is given; takeOver() compares it with how things stand
	// when the painting is done.
	queue_.order(name, std::move(painting),
				 [this, frame, wasHere = finer && hd_.isHere(finer->path)](auto &art) { takeOver(*frame, art, wasHere); });
	return frame;
}

// wasHere: the finer file of the picture had come when the picture was asked for.
void Pictures::takeOver(ListedFrame &frame, std::optional<Art> &art, bool wasHere)
{
	if (!art) {
		// Those who hold the frame keep it, and it shows an empty picture from now on.
		frame.show(SpriteFrame());
		reportOnce("picture " + frame.name, "missing picture: " + frame.name);
		return;
	}
	// The new frame's content is shown by the old object, which nodes may have held since the
	// order.
	frame.show(art->isListed ? *art->addTo(atlas_, finer_, frame.name)
							 : *atlas_.add(frame.name, std::move(art->pixels), art->scale));
	frame.isPlaceHolder = art->isPlaceHolder;
	const HDResMgr::Picture *finer = art->isPlaceHolder ? hd_.find(frame.name) : nullptr;
	// While this was being painted the frame wasn't marked as a placeholder, so a reload() in that
	// time may have passed it by. It is ordered once more, with wasHere true so that this can't
	// repeat.
	if (finer && !wasHere && hd_.isHere(finer->path)) // it has come meanwhile
		queue_.order(frame.name, prepare(frame.name, HDResMgr::frameEvent),
					 [this, same = Ref<ListedFrame>(&frame)](auto &better) { takeOver(*same, better, true); });
}

void Pictures::setPaintedBeside(bool flag)
{
	// Threads are started when the flag goes up, ahead of the first order. The flag matters to
	// frameSoon() and ownTextureSoon() only.
	if (flag && !isPaintedBeside_)
		queue_.prepare();
	isPaintedBeside_ = flag;
}

void Pictures::takePainted(double seconds, bool waits)
{
	queue_.take(PaintingQueue::Clock::now() + std::chrono::microseconds(std::lround(seconds * 1e6)), waits);
}

void Pictures::finish(const SpriteFrame &frame)
{
	queue_.finish(std::string(frame.name));
}
void Pictures::finishAll()
{
	queue_.finishAll();
}

Ref<ListedFrame> Art::addTo(Atlas &small, Atlas &finer, const std::string &name) const
{
	// Placeholders go into the small atlas and finished pictures into the finer one; the mark on
	// the frame is what placeHolder() looks for later.
	auto frame = (isPlaceHolder ? small : finer).addListed(name, pixels, scale);
	frame->middle = middle;
	frame->isPlaceHolder = isPlaceHolder;
	return frame;
}

// Null when the name isn't kept, is another sort of frame, or has its finished picture already.
ListedFrame *Pictures::placeHolder(const std::string &name) const
{
	auto *listed = dynamic_cast<ListedFrame *>(loadedFrame(name).get());
	return listed && listed->isPlaceHolder ? listed : nullptr;
}

// --- finer pictures

HDResMgr::Painting Pictures::prepare(const std::string &name, const char *event)
{
	// All that depends on the screen and on the list is settled here, since the painting returned
	// may run on another thread. It refers to the recipes, which must outlive it.
	double scale = pixelsPerPoint();
	const HDResMgr::Picture *finer = hd_.find(name);
	if (!finer)
		return [&from = recipes(), name, scale] { return drawn(from, name, scale); };
	HDResMgr::Painting file = hd_.painting(name, recipes().scaleOf(name, scale));
	// No painting means that the file isn't here: it is asked for, and the event tells which sort
	// of picture waits for it.
	if (!file)
		hd_.check(event, finer->path, event == HDResMgr::textureEvent ? finer->path : name);
	return [&from = recipes(), name, scale, file] {
		std::optional<Art> art = file ? file() : std::nullopt;
		// Without a usable file the picture is drawn at half the scale and marked: with 2 pixels
		// per point it is drawn at 1, a quarter of the pixels.
		if (!art && (art = drawn(from, name, scale / 2)))
			art->isListed = art->isPlaceHolder = true;
		return art;
	};
}

Ref<SpriteFrame> Pictures::findInSheet(const std::string &name, const HDResMgr::Picture &picture)
{
	// A sheet that is here but unread is read now; one that isn't is asked for.
	if (!hd_.isHere(picture.path))
		hd_.check(HDResMgr::frameEvent, picture.path, name);
	else if (!hasSheet(picture.path))
		addSheet(picture.path);
	// The sheet, or a listener told of the missing file, may have brought the frame. Otherwise a
	// coarse one is drawn below.
	if (Ref<SpriteFrame> made = loadedFrame(name))
		return made;
	std::optional<Art> art = drawn(recipes(), name, pixelsPerPoint() / 2);
	if (!art)
		return {};
	art->isListed = art->isPlaceHolder = true;
	return art->addTo(atlas_, finer_, name);
}

void Pictures::addPlaceHolder(std::string_view name, Size size, const Ref<SpriteFrame> &shown)
{
	auto frame = make<ListedFrame>();
	frame->name = name;
	frame->texture = shown ? shown->texture : make<Texture>(Pixels(1, 1), std::string(name));
	frame->area = shown ? shown->area : Rect{0, 0, 1, 1};
	frame->rotated = shown && shown->rotated;
	// Makes the borrowed area fill the wanted size: 32 pixels over 64 points give 0.5. Widths
	// below 1 count as 1, so nothing is divided by 0.
	frame->scale = frame->area.width / std::max(1.0, size.width);
	frame->size = size;
	frame->isPlaceHolder = true;
	addFrame(name, frame);
}

void Pictures::addEmptyTexture(const std::string &name, const Ref<Texture> &shown)
{
	const HDResMgr::Picture *listed = hd_.find(name);
	double scale = recipes().scaleOf(name, pixelsPerPoint());
	// As large as the listed picture will be in pixels, so that measurements hold when it comes;
	// an unlisted one is a single pixel.
	int width = std::max(1, int(std::lround(listed ? listed->size.width * scale : 1))),
		height = std::max(1, int(std::lround(listed ? listed->size.height * scale : 1)));
	addTexture(name, make<Texture>(shown ? resized(shown->pixels(), width, height) : Pixels(width, height), name));
}

void Pictures::reload(const Owner &owner, const std::string &path, std::function<void()> done)
{
	files().removeEntryFromFileCache(path);
	// The source is added by the first reload() alone; later ones find the flag set.
	if (!std::exchange(isReloading_, true)) // also while nothing is drawn
		director().addSource(hd_, [this] { takePainted(0.002, false); });
	// Starting at 1 keeps done from running while orders are still being given; the last line of
	// the method takes that one away.
	auto left = std::make_shared<int>(1); // counts this call, too
	auto end = [left, life = owner.life(), done = std::move(done)] {
		if (--*left == 0 && !life.expired())
			done();
	};
	if (path.ends_with(".plist")) {
		reloadSheet(path);
		return end();
	}
	for (const std::string &name : hd_.namesIn(path)) {
		Ref<Texture> whole = texture(name);
		// Only what is in use is painted again; anything else gets the new file when it is next
		// asked for.
		bool isShown = placeHolder(name) || scenery_->isShown(name) || whole;
		auto painting = isShown ? hd_.painting(name, recipes().scaleOf(name, pixelsPerPoint())) : nullptr;
		if (!painting)
			continue;
		++*left;
		queue_.orderBehind(painting, [this, name, end, whole](const std::optional<Art> &art) {
			// Looked up anew at delivery, as the placeholder may have been replaced or dropped
			// since the order.
			if (ListedFrame *flat = art ? placeHolder(name) : nullptr)
				flat->show(*art->addTo(atlas_, finer_, name));
			if (art)
				scenery_->reload(name, *art);
			// Replaced within the same texture object, so that its users see the change.
			if (art && whole)
				whole->replace(art->pixels);
			// Also reached when the painting failed, or done would never be called.
			end();
		});
	}
	end();
}

// Its pictures that are shown already take the sheet's places.
void Pictures::reloadSheet(const std::string &path)
{
	// Gathered before the sheet is read, because addSheet() puts other frames into their entries.
	// Each old object then takes the new content and its entry back, so nodes that hold it show
	// the sheet.
	std::vector<Ref<ListedFrame>> shown;
	for (const std::string &name : hd_.namesIn(path))
		if (ListedFrame *frame = placeHolder(name))
			shown.emplace_back(frame);
	// With nothing shown the sheet stays unread until findInSheet() needs it.
	if (shown.empty() || !addSheet(path))
		return;
	// The two are the same object when the sheet brought no usable frame of that name; then it
	// stays a placeholder.
	for (auto &frame : shown)
		if (Entry &entry = frames_[frame->name]; !(entry.frame == frame)) {
			frame->show(*entry.frame);
			entry.frame = frame;
		}
}

Recipes &Pictures::recipes()
{
	if (!recipes_)
		recipes_ = std::make_unique<Recipes>();
	return *recipes_;
}

Size Pictures::sizeOf(std::string_view name)
{
	return recipes().sizeOf(name);
}

void Pictures::addFrame(std::string_view name, const Ref<SpriteFrame> &frame, std::string_view sheet)
{
	// An existing entry gets the new frame but keeps its list of sheets.
	Entry &entry = frames_[std::string(name)];
	entry.frame = frame;
	if (sheet.empty())
		return;
	// Noted both ways: the entry knows its sheets, which keeps it from being dropped as unused,
	// and the sheet knows its names for removeSheet().
	entry.sheets.emplace_back(sheet);
	sheets_[std::string(sheet)].emplace_back(name);
}

namespace {

// The numbers in texts such as "{{2,4},{30,16}}".
std::vector<double> numbersIn(std::string_view text)
{
	std::vector<double> numbers;
	const char *at = text.data(), *end = at + text.size();
	while (at < end) {
		double number = 0;
		auto [next, error] = std::from_chars(at, end, number);
		if (error == std::errc())
			numbers.push_back(number);
		// Where no number begins, such as at a brace or comma, one character is skipped. A number
		// out of range is passed over whole and left out.
		at = next == at ? at + 1 : next;
	}
	return numbers;
}

} // namespace

bool Pictures::addSheet(const std::string &file, Ref<Texture> texture)
{
	// A sheet already read counts as success, and the texture given is then ignored.
	if (hasSheet(file))
		return true;
	std::string text = hasFiles() ? files().read(file) : std::string();
	if (text.empty())
		return false;
	auto sheet = readPropertyList(text);
	if (!sheet) {
		reportOnce("sheet " + file, "broken sheet: " + file + ": " + sheet.error);
		return false;
	}
	// "ui/a.plist" looks for "ui/a.png".
	if (!texture)
		texture = load(file.substr(0, file.rfind('.')) + ".png");
	if (!texture) {
		reportOnce("sheet " + file, "sheet " + file + " has no picture");
		return false;
	}
	for (const Value::Entry &entry : sheet.value["frames"].entries()) {
		auto area = numbersIn(entry.value["frame"].text()), whole = numbersIn(entry.value["sourceSize"].text()),
			 offset = numbersIn(entry.value["offset"].text());
		bool turned = entry.value["rotated"].toBool();
		// A turned frame lies on its side in the texture, so width and height change places:
		// {{2,4},{30,16}} then reaches to x 18 and y 34. A frame that doesn't fit is left out,
		// while the others still count.
		if (area.size() != 4 || area[0] < 0 || area[1] < 0 || area[0] + area[turned ? 3 : 2] > texture->width() ||
			area[1] + area[turned ? 2 : 3] > texture->height()) {
			reportOnce("sheet " + file, "sheet " + file + " has a frame outside its picture: " + entry.key.toText());
			continue;
		}
		auto frame = make<SpriteFrame>();
		frame->name = entry.key.toText();
		frame->texture = texture;
		frame->area = {area[0], area[1], area[2], area[3]};
		frame->rotated = turned;
		// Without a source size nothing was trimmed away, and the area's own size holds.
		frame->size = whole.size() == 2 ? Size{whole[0], whole[1]} : Size{area[2], area[3]};
		if (offset.size() == 2)
			frame->offset = {offset[0], offset[1]};
		addFrame(frame->name, frame, file);
	}
	return true;
}

void Pictures::removeSheet(std::string_view sheet)
{
	auto at = sheets_.find(std::string(sheet));
	if (at == sheets_.end())
		return;
	for (auto &name : at->second) {
		auto entry = frames_.find(name);
		if (entry == frames_.end())
			continue;
		std::erase(entry->second.sheets, sheet);
		// A name that another sheet has too stays, with the frame it was given last.
		if (entry->second.sheets.empty())
			frames_.erase(entry);
	}
	sheets_.erase(at);
}

Ref<Texture> Pictures::load(const std::string &path)
{
	if (auto known = texture(path))
		return known;
	auto pixels = loadPicture(path);
	// A failure isn't remembered, so the next call tries the file again.
	if (!pixels)
		return {};
	auto texture = make<Texture>(std::move(*pixels), path);
	textures_[path] = texture;
	return texture;
}

void Pictures::load(const Owner &owner, const std::string &path, std::function<void(Ref<Texture>)> callback)
{
	// A known picture takes this way too, so the callback doesn't run within the call. It gets
	// null on failure, and isn't called once the owner is gone.
	director().later([this, life = owner.life(), path, callback = std::move(callback)] {
		if (!life.expired())
			callback(load(path));
	});
}

static std::string ownKey(const std::string &name) // in the queue: the same picture may be asked for as a frame, too
{
	return "own " + name;
}

Ref<Texture> Pictures::ownTexture(const std::string &name)
{
	// If ownTextureSoon() has ordered it, that painting is completed first, so that load() returns
	// the texture with its picture in it.
	queue_.finish(ownKey(name));
	if (auto known = load(name))
		return known;
	HDResMgr::Painting painting = recipe_ ? [this, name] { return recipe_(name); } : prepare(name, HDResMgr::textureEvent);
	if (Ref<Texture> made = texture(name)) // by who has heard that it is missing
		return made;
	std::optional<Art> art = painting();
	if (!art) {
		reportOnce("picture " + name, "missing picture: " + name);
		return {};
	}
	fitOwn(*art, name);
	return textures_[name] = make<Texture>(std::move(art->pixels), name);
}

Ref<Texture> Pictures::ownTextureSoon(const std::string &name)
{
	if (!isPaintedBeside_ || recipe_)
		return ownTexture(name);
	if (auto known = load(name))
		return known;
	// The recipes know no size for it, so there is nothing to wait for; ownTexture() tries, and
	// reports a miss.
	if (sizeOf(name).width <= 0)
		return ownTexture(name);
	// Kept at once under its name: a second request gets the same object, whose single pixel is
	// replaced when the painting is taken.
	auto made = textures_[name] = make<Texture>(Pixels(1, 1), name);
	queue_.order(ownKey(name), prepare(name, HDResMgr::textureEvent), [this, made](std::optional<Art> &art) {
		if (!art)
			return;
		fitOwn(*art, made->name());
		made->replace(std::move(art->pixels));
	});
	return made;
}

// Who counts pixels finds as many as there will be.
void Pictures::fitOwn(Art &art, const std::string &name)
{
	if (!art.isPlaceHolder)
		return;
	Size size = recipes().sizeOf(name);
	// If the scale is 2, a picture of 50 points is stretched to 100 pixels, although its
	// placeholder was drawn with fewer.
	auto whole = [scale = recipes().scaleOf(name, pixelsPerPoint())](double points) { return int(std::lround(points * scale)); };
	art.pixels = resized(art.pixels, whole(size.width), whole(size.height));
}

Ref<Texture> Pictures::texture(const std::string &key) const
{
	auto at = textures_.find(key);
	return at == textures_.end() ? nullptr : at->second;
}

void Pictures::addTexture(const std::string &key, const Ref<Texture> &texture)
{
	textures_[key] = texture;
}
void Pictures::removeTexture(const std::string &key)
{
	textures_.erase(key);
}

namespace {

template <class T> bool isUnused(const Ref<T> &object)
{
	return !object->isShared() && !object->isHeld();
}

} // namespace

void Pictures::dropUnused()
{
	dropOldPages();
	figures_->dropUnused();
	// Frames go before textures, since a frame refers to its texture and would make that look
	// used. Those with an atlas page are left to dropOldPages(), which goes by age.
	std::erase_if(frames_, [&](auto &entry) {
		return entry.second.sheets.empty() && isUnused(entry.second.frame) && entry.second.frame->texture &&
			   entry.second.frame->texture->atlasPage == 0;
	});
	std::erase_if(textures_, [&](auto &entry) { return isUnused(entry.second); });
}

// What nobody has asked for since the last page but one is drawn again when it is needed.
void Pictures::dropOldPages()
{
	// Frames of sheets stay until removeSheet(), and one still being painted stays because it has
	// no texture yet.
	std::erase_if(frames_, [&](auto &entry) {
		auto &frame = entry.second.frame;
		return entry.second.sheets.empty() && isUnused(frame) && frame->texture && atlas_.age(*frame->texture) > 1;
	});
}

Ref<Animation> Pictures::animation(const std::string &name) const
{
	auto at = animations_.find(name);
	return at == animations_.end() ? nullptr : at->second;
}

void Pictures::addAnimation(const std::string &name, const Ref<Animation> &animation)
{
	animations_[name] = animation;
}

Ref<Program> Pictures::program(const std::string &key) const
{
	auto at = programs_.find(key);
	return at == programs_.end() ? nullptr : at->second;
}

Ref<Program> Pictures::programNamed(const std::string &name)
{
	if (auto known = program(name))
		return known;
	auto text = [&](const char *ending) {
		// An unfit name is never made into a path; it gives empty texts and so counts as missing.
		return hasFiles() && FileUtils::isSafeName(name) ? files().read("Shaders/" + name + ending) : std::string();
	};
	std::string vertex = text(".vsh"), fragment = text(".fsh");
	// One of the two files is enough; the text of the other is then passed on empty.
	if (vertex.empty() && fragment.empty()) {
		reportOnce("program " + name, "missing program: " + name);
		return {};
	}
	return addProgram(name, std::move(vertex), std::move(fragment));
}

Ref<Program> Pictures::addProgram(const std::string &key, std::string vertex, std::string fragment)
{
	// A program already kept under that key is replaced in the map.
	return programs_[key] = make<Program>(std::move(vertex), std::move(fragment));
}

Ref<SpriteFrame> frameNamed(std::string_view name)
{
	return director().pictures().frame(name);
}

// Shows a whole texture, which must not be null. The area is in pixels, the size in points: 96
// pixels at scale 2 are 48 points. The frame isn't kept here; that is up to the caller.
Ref<SpriteFrame> frameOf(const Ref<Texture> &texture, double scale)
{
	auto frame = make<SpriteFrame>();
	frame->name = texture->name();
	frame->texture = texture;
	frame->scale = scale;
	frame->area = {0, 0, double(texture->width()), double(texture->height())};
	frame->size = {texture->width() / scale, texture->height() / scale};
	return frame;
}

} // namespace engine
