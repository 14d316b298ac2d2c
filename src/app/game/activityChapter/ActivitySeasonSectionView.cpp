#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/activityChapter/levelTabs.h"
#include "app/game/commonView/events/EventCards.h"
#include "app/game/commonView/events/EventSectionList.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/layout/Layouts.h"
#include "server/ResourceEnum.h"

// A season's stages, on three levels, each of which is a chapter of its own.
namespace game {

namespace {

constexpr int levels = 3;

class ActivitySeasonSectionView : public topBarPanel, public EventSectionScreen {
public:
	struct Args {
		int activityID = 0;
		static Args from(const Value &data) { return {data["activityID"].toInt()}; }
	};
	explicit ActivitySeasonSectionView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(981030));
		setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::CRYSTAL});
	}
	void onInit(const Args &args)
	{
		activityID_ = args.activityID;
		Activity season = getSeason();
		if (!season)
			return closePanel();
		buildSeason();
		ctrl<ActivityChapterCtrl>().setIsActivityUnCheck(activityID_, false);
		int remembered = ZadaDConfigGet(tabSetting(season), {.byUID = true}).toInt();
		tabs_.init(levelTabs(child("nodeDifficult"), remembered >= 1 && remembered <= levels ? remembered : 1,
							 activitySeasonRead::getChosenScript(activityID_), activitySeasonRead::getUnchosenScript(activityID_),
							 [this](int level) { showLevel(level); }));
	}
	void startChallenge(int chapterID, int sectionID) override
	{
		for (int level = 1; level <= levels; level++) // the battle may have been one of another level
			if (chapterID == ctrl<ActivityChapterCtrl>().getActivityChapterID(activityID_, level) && level != level_)
				tabs_.setSelectedIndex(level);
		if (list_)
			list_->startChallenge(chapterID, sectionID);
	}

private:
	Activity getSeason() const { return ctrl<ActivityChapterCtrl>().getActivity(activityID_); }
	static std::string tabSetting(const Activity &season)
	{
		return "Game:ActivitySeasonSectionView:TabShow_Round" + std::to_string(season.getRoundCurrent()) + "-integer";
	}

	void onMessageListener() override
	{
		listen("MESSAGE_ACTIVITY_CHAPTER_INIT", [this] { updateContent(); });
		listen("MESSAGE_ACTIVITY_CHAPTER_SYNC", [this] { closeIfOver(*this, activityID_); });
	}
	void onRestore() override { updateContent(); }

	// Each season has a look of its own.
	void buildSeason()
	{
		Ref<Node> place = child("nodeSeason");
		place->removeAllChildren();
		if (Ref<Node> look = loadLayout(activitySeasonRead::getSeasonView(activityID_)))
			place->addChild(look);
		plates_ = activitySeasonRead::getNumBackground(activityID_);
		style_ = {.passed = {"bg_copy_93", "bg_copy_12"},
				  .current = {"bg_copy_91", "bg_copy_13"},
				  .locked = {"bg_copy_92", "bg_copy_14"},
				  .passedHasButton = true};
		if (plates_.size() == 3)
			style_.passed.badge = plates_[0].c_str(), style_.current.badge = plates_[1].c_str(),
			style_.locked.badge = plates_[2].c_str();
		setLocalString(child<Label>("imgName"), i18nt(activitySeasonRead::getTitle(activityID_)));
		child("labTime")->as<LiveText>()->show([this] { return timeLeftText(getSeason().getNextTimestamp()); });
		list_.emplace(child<ScrollView>("sectionScrollView"), child("nodeSectionItem"), EventSectionList::Look{style_, 0, 10},
					  [this] { closePanel(); });
	}

	void showLevel(int level)
	{
		if (Activity season = getSeason(); season && level_ && level != level_)
			ZadaDConfigSet(tabSetting(season), level, {.byUID = true});
		level_ = level;
		updateContent();
	}
	void updateContent()
	{
		if (int chapterID = ctrl<ActivityChapterCtrl>().getActivityChapterID(activityID_, level_); chapterID && list_)
			list_->fill(chapterID);
	}

	SectionStyle style_;
	std::vector<std::string> plates_; // of the stages' numbers
	std::optional<EventSectionList> list_;
	commonTableUI tabs_;
	int activityID_ = 0, level_ = 0;
};

const Screen<ActivitySeasonSectionView> activitySeasonSectionViewScreen{"ActivitySeasonSectionView"};

} // namespace

} // namespace game
