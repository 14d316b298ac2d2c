/*
 * Puts chapter signs, stages and the raid boss on a world's map and leads the player between the
 * whole map and one chapter. The state decides what is allowed: signs answer in STATE_INCHAPTER,
 * stages show in STATE_INSECTION, and STATE_TRANSIT holds input back while a plot, a request or a
 * fade is under way. curChapterID_ is the chapter that the stage methods ask about, so it is set
 * before a chapter is entered. init comes before all else, since the map's places are used
 * throughout.
 */
#include "app/game/battleChapterView/ChapterMapContainer.h"

#include "app/common/UnlockLogic.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/SystemDef.h"
#include "app/game/battleChapterView/ChapterMapView.h"
#include "app/game/battleChapterView/ChapterPlotView.h"
#include "app/game/commonView/alliance/AllianceBossEnteranceNodeItem.h"
#include "app/game/commonView/lists/bringIntoView.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/AtEnd.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

using ChapterDef::ChapterState;

constexpr double worldFadeSeconds = 0.35, mapGlideSeconds = 1;

void ChapterMapContainer::init(int world, ChapterMapView &screen, Node &mapView)
{
	world_ = world;
	screen_ = &screen;
	map_ = mapView.as<ChapterMap>();
	// The map takes this node as its content and loads the places; both building steps below look
	// positions up there.
	map_->init(world, Ref<Node>(&node));
	curChapterID_ = ctrl<ChapterBattleCtrl>().getFirstCurChapter(world);
	buildChapters();
	if (auto config = ChapterDef::MapConfig.find(world_); config && config->bossEnterance)
		buildAllianceBoss();
}

void ChapterMapContainer::buildChapters()
{
	auto land = child<Button>("btnLand"); // all of them; whose it is decides the place
	land->setMovableClickDisabled(true);
	land->enableClickSound(false);
	land->setClickCallback(
		[this, land = land.get()] {
			// The touch is turned into this node's coordinates, which are the map's. Where no land
			// lies the id is 0 and the tap does nothing.
			if (int id = map_->places().getChapterAt(node.toNode(land->getTouchEndPosition())))
				onChapterButtonClicked(id);
		},
		0.5);
	for (int id : mainChapterRead::getChaptersByWorld(world_)) {
		auto place = map_->places().getChapterProperty(id);
		// A chapter without a place gets no sign, so chapterItems_ may lack ids that the world
		// has.
		if (!place)
			continue;
		Ref<Node> marker = loadLayout("nodeChpaterItem");
		marker->setAnchorPoint({0.5, 0.5});
		marker->setPosition(*place);
		chapterNode->addChild(marker, 0, "btnChapter" + std::to_string(id));
		// Signs start hidden; updateChapterItem shows those whose time has come.
		marker->setVisible(false);
		chapterItems_[id] = marker->as<ChapterItem>();
		chapterItems_[id]->init(id, [this, id] { onChapterButtonClicked(id); });
	}
}

// --- the alliance's raid boss

static void enterAllianceBoss()
{
	if (ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(SystemDef::SystemID::ALLIANCE) && ctrl<AllianceBossCtrl>().getBossCanEnter())
		gUIMgr->show("AllianceBossDetailView");
}

void ChapterMapContainer::buildAllianceBoss()
{
	Ref<Node> card = loadLayout("AllianceBossEnteranceNode");
	card->setAnchorPoint({0.5, 0.5});
	card->setScale(ChapterItem::CONTENT_SCALE);
	bossNode->addChild(card, 0, "AllianceBossEnteranceNode");
	boss_ = card->as<AllianceBossEnteranceNodeItem>();
	boss_->child<Button>("btnAllianceBossContent")->setClickCallback([] { enterAllianceBoss(); });
	updateAllianceBoss();
}

// Can be called at any time: without a card it does nothing, and the card hides unless the event
// is valid, a boss is set and the map has a place for it.
void ChapterMapContainer::updateAllianceBoss()
{
	if (!boss_)
		return;
	auto &data = ctrl<AllianceBossCtrl>();
	int bossID = data.getBossInfo_bossID();
	auto landing = map_->places().getBossProperty(bossID);
	if (!data.getIsValidState() || !bossID || !landing)
		return boss_->hide();
	boss_->node.setPosition(*landing);
	boss_->show();
}

