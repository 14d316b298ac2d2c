#include "app/game/developer/panel/cheatButtons.h"

#include "app/common/ConfigManager.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/base/TableText.h"
#include "engine/files/localSettingRead.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

namespace game::developer {

namespace {

struct Registered {
	CheatGroup::Tab tab;
	int order;
	std::string name;
	std::function<std::vector<CheatButton>()> buttons;
};
std::vector<Registered> &registered() // by order; filled before main()
{
	static std::vector<Registered> all;
	return all;
}

bool isToCome(const CheatButton &button)
{
	return !button.handle.screen.empty() && !Screens::find(button.handle.screen);
}

class cheatOrderListItem : public View {
public:
	using Record = CheatGroup::Shown;
	explicit cheatOrderListItem(Node &row) : View(row) { buttons_.push_back(child<Button>("Button_common")); }

	static Size measureSize(const Record &group)
	{
		constexpr double width = 640, line = 54, gap = 10, title = 27, margins = 50;
		auto lines = static_cast<double>((group.btns.size() + 2) / 3);
		return {width, lines > 0 ? lines * line + (lines - 1) * gap + title + margins : 0};
	}

	void init(const Record &group, int)
	{
		node.setContentSize(measureSize(group));
		child<Label>("labTitle")->setString(group.name);
		for (auto &button : buttons_)
			button->setVisible(false);
		for (size_t i = 0; i < group.btns.size(); i++) {
			if (i == buttons_.size()) {
				Ref<Node> copy = buttons_[0]->clone();
				nodeBtns->addChild(copy);
				buttons_.emplace_back(static_cast<Button *>(copy.get()));
			}
			show(*buttons_[i], group.btns[i]);
		}
		forceDoLayout(*nodeBtns);
		forceDoLayout(node);
	}

private:
	static void show(Button &button, const CheatButton &entry)
	{
		button.setVisible(true);
		button.setTitleText(entry.btnName);
		button.passDrags();
		button.setCheckReconnect(false);
		button.setClickCallback([&button, handle = entry.handle] {
			if (handle)
				handle(button);
		});
	}

	Ref<Node> nodeBtns = child("nodeBtns");
	std::vector<Ref<Button>> buttons_;
};

} // namespace

CheatGroup::CheatGroup(Tab tab, int order, std::string name, std::function<std::vector<CheatButton>()> buttons)
{
	auto &all = registered();
	auto at = std::find_if(all.begin(), all.end(), [&](auto &other) { return other.order > order; });
	all.insert(at, {tab, order, std::move(name), std::move(buttons)});
}

std::vector<CheatGroup::Shown> CheatGroup::of(Tab tab)
{
	std::vector<Shown> groups;
	for (const Registered &group : registered())
		if (group.tab == tab) {
			groups.push_back({group.name, group.buttons()});
			std::erase_if(groups.back().btns, [](auto &button) { return isToCome(button); });
		}
	return groups;
}

std::set<std::string> CheatGroup::screensToCome()
{
	std::set<std::string> names;
	for (const Registered &group : registered())
		for (const CheatButton &button : group.buttons())
			if (isToCome(button))
				names.insert(button.handle.screen);
	return names;
}

Press opens(const std::string &screen, UIType layer, const Value &args)
{
	Press press = [=](Button &) { gUIMgr->showBase(layer, screen, true, args); };
	press.screen = screen;
	return press;
}

Press opensWith(UIType layer, const std::string &screen, const char *args)
{
	return opens(screen, layer, readArguments(args));
}

std::string developerValue(const char *name)
{
	return gConfig->getClientTable("developer_values")[name].toText();
}

Press cheats(const std::string &cmd, const std::string &args)
{
	return [=](Button &) {
		if (hasCtrl<PlayerCheatCtr>())
			ctrl<PlayerCheatCtr>().reqCmd(cmd, args.empty() ? Value() : readArguments(args));
	};
}

Press does(std::function<void()> act)
{
	return [act = std::move(act)](Button &) { act(); };
}

Switch ofSetting(const std::string &key)
{
	return {[key] { return localSettings().getItem(key).toBool(); }, [key](bool isOn) { localSettings().setItem(key, isOn); }};
}

Switch ofCheatFlag(const char *name)
{
	return {[name] { return gGlobalVal->gCheatFlag[name].toBool(); },
			[name](bool isOn) { gGlobalVal->gCheatFlag.set(name, isOn); }};
}

Press flips(Switch what, const std::string &toastOn, const std::string &toastOff)
{
	return [=](Button &) {
		bool isOn = !what.get();
		what.set(isOn);
		if (const std::string &toast = isOn ? toastOn : toastOff; !toast.empty())
			ZadaDShowMsgTip(toast);
	};
}

CheatButton stateButton(const std::string &title, Switch what, const char *on, const char *off, const char *toastAdds)
{
	auto state = [=] { return title + (what.get() ? on : off); };
	return {state(), [=](Button &button) {
				what.set(!what.get());
				button.setTitleText(state());
				if (toastAdds)
					ZadaDShowMsgTip(state() + toastAdds);
			}};
}

std::string switchTitle(const std::string &title, const std::string &key, bool reverse)
{
	return title + (localSettings().getItem(key).toBool() != reverse ? "(开启)" : "(关闭)");
}

CheatButton simpleSwitchButton(const std::string &title, const std::string &key, bool reverse)
{
	return {switchTitle(title, key, reverse), [=](Button &button) {
				localSettings().setItem(key, !localSettings().getItem(key).toBool());
				button.setTitleText(switchTitle(title, key, reverse));
			}};
}

cheatButtonsView::cheatButtonsView(Node &area, CheatGroup::Tab tab, const char *scrollView)
	: cheatTabView(area), tableBtnNew(CheatGroup::of(tab)), list_(child<ScrollView>(scrollView))
{
	child<Label>("labTitle")->setString("其他功能");
	auto search = child<EditBox>("searchEditBox");
	search->setPlaceHolder("输入检索名");
	search->addEditBoxEventListener([this](EditBox &box, EditBoxEvent event) {
		if (event != EditBoxEvent::changed)
			return;
		filterPattern = box.getString();
		updateShowList();
	});
	updateShowList();
}

void cheatButtonsView::updateShowList()
{
	std::vector<CheatGroup::Shown> shown;
	for (const CheatGroup::Shown &group : tableBtnNew) {
		CheatGroup::Shown fitting{group.name, {}};
		for (const CheatButton &button : group.btns)
			if (filterPattern.empty() || fuzzyMatch(filterPattern, button.btnName))
				fitting.btns.push_back(button);
		if (filterPattern.empty() || !fitting.btns.empty())
			shown.push_back(std::move(fitting));
	}
	auto list = list_->as<commonScrollView>();
	list->init(cellsOf<cheatOrderListItem>(child("nodeOrderItem"), std::move(shown)), {});
	list_->jumpToTop();
}

} // namespace game::developer
