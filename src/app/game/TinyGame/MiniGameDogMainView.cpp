/*
 * Shows the stages of the line game as a grid of cells and starts the one that is tapped. The
 * cells read MiniGameDogCtrl when they are filled, so a message about new data leads to a refresh
 * that fills the list again. Taps and jumps from elsewhere both end in play, which checks the lock
 * first. The red dot and the screen share one stored setting: onShow writes the current section,
 * and the hint compares with it.
 */
#include "app/game/TinyGame/MiniGameDogMainView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/miniGameDogRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MiniGameDogCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<MiniGameDogMainView> miniGameDogMainViewScreen{"MiniGameDogMainView"};

constexpr int newStage = 14601; // a red dot: a stage has opened since the player was here
constexpr const char *seenStage = "Game:MiniGameDog:seenStage-integer";
const Hint hint{
	newStage,
	[](const Value &) {
		// Seen at section 5, the dot stays away until getCurSection gives another number; then
		// getNewCount decides.
		bool isSeen = ZadaDConfigGet(seenStage, {.byUID = true}).toInt() == ctrl<MiniGameDogCtrl>().getCurSection();
		return isSeen ? 0 : ctrl<MiniGameDogCtrl>().getNewCount();
	},
	{"MESSAGE_MINIGAME_DOG_DATA_SYNC", "MESSAGE_MINIGAME_DOG_SECTION_PASS", "MESSAGE_MINIGAME_DOG_SEEN", "MESSAGE_CHAPTER_SYNC"}};

namespace {

void play(int sectionID)
{
	// A jump comes here without a cell that has shown the lock, so a closed stage answers with
	// what opens it.
	if (!ctrl<MiniGameDogCtrl>().isOpen(sectionID)) {
		ZadaDShowMsgTip(ctrl<MiniGameDogCtrl>().getUnlockDesc(sectionID));
		return;
	}
	gGamePlay->startTinyGame_TinySaveDog(Value::table({{"sectionID", sectionID}, {"jumpID", JumpDef::JumpID::MINIGAME_DOG}}));
}

// A stage: its number, and the best score or a lock.
class StageCell : public View {
public:
	using Record = int;
	using View::View;
	void init(int sectionID, int)
	{
		auto &games = ctrl<MiniGameDogCtrl>();
		bool isOpen = games.isOpen(sectionID), isPassed = games.isPassed(sectionID);
		child<Label>("labNum")->setString(std::to_string(miniGameDogRead::getSectionNum(sectionID)));
		child<Label>("labScore")->setString(groupThousands(games.getScore(sectionID)));
		child("nodeScore")->setVisible(isPassed);
		child("iconLock")->setVisible(!isOpen);
		// An open stage has either this mark or a score; passing it swaps the two.
		child("labNew")->setVisible(isOpen && !isPassed);
		child("imgHead")->setVisible(isOpen);
		child("bgCell")->setGray(!isOpen);
		child<Button>("btnStage")->setClickCallback([sectionID] { play(sectionID); });
	}
};

} // namespace

MiniGameDogMainView::MiniGameDogMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(155001));
	setTopBarResType({});
	child<Button>("btnFeed")->setClickCallback([] { // a story and the gem game, a longer one the further the player is
		constexpr int stories[] = {2082, 2083, 2084}, stagesEach = 5;
		// Whole division: section 7 gives 1 and story 2083; from 10 on it is the last one, 2084,
		// where the clamp holds it.
		gGameGuide->startTriggerGuide(stories[std::clamp(ctrl<MiniGameDogCtrl>().getCurSection() / stagesEach, 0, 2)]);
	});
}

void MiniGameDogMainView::onInit(const Args &args)
{
	refresh();
	// The number is copied, as args may be gone when the callback runs.
	if (args.play) // the game before has left by then
		node.after(0, [id = args.play] { play(id); });
}

void MiniGameDogMainView::onMessageListener()
{
	listen("MESSAGE_MINIGAME_DOG_DATA_SYNC", [this] { refresh(); });
	listen("MESSAGE_MINIGAME_DOG_SECTION_PASS", [this] { refresh(); });
}

void MiniGameDogMainView::onShow(bool /*first*/)
{
	// Stored before the message, since the hint reads the setting when it is told to count again.
	ZadaDConfigSet(seenStage, ctrl<MiniGameDogCtrl>().getCurSection(), {.byUID = true});
	send("MESSAGE_MINIGAME_DOG_SEEN");
	refresh();
}

void MiniGameDogMainView::refresh()
{
	Ref<ScrollView> list = child<ScrollView>("scrollStages");
	list->as<commonAutoScrollList>()->updateScrollView(cellsOf<StageCell>(child("_nodeStage"), miniGameDogRead::getSections()),
													   {.columns = 4, .cellSize = Size{146, 176}, .isCenter = true});
}

} // namespace game
