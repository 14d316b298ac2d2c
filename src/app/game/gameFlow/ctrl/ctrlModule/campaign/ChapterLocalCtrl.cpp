#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"

#include "app/common/UnlockLogic.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/mainChapterRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "server/PlayerEnum.h"

namespace game {

const Controller<ChapterLocalCtrl> chapterLocalCtrlEntry{"ChapterLocalCtrl", Stage::EARLY};
const Controller<SectionLocalCtrl> sectionEntry{"SectionLocalCtrl", Stage::EARLY};

constexpr const char *plotsSeen = "Game:ChapterLocal:plotIsPlayed-table", *endPlotDue = "Game:ChapterLocal:endPlotDue-table";

void ChapterLocalCtrl::onMessageRegister()
{
	auto seek = [this](auto hasWaited) { // it may be in either world
		for (int world : {int(ChapterDef::WorldType::s1), int(ChapterDef::WorldType::s2)})
			for (int id : mainChapterRead::getChaptersByWorld(world))
				if (ctrl<ChapterBattleCtrl>().canOpenChapter(id) && hasWaited(id))
					newUnlock_[world] = id;
	};
	listen("MESSAGE_CHAPTER_FINISH", [seek](const Value &) { seek([](int) { return true; }); });
	listen("MESSAGE_LEVEL_UP", [seek](const Value &message) { // some wait for the lord's level
		seek([before = message["before"].toInt()](int id) {
			for (const Value &condition : mainChapterRead::getCfg(id)["unlock"].items())
				if (condition.at(1) == int(ConditionTypeEnum::PLAYER_LEVEL) && condition.at(2).toInt() > before)
					return true;
			return false;
		});
	});
}

void ChapterLocalCtrl::resetData(bool)
{
	newUnlock_.clear();
}

bool ChapterLocalCtrl::isUnlock(const Value &chapterData) const
{
	int id = chapterData["chapterID"].toInt();
	return ctrl<ChapterBattleCtrl>().isOpenChapter(id) || ctrl<ChapterBattleCtrl>().canOpenChapter(id);
}

Value ChapterLocalCtrl::getUnlockDesc(const Value &chapterData) const
{
	return UnlockLogic::getUnlockDesc(mainChapterRead::getCfg(chapterData["chapterID"].toInt())["unlock"]);
}

int ChapterLocalCtrl::getNewUnlockChapterID(int world) const
{
	auto found = newUnlock_.find(world);
	return found == newUnlock_.end() ? 0 : found->second;
}

bool ChapterLocalCtrl::getPlotIsPlayed(const Value &chapterData) const
{
	return ZadaDConfigGet(plotsSeen, {.byUID = true})[chapterData["sectionID"].toText()].toBool();
}

void ChapterLocalCtrl::setPlotIsPlayed(const Value &chapterData, bool isPlayed)
{
	Value seen = ZadaDConfigGet(plotsSeen, {.byUID = true});
	seen.set(chapterData["sectionID"].toText(), isPlayed);
	ZadaDConfigSet(plotsSeen, seen, {.byUID = true});
}

Value ChapterLocalCtrl::getEndPlotDue() const
{
	Value due = ZadaDConfigGet(endPlotDue, {.byUID = true});
	return ctrl<ChapterBattleCtrl>().isFinishSection(due["chapterID"].toInt(), due["sectionID"].toInt()) ? due : Value();
}

void ChapterLocalCtrl::setEndPlotDue(const Value &chapterData)
{
	Value due = Value::table({{"chapterID", chapterData["chapterID"]}, {"sectionID", chapterData["sectionID"]}});
	ZadaDConfigSet(endPlotDue, due, {.byUID = true});
}

bool SectionLocalCtrl::isUnlock(const Value &chapterData) const
{
	return ctrl<ChapterBattleCtrl>().getSectionStatus(chapterData["chapterID"].toInt(), chapterData["sectionID"].toInt()) >
		   ChapterBattleCtrl::SectionStatus::BATTLE_NONE;
}

} // namespace game
