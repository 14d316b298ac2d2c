/*
 * Shows three kinds of income on one screen, collects the chosen kind and plays the result. The
 * chosen kind, a number from 1 to 3, ties the parts together: the wheel reports its selected cell,
 * and from that the papers, the arrows and the marker beside the rows are set. Arrows and row
 * buttons therefore scroll the wheel and leave the rest to its report. Times, yields and the list
 * of results live in CollectCtrl, and messages make the screen read them again. A second box
 * spends items to restore times.
 */
#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/collectRead.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CollectConfig.h"
#include "app/constdef/ItemDef.h"
#include "app/game/collect/collectTimeCountDown.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/CommonItemUseView.h"
#include "app/game/commonView/lists/ListWheel.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Timeline.h"
#include "engine/node/Actions.h"
#include "engine/node/ParallaxNode.h"

#include <list>

// The former look of the kingdom's income: a wheel of three heroes, one for each kind, with previews on paper, a panel of the
// times, and amounts that float up. ./dev run --open testCollect
namespace game::developer {

namespace {

// Indexed by kind - 1, so kind 1 has its row in nodeTaxNum and kind 3 in nodeTrainNum.
constexpr const char *typeNodes[] = {"nodeTaxNum", "nodeHarvestNum", "nodeTrainNum"};
std::string iconOf(int kind, int64_t id)
{
	return ResourceHelper::GetResourceImg({{kind, id}});
}

// Ten small pictures drop out of a spot, scatter, bounce, and fly to a node together. Each run has ten of its own.
class collectSuccessAniView : public View {
public:
	explicit collectSuccessAniView(Node &on) : View(on) { template_->setVisible(false); }

	// Starts one run and returns at once. The pool stays marked as busy until its last picture
	// arrives, so a run that begins meanwhile takes other pictures.
	void init(const Ref<Node> &target, const ItemInfo &reward)
	{
		Pool &pool = freePool();
		pool.isUsed = true;
		std::string icon = iconOf(reward.type, reward.id);
		for (size_t i = 0; i < pool.items.size(); i++) {
			pool.items[i]->setSpriteFrame(icon, false);
			drop(*pool.items[i], double(i) * 0.01);
		}
		// The last picture starts to drop at 0.09 s and needs 0.4 s, so all ten lie still by 0.49
		// s, just before they fly. The target's place is read only then, in case it has moved.
		node.after(0.5, [this, &pool, target] {
			Point to = node.toNode(target->toWorld({}));
			// Only the last index clears the flag: for i = 9 the test 10 < 10 is false, while for
			// 0 to 8 it is true and &= changes nothing.
			for (size_t i = 0; i < pool.items.size(); i++)
				pool.items[i]->run(sequence({delay(double(i) * 0.01), moveTo(0.3, to), hide(),
											 call([&pool, i] { pool.isUsed &= i + 1 < pool.items.size(); })}));
		});
	}
	size_t pools() const { return pools_.size(); }

private:
	struct Pool {
		std::vector<Ref<Sprite>> items;
		bool isUsed = false;
	};
	Pool &freePool()
	{
		for (Pool &pool : pools_)
			if (!pool.isUsed)
				return pool;
		Pool &made = pools_.emplace_back();
		for (int i = 0; i < 10; i++) {
			auto copy = Ref<Sprite>(static_cast<Sprite *>(template_->clone().get()));
			node.addChild(copy, 99);
			made.items.push_back(copy);
		}
		return made;
	}
	void drop(Sprite &item, double waits)
	{
		// One side holds for the whole path. With side -1 and 0.5 from each later draw, a picture
		// starts 5 left and 5 down, lands 30 left and 120 below the template, hops 5 further left
		// and 10 up, and settles 5 left of its landing.
		double side = randomReal() > 0.5 ? 1 : -1, start = side * 10 * randomReal();
		Point from = template_->getPosition(), landing{from.x + side * 60 * randomReal(), from.y - 100 - 40 * randomReal()};
		item.setPosition(from.x + start, from.y + start);
		item.setVisible(true);
		item.run(sequence({delay(waits), moveTo(0.2, landing), moveTo(0.1, {landing.x + 5 * side, landing.y + 10}),
						   moveTo(0.1, {landing.x + start, landing.y})}));
	}