void ChapterMapContainer::focusAllianceBossEnterance(bool isAnimation)
{
	if (boss_ && boss_->node.isVisible())
		map_->scrollToPosition(boss_->node.getPosition(), isAnimation);
}

void ChapterMapContainer::goToAllianceBoss()
{
	if (!boss_ || !boss_->node.isVisible())
		return;
	Size size = boss_->node.getContentSize();
	// The first call may just bring the boss into sight. It opens the boss's screen at once if the
	// middle of the card can already be reached.
	if (isReachable(boss_->node, boss_->node.toWorld({size.width / 2, size.height / 2})))
		return enterAllianceBoss();
	focusAllianceBossEnterance(true);
	TapGuard::screenHasChanged(); // the second tap of a double-click was meant for this one
}

// --- the whole map

void ChapterMapContainer::onInit()
{
	// Puts everything back to the whole map without animation, whatever state the container was
	// left in.
	state_ = ChapterState::STATE_INCHAPTER;
	map_->setMaxScale(ChapterMap::MAP_MAX_SCALE);
	map_->setDragMaxScale(ChapterMap::MAP_MAX_DRAGSCALE);
	map_->setTouchEnabled(true);
	map_->showShades(true, false);
	showChapters(true, false);
	bossNode->setVisible(true);
	hideSections();
}

void ChapterMapContainer::onShow(bool first)
{
	updateAllianceBoss();
	// Inside a chapter a return refreshes the stages and leaves the map where it is. In transit
	// neither part runs, as the step under way does its own updates.
	if (state_ == ChapterState::STATE_INSECTION)
		updateSections();
	if (state_ != ChapterState::STATE_INCHAPTER)
		return;
	if (first) // whoever comes anew finds the newest chapter open
		ctrl<ChapterLocalCtrl>().clearNewUnlockChapterID(world_);
	// Signs come first, since updateShades goes by which of them are visible. The clearing above
	// has to precede both, or the newest chapter would still be held back.
	updateChapterItem();
	updateShades();
	if (first) {
		curChapterID_ = ctrl<ChapterBattleCtrl>().getFirstCurChapter(world_);
		scrollToCurrent();
	}
}

int ChapterMapContainer::waitingChapter() const
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	auto all = mainChapterRead::getChaptersByWorld(world_);
	auto last = std::find(all.begin(), all.end(), campaign.getFirstCurChapter(world_));
	// The chapter after the current one, if the current one is won; otherwise 0. With chapters 1
	// to 5 and 3 current, it is 4 once 3 is won and 0 before that; with 5 current it is 0.
	return last != all.end() && campaign.isFinishChapter(*last) && last + 1 != all.end() ? last[1] : 0;
}

// Whoever has won all that is open sees beside it what comes next, and when.
void ChapterMapContainer::scrollToCurrent()
{
	auto here = map_->places().getChapterProperty(curChapterID_), next = map_->places().getChapterProperty(waitingChapter());
	// Without a waiting chapter, or without a place for either, the current chapter alone is
	// brought to the middle.
	if (!here || !next)
		return map_->scrollToChapter(curChapterID_, false);
	Point middle = (*here + *next) * 0.5;
	// The map is moved at once, so that the positions measured below are those of the new view.
	map_->scrollToPosition(middle, false);
	constexpr double air = 12;
	Ref<Node> sign = chapterItems_.at(curChapterID_)->child("btnChapter"), buttons = screen_->child("nodeLeftDownBtn");
	Size size = buttons->getContentSize();
	// All three are in the map view's coordinates: the sign's lower left corner, how far that
	// corner is beyond the left edge, and how far the buttons' upper right corner, with some air,
	// reaches past it.
	Point corner = map_->node.toNode(sign->toWorld({0, 0})), way{std::max(0.0, -corner.x), 0},
		  under = map_->node.toNode(buttons->toWorld({size.width, size.height})) + Point{air, air} - corner;
	// Both must be positive for an overlap. With the corner at (-30, 50) and the buttons ending at
	// (100, 80), under is (142, 42), so way becomes (30, 42).
	if (under.x > 0 && under.y > 0) // out from under the screen's buttons, the shorter way
		(under.x < under.y ? way.x : way.y) = std::min(under.x, under.y);
	// The distance was measured on the screen, so it is divided by the zoom: at 0.5, a way of (30,
	// 42) shifts the target by (60, 84) on the map. Aiming lower and further left moves the sign
	// up and right.
	map_->scrollToPosition(middle - way * (1 / map_->getContainerScale()), false);
}

