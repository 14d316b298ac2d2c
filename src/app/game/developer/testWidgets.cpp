/*
 * Puts many moving widgets and effects on one screen and wires them up in the constructor: some
 * run at once, others wait for their button. Two things outlive a tap: the counter that picks the
 * next background and the numbers of the tasks still in the list. The task list is filled from
 * those numbers, loses one when its row is tapped and is then filled again. The drop-down box
 * replays the entry animation on the rows that the list has in use.
 */
#include "app/common/helpers/effects.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/backgrounds.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/valueAnimations.h"
#include "app/constdef/GuideDef.h"
#include "app/game/commonView/boxes/commonSpeedUpBox.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/controls/CommonEllipseBar.h"
#include "app/game/commonView/controls/commonDropDownBox.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonPageView.h"
#include "app/game/commonView/lists/commonScrollAniList.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

// What moves, turns, opens and flies, to be tried: ./dev run --open testWidgets
namespace game::developer {

namespace {

// A task that leaves when it is tapped.
class DemoTask : public View {
public:
	using Record = int;
	using View::View;
	void init(const int &number, int) { child<Label>("labTask")->setString("Task " + std::to_string(number)); }
};

class DemoPage : public View {
public:
	using Record = int;
	using View::View;
	void init(const int &number, int) { child<Label>("labPage")->setString("Page " + std::to_string(number)); }
};

} // namespace

class testWidgets : public basePanel {
public:
	explicit testWidgets(Node &layout) : basePanel(layout)
	{
		child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
		ZadaDShowCountDownIconAni(child("iconTime"));
		ZadaDFadeINOUT(child("iconBlink"));
		ZadaDCreateScrollLabel(child<Label>("labNews"), 260, 40);
		child<Label>("labName")->as<LabelOmission>();
		UIUtil::createSpriteResourceTip(child("iconPower"), {child("labPower")},
										{.title = "introduce_academy", .desc = "introduce_academy_1"});
		// Each entry gives type, id and amount, as in 12000 of GOLD.
		resItemFactory::createItemsWithParam({.resCfgs = {{{ResourceTypeEnum::HERO, 200100001, 1}},
														  {{ResourceTypeEnum::PARTNER, 860100001, 1}},
														  {{ResourceTypeEnum::SKIN, 870100001, 1}},
														  {{ResourceTypeEnum::ITEM, 221010001, 3}},
														  {{ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 12000}}},
											  .parent = child("rowThings"),
											  .scale = 0.9});
		// The number beside each title is what comeIn() receives, so the two must be changed
		// together.
		child("choice")->as<commonDropDownBox>()->initData({{"Grow", 1}, {"Spring up", 2}, {"Slide in", 3}, {"Rise", 4}},
														   [this](const Value &way) { comeIn(way.toInt()); });

		std::vector<int> pages{1, 2, 3, 4, 5};
		child<PageView>("pageView")
			->as<commonPageView>()
			->initData(cellsOf<DemoPage>(child("page"), pages), {.numberView = child("dots")});
		fillTasks();

		// Both ends are turned into world coordinates, because the button and the label need not
		// share a parent. The flight runs from the point {70, 27} in the button to the origin of
		// "labPower".
		on("btnFly", [this] {
			GlobalAniMgr::playCollectResAni(*this, director().scene(), child("btnFly")->toWorld({70, 27}),
											child("labPower")->toWorld({0, 0}), ResourceIDEnum::GOLD);
		});
		on("btnScene", [this] {
			// The parity of next_ picks the picture and next_ % 9 the effect, at indices 3 to 11.
			// The first tap gives "scene_desert_2" with effect 3, the second "scene_01" with 4. As
			// 9 is odd, the tenth tap shows effect 3 with the other picture, and the pairs repeat
			// after 18 taps.
			UIUtil::bgTransitions(child<Sprite>("scene"), next_ % 2 ? "scene_01" : "scene_desert_2",
								  GuideDef::ShaderBgEffect[3 + next_ % 9]);
			next_++;
		});
		on("btnMiracle", [] { GlobalAniMgr::showMiracleAni(2, 2); });
		on("btnTask", [] {
			ZadaDShowTaskTip(TargetTipDef::TaskType::Achievement, 1, {.curProgress = 4, .addProgress = 2, .allProgress = 10});
		});
		on("btnPower", [] { ZadaDShowKingdomPowerValTip(1250); });
		// The second argument is a moment, the present system time plus 5400, and not a length.
		on("btnSpeed",
		   [this] { ZadaDShowSpeedUpBox(*this, serviceFunctions::systemTime() + 5400, [] { ZadaDShowMsgTip("Ready"); }); });
		on("btnLines", [this] {
			UIUtil::showDesListTip({"introduce_academy_1", "introduce_academy_2", "introduce_academy_3"}, *child("btnLines"));
		});
		UIUtil::updateTotalPayPoint(*child("btnGift"), 770001);
		// The call above sets the point when the screen opens; this one sets it again whenever the
		// message says that it may have changed.
		listen("MESSAGE_ACTIVITY_PAYTOTAL_UPDATE_BTNPOINT", [this] { UIUtil::updateTotalPayPoint(*child("btnGift"), 770001); });
		on("btnBar", [this] {
			// What a level needs in full: 100 at level 1, 300 at level 3. The bar thus goes from
			// 30 of 100 to 200 of 300.
			auto full = [](int level) { return 100.0 * level; };
			UIUtil::playBarChangeAction(
				{.bar = child<ProgressBar>("bar"),
				 .startLevel = 1,
				 .startValue = 30,
				 .toLevel = 3,
				 .toValue = 200,
				 .levelValue = full,
				 .maxLevel = 9},
				[this](double value, double all, int) { child("ring")->as<CommonEllipseBar>()->setPercent(100 * value / all); });
		});
		// The ring starts at 60 and keeps that until "btnBar" drives it. The callback there turns
		// value and total into percent, so 200 of 300 gives about 66.7.
		auto ring = child("ring")->as<CommonEllipseBar>();
		ring->set3DRotation();
		ring->setFrameBar();
		ring->setPercent(60);
	}

private:
	// The same helper as in testPanel, needed here because this screen derives from basePanel
	// directly.
	void on(const char *button, std::function<void()> act) { child<Button>(button)->setClickCallback(std::move(act)); }