	Ref<Sprite> template_ = child<Sprite>("iconItem");
	// The delayed callbacks keep references to a pool. A list leaves those valid while it grows; a
	// vector could move its elements.
	std::list<Pool> pools_; // they stay where they are
};

// The present kind of income and the two after it, each on its paper.
class collectPagesView : public View {
public:
	using View::View;
	void init(int type)
	{
		// The kinds wrap round after 3: for type 3 the sums are 2, 3 and 4, which give the kinds
		// 3, 1 and 2.
		for (int paper = 1; paper <= 3; paper++)
			refreshNodePaper(paper, (type + paper - 2) % 3 + 1);
		auto &collect = ctrl<CollectCtrl>();
		child("nodeCanBuy")->setVisible(collect.isUnlockByType(type).isOpen && collect.getHasTimes(type) > 0);
	}

private:
	void refreshNodePaper(int index, int type)
	{
		Ref<Node> paper = child("imgPaper0" + std::to_string(index));
		static_cast<Sprite &>(*paper).setSpriteFrame(collectRead::getCollectPicture(type), false);
		bool isOpen = ctrl<CollectCtrl>().isUnlockByType(type).isOpen;
		auto yield = ctrl<CollectCtrl>().getItemBaseAddByType(type);
		childOf<Node>(*paper, "iconResource")->setVisible(isOpen);
		childOf<Node>(*paper, "txtReward")->setVisible(isOpen);
		childOf<Node>(*paper, "txtExtraReward")->setVisible(isOpen && yield.extra != 0);
		childOf<Sprite>(*paper, "iconResource")->setSpriteFrame(iconOf(yield.kind, yield.id), false);
		setLocalString(childOf<Label>(*paper, "txtReward"), i18nt_rich_html(200024, Value::table({{"num", yield.amount}})));
		childOf<Label>(*paper, "txtExtraReward")->setString(std::to_string(yield.extra));
	}
};

// The hero who looks after one kind of income.
class collectHeroItem : public View, public WheelCell {
public:
	using Record = int;
	explicit collectHeroItem(Node &cell) : View(cell), figure_(gameUnitViewsUtils::createAvatarPalaceView())
	{
		child("nodeFigure")->addChild(figure_->getNode());
		child<Button>("btnHero")->passDrags();
		// setContentOpacity fades only this node, so the children must take their opacity from it.
		node.setCascadeOpacityEnabledEx(true);
	}
	void init(const int &type, int)
	{
		int hero = ctrl<CollectCtrl>().getDispatchHero(type);
		figure_->node.setVisible(hero != 0);
		child("nodeNobody")->setVisible(!hero);
		if (hero)
			gameUnitViewsUtils::updateAvatarPalaceView(*figure_, ctrl<heroCtrl>().getHeroAvatarID(hero));
		// type is a reference to the caller's value, so the callback takes a copy of its own.
		child<Button>("btnHero")->setClickCallback([type] {
			gUIMgr->show("ChooseMinister", Value::table({{"occupation", ctrl<CollectCtrl>().getOccupationbyCollectType(type)}}));
		});
	}
	void setContentScale(double scale) override { child("nodeContent")->setScale(scale); }
	void setContentOpacity(double opacity) override { node.setOpacity(opacity); }

private:
	ViewRef<gameUnitBaseView> figure_;
};

} // namespace

// The screen that holds them together: the chosen kind is in the wheel's middle.
class testCollect : public testPanel {
public:
	explicit testCollect(Node &layout) : testPanel(layout)
	{
		buildWheel();
		buildTimes();
		on("btnOrder", [this] { collect(); });
		// Either message can change who stands in a cell, so the cells are made anew; fillWheel
		// then goes back to type_, and the choice stays.
		for (const char *changed : {"MESSAGE_HERO_OCCUPATION_DISPATCHHERO", "MESSAGE_HERO_OCCUPATION_UNDISPATCH"})
			listen(changed, [this] { fillWheel(); });
		select(1);
	}

private:
	void onMessageListener() override
	{
		listen("MSSSAGE_SERVER_COLLECT_TIMESREPLY", [this](const Value &content) {
			refreshTimes(content["collectType"].toInt());
			pages_->init(type_);
		});
	}

