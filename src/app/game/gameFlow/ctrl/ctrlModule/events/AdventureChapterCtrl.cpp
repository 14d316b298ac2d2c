/*
 * Holds the state of the one adventure event and turns it into answers for the chapter system, the
 * main screen and the adventure's own views. The server pushes fill data_, the full one first and
 * then smaller ones for stamina and the last stage won. Whether the event is open comes from
 * ActivityCenterCtrl, so both controllers have to agree on the activity ID. The ChapterKind and
 * MainBtnWay objects plug these answers into the shared battle and button code.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/AdventureChapterCtrl.h"

#include "app/common/helpers/TimeTools.h"
#include "app/common/read/adventureRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ChapterDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/mainBars/mainBtn.h"

namespace game {

const Controller<AdventureChapterCtrl> adventureChapterCtrlEntry{"AdventureChapterCtrl", Stage::EARLY};

const MainBtnWay adventureButton{SystemDef::SystemID::ADVENTURE, {.skin = [] {
									 return adventureChapterRead::getSkinID(ctrl<AdventureChapterCtrl>().getChapterID());
								 }}};

// Returns 0 when the stage may be fought, else the code of the refusal. The chapter must be the
// current one and its event not ended; after that only the stage right behind the last one won
// passes. With the last win at index 3, index 4 gives 0, while 3 and 5 both give 131002.
static int adventureRefusalOf(const Value &chapterData)
{
	auto &adventure = ctrl<AdventureChapterCtrl>();
	int chapterID = chapterData["chapterID"].toInt();
	if (chapterID != adventure.getChapterID() || !adventure.isActivityOpen(adventure.getActivityID()))
		return 450010;
	int next = adventureChapterRead::getSectionIndex(chapterID, adventure.getChapterPassSectionID()) + 1;
	return adventureChapterRead::getSectionIndex(chapterID, chapterData["sectionID"].toInt()) == next ? 0 : 131002;
}
const ChapterKind adventureKind{
	{.chapterType = ChapterDef::ChapterType::ADVENTURE_CHAPTER,
	 .isFinishChapter = [](int chapterID) { return ctrl<AdventureChapterCtrl>().isFinishChapter(chapterID); },
	 .isFinishSection = [](int chapterID,
						   int sectionID) { return ctrl<AdventureChapterCtrl>().isFinishSection(chapterID, sectionID); },
	 .isRepeat = adventureSectionRead::isRepeat,
	 .getRefusal = adventureRefusalOf}};

void AdventureChapterCtrl::onMessageRegister()
{
	push("adventureDataSyn", [this](const Value &content) {
		data_ = engine::fromRecord<Data>(content);
		// The record must go back with it, or isPassSection would still count stages of the
		// previous run as won.
		if (!data_.passSectionID) // it begins anew
			recordPassSectionID_ = 0;
	});
	push("adventureStamtainSyn", [this](const Value &content) {
		data_.stamina = content["stamina"].toInt();
		send("MESSAGE_ADVENTURE_STAMINA_SYNC");
	});
	// Only the last stage won moves; recordPassSectionID_ stays behind on purpose. If it is 3 and
	// stage 4 has just been won, isPassSection(4) is false until setRecordPassSectionID is called.
	push("adventureChapterDataSyn", [this](const Value &content) {
		data_.passSectionID = content["passSectionID"].toInt();
		send("MESSAGE_ADVENTURE_DATA_SYNC");
	});
	// The center reports every activity it syncs; those that aren't the adventure are filtered out
	// here, and so is ID 0 while there is no event.
	listen("MESSAGE_ACTIVITY_CENTER_SYNC", [this](const Value &message) {
		if (int id = message["activity"]["id"].toInt(); isCurrentActivity(id))
			send("MESSAGE_ACTIVITY_ADVENTURE_SYNC", {{"activityID", id}});
	});
}

int64_t AdventureChapterCtrl::getNextResetTime() const
{
	// Counted from the server's time, so the clock of the device doesn't shift it.
	return TimeTools::ConversionTimeToTime_TomorrowZero(ctrl<TimeCtrl>().getServerTime());
}

bool AdventureChapterCtrl::isActivityOpen(int activityID) const
{
	return isCurrentActivity(activityID) && !ctrl<ActivityCenterCtrl>().getActivity(activityID).isEnd();
}

void AdventureChapterCtrl::updateMainBtnShow(int activityID) const
{
	// While the system is locked no message goes out at all, neither to show the button nor to
	// hide it.
	if (!ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::ADVENTURE))
		return;
	Activity activity = ctrl<ActivityCenterCtrl>().getActivity(activityID);
	if (activity.isEnd())
		return send("MESSAGE_MAIN_BTN_SHOW_HIDE", {{"activityID", activityID}, {"isShow", false}});
	auto enter = [](const engine::ValueList &) { // it tells by itself when it can't be entered yet
		gUIMgr->show("AdventureChapterMainView");
		return Value();
	};
	// The time passed along is the activity's next timestamp.
	send("MESSAGE_MAIN_BTN_SHOW_HIDE", {{"activityID", activityID},
										{"skinID", adventureChapterRead::getSkinID(data_.chapterID)},
										{"isShow", true},
										{"clickHandler", Value(engine::ValueFunction(enter))},
										{"time", activity.getNextTimestamp()}});
}

bool AdventureChapterCtrl::isFinishChapter(int chapterID) const
{
	auto sections = adventureChapterRead::getSections(chapterID);
	// Stages are won in order, so the last one stands for the whole chapter. A chapter without
	// sections is never finished; the check also keeps back() from being called on an empty list.
	return !sections.empty() && isFinishSection(chapterID, sections.back());
}

bool AdventureChapterCtrl::isFinishSection(int chapterID, int sectionID) const
{
	// Compares places within the chapter, not the IDs themselves: with the last win at place 3,
	// the stages at places 1 to 3 are finished and the one at 4 isn't.
	return adventureChapterRead::getSectionIndex(chapterID, sectionID) <=
		   adventureChapterRead::getSectionIndex(chapterID, data_.passSectionID);
}

} // namespace game