void ChapterMapContainer::updateChapterItem()
{
	int waiting = ctrl<ChapterLocalCtrl>().getNewUnlockChapterID(world_); // shown when it is revealed
	for (auto &[id, item] : chapterItems_) {
		// This shows signs but doesn't hide any. A newly opened chapter is left out here, and
		// playUnlock brings its sign in.
		if (id != waiting &&
			(ctrl<ChapterBattleCtrl>().isOpenChapter(id) || id == ctrl<ChapterBattleCtrl>().getFirstCurChapter(world_)))
			item->node.setVisible(true);
		item->updateStatus();
		item->updateFirstReward();
	}
}

void ChapterMapContainer::updateShades()
{
	// Only a land whose sign is hidden keeps its dusk, so run this after updateChapterItem.
	int waiting = waitingChapter();
	for (auto &[id, item] : chapterItems_)
		if (item->node.isVisible())
			map_->removeShadeNode(id);
		else if (Ref<Node> shade = map_->getShadeNode(id))
			if (auto opens = shade->find<Label>("labOpens")) {
				// Of the dark lands, just the very next one says when it opens.
				opens->setVisible(id == waiting);
				setLocalString(opens, UnlockLogic::getUnlockDesc(mainChapterRead::getCfg(id)["unlock"]));
			}
	if (!ctrl<ChapterLocalCtrl>().getNewUnlockChapterID(world_)) // else it is revealed first
		map_->showBright(ctrl<ChapterBattleCtrl>().getFirstCurChapter(world_));
}

void ChapterMapContainer::showChapters(bool shows, bool isAnimation)
{
	child("btnLand")->setVisible(shows);
	chapterNode->setCascadeOpacityEnabledEx(true);
	chapterNode->stopAllActions();
	// Sets where the fade starts, or the final value without one: showing with animation starts at
	// 0, hiding with animation at 255; without animation it is 255 for shown and 0 for hidden.
	chapterNode->setOpacity(!isAnimation == shows ? 255 : 0);
	if (isAnimation)
		chapterNode->run(fadeTo(worldFadeSeconds, shows ? 255 : 0));
	// Touches follow at once and don't wait for the fade, so a sign that is fading out can't be
	// tapped.
	for (auto &[id, item] : chapterItems_)
		item->setTouchEnabled(shows);
}

void ChapterMapContainer::updateChapterStatus(int chapterID)
{
	if (auto item = chapterItems_.find(chapterID); item != chapterItems_.end())
		item->second->updateStatus();
}

void ChapterMapContainer::updateChapterItems()
{
	for (auto &[id, item] : chapterItems_)
		item->updateStatus();
}

void ChapterMapContainer::onChpaterSync(int chapterID, bool isSeen)
{
	if (state_ != ChapterState::STATE_INCHAPTER)
		return;
	// The signs and shades are refreshed even when the map then stays where it is.
	updateChapterItem();
	updateShades();
	int current = ctrl<ChapterBattleCtrl>().getFirstCurChapter(world_);
	if (chapterID == current || isSeen) // the map doesn't move under the player's finger
		return;
	curChapterID_ = current;
	map_->scrollToChapter(current, false);
}

// --- going in

void ChapterMapContainer::onChapterButtonClicked(int chapterID)
{
	// Drops taps that come while a chapter is shown or being entered, after the screen has closed,
	// or while the chat is up.
	if (state_ != ChapterState::STATE_INCHAPTER || screen_->isClosed() || gUIMgr->getByName("ChatView"))
		return;
	curChapterID_ = chapterID;
	screen_->updateChapterName();
	decide(chapterID, true);
}

// The way in for other code: like a tap on the sign, but without the checks for a closed screen or
// the chat. Outside the whole map the call is dropped.
void ChapterMapContainer::setTargetChapterID(int chapterID, bool isAnimation)
{
	if (state_ != ChapterState::STATE_INCHAPTER)
		return;
	curChapterID_ = chapterID;
	decide(chapterID, isAnimation);
}

