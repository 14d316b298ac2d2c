/*
 * Five independent screens put texts into the labels of their layouts, to look at fonts, fitting,
 * live values and ratios. Where there is a list, the screen gathers records, cellsOf pairs them
 * with a View class, and init writes into the cell's labels. Changes take the same way again:
 * testTextMould stores the typed words and renders its list once more, and testTitleWrap fills its
 * list anew when the language changes.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/developer/languages.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

// Texts: every font model, titles that must fit in every language, labels over a page's places, times and ratios.
namespace game::developer {

namespace {

// --- the font models

class MouldItem : public View {
public:
	using Record = Value; // a row of font_model_config
	explicit MouldItem(Node &row) : View(row)
	{
		child<Button>("btnHideBg")->setClickCallback([this] { child("bgTxt")->setVisible(!child("bgTxt")->isVisible()); });
		child<Button>("btnHideBg")->getTitleRenderer()->setFontModelName("04_POP");
		// The button lies in a scrolling list: as it doesn't swallow the touch, a drag that starts
		// on it can reach the list as well.
		child<Button>("btnShowDetail")->setSwallowTouches(false);
		child<Button>("btnShowDetail")->setClickCallback([this] {
			if (auto tips = gUIMgr->showTip<ResourceTips>())
				tips->show({.desc = fields_}, *child("btnShowDetail"));
		});
	}
	void init(const Value &row, int)
	{
		child<Label>("labMouldName")->setString(row["name"].toText());
		child<Label>("labShow")->setFontModelName(row["name"].toText());
		// Should init run again on this cell, the new row's fields would otherwise follow the old
		// ones.
		fields_.clear();
		for (auto [name, value] : row.entries())
			fields_ += (fields_.empty() ? "" : "<br>") + name.toText() + " = " + written(value);
	}

private:
	// The parts of a list are joined by commas, so the items 255, 0 and 0 give "255,0,0". Where no
	// text comes of the items, as with an empty list, the value's own toText is used.
	static std::string written(const Value &value)
	{
		std::string text;
		for (const Value &part : value.items())
			text += (text.empty() ? "" : ",") + part.toText();
		return text.empty() ? value.toText() : text;
	}
	std::string fields_;
};

class testTextMould : public testPanel {
public:
	explicit testTextMould(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		child<EditBox>("editbox")->setMaxLength(100);
		child<EditBox>("editbox")->setPlaceHolder("输入");
		child<Button>("btnOk")->setTitleText("切换文字");
		on("btnOk", [this] {
			std::string typed = child<EditBox>("editbox")->getString();
			if (typed.empty())
				return;
			shown_ = typed;
			child("scrollView")->as<commonAutoScrollList>()->renderAgain();
		});

		auto scroll = child<ScrollView>("scrollView"); // its ends fade
		scroll->setClippingEnabled(false);
		scroll->getInnerContainer()->setMask(child("mask"));
		std::vector<Value> rows;
		for (const Value &row : gConfig->getCustomTable("font_model_config").items())
			rows.push_back(row);
		// The callback reads shown_ when it runs for a cell, not when it is made. This is why
		// btnOk only has to store the words and call renderAgain.
		scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<MouldItem>(
			child("nodeItem"), rows, [this](MouldItem &cell, auto &, int) { cell.child<Label>("labShow")->setString(shown_); }));
		scroll->getInnerContainer()->setMaskCascadeEx(true, true);
	}

private:
	std::string shown_ = "Hello World";
};
const Screen<testTextMould> moulds{"testTextMould"};

// --- titles that get smaller where a language needs more room

class TitleItem : public View {
public:
	using Record = int;
	using View::View;
	void init(const int &titleID, int)
	{
		child<Label>("labTitleID")->setString(std::to_string(titleID));
		// The text is looked up in the language of this moment, so a change of language needs init
		// again; testTitleWrap sees to that through fill.
		UIUtil::labelTitleAutoFit(*child<Label>("labTitle"), i18nt(titleID), 120, 60, true);
	}
};

class testTitleWrap : public testPanel {
public:
	explicit testTitleWrap(Node &layout) : testPanel(layout)
	{
		child<Button>("btnLanguageSwitch")->setTitleText("切换语言");
		on("btnLanguageSwitch", [] {
			// Has to come before the box opens, so that the samples are already among its
			// languages.
			offerSampleLanguages();
			gUIMgr->showBox("LanguageSwitchView");
		});
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_LOCALIZATION_CHANGED", [this] { fill(); });
	}
	void onShow(bool) override { fill(); }
	void fill()
	{
		std::vector<int> titles;
		// Both ends count, which makes 24 titles.
		for (int id = 981001; id <= 981024; id++)
			titles.push_back(id);
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<TitleItem>(child("nodeItem"), titles));
	}
};
const Screen<testTitleWrap> titles{"testTitleWrap"};

// --- live texts on a page's places, to be laid against a picture of it

class testTypeface : public testPanel {
public:
	explicit testTypeface(Node &layout) : testPanel(layout)
	{
		static constexpr const char *tasks[] = {"挑战首领1次", "升级英雄1次",       "领取战利品奖励2次",
												"装备强化1次", "赠送好友友情点1次", "快速挂机1次"};
		for (int i = 1; i <= 6; i++) {
			std::string number = std::to_string(i);
			write("Label333" + number, "前往");
			write("txtTask22" + number, tasks[i - 1]);
			write("numProgressTask1" + number, number + "/" + std::to_string(i + 1));
			write("labTitleTest" + number, std::to_string(10 * i));
			// Five boxes stand beside six rows: they go from 20 to 100, the titles from 10 to 60.
			if (i < 6)
				write("labBoxTest" + number, std::to_string(20 * i));
		}
		write("labTagChoose331", "日常");
		write("labTagChoose332", "周常");
		write("labTagChoose333", "主线");
	}

private:
	void write(const std::string &label, const std::string &text) { child<Label>(label)->setString(text); }
};
const Screen<testTypeface> typeface{"testTypeface"};

// --- cells with a clock of their own, which must end with them

class testListItem : public View {
public:
	using Record = int;
	explicit testListItem(Node &cell) : View(cell)
	{
		// The clock hangs on the cell's own node because its callback uses this and must not
		// outlive the cell. Once a second it shows the seconds within the server's minute: a time
		// of 125 gives 5.
		node.schedule(
			[this](double) { child<Label>("labTime")->setString(std::to_string(ctrl<TimeCtrl>().getServerTime() % 60)); }, 1);
	}
	// Stands there until the first tick. The record isn't used, so 20, 30 and 40 merely make three
	// cells.
	void init(const int &, int) { child<Label>("labTime")->setString("333333"); }

protected:
	void onExit() override { log("testListItem:onExit=============="); }
};

class testTimeHandle : public testPanel {
public:
	explicit testTimeHandle(Node &layout) : testPanel(layout)
	{
		std::vector<int> records{20, 30, 40};
		child("scrollView")
			->as<commonScrollView>()
			->init(cellsOf<testListItem>(child("scrollItem"), records), {.nodeDirection = gScrollViewNodeDirection::left});
	}
};
const Screen<testTimeHandle> times{"testTimeHandle"};

class testRatioLabel : public testPanel {
public:
	explicit testRatioLabel(Node &layout) : testPanel(layout)
	{
		child<Label>("tipLabel1")->setString("（纯净文本）");
		child<Label>("testClearLabel")->setString("3/10");
		child<Label>("tipLabel2")->setString("（比值文本）");
		// Here the ratio goes in as two numbers, not as a finished text like the "3/10" above; the
		// first is 0, the case for which defaultZeroColor is set.
		ZadaDStandardRatioLabel(*child<Label>("testRatioLabel1"), {.num1 = 0, .num2 = 10, .defaultZeroColor = true});
	}
};
const Screen<testRatioLabel> ratio{"testRatioLabel"};

} // namespace

} // namespace game::developer
