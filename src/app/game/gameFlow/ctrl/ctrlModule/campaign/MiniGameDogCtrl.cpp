/*
 * Works out which stage of the line game can be played from two sources: the campaign's conditions
 * in dogSections, and scores_, where an entry alone means that the stage is won. before() links
 * each stage to its former one. The push miniGameDogSync replaces all scores, while answers to
 * reqSectionPass() raise them one at a time.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MiniGameDogCtrl.h"

#include "app/common/UnlockLogic.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/miniGameDogRead.h"
#include "app/game/gameFlow/GameServer.h"
#include "server/PlayerEnum.h"

namespace game {

const Controller<MiniGameDogCtrl> miniGameDogCtrlEntry{"MiniGameDogCtrl", Stage::EARLY};

static const UnlockSystem dogSections{"dog_section"};

// Needs the list in ascending order, since the last smaller ID is taken: of 1, 2, 4, before(4) is
// 2, and before(1) is 0, which stands for no former stage.
static int before(int sectionID)
{
	int last = 0;
	for (int id : miniGameDogRead::getSections())
		if (id < sectionID)
			last = id;
	return last;
}

bool MiniGameDogCtrl::isOpen(int sectionID) const
{
	int former = before(sectionID);
	return dogSections.isUnlock(sectionID) && (!former || isPassed(former));
}

Value MiniGameDogCtrl::getUnlockDesc(int sectionID) const
{
	return dogSections.isUnlock(sectionID) ? i18nt(155030) : dogSections.getUnlockDesc(sectionID);
}

int MiniGameDogCtrl::getScore(int sectionID) const
{
	auto found = scores_.find(sectionID);
	return found == scores_.end() ? 0 : found->second;
}

int MiniGameDogCtrl::getCurSection() const
{
	// Ends at the first stage that is locked or not won: with 1 won and 2 unlocked but not won it
	// gives 2, with all won the last one, with the first locked 0.
	int last = 0;
	for (int id : miniGameDogRead::getSections()) {
		if (!dogSections.isUnlock(id)) // the one before is won
			break;
		last = id;
		if (!isPassed(id))
			break;
	}
	return last;
}

int MiniGameDogCtrl::getNewCount() const
{
	int current = getCurSection();
	// Never more than 1, because the search ends at the first stage not won.
	return current && !isPassed(current);
}

std::optional<MiniGameDogCtrl::Place> MiniGameDogCtrl::getSectionUnlockInfo(int campaignSectionID) const
{
	if (scores_.empty()) // who has never played doesn't know what he would win there
		return {};
	for (int id : miniGameDogRead::getSections()) {
		Value missing = dogSections.getMissing(id);
		if (missing.at(1) != Value(ConditionTypeEnum::SECTION_FINISH_AND) || missing.at(2) != Value(campaignSectionID))
			continue;
		if (int former = before(id); former && !isPassed(former)) // so it stays closed all the same
			continue;
		Value tip = miniGameDogRead::getSectionCfg(id)["tip"];
		return Place{tip["direction"].toInt(), tip["x"].toReal(), tip["y"].toReal()};
	}
	return {};
}

int MiniGameDogCtrl::getFirstLockSectionNum() const
{
	for (int id : miniGameDogRead::getSections())
		if (!dogSections.isUnlock(id))
			return miniGameDogRead::getSectionNum(id);
	return 0;
}

void MiniGameDogCtrl::onMessageRegister()
{
	push("miniGameDogSync", [this](const Value &content) {
		scores_.clear();
		for (const Value &section : content["sections"].items())
			scores_[section["sectionID"].toInt()] = section["score"].toInt();
		send("MESSAGE_MINIGAME_DOG_DATA_SYNC");
	});
}

void MiniGameDogCtrl::reqSectionPass(int sectionID, int score, bool isWin, int playTimes)
{
	Value report = Value::table({{"sectionID", sectionID}, {"score", score}, {"isWin", isWin}, {"playTimes", playTimes}});
	auto answered = [this, sectionID, isWin, number = ++reports_](const Value &content, int code) {
		if (!isWin)
			return;
		// A later report, even of a defeat, has raised reports_, so this answer no longer belongs
		// to the newest attempt.
		bool isLast = number == reports_;
		if (code != 0) {
			if (isLast)
				game::send("MESSAGE_MINIGAME_DOG_SECTION_PASS_FIAL", {{"sectionID", sectionID}});
			return;
		}
		// A worse result doesn't lower the record: 80 known and 60 answered stay 80. The entry
		// also marks the stage as won, even with a score of 0.
		scores_[sectionID] = std::max(getScore(sectionID), content["score"].toInt());
		if (!isLast) {
			game::send("MESSAGE_MINIGAME_DOG_DATA_SYNC");
			return;
		}
		game::send("MESSAGE_MINIGAME_DOG_SECTION_PASS",
				   {{"sectionID", sectionID}, {"score", getScore(sectionID)}, {"reward", content["reward"]}});
	};
	constexpr bool isBeside = true; // the game shows for itself that it waits
	// When request() gives false, the failure is told from here, under the code of a lost link.
	if (!gGameServer->request(*this, "miniGameDogPass", report, answered, isBeside))
		answered({}, MsgCenter::linkLost);
}

} // namespace game
