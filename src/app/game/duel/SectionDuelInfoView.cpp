/*
 * Shows the rival who holds an outpost, with his present power, and starts the duel against him.
 * duelID() is read from sectionID_ at each use, so it holds only once that is set. challenge may
 * first ask because of a full prison, and both of its ways to fight end in startDuel.
 */
#include "app/common/button/HintButton.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/peopleRead.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/stages/stageBox.h"
#include "app/game/commonView/teams/RivalBar.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/PrisonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

// An outpost that a rival holds: who he is and what is left of him.
class SectionDuelInfoView : public SectionPostView {
public:
	explicit SectionDuelInfoView(Node &layout) : SectionPostView(layout)
	{
		child<Button>("btnIntro")->setClickCallback([] { showDescription(introduceDef::SystemIntroduceType::SECTION_DUEL); });
	}

private:
	int duelID() const { return DuelRead::getSectionDuel(sectionID_)["duelID"].toInt(); }
	void showHolder() override
	{
		auto power = ctrl<DuelCtrl>().getPower(duelID());
		showRival(*this, duelID(), power.powerIdx, power);
		HintButton::extend(child<Button>("btnChallenge"), gHintType::SECTION_DUEL).setHintConditionParam(sectionID_);
	}
	void challenge() override
	{
		// The question comes only when the section has a prisoner and the prison is at its limit;
		// if either fails, the duel starts at once.
		if (!prisonRead::getAnySectionPrisoner(sectionID_) || !ctrl<PrisonCtrl>().isPrisonerMax())
			return startDuel();
		showCommonMsgTip(
			*this,
			{.msg = i18nt(750068),
			 .okTxt = i18nt(241009),
			 .cancelTxt = i18nt(381060),
			 .callBack = [this] { startDuel(); },
			 .cancelHandler = [] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::PRISON, Value::table({{"buy", true}})); }});
	}
	void startDuel()
	{
		// The IDs are read out before closePanel, and no member is used after it, since the panel
		// may be gone by then.
		Value data = Value::table({{"duelID", duelID()}, {"chapterID", chapterID_}, {"sectionID", sectionID_}});
		closePanel();
		gGamePlay->startBattle_Duel(data);
	}
};
const Screen<SectionDuelInfoView> sectionDuelInfoViewScreen{"SectionDuelInfoView"};

} // namespace

} // namespace game
