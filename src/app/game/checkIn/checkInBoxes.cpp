#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CheckInCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Fonts.h"

#include <cmath>

// What the stars can tell, and what days with a check-in add up to.
namespace game {

namespace {

double percentOf(const Value &chance) // with one decimal
{
	return std::round(chance.toReal() / 10) / 10;
}

// What one result brings, and how often it comes.
class ResultRow : public View {
public:
	using Record = Value; // {name, probability, rewardShow}
	explicit ResultRow(Node &row) : View(row) {}
	static double linesOf(const Value &record) { return std::ceil(double(record["rewardShow"].size()) / 4); }
	static Size measureSize(const Value &record) { return {560, 120 * linesOf(record) + 100}; }

	void init(const Value &record, int)
	{
		Size size = measureSize(record);
		node.setContentSize(size);
		child("bg_recruit_24")->setContentSize(560, size.height - 20);
		child("bg_recruit_24")->setPosition(280, size.height / 2);
		child("txtTitle")->setPositionY(size.height - 38);
		setLocalString(child<Label>("txtTitle"), i18nt(record["name"]));
		child("txtProbability")->setPositionY(size.height - 38);
		ZadaDChangeTextToHtml(child<Label>("txtProbability"));
		setLocalString(child<Label>("txtProbability"),
					   i18nt_rich_html(259000, Value::table({{"num", percentOf(record["probability"].at(1))}})));
		Ref<Node> grid = child("grid");
		grid->setPosition(35, 20);
		grid->removeAllChildren();
		auto things = resItemFactory::thingsOf(record["rewardShow"]);
		for (size_t i = 0; i < things.size(); i++) {
			Ref<Node> item = child("_CommonItemView")->clone();
			item->setVisible(true);
			size_t column = fonts().isRightToLeft() ? 3 - i % 4 : i % 4;
			item->setPosition(120 * (double(column) + 0.5), 120 * (linesOf(record) - double(i / 4) - 0.5));
			grid->addChild(item);
			item->as<CommonItemView>()->init(things[i]);
		}
	}
};

// The buffs of one constellation, by how good it shines.
class BuffRow : public View {
public:
	using Record = Value; // {picture, probability, rewardShow}
	explicit BuffRow(Node &row) : View(row) {}
	void init(const Value &record, int)
	{
		child<Sprite>("icon_sign_aquarius")->setSpriteFrame(record["picture"].toText(), false);
		constexpr const char *lines[] = {"nodeGold", "nodePurple", "nodeBlue"};
		for (int grade = 1; grade <= 3; grade++) {
			Ref<Node> line = child(lines[grade - 1]);
			Value chance = record["probability"].at(grade);
			line->setVisible(bool(chance));
			if (!chance)
				continue;
			auto name = childOf<Label>(*line, "txtName"), buff = childOf<Label>(*line, "txtBuff");
			ZadaDChangeTextToHtml(name);
			ZadaDChangeTextToHtml(buff);
			setLocalString(name, i18nt_rich_html(259000 + grade, Value::table({{"num", percentOf(chance)}})));
			setLocalString(buff, i18nt_rich_html(record["rewardShow"].at(grade)));
		}
	}
};

} // namespace

// What a check-in can bring: things on one tab, buffs on the other.
class CheckInRewardShow : public touchPanel {
public:
	struct Args {
		static Args from(const Value &) { return {}; }
	};
	explicit CheckInRewardShow(Node &layout) : touchPanel(layout)
	{
		setLocalString(child<Label>("txtTitle"), i18nt(251233));
		for (const char *part : {"_nodeFreeItem", "_nodeSeniorItem"})
			child(part)->setVisible(false);
		tags_->initTagData({.tagList = {{1, i18nt(259067)}, {2, i18nt(259068)}},
							.tagCallBack = [this](const Value &tab) { show(tab.toInt()); },
							.isCenter = true});
	}
	void onInit(const Args &)
	{
		tags_->resetTag();
		tags_->changeCurrentTag(1);
	}

private:
	void show(int tab)
	{
		child("nodeBonus")->setVisible(tab == 1);
		child("nodeBuff")->setVisible(tab == 2);
		auto rows = [](const Value &list) {
			std::vector<Value> all;
			for (const Value &row : list.items())
				all.push_back(row);
			return all;
		};
		if (tab == 1)
			child<ScrollView>("svItem")->as<commonScrollView>()->init(
				cellsOf<ResultRow>(child("_nodeFreeItem"), rows(ctrl<CheckInCtrl>().getItemRewardsConfig())), {});
		else
			child<ScrollView>("svBuff")->as<commonAutoScrollList>()->updateScrollView(
				cellsOf<BuffRow>(child("_nodeSeniorItem"), rows(ctrl<CheckInCtrl>().getBuffRewardsConfig())));
	}

	commonTagNode *tags_ = child("nodeTagParent")->as<commonTagNode>();
};

// What a number of days with a check-in brings, and how many are missing.
class CheckInRewardPreView : public touchPanel {
public:
	struct Args {
		Value row;     // of daily_checkin_accumulate
		int state = 0; // CheckInCtrl::boxState
		static Args from(const Value &data) { return {data["row"], data["state"].toInt()}; }
	};
	explicit CheckInRewardPreView(Node &layout) : touchPanel(layout)
	{
		setLocalString(child<Label>("txtTitle"), i18nt(724057));
		setLocalString(child<Label>("txtQuit"), i18nt(440008));
	}
	void onInit(const Args &args) { init(args.row, args.state); }
	void init(const Value &row, int state)
	{
		if (!row)
			return;
		setLocalString(child<Label>("txtTips"), i18nt(724058, {{"num", row["dayNum"]}}));
		child("layoutItem")->removeAllChildren();
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(row["rewardShow"]), .parent = child("layoutItem")});
		if (state == CheckInCtrl::boxState::empty)
			setLocalString(child<Label>("labCurrent"), i18nt(160109));
		else if (state == CheckInCtrl::boxState::close)
			setLocalString(child<Label>("labCurrent"),
						   i18nt(724059, {{"num1", ctrl<CheckInCtrl>().getCheckUpDays()}, {"num2", row["dayNum"]}}));
	}
};

const Screen<CheckInRewardShow> rewards{"CheckInRewardShow"};
const Screen<CheckInRewardPreView> preview{"CheckInRewardPreView"};

} // namespace game
