#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/introduceDef.h"
#include "app/game/battleChapterView/MapMgr.h"
#include "app/game/commonView/DescriptionView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/duel/RivalBar.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/DuelCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

// A stage of the campaign that a rival holds: who he is and what is left of him; once he has fallen, the player holds it.
class SectionDuelInfoView : public touchPanel {
public:
	struct Args {
		int sectionID = 0;
		static Args from(const Value &data) { return {data["sectionID"].toInt()}; }
	};
	explicit SectionDuelInfoView(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		child<Button>("btnChallenge")->setClickCallback([this] { startDuel(); }, "sound_common_confirmed");
		child<Button>("btnIntro")->setClickCallback([] { showDescription(introduceDef::SystemIntroduceType::SECTION_DUEL); });
	}
	void onInit(const Args &args)
	{
		sectionID_ = args.sectionID;
		chapterID_ = mainSectionRead::getChapter(sectionID_);
		int duelID = DuelRead::getSectionDuel(sectionID_)["duelID"].toInt();
		bool isTaken = ctrl<ChapterBattleCtrl>().isFinishSection(chapterID_, sectionID_);
		setLocalString(child<Label>("txtTitle"), i18nt(mainSectionRead::getName(sectionID_)));
		MapMgr places(mainChapterRead::getChapterWorld(chapterID_));
		if (auto at = places.getSectionPropery(chapterID_, mainSectionRead::getNumber(sectionID_)))
			child<Sprite>("nodeImage")->setSpriteFrame(places.getViewOf(*at), false);
		child("nodeEnemy")->setVisible(!isTaken);
		child("nodeOwn")->setVisible(isTaken);
		child("btnChallenge")->setVisible(!isTaken);
		UIUtil::updateMyHeadNode(*child("nodePlayerHead"));
		auto power = ctrl<DuelCtrl>().getPower(duelID);
		showRival(*this, duelID, power.powerIdx, power);
		resItemFactory::createItemsWithParam({.resCfgs = mainSectionRead::getFirstRewardShow(sectionID_), .parent = child("layoutReward"), .scale = 0.8});
	}

private:
	void startDuel()
	{
		Value data = Value::table({{"duelID", DuelRead::getSectionDuel(sectionID_)["duelID"]}, {"chapterID", chapterID_}, {"sectionID", sectionID_}});
		closePanel();
		gGamePlay->startBattle_Duel(data);
	}
	int sectionID_ = 0, chapterID_ = 0;
};
const Screen<SectionDuelInfoView> screen{"SectionDuelInfoView"};

} // namespace

} // namespace game