// An open chapter is entered, one that can be opened is unlocked first, with its plot if there is
// one to play, and any other shows its plot box. Callers set curChapterID_ beforehand.
void ChapterMapContainer::decide(int chapterID, bool isAnimation)
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	if (campaign.isOpenChapter(chapterID)) {
		onShowSection(chapterID, isAnimation);
	} else if (campaign.canOpenChapter(chapterID)) {
		ctrl<ChapterLocalCtrl>().clearNewUnlockChapterID(world_);
		// Set before the plot starts, so that no second tap can begin another unlock until the
		// request is answered.
		state_ = ChapterState::STATE_TRANSIT;
		Value plot = plotRead::gender_getPlotID(mainChapterRead::getPlotOpenID(chapterID));
		if (gGameGuide->checkCanPlayPlot(plot))
			gGameGuide->startPlot(*this, plot,
								  [=, this](const Value &) { requestUnlockAndEnterSection(chapterID, isAnimation); });
		else
			requestUnlockAndEnterSection(chapterID, isAnimation);
	} else {
		soundAux->playClickError();
		gUIMgr->showBox<ChapterPlotView>({chapterID});
	}
}

void ChapterMapContainer::requestUnlockAndEnterSection(int chapterID, bool isAnimation)
{
	auto answered = [=, this](bool success) {
		// The answer counts only if the container is still waiting for it; onInit, for one, may
		// have put the state back meanwhile.
		if (state_ != ChapterState::STATE_TRANSIT)
			return;
		// Set on failure too, otherwise the signs would stay dead after a refused request.
		state_ = ChapterState::STATE_INCHAPTER;
		if (success && screen_->getCurMapType() == world_) // the player may have turned to the other world meanwhile
			onShowSection(chapterID, isAnimation);
	};
	ctrl<ChapterBattleCtrl>().reqUnlockChapter(chapterID, {*this, answered});
}

void ChapterMapContainer::onShowSection(int chapterID, bool isAnimation)
{
	state_ = ChapterState::STATE_INSECTION;
	screen_->onShowSection(chapterID, isAnimation);
	// The limits go up before the scroll, because a chapter's zoom starts from 1.1 and the whole
	// map's limit is 0.8.
	map_->setMaxScale(1.3);
	map_->setDragMaxScale(1.3);
	map_->scrollToChapter(chapterID, isAnimation, true);
	map_->setTouchEnabled(false);
	map_->showShades(false, isAnimation);
	showChapters(false, isAnimation);
	bossNode->setVisible(false);
	showSections(chapterID, isAnimation);
	// Stages are already updated by showSections, but the tip depends on where they end up on the
	// screen, so it is asked for again after the glide. The player may have gone back by then,
	// hence the check.
	if (isAnimation)
		node.after(mapGlideSeconds, [this] {
			if (state_ == ChapterState::STATE_INSECTION)
				updateSign();
		});
	// Emptied before the call, so it runs for one entry and may set its successor.
	if (auto callback = std::exchange(entered_, {}))
		callback(chapterID);
}

void ChapterMapContainer::onBackButtonClicked()
{
	// Signs fade in for 0.35 seconds while they can't be used yet; the whole map's state and its
	// touches come back together afterwards.
	state_ = ChapterState::STATE_TRANSIT;
	map_->scrollToChapter(curChapterID_, true);
	map_->setMaxScale(ChapterMap::MAP_MAX_SCALE);
	map_->setDragMaxScale(ChapterMap::MAP_MAX_DRAGSCALE);
	map_->showShades(true, true);
	showChapters(true, true);
	bossNode->setVisible(true);
	hideSections();
	updateChapterItem();
	updateShades();
	node.after(worldFadeSeconds, [this] {
		// Something else may have set the state during the fade, and that then stands.
		if (state_ != ChapterState::STATE_TRANSIT)
			return;
		state_ = ChapterState::STATE_INCHAPTER;
		map_->setTouchEnabled(true);
	});
}

// --- a chapter's stages

// The dots from a stage to the next one. They are used again for every chapter.
NodeList ChapterMapContainer::showLine(int chapterID, int index, size_t &used)
{
	NodeList dots;
	for (Point place : map_->places().getSectionBGPointProperty(chapterID, index)) {
		// used counts the dots already taken for this chapter, across calls. If the first line
		// takes 8, the next begins at points_[8]; a new sprite is made only when the pool has run
		// out.
		if (used == points_.size()) {
			points_.push_back(make<Sprite>("icon_pathdot"));
			bgPointNode->addChild(points_.back());
		}
		auto &dot = points_[used++];
		dot->setVisible(true);
		dot->setPosition(place);
		dots.push_back(dot);
	}
	return dots;
}