	// --- the wheel
	void buildWheel()
	{
		wheel_->add(std::make_unique<ListWheel>(*wheel_, ListWheel::Options{}));
		auto far = make<ParallaxNode>();
		Size room = wheel_->node.getContentSize();
		auto scene = make<Sprite>("scene_function_20002_01.png", Size{room.width * 2, room.height});
		// With the ratio 0.5 the scene moves half as far sideways as the cells, which gives depth;
		// at twice the wheel's width it has room for that.
		far->addChild(scene, 0, {0.5, 1}, {room.width * 0.77, room.height / 2});
		wheel_->view().addChild(far, -1);
		fillWheel();
		// VellDFIsRA() swaps the directions: when it is false btnRight goes one kind up, when true
		// one down. The clamp keeps the goal within 1 to 3, so 3 + 1 stays 3.
		for (bool isRight : {false, true})
			on(isRight ? "btnRight" : "btnLeft",
			   [this, isRight] { wheel_->scrollToWheelIndex(std::clamp(type_ + (isRight != VellDFIsRA() ? 1 : -1), 1, 3)); });
	}
	void fillWheel()
	{
		std::vector<int> types(std::begin(CollectConfig::UiType), std::end(CollectConfig::UiType));
		// Half the spare width on each side lets the first and the last cell reach the middle: a
		// wheel of 640 and a cell of 200 give 220.
		double margin = (wheel_->node.getContentSize().width - child("nodeHero")->getContentSize().width) / 2;
		// select takes the wheel's index as the kind, so UiType must list the kinds 1, 2, 3 in
		// this order.
		wheel_->init(cellsOf<collectHeroItem>(child("nodeHero"), types),
					 {.nodeDirection = gScrollViewNodeDirection::left,
					  .paddingLeft = margin,
					  .paddingRight = margin,
					  .aniTime = 0.2,
					  .selWheelNodeHandler = [this](int index) { select(index); }});
		wheel_->scrollToWheelIndex(type_, true);
	}
	// The one place where type_ changes. It does not scroll the wheel, so it can serve as the
	// wheel's handler without setting it off again.
	void select(int kind)
	{
		type_ = kind;
		child(VellDFIsRA() ? "btnRight" : "btnLeft")->setVisible(kind > 1);
		child(VellDFIsRA() ? "btnLeft" : "btnRight")->setVisible(kind < 3);
		pages_->init(kind);
		child("nodeSelect")->setPositionY(child(typeNodes[kind - 1])->getPositionY());
	}

