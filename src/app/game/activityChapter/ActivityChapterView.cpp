#include "app/game/activityChapter/ActivityChapterView.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/button/HintButton.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityChallengeRead.h"
#include "app/common/read/activityRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/activityDungeons/ActivityDungeonsView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChallengeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Screen<ActivityChapterView> activityChapterViewScreen{"ActivityChapterView"};

using ActivityDungeonsDef::itemType;

namespace {

constexpr double sectionScale = 1.3, fadeTime = 0.3;
constexpr int opensIn = 723133;

// An event on the map. What it shows depends on its kind: a dungeon's progress, a season that is new. It is grey while it is
// closed.
class MapCard : public View {
public:
	using View::View;
	void init(int type, const ActivityCard &card, std::function<void()> clicked)
	{
		type_ = type, card_ = card;
		auto button = child<Button>("btnChapter");
		button->passDrags();
		button->enableClickAction(true, 0.96);
		button->setActionTarget(Ref<Node>(&node));
		button->setClickCallback(std::move(clicked));
		playNewMark(*this);
		bool isChallenge = type == itemType::Challenge, isOpen = card.stageCurrent == gActivityChapterStage::OPEN;
		Value row =
			isChallenge ? activityChallengeRead::getChapterCfg(card.chapterID) : activityChapterRead::getCfg(card.chapterID);
		setLocalString(child<Label>("txtName"),
					   type == itemType::Normal ? activityChapterRead::getTitle(card.chapterID) : i18nt(row["name"]));
		setLocalString(child<Label>("labActivities"), isChallenge                ? i18nt(row["desc"])
													  : type == itemType::Season ? i18nt(781080)
																				 : Value(""));
		child<Sprite>("bgChapter")
			->setSpriteFrame(resourceRead::getIcon(row[isChallenge ? "entranceTheme" : "background"].toWhole()), false);
		child<Sprite>("iconItem")->setSpriteFrame(resourceRead::getIcon(row[isChallenge ? "element" : "icon"].toWhole()), false);
		child("bgChapter")->setGray(!isOpen);
		showLook(row);
		int64_t border = isChallenge ? row["border"].toWhole() : 0;
		child("nodeFrame")->setVisible(border > 0);
		child("nodeFrame")->setGray(!isOpen);
		if (border > 0)
			child<Sprite>("nodeFrame")->setSpriteFrame(resourceRead::getIcon(border), false);
		child("nodeComplete")->setVisible(isOpen && isComplete());
		auto &events = ctrl<ActivityChapterCtrl>();
		child("nodeGround")
			->setVisible(type == itemType::Season && events.getIsActivityUnCheck(card.activityID) && row["newGround"].isText());
		if (type == itemType::Normal)
			HintButton::extend(button, gHintType::ACTIVITY_CHAPTER).setHintConditionParam(card.chapterID);
		child("iconTime")->setVisible(isOpen); // else there are words in its place
		child("txtTime")->as<LiveText>()->show([isChallenge, isOpen, card] {
			return isChallenge ? eventTimeText(card.stageCurrent, card.endTime, opensIn)
				   : isOpen    ? timeLeftText(card.endTime)
							   : i18nt(opensIn, {{"time", timeLeftText(card.endTime)}});
		});
	}

private:
	// What the event's row says of its card; else it looks as in the layout.
	void showLook(const Value &row)
	{
		if (Value font = row["script"])
			child<Label>("txtName")->setFontModelName(font.toText());
		child("frameItem")->setVisible(row["rarity"].isText());
		for (auto [place, picture] : {std::pair("frameItem", row["rarity"].toText()),
									  {"bgNewGround", row["newGround"].toText()},
									  {"bgTime", resourceRead::getIcon(row["timeGround"].toWhole())}})
			if (!picture.empty())
				child<Sprite>(place)->setSpriteFrame(picture, false);
	}
	bool isComplete() const
	{
		return type_ == itemType::Normal
				   ? card_.sectionIndex >= card_.sectionCount
				   : type_ == itemType::Season && ctrl<ActivityChapterCtrl>().isFinishActivityChapters(card_.activityID);
	}
	int type_ = 0;
	ActivityCard card_;
};

} // namespace

ActivityChapterView::ActivityChapterView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(100076));
	setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::PVP_STA, ResourceIDEnum::BOSS_STA, ResourceIDEnum::CRYSTAL});
	sections_->hide();
	sections_->setCloseCallback([this] { showCards(); });
	map_->setMap(child("content"), {40, 40});
	map_->setMinScale(0.9);
	map_->setMaxScale(1.4);
	map_->setDragMinScale(1);
	map_->setDragMaxScale(1.3);
	map_->setTouchEnabled(true);
}

void ActivityChapterView::onMessageListener()
{
	listen("MESSAGE_ACTIVITY_CHAPTER_SYNC", [this] {
		if (sections_->isShow())
			sections_->onActivityChapterSync();
		refreshItems();
	});
	listen("MESSAGE_ACTIVITY_CHAPTER_INIT", [this] {
		if (sections_->isShow())
			sections_->reloadAndRefreshList();
		refreshItems();
	});
	listen("MESSAGE_ACTIVITY_CHALLENGE_SYNC", [this] { refreshItems(); });
	listen("MESSAGE_PVE_STAMTAIN_SYNC", [this] {
		if (sections_->isShow())
			sections_->refreshStamina();
	});
}

void ActivityChapterView::onInit(const Args &)
{
	refreshItems();
	if (cards_.empty())
		return;
	auto isLefter = [](auto &a, auto &b) { return a.second->getPositionX() < b.second->getPositionX(); };
	auto [left, right] = std::minmax_element(cards_.begin(), cards_.end(), isLefter);
	double middle = (left->second->getPositionX() + right->second->getPositionX()) / 2; // all columns, if there is room
	map_->scrollTo({middle, cards_.begin()->second->getPositionY()}, 1, false);
}