void ChapterMapContainer::showSections(int chapterID, bool isAnimation)
{
	// Stages and dots are shared between chapters, so those of the last one are cleared away
	// before any are taken again.
	hideSections();
	size_t used = 0, place = 0;
	NodeList line;
	for (int sectionID : mainChapterRead::getSectionPrg(chapterID)) {
		auto position = map_->places().getSectionPropery(chapterID, int(++place));
		if (!position)
			continue;
		if (sectionItems_.size() < place) {
			Ref<Node> marker = loadLayout("nodeSectionItem");
			marker->setAnchorPoint({0.5, 0.5});
			sectionNode->addChild(marker);
			sectionItems_.push_back(marker->as<SectionItem>());
		}
		SectionItem &item = *sectionItems_[place - 1];
		item.node.setVisible(true);
		item.node.setName("nodeSectionItem" + std::to_string(sectionID));
		item.node.setPosition(*position);
		item.setInfo(chapterID, sectionID, [this, sectionID] { onSectionButtonClicked(sectionID); });
		// The stage gets the dots that lead to it from the one before; then line is filled with
		// those that lead on. The first stage shown therefore has none.
		item.setNodeLine(line);
		line = showLine(chapterID, int(place), used);
	}
	updateSections();
	sectionNode->setCascadeOpacityEnabledEx(true);
	sectionNode->stopAllActions();
	// Until this reaches 255, onSectionButtonClicked ignores taps.
	sectionNode->setOpacity(isAnimation ? 0 : 255);
	if (isAnimation)
		sectionNode->run(fadeTo(worldFadeSeconds, 255));
}

void ChapterMapContainer::updateSections()
{
	// The status is asked for curChapterID_, so that has to be the chapter whose stages are shown.
	for (SectionItem *item : getSectionItems())
		item->updateStatus(ctrl<ChapterBattleCtrl>().getSectionStatus(curChapterID_, item->sectionID()));
	updateSign();
}

// The next stage that opens one of the line game's tells so, where the screen has room: ask again when the map has come to rest.
void ChapterMapContainer::updateSign()
{
	bool isTipShown = false;
	for (SectionItem *item : getSectionItems()) {
		int status = ctrl<ChapterBattleCtrl>().getSectionStatus(curChapterID_, item->sectionID());
		// At most one stage has the tip: the first that isn't complete and has something to
		// unlock. The others are told to stop, which also clears a tip from an earlier call.
		bool mayTell = !isTipShown && status < ChapterBattleCtrl::SectionStatus::BATTLE_COMPLETE;
		if (auto opens = mayTell ? ctrl<MiniGameDogCtrl>().getSectionUnlockInfo(item->sectionID()) : std::nullopt) {
			item->showBeeTipNode(*opens);
			isTipShown = true;
		} else {
			item->stopBeeTip();
		}
	}
}

void ChapterMapContainer::hideSections()
{
	for (SectionItem *item : sectionItems_) {
		// Items stay in the pool while hidden, so their animations are stopped here rather than
		// with the node's end.
		item->stopAnimation();
		item->node.setVisible(false);
	}
	for (auto &dot : points_)
		dot->setVisible(false);
}

std::vector<SectionItem *> ChapterMapContainer::getSectionItems() const
{
	std::vector<SectionItem *> shown;
	// Hidden items may still hold the stage of another chapter; visibility tells which ones are in
	// use.
	for (SectionItem *item : sectionItems_)
		if (item->node.isVisible())
			shown.push_back(item);
	return shown;
}

bool ChapterMapContainer::enabledClickForSectionItem() const
{
	auto shown = getSectionItems();
	// One running unlock animation blocks the taps on all stages; with none shown the answer is
	// true.
	return std::none_of(shown.begin(), shown.end(), [](SectionItem *item) { return item->isPlayingUnlockAnimation(); });
}

void ChapterMapContainer::showSectionBattle(int sectionID)
{
	using Status = ChapterBattleCtrl::SectionStatus;
	auto shown = getSectionItems();
	auto next = std::find_if(shown.begin(), shown.end(), [&](SectionItem *item) { return item->sectionID() == sectionID; });
	// A stage that isn't on show changes nothing.
	if (next == shown.end())
		return;
	for (auto item = shown.begin(); item != shown.end(); ++item) {
		// Shows the path as if the player stood at this stage, without regard to real progress.
		// For stages 11 to 14 and a call with 13, 11 and 12 are complete, 13 is under way and 14
		// not begun; 13 and 14 get a reward number of 0.
		if (item >= next)
			(*item)->setGuideFirstRewardNum(0);
		(*item)->updateStatus(item < next    ? Status::BATTLE_COMPLETE
							  : item == next ? Status::BATTLE_ING
											 : Status::BATTLE_NONE,
							  true);
	}
}

