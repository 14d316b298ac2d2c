/*
 * Shows things in a grid, either plainly or as the preview of a reward with texts and a button.
 * showThings() leaves the cells to resItemFactory and then lays out the box around them. The
 * preview holds two callbacks: get_ runs when the button is pressed, before the box is told to
 * close, and left_ when the panel exits.
 */
#include "app/game/commonView/items/thingsPanel.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "engine/layout/Container.h"

namespace game {

const Screen<ResourceReplace> replaceScreen{"ResourceReplace"};
const Screen<ResourceExpired> expiredScreen{"ResourceExpired"};
const Screen<CommonRewardPreview> previewScreen{"CommonRewardPreview"};

thingsPanel::thingsPanel(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
}

// One row stands in the middle.
void thingsPanel::showThings(const std::vector<ItemInfo> &things, bool unSort)
{
	constexpr size_t perRow = 5;
	// This number only chooses the alignment, from the sixth thing on the starting edge; the lines
	// themselves are broken by the layout, so the two must agree.
	child<Container>("gridThings")->setAlign(things.size() > perRow ? Container::Align::start : Container::Align::centre);
	resItemFactory::createItemsWithParam(
		{.resCfgs = things, .parent = child("gridThings"), .unSort = unSort, .isHideReplaceRes = true});
	forceDoLayout(*child("nodeMain"));
}

thingsPanel::Args thingsPanel::Args::from(const Value &list)
{
	return {resItemFactory::thingsOf(list)};
}

// --- the preview of a reward

CommonRewardPreview::Args CommonRewardPreview::Args::from(const Value &data)
{
	return {.rewards = resItemFactory::thingsOf(data["rewards"]),
			.describe = data["describe"],
			.progressTxt = data["progressTxt"],
			.btnOkTxt = data["btnOkTxt"],
			.stateType = data["stateType"].toInt(Lock)};
}

CommonRewardPreview::CommonRewardPreview(Node &layout) : thingsPanel(layout)
{
	setPlayCloseSound("sound_politics_button_click");
	child<Button>("btnOk")->setClickCallback([this] {
		// Taken out of get_ before it is called, so a second press can't run it again.
		if (auto get = std::exchange(get_, {}))
			get();
		closePanel();
	});
}

void CommonRewardPreview::onInit(const Args &args)
{
	get_ = args.getHandler;
	// A label without text is hidden, whatever isShown says.
	auto show = [this](const char *label, const Value &text, bool isShown) {
		child(label)->setVisible(isShown && text);
		if (text)
			setLocalString(child<Label>(label), text);
	};
	show("txtTips", args.describe, true);
	show("labProgress", args.progressTxt, args.stateType != Get);
	child("btnOk")->setVisible(args.stateType == Get);
	if (args.btnOkTxt)
		child<Button>("btnOk")->setLocalTitleText(args.btnOkTxt);
	showThings(args.rewards);
}

void CommonRewardPreview::onExitPanel()
{
	// Emptied first, so the handler runs once at most, even if it leads back here.
	if (auto left = std::exchange(left_, nullptr))
		left();
}

} // namespace game