	void fillTasks()
	{
		auto list = child<ScrollView>("scrollTask")->as<commonScrollAniList>();
		list->updateScrollAniData(
			cellsOf<DemoTask>(child("taskRow"), tasks_, [this, list](DemoTask &cell, const int &number, int) {
				// The number is copied into the handler, while the cell is held by reference for
				// its node.
				cell.child<Button>("btnDone")->setClickCallback([this, list, &cell, number] {
					// The number must leave tasks_ before the row goes, because the callback below
					// fills the list from tasks_ again. Otherwise the row would come back. Tapping
					// 3 leaves 1, 2, 4 to 8; a second tap on the same row finds nothing to erase.
					std::erase(tasks_, number);
					list->removeItem(cell.node, [this] { fillTasks(); });
				});
			}));
	}

	void comeIn(int way)
	{
		NodeList cells = child<ScrollView>("scrollTask")->as<commonAutoScrollList>()->getChildrenByUse();
		// Ways 1 to 3 are matched by number; whatever else comes in gets the fourth style.
		way == 1   ? UIUtil::playScrollViewAction(cells)
		: way == 2 ? UIUtil::playScrollViewActionStyle2(cells)
		: way == 3 ? UIUtil::playScrollViewActionStyle3(cells)
				   : UIUtil::playScrollViewActionStyle4(cells);
	}

	int next_ = 0;
	std::vector<int> tasks_{1, 2, 3, 4, 5, 6, 7, 8};
};

const Screen<testWidgets> testWidgetsScreen{"testWidgets"};

} // namespace game::developer
