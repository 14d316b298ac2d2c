#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"

#include "app/game/battleView/BattleResUtils.h"
#include "app/game/gameFlow/update/GameHDRes.h"

#include "app/common/UnlockLogic.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/base/Log.h"
#include "server/BattleEnum.h"

#include <map>

namespace game {

namespace {

std::map<int, ChapterKind::Answers> &kinds() // filled before main(), never changed after
{
	static std::map<int, ChapterKind::Answers> all;
	return all;
}

int typeOf(const Value &chapterData)
{
	return chapterData["chapterType"].toInt(ChapterDef::ChapterType::MAIN);
}

const ChapterKind::Answers &kindOf(int chapterType)
{
	auto kind = kinds().find(chapterType);
	if (kind != kinds().end())
		return kind->second;
	static const ChapterKind::Answers nobody;
	reportOnce("chapters " + std::to_string(chapterType), "chapters: nobody answers for the kind " + std::to_string(chapterType));
	return nobody;
}

// Why a stage of the campaign, or its chapter, is not to be entered; 0: it is.
int getMainRefusal(const Value &chapterData)
{
	if (!ctrl<SectionLocalCtrl>().isUnlock(chapterData))
		return 131002;
	if (ctrl<SectionLocalCtrl>().isClose(chapterData))
		return 131003;
	if (!ctrl<ChapterLocalCtrl>().isUnlock(chapterData))
		return 131004;
	return ctrl<ChapterLocalCtrl>().isClose(chapterData) ? 131005 : 0;
}

const ChapterKind campaign{
	{.chapterType = ChapterDef::ChapterType::MAIN,
	 .isFinishChapter = [](int chapterID) { return ctrl<ChapterBattleCtrl>().isFinishChapter(chapterID); },
	 .isFinishSection = [](int chapterID,
						   int sectionID) { return ctrl<ChapterBattleCtrl>().isFinishSection(chapterID, sectionID); },
	 .isRepeat = mainSectionRead::isRepeat,
	 .getRefusal = getMainRefusal}};

ChapterTool::Verdict refuse(int text)
{
	return {false, i18nt(text)};
}

} // namespace

ChapterKind::ChapterKind(Answers answers, Place place)
{
	claim("kind of chapters", answers.chapterType, place);
	kinds()[answers.chapterType] = std::move(answers);
}

Value ChapterTool::mainChapterData(int sectionID)
{
	return Value::table({{"chapterID", mainSectionRead::getChapter(sectionID)},
						 {"sectionID", sectionID},
						 {"chapterType", ChapterDef::ChapterType::MAIN},
						 {"battleType", BattleTypeEnum::PVE_CHAPTER}});
}

bool ChapterTool::isFinishChapter(int chapterType, int chapterID)
{
	const auto &kind = kindOf(chapterType);
	return kind.isFinishChapter && kind.isFinishChapter(chapterID);
}

bool ChapterTool::isFinishSection(const Value &chapterData)
{
	const auto &kind = kindOf(typeOf(chapterData));
	return kind.isFinishSection && kind.isFinishSection(chapterData["chapterID"].toInt(), chapterData["sectionID"].toInt());
}

ChapterTool::Verdict ChapterTool::isBattleSection(const Value &chapterData)
{
	if (typeOf(chapterData) == ChapterDef::ChapterType::BATTLE_ACTIVITY)
		return {};
	const auto &kind = kindOf(typeOf(chapterData));
	if (isFinishSection(chapterData))
		return kind.isRepeat && kind.isRepeat(chapterData["sectionID"].toInt()) ? Verdict() : refuse(131001);
	int text = kind.getRefusal ? kind.getRefusal(chapterData) : 0;
	return text ? refuse(text) : Verdict();
}

bool ChapterTool::defaultCheckBattleSection(const Value &chapterData)
{
	Verdict verdict = isBattleSection(chapterData);
	if (!verdict.isAllowed)
		ZadaDShowMsgTip(verdict.text);
	return verdict.isAllowed;
}

ChapterTool::Verdict ChapterTool::isSweepSection(const Value &chapterData, int count)
{
	int sectionID = chapterData["sectionID"].toInt();
	if (!ctrl<ChapterBattleCtrl>().canSweep(chapterData["chapterID"].toInt(), sectionID))
		return refuse(131007);
	if (int text = getMainRefusal(chapterData))
		return refuse(text);
	for (const ItemInfo &one : ChapterBattleCtrl::getSweepCost(sectionID, false))
		if (ResourceHelper::GetResourceValue(one) < one.count)
			return {false, i18nt(130048, {{"name", i18nt(ResourceHelper::getName(one))}})};
	return ctrl<ChapterBattleCtrl>().getSweepMax(sectionID) < count ? refuse(131006) : Verdict();
}

void ChapterTool::tellPlotBefore(const Value &chapterData, int64_t genderPlotID, std::function<void()> next)
{
	auto &seen = ctrl<ChapterLocalCtrl>();
	Value plot = plotRead::gender_getPlotID(genderPlotID);
	if (!gGameGuide->checkCanPlayPlot(plot) || isFinishSection(chapterData) || seen.getPlotIsPlayed(chapterData))
		return next();
	gGameGuide->startPlot(seen, plot, [chapterData, next](const Value &told) {
		if (told)
			ctrl<ChapterLocalCtrl>().setPlotIsPlayed(chapterData, true);
		next();
	});
}

static void begin(const Value &chapterData, const Value &party, const OwnedCall<bool> &answered)
{
	Value battle = chapterData.clone();
	battle.set("party", party);
	battle.set("tabProcessFunc", ValueFunction([answered](const ValueList &result) -> Value {
				   answered(result.at(0) == BattleDef::StartBattleErrorCode::Success);
				   return {};
			   }));
	gBattleMgr->StartPVEBattle(battle);
}

void ChapterTool::fight(const Value &chapterData, const Value &party, OwnedCall<bool> answered)
{
	gGameHDRes->prepareBattle(BattleResUtils::estimateResModules_PVE(chapterData), [=](bool isReady) {
		if (isReady)
			begin(chapterData, party, answered);
		else
			answered(false);
	});
}

void ChapterTool::openRulePopup(const Value &chapter)
{
	int type = chapter["instructionType"].toInt();
	if (type == ChapterDef::InstructionType::NORMAL)
		gUIMgr->showBox("RulesView", chapter);
	else if (type)
		reportOnce("rules " + std::to_string(type), "chapters: no rules box for the instruction type " + std::to_string(type));
}

Value ChapterTool::getUnlockDesc(const Value &chapter)
{
	std::string lines;
	for (const Value &condition : chapter["unlock"].items())
		lines += (lines.empty() ? "" : "\n") + i18nt_parse(UnlockLogic::describe(condition)).toText();
	return lines;
}

} // namespace game
