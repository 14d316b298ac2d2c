#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/common/ui/whenInFront.h"
#include "app/game/activityDungeons/DungeonScreen.h"
#include "app/game/commonView/events/sceneArt.h"
#include "engine/draw/Sprite.h"

// The stages of one dungeon, and what follows its last one.
namespace game {

namespace {

constexpr SectionStyle dungeonStyle{.passed = {"bg_copy_67", "bg_copy_68"},
									.current = {"bg_copy_66", "bg_copy_69"},
									.locked = {"bg_copy_65", "bg_copy_70"},
									.enough = "36_RUODUIBI",
									.missing = "45_JIGNGSHI"};

// A dungeon in a box: what it looks like, and how far the player is in it.
class ActivitySectionList : public DungeonScreen<touchPanel> {
public:
	explicit ActivitySectionList(Node &layout)
		: DungeonScreen(layout, {.list = "scrollView", .row = "nodeSection", .style = dungeonStyle, .closesWithEvent = true})
	{
	}

private:
	void showChapter(int chapterID) override
	{
		Value row = activityChapterRead::getCfg(chapterID);
		setLocalString(child<Label>("labName"), activityChapterRead::getTitle(chapterID));
		child<Sprite>("iconRes")->setSpriteFrame(resourceRead::getIcon(row["icon"].toWhole()), false);
		showSceneArt(*child<Sprite>("imgScene"), row["scene"]);
	}
	void showProgress(const ActivityCard &dungeon) override
	{
		bool isFinished = dungeon.sectionIndex >= dungeon.sectionCount;
		showProgressMarks(*this, dungeon.sectionCount, dungeon.sectionIndex);
		for (const char *finished : {"nodeFinish", "maskFinish", "iconFinish"})
			child(finished)->setVisible(isFinished);
		for (const char *running : {"nodeProgress", "bgBottom"})
			child(running)->setVisible(!isFinished);
		whenInFront(node, [chapterID = dungeon.chapterID] { showNextChapterTip(chapterID); });
	}
};

const Screen<ActivitySectionList> activitySectionListScreen{"ActivitySectionList"};

// A whole chapter has been won: beside it the harder one that comes the next time.
struct ActivitySectionPassedView : touchPanel {
	struct Args {
		int chapterID = 0;
		static Args from(const Value &data) { return {data["chapterID"].toInt()}; }
	};
	explicit ActivitySectionPassedView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnSure")->setClickCallback([this] { closePanel(); });
	}
	void onInit(const Args &args)
	{
		show(args.chapterID, "Before");
		show(activityChapterRead::getNextChapterID(args.chapterID), "After");
	}
	void show(int chapterID, const std::string &side)
	{
		Value row = activityChapterRead::getCfg(chapterID);
		setLocalString(child<Label>("lab" + side + "Title"), i18nt(row["name"]));
		setLocalString(child<Label>("lab" + side), row["level"].toInt() ? i18nt(row["level"]) : Value(""));
		child<Sprite>("icon" + side)->setSpriteFrame(resourceRead::getIcon(row["icon"].toWhole()), false);
	}
};
const Screen<ActivitySectionPassedView> passed{"ActivitySectionPassedView"};

struct LimitRow : View {
	using Record = Value; // [picture, text]
	using View::View;
	void init(const Value &limit, int)
	{
		child<Sprite>("iconLimit")->setSpriteFrame(resourceRead::getIcon(limit.at(1).toWhole()), false);
		setLocalString(child<Label>("txtDesc"), i18nt(limit.at(2)));
	}
};

// Who and what must stay away from a stage: opened with its row of activity_section.
struct LimitView : touchPanel {
	struct Args {
		std::vector<Value> limits;
		static Args from(const Value &data)
		{
			Args args;
			for (const Value &limit : data["isHeroLimit"].items())
				args.limits.push_back(limit);
			return args;
		}
	};
	explicit LimitView(Node &layout) : touchPanel(layout) { setIsHidePrePanel(false); }
	void onInit(const Args &args)
	{
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<LimitRow>(child("nodeLimit"), args.limits));
	}
};
const Screen<LimitView> limits{"LimitView"};

} // namespace

} // namespace game
