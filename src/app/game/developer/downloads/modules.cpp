/*
 * Shows the module names that fuzzily match the typed text and downloads the one entered. The
 * names are collected once, when the view is made; each change of the text filters a copy of them
 * and rebuilds the list. Tapping a name puts it into the edit box, and the OK button takes its
 * text from there.
 */
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

// Fetches a module of finer art by its name.
namespace game::developer {

namespace {

class testItem : public View {
public:
	using Record = std::string;
	using View::View;
	void init(const std::string &name, int) { child<Label>("labText")->setString(name); }
};

class testHDModuleDownloadView : public View {
public:
	explicit testHDModuleDownloadView(Node &on) : View(on)
	{
		// Modules that join the list later don't appear until the view is made anew.
		for (HDModule *module : gGameHDRes ? gGameHDRes->getDownJobAllModuleList() : HDModules())
			names_.push_back(module->module);
		child<Button>("btnOk")->setTitleText("确定");
		child<Button>("btnOk")->setClickCallback([this] { onBtnOk(); });
		editbox_->setPlaceHolder("输入模块名称");
		editbox_->addEditBoxEventListener([this](EditBox &, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				updateShowList();
		});
		updateShowList();
	}

private:
	void updateShowList()
	{
		std::string pattern = editbox_->getString();
		std::vector<std::string> names = names_;
		// An empty pattern keeps all the names, so the screen opens with the full list.
		std::erase_if(names, [&](auto &name) { return !pattern.empty() && !fuzzyMatch(pattern, name); });
		Cells cells = cellsOf<testItem>(child("nodeItem"), names, [this](auto &item, auto &name, int) {
			auto button = item.template child<Button>("btnText");
			// Lets touches pass on to the list beneath, which can then be dragged from a name.
			button->setSwallowTouches(false);
			// name is copied, since names is gone when the button is tapped.
			button->setClickCallback([this, name] { editbox_->setString(name); });
		});
		auto list = child<ScrollView>("scrollView")->as<commonAutoScrollList>();
		list->updateScrollView(cells, {});
		// The list may have become much shorter, so it starts from the top again.
		list->_jumpIndexToTop();
	}
	void onBtnOk()
	{
		// The text goes out as typed, not as the best match: a part of a name has to be completed
		// first, for instance by tapping it.
		std::string name = editbox_->getString();
		if (name.empty())
			return;
		if (gGameHDRes)
			gGameHDRes->downloadModules({name}, {.downloadLowdRes = true});
		ZadaDShowMsgTip(name);
	}

	std::vector<std::string> names_;
	// Set before the constructor's body runs, which already uses it.
	Ref<EditBox> editbox_ = child<EditBox>("editbox");
};

class testHDView : public testPanel {
public:
	explicit testHDView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		child("testHDModuleDownloadView")->as<testHDModuleDownloadView>();
	}
};
const Screen<testHDView> testHDViewScreen{"testHDView"};

} // namespace

} // namespace game::developer