void ChapterMapContainer::showSectionWarning(int sectionID)
{
	for (SectionItem *item : getSectionItems())
		if (item->sectionID() == sectionID)
			item->showWarningNode();
}

void ChapterMapContainer::onSectionButtonClicked(int sectionID)
{
	bool isAppearing = sectionNode->getOpacity() < 255; // the second tap of a double-click was meant for the chapter
	if (isAppearing || !enabledClickForSectionItem())
		return;
	if (!ChapterTool::defaultCheckBattleSection(ChapterTool::mainChapterData(sectionID))) {
		soundAux->playClickError();
		return;
	}
	soundAux->playName("sound_common_button");
	ctrl<ChapterBattleCtrl>().showSectionInfoView(sectionID);
}

// --- a chapter that has newly come open

Tab ChapterMapContainer::tabUnlockChapter(int chapterID)
{
	return flow(this, &ChapterMapContainer::playUnlock, chapterID);
}

Flow<> ChapterMapContainer::playUnlock(Context &c, int chapterID)
{
	auto marker = chapterItems_.find(chapterID);
	// A chapter without a sign on this map ends the flow before anything has moved.
	if (marker == chapterItems_.end())
		co_return;
	// The shade may be gone or may never have been made, so one is created for the show. It stays
	// empty if the land has no shade entry, and the steps below allow for that.
	Ref<Node> sign(&marker->second->node), shade = map_->createShadeNode(chapterID);
	sign->setVisible(false);
	// Also forgets which land was lit. If it were this one, the call near the end would find
	// nothing to do and the light wouldn't fade in.
	map_->showBright(0);
	// The normal end relies on this as well: it is what sets the scroll speed back from 9.
	AtEnd whole{[view = Ref<Node>(&map_->node)] { // also when another screen comes in between
		if (!view)
			return;
		view->stopAllActions();
		view->setScale(1);
		view->as<ChapterMap>()->setScrollSpeed(ChapterMap::SCROLL_SPEED);
	}};
	map_->node.run(scaleTo(worldFadeSeconds, 0.9)); // the map draws back, glides to the land and comes close again
	co_await c.call("back", g_t::delay(worldFadeSeconds));
	curChapterID_ = chapterID;
	// Shared, because the map keeps the callback and may call it after this flow has been cut
	// short.
	auto isThere = std::make_shared<bool>(false);
	// Has to be set before the scroll starts, or the arrival could be missed.
	map_->setScrollChapterCompletedCallback([isThere] { *isThere = true; });
	map_->setScrollSpeed(9);
	map_->scrollToChapter(chapterID, true);
	Tab onTheWay = g_t::tabWhile([isThere] { return !*isThere; }, g_t::delay(0));
	// Goes on at arrival, or after ten seconds at the latest, so that a glide which doesn't finish
	// can't hold up the rest.
	co_await c.call("scroll", g_t::select(onTheWay, g_t::delay(10)));
	map_->node.run(scaleTo(0.5, 1));
	co_await c.call("close", g_t::delay(0.5));
	if (Ref<Node> lock = shade ? shade->find("iconLock") : Ref<Node>()) {
		lock->setVisible(false);
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "lock_battlechapter_burst", .addToObj = shade->find("nodeLock"), .isAutoRemove = true});
		soundAux->playName("sound_battle_section_pass02");
	}
	co_await c.call("burst", g_t::delay(0.4));
	sign->setVisible(true);
	sign->setOpacity(0);
	sign->run(fadeTo(0.7, 255));
	if (shade)
		shade->run(fadeTo(0.8, 0));
	map_->showBright(chapterID);
	// As long as the longest of the three fades: the sign takes 0.7 seconds, shade and light 0.8.
	co_await c.call("fade", g_t::delay(0.8));
	// The sign is visible by now, so updateShades takes away the shade that has faded out.
	updateChapterItem();
	updateShades();
}

} // namespace game