	// --- the times
	void buildTimes()
	{
		constexpr int names[] = {200010, 220006, 200014};
		for (int kind : CollectConfig::UiType) {
			Ref<Node> row = child(typeNodes[kind - 1]);
			setLocalString(childOf<Label>(*row, "txtTypeName"), i18nt(names[kind - 1]));
			childOf<Button>(*row, "btnTurn")->setClickCallback([this, kind] { wheel_->scrollToWheelIndex(kind); });
			childOf<Button>(*row, "btnAddSeat")->setClickCallback([this, kind] { restore(kind); }, 0.5);
			refreshTimes(kind);
		}
	}
	void refreshTimes(int kind)
	{
		using State = CollectDef::StateTextType;
		Node &row = *child(typeNodes[kind - 1]);
		auto &collect = ctrl<CollectCtrl>();
		collect.setTimeLabel(childOf<Label>(row, "labTimes"), kind);
		int state = collect.hasTimes(kind).result;
		childOf<Label>(row, "txtTypeName")->setColor(state == State::NOTENOUGH ? Color{112, 112, 112} : Color{190, 165, 135});
		childOf<Node>(row, "btnAddSeat")->setVisible(state == State::NOTENOUGH);
		childOf<Label>(row, "recoverTime")->as<collectTimeCountDown>()->init({kind});
		bool isOpen = collect.isUnlockByType(kind).isOpen;
		childOf<Node>(row, "iconLock")->setVisible(!isOpen);
		childOf<Node>(row, "nodeHas")->setVisible(isOpen);
		for (const char *button : {"btnAddSeat", "btnTurn"})
			childOf<Button>(row, button)->setTouchEnabled(isOpen);
	}
	// The row's button opens the usual box for it, the large one the box of that time.
	void restore(int kind, bool isOlder = false)
	{
		wheel_->scrollToWheelIndex(kind);
		auto costs = ctrl<CollectCtrl>().getCostItem(kind);
		if (costs.empty())
			return;
		// The last cost entry decides. Its item is a list counted from 1, with the id in second
		// place, as with resource in onShowSuccess.
		int64_t item = costs.back().item.at(2).toWhole();
		int recoverID = costs.back().recoverID;
		if (ctrl<PlayerBagCtrl>().getItemNum(item) < 1)
			return ZadaDShowMsgTip(i18nt_html(375009, Value::table({{"Name", itemRead::getItemBase(item)["itemName"]}})));
		if (isOlder)
			gUIMgr->showBox("CollectItemUseVIew",
							Value::table({{"collectType", kind}, {"recoverID", recoverID}, {"itemCfgID", item}}));
		else
			showItemUse(
				*this,
				{.itemCfgID = item,
				 .btnUseCallback = [recoverID](int64_t count) { ctrl<CollectCtrl>().requestUseItemRecoverTmp(recoverID, count); },
				 .initSelectMaxNum = ctrl<CollectCtrl>().getTotleTimes(kind)});
	}

	// --- what has been collected
	void collect()
	{
		auto &collect = ctrl<CollectCtrl>();
		if (collect.getHasTimes(type_) <= 0)
			return restore(type_, true);
		// Amount and miracle flag are read before the time is used up and the request goes out, so
		// the record shows what applied at the press.
		int64_t value = collect.isMiracle(type_) ? collect.getMiracleValue(type_) : collect.getItemBaseAddByType(type_).totalNum;
		Value once = Value::table({{"triggerMiracle", collect.isMiracle(type_)}, {"collectValue", value}});
		collect.updateUseTimes(type_, 1, collect.isMiracle(type_));
		collect.reqContinualCollect();
		collect.collectReward.push(Value::table({{"collectionType", type_}, {"result", Value::list({once})}}));
		// Starts the show only if this record is alone in the list. onShowSuccess(1) then finds no
		// further record and empties the list before it returns, so the next press can start its
		// own show while this one still runs.
		if (collect.collectReward.size() == 1)
			onShowSuccess(1);
		refreshTimes(type_);
		pages_->init(type_);
	}
	// One record after the other; then the controller's list is empty.
	void onShowSuccess(int64_t index)
	{
		auto &collect = ctrl<CollectCtrl>();
		Value record = collect.collectReward.at(index);
		int kind = record["collectionType"].toInt();
		Value resource = collectRead::getCollectResource(kind);
		int shown = 0;
		for (const Value &once : record["result"].items()) {
			// Raised first, so the first amount floats up at 0 s and its pictures drop at 0.2 s;
			// for the second it is 0.2 s and 0.4 s.
			shown++;
			wheel_->scrollToWheelIndex(kind);
			ItemInfo reward{{resource.at(1).toInt(), resource.at(2).toWhole(), once["collectValue"].toWhole()}};
			node.after(shown * 0.2, [this, kind, reward] { flight_->init(child(typeNodes[kind - 1]), reward); });
			floatUp(once["collectValue"].toWhole(), 0.2 * (shown - 1));
			ZadaDPlayCreatorAnim(*this,
								 {.target = Ref<Node>(&node), .animNodeName = "btnOrder", .animName = "collectOrderRemove"});
		}
		// The last record clears the list. Otherwise the next one begins a second after the last
		// drop started, at 1.2 s for a record with one result.
		if (int64_t(collect.collectReward.size()) <= index)
			collect.collectReward = Value::list();
		else
			node.after(shown * 0.2 + 1, [this, index] { onShowSuccess(index + 1); });
	}
	void floatUp(int64_t value, double waits)
	{
		constexpr double seconds = 0.8, height = 180;
		Ref<Node> label = child("labAddTxt")->clone();
		node.addChild(label);
		setLocalString(Ref<Label>(static_cast<Label *>(label.get())), i18nt_html(220003, Value::table({{"value", value}})));
		label->setPosition(node.toNode(child("labPos")->toWorld({})));
		// show() stands after the wait, so clones of a hidden label appear one by one. Without
		// removeSelf() each collection would leave a faded label behind.
		label->run(sequence({delay(waits), show(), together({moveBy(seconds, {0, height}), fadeOut(seconds)}), removeSelf()}));
	}

