/*
 * Holds the cards of people who can be visited, the wheel they turn on and the large figure of one
 * of them. VisitRoleWheel takes its card and callback in init(), then the records in
 * showRecords(), and reports the choice through chosen_. Its selectIndex_ counts from 1 and is the
 * one source for the marks on the cards: a click on a card only hands its index to the wheel.
 * Partners take picture, name and frame from their own data, others from the record's row.
 */
#include "app/game/visits/VisitBuildItem.h"

#include "app/common/UnlockLogic.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/UIUtil.h"
#include "app/constdef/VisitDef.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/visits/VisitConfig.h"
#include "app/game/visits/visitLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "server/PlayerEnum.h"

namespace game {

using VisitDef::CharacterType;

bool VisitBuildItem::Record::isUnlock() const
{
	// A record without a condition counts as closed, not as open to everybody.
	return unlock && UnlockLogic::isUnlock(unlock);
}

int VisitBuildItem::avatarOf(const Record &record)
{
	if (record.partnerID)
		return ctrl<BeautyCtrl>().getBeautyAvatarCfg(record.partnerID)["avatarID"].toInt();
	// The list's first picture is the usual one. The second is for players whose orientation is
	// MALE, and is used only where the row has one: with pictures 7 and 9 such a player sees 9,
	// with 7 alone he sees 7.
	Value looks = record.row["roleImgeID"];
	bool likesMen = ctrl<PlayerBaseCtr>().getSexualOrientation() == SexEnum::MALE;
	return (likesMen && looks.at(2) ? looks.at(2) : looks.at(1)).toInt();
}

Value VisitBuildItem::nameOf(const Record &record)
{
	return record.partnerID ? visits::partnerName(record.partnerID) : i18nt(record.row["nameID"]);
}

VisitBuildItem::VisitBuildItem(Node &card) : View(card)
{
	Ref<Button> button = child<Button>("btnSelect");
	button->passDrags();
	button->setActionTarget(Ref<Node>(&card));
	button->enableClickAction(true, 0.97);
	// The button's own sound is off because the callback plays one.
	button->enableClickSound(false);
	button->setClickCallback([this] {
		soundAux->playClick();
		// Index and handle are read when the click comes, so init() can give the card another
		// record without setting the callback again.
		if (handle_)
			handle_(index_);
	});
}

void VisitBuildItem::init(const Record &record, int index)
{
	record_ = record;
	index_ = index;
	bool isPartner = record.characterType == CharacterType::PARTNER, isOpen = record.isUnlock();
	// Each part is switched both ways, so nothing remains of a record the card showed before.
	for (const char *part : {"nodePartner", "iconCamp", "nodeStar"})
		child(part)->setVisible(isPartner);
	child("imgPrison")->setVisible(record.characterType == CharacterType::PRISONER);
	child("nodeLock")->setVisible(!isOpen);
	if (!isOpen)
		setLocalString(child<Label>("labLock"), VisitConfig::getLockStr(record.unlock));
	child("nodeColor")->setColor(isOpen ? Color{255, 255, 255} : Color{125, 125, 125});
	child("nodeColor")->setCascadeColorEnabledEx(true);
	UIUtil::labelAutoHeightByFontModel(*child<Label>("labName"), nameOf(record), {"05_CHANGGUI", "81_CHANGGUI"}, 125);

	visitRead::Offset offset = visitRead::getCharacterVisitOffset(record.id);
	Ref<Sprite> picture = child<Sprite>("imgAvatar");
	picture->setSpriteFrame(resourceRead::getAvatarPalace(avatarOf(record)), false);
	// A negative width mirrors the picture: a flipped one with scale 0.8 gets -0.8 by 0.8.
	picture->setScale(offset.isFlipped ? -offset.scale : offset.scale, offset.scale);
	if (isPartner)
		return showPartner(record);
	// Those who aren't partners have no faction, so they get the grey frame. showPartner() sets
	// the same two sprites, which keeps a reused card right either way.
	child<Sprite>("bgColor")->setSpriteFrame("frame__Harem_Illustrated_gray.png", false);
	child<Sprite>("frame")->setSpriteFrame("frame__Harem_Illustrated_gray_02.png", false);
}

void VisitBuildItem::showPartner(const Record &record)
{
	int faction = beautyRead::getBeautyFaction(record.partnerID);
	child<Sprite>("bgColor")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
	child<Sprite>("frame")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
	child<Sprite>("iconCamp")->setSpriteFrame(gemRead::get_iconCamp(faction), false);
	child("nodeStar")
		->as<heroQualityItem>()
		->init({.rarity = beautyRead::getBeautyRarity(record.partnerID), .forceDoLayout = true});
	visits::Affection affection = visits::affectionOf(record.partnerID);
	// Narrows what init() has set for all partners: a closed one doesn't show these details. It
	// must therefore run after that loop.
	child("nodePartner")->setVisible(record.isUnlock());
	child("iconHeart")->setVisible(affection.isGet);
	child<Label>("labLevel")->setString(affection.isGet ? std::to_string(affection.level) : "");
	// No further need means the highest level, which the last argument passes on.
	visits::showProgress(*this, "progressMate", "labMate", affection.value, affection.need, !affection.need);
}

// --- the wheel

void VisitRoleWheel::init(const Ref<Node> &card, double margin, Chosen chosen)
{
	card_ = card;
	card_->setVisible(false);
	margin_ = margin;
	chosen_ = std::move(chosen);
}

void VisitRoleWheel::showRecords(std::vector<VisitBuildItem::Record> records)
{
	// Kept by the wheel, since choose() checks its range against them and hands one of them to
	// chosen_.
	records_ = std::move(records);
	auto list = node.as<commonScrollView>();
	auto cells = cellsOf<VisitBuildItem>(card_, records_, [this](VisitBuildItem &card, auto &, int) {
		// Cards learn the choice as they are set up; choose() tells those that exist when it
		// changes.
		card.updateChooseIndex(selectIndex_);
		card.setHandle([this](int index) { // who is chosen already only comes to the middle
			index == selectIndex_ ? node.as<commonScrollView>()->scrollToWheelIndex(index, true) : choose(index);
		});
	});
	list->init(
		std::move(cells),
		{.nodeDirection = gScrollViewNodeDirection::left, .paddingLeft = margin_, .paddingRight = margin_, .aniTime = 0.34});
	// Comes after the list has its cells, as it scrolls to one. The former place is chosen again,
	// even if somebody else stands there now; if the new list is too short for it, nothing is
	// chosen or reported.
	choose(selectIndex_);
}

void VisitRoleWheel::choose(int index)
{
	// Valid places are 1 to the number of records, so an empty list ignores every choice.
	if (index < 1 || index > int(records_.size()))
		return;
	selectIndex_ = index;
	auto list = node.as<commonScrollView>();
	list->scrollToWheelIndex(index, true);
	for (const Ref<Node> &card : list->getAllNodes())
		card->as<VisitBuildItem>()->updateChooseIndex(index);
	// Reported last, when index, scrolling and marks already agree with the new choice.
	chosen_(records_[size_t(index) - 1]);
}

void VisitRoleWheel::chooseCharacter(int64_t characterID)
{
	auto found = std::ranges::find(records_, characterID, &VisitBuildItem::Record::id);
	// The third record lies 2 after begin, hence choose(3). An ID of 0 means nobody, and an
	// unknown one leaves the choice as it is.
	if (characterID && found != records_.end())
		choose(int(found - records_.begin()) + 1);
}

std::vector<Ref<Node>> VisitRoleWheel::cards() const
{
	return node.as<commonScrollView>()->getChildrenByUse();
}

VisitFigure::VisitFigure(Node &place) : View(place)
{
	figure_->setIsFadeInShowAvatar(true, 0.2);
	place.addChild(figure_->getNode());
}

void VisitFigure::show(int avatarID)
{
	// The same avatar isn't built again, but its position is set each time.
	if (avatarID != figure_->getAvatarID())
		gameUnitViewsUtils::updateAvatarPalaceView(*figure_, avatarID);
	// The third and fourth entries are the figure's x and y.
	Value offset = resourceRead::getAvatarConfig(avatarID)["visitOffset"];
	figure_->getNode()->setPosition(offset.at(3).toReal(), offset.at(4).toReal());
}

} // namespace game
