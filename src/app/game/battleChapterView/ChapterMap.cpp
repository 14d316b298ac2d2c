/*
 * Builds a world's scrollable picture and moves the view over it, with dusk and light laid on the
 * lands. init has to run first: it creates the places that the other methods look positions up in,
 * and finds the node that shades hang on. Scrolling to a chapter turns its place into a target for
 * the base class, with a zoom for the whole map or for one chapter. Shades are found again by a
 * name made from the chapter's id, so no list of them is kept.
 */
#include "app/game/battleChapterView/ChapterMap.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "engine/draw/Scenery.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

constexpr Point kMapOffset{120, 120}; // of the picture, half at each side: seen only while it is pulled beyond its edge
constexpr double belowBars = 260;     // open sea under the tabs, so that the lowest land can be brought above them
// Comes to (-60, 200). Places are counted from the picture's own corner, so this is added to them
// before they go to scrollTo.
constexpr Point corner{-kMapOffset.x / 2, belowBars - kMapOffset.y / 2}; // where the picture's stands

void ChapterMap::init(int world, const Ref<Node> &content)
{
	world_ = world;
	places_.emplace(world);
	content_ = content;
	content->setContentSize(places_->getMapSize());
	setMap(content, kMapOffset);
	content->setPosition(corner);
	setContainerSize({getContainerSize().width, getContainerSize().height + belowBars});
	shadeNode = content->find("shadeNode");
	Ref<Node> mapNode = content->find("mapNode");
	auto add = [&](const std::string &picture, Point position) {
		auto sprite = make<ScenerySprite>();
		sprite->setPicture(picture);
		sprite->setPosition(position);
		mapNode->addChild(sprite, 0, picture);
		return sprite;
	};
	Size size = places_->getMapSize();
	add(places_->getThumbnail(), {size.width / 2, size.height / 2}); // seen until the pieces are painted
	// The pieces are added after the thumbnail with the same order number, so they are drawn over
	// it.
	for (const MapMgr::Piece &piece : places_->getPieces())
		add(piece.picture, piece.position)->setForgotten(true);
	setScaleEnabled(true);
	setMaxScale(MAP_MAX_SCALE);
	setDragMaxScale(MAP_MAX_DRAGSCALE);
	setMinScale(0);
	setDragMinScale(0);
	updateMapDefaultScale();
	setContainerScale(wholeScale());
	// The chapter to go on with gets no dusk, even while it has yet to be opened.
	for (int id : mainChapterRead::getChaptersByWorld(world))
		if (!ctrl<ChapterBattleCtrl>().isOpenChapter(id) && id != ctrl<ChapterBattleCtrl>().getFirstCurChapter(world))
			createShadeNode(id);
}

void ChapterMap::onResize()
{
	ScrollMap::onResize();
	// A resize may come before init, when there are no places yet. A larger window can need a
	// larger zoom to stay filled.
	if (places_ && getContainerScale() < computeMininumScale(0))
		zoomTo(computeMininumScale(0));
}

double ChapterMap::wholeScale() const
{
	return std::max(defaultScale_, computeMininumScale(0));
}

void ChapterMap::updateMapDefaultScale()
{
	defaultScale_ = mainChapterRead::getPassZoom(ctrl<ChapterBattleCtrl>().getFurthestPassChapter(world_), defaultScale_);
}

void ChapterMap::scrollToChapter(int chapterID, bool isAnimation, bool showSection)
{
	auto place = showSection ? places_->getRegionProperty(chapterID) : places_->getChapterProperty(chapterID);
	// Without a place nothing moves, and a waiting arrival callback is kept for the next scroll.
	if (place)
		scrollToPosition(*place, isAnimation,
						 showSection ? std::optional(MAP_SECTION_SCALE * mainChapterRead::getSectionTimes(chapterID))
									 : std::nullopt);
}

void ChapterMap::scrollToPosition(Point onMap, bool isAnimation, std::optional<double> scale)
{
	auto done = [this] {
		// The callback is taken out before it is called, so it runs once and may itself set a new
		// one.
		if (auto callback = std::exchange(arrived_, {}))
			callback();
	};
	// The default zoom is looked up here, at the time of the call, as both progress and window
	// size can change it.
	scrollTo(onMap + corner, scale.value_or(wholeScale()), isAnimation, done);
	if (!isAnimation)
		done();
}

// --- dusk and light

static Ref<Node> overlay(const MapMgr::Shade &entry)
{
	auto shown = make<ScenerySprite>();
	shown->setPicture(entry.picture);
	shown->setContentSize(entry.size);
	shown->setPosition(entry.position);
	return shown;
}

static std::string shadeName(int chapterID)
{
	return "shadeChapter" + std::to_string(chapterID);
}

Ref<Node> ChapterMap::getShadeNode(int chapterID) const
{
	return shadeNode->childByName(shadeName(chapterID));
}

Ref<Node> ChapterMap::createShadeNode(int chapterID)
{
	// One shade for each chapter: a second call gives back the first one, with its lock.
	if (Ref<Node> standing = getShadeNode(chapterID))
		return standing;
	auto entry = places_->getChapterShadeProperty(chapterID);
	if (!entry)
		return {};
	Ref<Node> shade = overlay(*entry);
	shadeNode->addChild(shade, 0, shadeName(chapterID));
	if (auto marker = places_->getChapterProperty(chapterID)) {
		Ref<Node> lock = loadLayout("nodeChapterLock");
		lock->setAnchorPoint({0.5, 0.5});
		// Turns a place on the map into one inside the shade, whose position is its middle. With a
		// shade of 200 by 100 at (500, 400), a marker at (520, 390) puts the lock at (120, 40).
		lock->setPosition(*marker - entry->position + Point{entry->size.width / 2, entry->size.height / 2});
		setLocalString(lock->find<Label>("labTitle"),
					   i18nt(132055, {{"num", mainChapterRead::getChapterNumber(chapterID)},
									  {"chaptername", i18nt(mainChapterRead::getChapterName(chapterID))}}));
		shade->addChild(lock, 0, "nodeLock");
	}
	shade->setCascadeOpacityEnabledEx(true);
	return shade;
}

void ChapterMap::removeShadeNode(int chapterID)
{
	if (Ref<Node> standing = getShadeNode(chapterID))
		standing->removeFromParent();
}

void ChapterMap::showBright(int chapterID)
{
	// A repeated call for the same land leaves the light alone, so refreshes don't make it fade in
	// again.
	if (std::exchange(brightChapter_, chapterID) == chapterID)
		return;
	if (bright_)
		bright_->removeFromParent();
	bright_ = {};
	auto entry = places_->getChapterBrightProperty(chapterID);
	if (!entry)
		return;
	bright_ = overlay(*entry);
	shadeNode->addChild(bright_);
	bright_->setOpacity(0);
	bright_->run(fadeTo(0.8, 255));
}

void ChapterMap::showShades(bool shows, bool isAnimation)
{
	shadeNode->setCascadeOpacityEnabledEx(true);
	shadeNode->stopAllActions();
	if (isAnimation)
		shadeNode->run(fadeTo(0.3, shows ? 255 : 0));
	else
		shadeNode->setOpacity(shows ? 255 : 0);
}

} // namespace game
