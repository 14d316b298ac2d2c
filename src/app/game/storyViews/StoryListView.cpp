/*
 * Lists the plots of one role and starts the telling of the one whose button is tapped. onInit()
 * keeps the role and update() makes a Cell for each of its plots; the Cell asks characterPlotCtrl
 * whether the plot is open and still has a reward. When a reward has been fetched or the view
 * comes back, the list is filled again, which brings locks, hints and rewards up to date.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/characterPlotRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/reward/storyFlows.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/characterPlotCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/PlayerEnum.h"

namespace game {

// All that a hero or partner has to tell. What is still closed says when it opens; the first time a story brings something.
class StoryListView : public touchPanel {
public:
	struct Args {
		int64_t roleID = 0;
		static Args from(const Value &data) { return {data["roleID"].toWhole()}; }
	};
	using touchPanel::touchPanel;
	void onInit(const Args &args)
	{
		// update() reads the role from the field, as do later refills that have no arguments at
		// hand.
		roleID_ = args.roleID;
		update();
	}

private:
	// Only declared here; update() is defined below the full class because cellsOf() has to know
	// it.
	class Cell;
	void onMessageListener() override
	{
		listen("MESSAGE_STORY_GETREWARD", [this] { update(); });
	}
	void onRestore() override { update(); }
	void update();

	int64_t roleID_ = 0;
};

class StoryListView::Cell : public View {
public:
	using Record = Value;
	explicit Cell(Node &row) : View(row)
	{
		child<Button>("btnListen")->setClickCallback([this] { tell(); });
	}
	void init(const Value &plot, int)
	{
		plot_ = plot;
		auto &stories = ctrl<characterPlotCtrl>();
		// The two states are independent. Open and new shows the button, the hint and the rewards;
		// open and heard shows the button with "again"; closed and new shows the lock, the need
		// and the rewards, but nothing to tap.
		bool isOpen = stories.isOpen(plot), isNew = stories.hasReward(plot), isHero = plot["type"] == int(PlotRoleTypeEnum::HERO);
		child<Sprite>("imgScene")->setSpriteFrame(plot["picture"].toText(), false);
		child("imgScene")->setColor(isOpen ? Color{255, 255, 255} : Color{95, 95, 110});
		child("iconLock")->setVisible(!isOpen);
		setLocalString(child<Label>("labNumber"), i18nt("story_number", {{"num", plot["order"]}}));
		setLocalString(child<Label>("labName"), i18nt(plot["name"]));
		setLocalString(child<Label>("labNeed"), i18nt(isHero ? "story_hero_need" : "story_partner_need", {{"lv", plot["need"]}}));
		child("labNeed")->setVisible(!isOpen);
		child("btnListen")->setVisible(isOpen);
		setLocalString(child<Label>("labListen"), i18nt(isNew ? "story_listen" : "story_again"));
		child("nodeHint")->setVisible(isOpen && isNew);
		child("rowRewards")->setVisible(isNew);
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(plot["reward"]), .parent = child("rowRewards"), .scale = 0.5});
	}

private:
	void tell()
	{
		// "isGet" is asked for at the tap and not taken from init(), so it tells whether a reward
		// waits at that moment.
		Value request = Value::table({{"roleID", plot_["roleID"]},
									  {"roleType", plot_["type"]},
									  {"plotOrder", plot_["order"]},
									  {"plotID", plot_["plotID"]},
									  {"sex", ctrl<BeautyCtrl>().getPartnerSex(plot_["roleID"].toWhole())},
									  {"isGet", ctrl<characterPlotCtrl>().hasReward(plot_)}});
		// A telling already running under this name is stopped before the next one starts under
		// it.
		gUIContext->stop("tabStoryAni");
		gUIContext->call("tabStoryAni", gameUtil::tabStoryAni(request));
	}

	// Set by init() and read at the tap, so the button tells the row that the cell shows now.
	Value plot_;
};

void StoryListView::update()
{
	child<ScrollView>("scrollView")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<Cell>(child("_storyItem"), characterPlotRead::getPlots(roleID_)));
}

const Screen<StoryListView> storyListViewScreen{"StoryListView"};

} // namespace game
