/*
 * Puts up two boxes around a download the player can't skip: one for the wait, one for its
 * failure. The waiting box starts with a plain text and turns to a count once showProgressLayout()
 * is called. It also holds the context of the wait and stops it on being destroyed. The failure
 * box lists the modules it is given and by itself only closes on a click, so whoever opens it puts
 * other callbacks on its public buttons.
 */
#include "app/game/commonView/boxes/CommonDownloadView.h"

#include "app/common/developer.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "engine/files/localSettingRead.h"
#include "engine/layout/Container.h"
#include "engine/node/Actions.h"

namespace game {

const Screen<CommonDownloadView> waiting{"CommonDownloadView"};
const Screen<DownloadFailMsgBox> failed{"DownloadFailMsgBox"};

CommonDownloadView::CommonDownloadView(Node &layout) : touchPanel(layout)
{
	setCantNavigateBack();
	setAutoClose(false);
}

void CommonDownloadView::onInit(const Args &)
{
	// Drops the reference without stopping it, so a context has to be handed over after onInit(),
	// not before.
	downloadContext = nullptr;
	isCounting_ = false;
	Ref<Node> icon = child("icon_loading_01");
	icon->stopAllActions();
	icon->run(forever(rotateBy(1, 360)));
	setLocalString(child<Label>("labProgress"), i18nt(841003));
	showDebugNode();
}

void CommonDownloadView::refreshProgress(int progress, int total)
{
	if (isCounting_)
		setLocalString(child<Label>("labProgress"), i18nt(841002, {{"num1", progress}, {"num2", total}}));
}

void CommonDownloadView::showProgressLayout(int progress, int total)
{
	// Has to be set before the call below: refreshProgress() writes nothing while the flag is
	// false.
	isCounting_ = true;
	refreshProgress(progress, total);
}

void CommonDownloadView::setDebugInfo(const std::vector<std::string> &modules)
{
	std::string lines;
	for (auto &module : modules)
		lines += module + "\n";
	child<Label>("lblDebug")->setString(lines);
}

void CommonDownloadView::showDebugNode()
{
	child("lblDebug")->setVisible(localSettings().getItem("Game:showBattleDownlodingDebug-bool").toBool());
}

void CommonDownloadView::onDestroy(bool cleanup, bool byExit)
{
	touchPanel::onDestroy(cleanup, byExit);
	// The member is emptied before stop(), so a stop that leads back here finds nothing to stop
	// again.
	if (auto context = std::exchange(downloadContext, nullptr))
		context->stop();
}

DownloadFailMsgBox::DownloadFailMsgBox(Node &layout) : touchPanel(layout)
{
	setCantNavigateBack();
	setAutoClose(false);
	for (auto &button : {btnDefine, btnCancel}) {
		button->setVisible(true);
		button->setSoundName("sound_common_confirmed");
		button->setCheckReconnect(false);
		button->setClickCallback([this] { closePanel(); });
	}
	setLocalString(btnDefine->getTitleRenderer(), i18nt(610024));
	setLocalString(btnCancel->getTitleRenderer(), i18nt(160004));
	setLocalString(child<Label>("labTitle"), i18nt(725002));
	setLocalString(child<Label>("labDescribe"), i18nt(841001));
}

void DownloadFailMsgBox::onInit(const Args &args)
{
	std::string lines;
	for (auto &module : args.modules)
		lines += module + "\n";
	developer::showLabel(node, lines, {10, 10});
	Ref<Node> imgBg = child("imgBg");
	// btnInvalid copies the size of imgBg, which is only up to date once the layout has run.
	forceDoLayout(*imgBg);
	child("btnInvalid")->setContentSize(imgBg->getContentSize());
}

} // namespace game