void ActivityChapterView::onRestore()
{
	if (sections_->isShow())
		sections_->reloadAndRefreshList();
	refreshItems();
}

void ActivityChapterView::onExitPanel()
{
	ctrl<ActivityChapterCtrl>().resetIsActivityUnCheckList();
}

void ActivityChapterView::onNavigateBack()
{
	if (sections_->isShow())
		return closeSection();
	closePanel();
	ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::CASTLE); // the map lies before the city, whoever has opened it
}

// --- cards

void ActivityChapterView::refreshItems()
{
	for (auto &[chapterID, card] : std::exchange(cards_, {}))
		card->removeFromParent();
	for (const ActivityCard &card : ctrl<ActivityChallengeCtrl>().getActivityList())
		addCard(itemType::Challenge, card);
	for (const ActivityCard &card : ctrl<ActivityChapterCtrl>().getActivitySeasonList())
		if (card.stageCurrent >= gActivityChapterStage::OPEN)
			addCard(itemType::Season, card);
	for (const ActivityCard &card : ctrl<ActivityChapterCtrl>().getActivityChapterList())
		addCard(itemType::Normal, card);
}

// A kind without a seat on the map is left out, and told.
void ActivityChapterView::addCard(int cardType, const ActivityCard &card)
{
	bool isChallenge = cardType == itemType::Challenge;
	int kind = isChallenge ? activityChallengeRead::getChapterCfg(card.chapterID)["type"].toInt()
						   : activityChapterRead::getType(card.chapterID);
	int place = activitySeatRead::getSeat(kind);
	Ref<Node> layer = child("nodeChapter"), seat = layer->childByName("buttonChapter0" + std::to_string(place));
	if (!seat) {
		engine::reportOnce("seat of event " + std::to_string(kind),
						   "no seat on the map for events of kind " + std::to_string(kind));
		return;
	}
	Ref<Node> made = child("nodeItem")->clone();
	int before = 0; // several at a seat stand below one another
	for (auto &[chapterID, other] : cards_)
		before += other->getTag() == place;
	made->setVisible(true);
	made->setTag(place);
	made->setPosition(seat->getPosition() + Point{0, before * -230.0});
	layer->addChild(made);
	layer->setCascadeOpacityEnabledEx(true); // unseen while a dungeon's stages are open
	made->as<MapCard>()->init(cardType, card, [this, cardType, card] { tapped(cardType, card); });
	cards_[card.chapterID] = made;
}

void ActivityChapterView::tapped(int cardType, const ActivityCard &card)
{
	if (chapterID_)
		return;
	if (cardType == itemType::Challenge)
		return ctrl<ActivityChallengeCtrl>().enter(card, *this);
	if (cardType == itemType::Season)
		scrollToCard(card.chapterID, 1, true);
	auto &events = ctrl<ActivityChapterCtrl>();
	Activity event = events.getActivity(card.activityID);
	if (!event)
		return;
	if (!events.isOpen(event)) {
		ZadaDShowMsgTip(i18nt(event.isEnd() ? 450010 : 781016));
		return;
	}
	events.setIsActivityUnCheck(event.id, false);
	cards_[card.chapterID]->find("nodeGround")->setVisible(false); // he has seen what is new
	showSection(card.chapterID, true);
}

// --- a dungeon's stages

void ActivityChapterView::showSection(int chapterID, bool isAnimation)
{
	Activity event = ctrl<ActivityChapterCtrl>().getActivityChapterByID(chapterID);
	if (!event)
		return;
	if (ActivityChapterCtrl::isSeason(event.activityType))
		return ActivityDungeonsView::showSection(chapterID);
	if (!cards_.contains(chapterID))
		return;
	chapterID_ = chapterID;
	cardPlace_ = cards_[chapterID]->getPosition();
	Ref<Node> layer = child("nodeChapter");
	layer->setCascadeOpacityEnabledEx(true);
	layer->stopAllActions();
	layer->run(fadeTo(isAnimation ? fadeTime : 0, 0));
	auto open = [this, chapterID, isAnimation] {
		if (chapterID_ != chapterID)
			return;
		sections_->show(isAnimation);
		sections_->initData(chapterID);
	};
	map_->setTouchEnabled(false);
	scrollToCard(chapterID, sectionScale, isAnimation, isAnimation ? open : std::function<void()>());
	if (!isAnimation)
		open();
}

void ActivityChapterView::startChallenge(int chapterID, int sectionID)
{
	Activity event = ctrl<ActivityChapterCtrl>().getActivityChapterByID(chapterID);
	if (ActivityChapterCtrl::isSeason(event.activityType)) // its stages are a screen of their own
		ActivityDungeonsView::startChallenge(chapterID, sectionID);
	else if (sections_->isShow())
		sections_->startChallenge(chapterID, sectionID);
}

void ActivityChapterView::closeSection()
{
	sections_->hide();
	showCards();
}

void ActivityChapterView::showCards()
{
	chapterID_ = 0;
	Ref<Node> layer = child("nodeChapter");
	layer->stopAllActions();
	layer->run(fadeTo(fadeTime, 255));
	map_->setTouchEnabled(true);
	map_->scrollTo(cardPlace_, 1, true);
}

void ActivityChapterView::scrollToCard(int chapterID, double scale, bool isAnimation, std::function<void()> callback)
{
	if (auto card = cards_.find(chapterID); card != cards_.end())
		map_->scrollTo(card->second->getPosition(), scale, isAnimation, std::move(callback));
}

} // namespace game
