/*
 * Fills the boxes that tell about a stage. showStage and showStageRewards serve boxes of different
 * kinds and find their nodes by name, so a layout has to have those names. SectionPostView builds
 * on the first of them: its onInit sets the ids, fills what is common to outposts and then asks
 * the derived class for the holder, if the outpost isn't taken yet.
 */
#include "app/game/commonView/stages/stageBox.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/stages/MapMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

void showStage(touchPanel &box, int sectionID)
{
	int chapterID = mainSectionRead::getChapter(sectionID), number = mainSectionRead::getNumber(sectionID);
	setLocalString(box.child<Label>("txtTitle"), i18nt(mainSectionRead::getName(sectionID)));
	// Chapter number 3 and stage number 5 are written as "3 - 5", followed by the chapter's name
	// as the text 130081 arranges it.
	setLocalString(
		box.child<Label>("lblSectionName"),
		i18nt(130081, {{"num", std::to_string(mainChapterRead::getChapterNumber(chapterID)) + " - " + std::to_string(number)},
					   {"chapterName", i18nt(mainChapterRead::getChapterName(chapterID))}}));
	MapMgr places(mainChapterRead::getChapterWorld(chapterID));
	// The number counts from 1 within the chapter, as MapMgr wants it. If the tables know no place
	// for the stage, nodeImage keeps the picture it has.
	if (auto at = places.getSectionPropery(chapterID, number))
		box.child<Sprite>("nodeImage")->setSpriteFrame(places.getViewOf(*at), false);

	Value plot = plotRead::gender_getPlotID(mainSectionRead::getBattleBeforePlot(sectionID));
	box.child("btnPlot")->setVisible(bool(plot));
	// The box closes before the story begins, and the story's end opens the stage's view by its
	// id. The box is held by reference, which holds because the callback belongs to a button
	// inside it.
	box.child<Button>("btnPlot")->setClickCallback([&box, plot, sectionID] {
		box.closePanel();
		auto &campaign = ctrl<ChapterBattleCtrl>();
		gGameGuide->startPlot(campaign, plot,
							  [&campaign, sectionID](const Value &) { campaign.showSectionInfoView(sectionID, true); });
	});
	// An empty limit means that the stage bars nobody, and the button is hidden.
	Value limit = mainSectionRead::getLimitText(sectionID);
	box.child("btnLimit")->setVisible(bool(limit));
	box.child<Button>("btnLimit")->setClickCallback([limit] { ZadaDShowMsgTip(i18nt(limit)); });
}

// The list is taken by value because the marks are removed from it on the way; the caller's own
// things keep theirs.
void showStageRewards(Node &row, std::vector<ItemInfo> things)
{
	// The mark is the index: 2 gives subscript_battlechapter_03.png. Place 0 stays empty, since a
	// thing without a mark has no badge.
	constexpr const char *badges[] = {"", "subscript_battlechapter_05.png", "subscript_battlechapter_03.png",
									  "subscript_battlechapter_04.png"};
	row.removeAllChildren();
	for (ItemInfo &thing : things) {
		// The mark is taken out of extra before init sees the thing, so the item's view doesn't
		// meet a value that is meant for the badge. A negative mark becomes a huge size_t and
		// fails the check of the range below.
		auto mark = static_cast<size_t>(std::exchange(thing.extra, {}).toInt());
		Ref<Node> cell = loadLayout("sectionReward");
		cell->find("cell")->as<CommonItemView>()->init(thing);
		if (Ref<Node> level = cell->find("lblHeroLv")) // a newcomer's is always the first
			level->setVisible(false);
		auto flag = cell->find<Sprite>("iconFlag");
		flag->setVisible(mark > 0 && mark < std::size(badges));
		// Visible here means that the mark is from 1 to 3, so badges isn't read beyond its end.
		if (flag->isVisible())
			flag->setSpriteFrame(badges[mark], false);
		row.addChild(cell);
	}
}

// challenge() is pure here, and is reached only by a tap, when the derived object is complete. For
// the same reason showHolder() is called from onInit and not from this constructor.
SectionPostView::SectionPostView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	child<Button>("btnChallenge")->setClickCallback([this] { challenge(); }, "sound_common_confirmed");
}

void SectionPostView::onInit(const Args &args)
{
	sectionID_ = args.sectionID;
	chapterID_ = mainSectionRead::getChapter(sectionID_);
	showStage(*this, sectionID_);
	// One answer decides the whole box: enemy and challenge for an outpost still to be won, the
	// player's side for one that is taken.
	bool isTaken = ctrl<ChapterBattleCtrl>().isFinishSection(chapterID_, sectionID_);
	child("nodeEnemy")->setVisible(!isTaken);
	child("nodeOwn")->setVisible(isTaken);
	child("btnChallenge")->setVisible(!isTaken);
	Value bonus = mainSectionRead::getPvpPostCfg(sectionID_);
	// Both bonuses use the same text, 842009, so another one needs just a further pair of label
	// and column.
	for (auto [label, column] : {std::pair("labTaxAdd", "taxAdd"), {"labHarvestAdd", "harvestAdd"}})
		setLocalString(child<Label>(label), i18nt(842009, {{"num", bonus[column].toInt()}}));
	UIUtil::updateMyHeadNode(*child("nodePlayerHead"));
	setLocalString(child<Label>("labOwnLv"), i18nt(332003, {{"lv", ctrl<PlayerBaseCtr>().getLevel()}}));
	resItemFactory::createItemsWithParam(
		{.resCfgs = mainSectionRead::getFirstRewardShow(sectionID_), .parent = child("layoutReward"), .scale = 0.8});
	// Comes last, so the derived class finds both ids set and can still change what was filled
	// above.
	if (!isTaken)
		showHolder();
}

} // namespace game