	int type_ = 1;
	commonScrollView *wheel_ = child("scrollView")->as<commonScrollView>();
	collectPagesView *pages_ = child("nodePapers")->as<collectPagesView>();
	collectSuccessAniView *flight_ = child("nodeShowAni")->as<collectSuccessAniView>();
};

// Gives times back for things: how many, with a slider, steps, or typed.
class CollectItemUseVIew : public itemPanel {
public:
	struct Args {
		int collectType = 0, recoverID = 0;
		int64_t itemCfgID = 0;
		bool isOtherView = false; // begins with one of one
		static Args from(const Value &data)
		{
			return {data["collectType"].toInt(), data["recoverID"].toInt(), data["itemCfgID"].toWhole(),
					data["isOtherView"].toBool()};
		}
	};
	explicit CollectItemUseVIew(Node &layout) : itemPanel(layout)
	{
		child<Button>("btnUse")->setClickCallback([this] {
			if (chooser_->getCount() < 1)
				return;
			ctrl<CollectCtrl>().requestUseItemRecoverTmp(info_.recoverID, chooser_->getCount());
			closePanel();
		});
	}
	void onInit(const Args &info) { updateInfo(info); }
	void updateInfo(const Args &info)
	{
		info_ = info;
		showItem(info.itemCfgID);
		if (info.isOtherView)
			return chooser_->init(1, 1);
		int64_t owned = ctrl<PlayerBagCtrl>().getItemNum(info.itemCfgID);
		chooser_->init(
			owned, firstOf(owned, ctrl<CollectCtrl>().getTotleTimes(info.collectType), itemBaseData()["countChoose"].toInt()));
	}
	// Gives the number the chooser begins with. With 5 owned and 3 times, Max gives 5, Zero gives
	// 0 and any other rule gives 3.
	static int64_t firstOf(int64_t owned, int64_t times, int rule)
	{
		return rule == ItemDef::CountChooseType::Max    ? owned
			   : rule == ItemDef::CountChooseType::Zero ? 0
														: std::min(owned, times);
	}

private:
	void onMessageListener() override
	{
		listen("MSSSAGE_SERVER_COLLECT_TIMESREPLY", [this] {
			int64_t owned = ctrl<PlayerBagCtrl>().getItemNum(info_.itemCfgID);
			showOwned(owned);
			// The bag may hold fewer now, so the choice is cut to fit: 5 chosen with 3 left
			// becomes 3.
			chooser_->init(owned, std::min(owned, chooser_->getCount()));
		});
	}
	Args info_;
	countChooser *chooser_ = child("chooser")->as<countChooser>();
};

const Screen<testCollect> testCollectScreen{"testCollect"};
// The string must match the one restore gives to showBox, spelling included.
const Screen<CollectItemUseVIew> use{"CollectItemUseVIew"};

} // namespace game::developer
