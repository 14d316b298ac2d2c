/*
 * Separate tools for developers, called directly or from the cheat panel: some draw outlines
 * around nodes, some write values to the log, and some act on the game itself. They share no
 * state. The names over buildings work by messages: a small component on each building listens for
 * show and hide, and whoever notices the touch sends them.
 */
#include "app/game/developer/aids/aids.h"

#include "app/common/helpers/settings.h"
#include "app/common/helpers/timers.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/baseView.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CollectDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/developer/panel/valueDump.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/window/Window.h"

namespace game::developer {

// --- outlines

Ref<DrawNode> ZadaDShowBoundingbox(Node &node, const Bounds &param)
{
	Rect box = param.isCascade ? node.cascadeBox() : node.box();
	const Rect &more = param.offsetBound;
	// Position and size are changed separately, so to widen the box by 5 on each side the offset
	// has to be {-5, -5, 10, 10}.
	box = {box.x + more.x, box.y + more.y, box.width + more.width, box.height + more.height};
	log("boundingbox " + std::to_string(box.x) + ", " + std::to_string(box.y) + ", " + std::to_string(box.width) + ", " +
		std::to_string(box.height));
	// The outline is drawn in the parent, next to the node. Without a parent the box is only
	// logged, and the caller gets an empty reference.
	Node *parent = node.getParent();
	if (!parent)
		return {};
	std::string name = "_drawNode" + std::to_string(node.identity()); // one for each node
	Ref<DrawNode> drawn(dynamic_cast<DrawNode *>(parent->childByName(name).get()));
	// A later call finds the same outline by its name, then clears it and draws it again.
	// param.zOrder therefore counts only when the outline is first made.
	if (!drawn) {
		drawn = make<DrawNode>();
		parent->addChild(drawn, param.zOrder, name);
		// As a sibling the outline wouldn't vanish with the node, so it is removed when the node
		// is destroyed.
		node.onDestroyed(*drawn, [&drawn = *drawn] { drawn.removeFromParent(); });
	}
	drawn->clear();
	drawn->rectangle(box, {0, 0, 0, 0}, param.rt, 1);
	drawn->point({box.x, box.y}, 6, param.color);
	return drawn;
}

Ref<DrawNode> ZadaDDrawBorderArea(Size size, Node *target, int zOrder)
{
	auto drawn = make<DrawNode>();
	drawn->rectangle({-size.width / 2, -size.height / 2, size.width, size.height}, {0, 0, 0, 0}, {0, 0, 0, 255}, 1);
	// The rectangle is centred on its own origin and so has to stand at the middle of the target.
	// With anchor (0, 0), position (100, 100) and size 80 by 40 that is (140, 120). Without a
	// target that has a parent, the outline is returned unattached and the caller has to add it.
	if (target && target->getParent()) {
		Point anchor = target->getAnchorPoint(), at = target->getPosition();
		drawn->setPosition(at.x - (anchor.x - 0.5) * size.width, at.y - (anchor.y - 0.5) * size.height);
		target->getParent()->addChild(drawn, zOrder);
	}
	return drawn;
}

void VellDrawBoundingBox(Node &target, Color color)
{
	// Only the size of the box is used, because a child is drawn from the target's own origin.
	Rect box = target.cascadeBox();
	auto drawn = make<DrawNode>();
	drawn->rectangle({0, 0, box.width, box.height}, {0, 0, 0, 0}, color, 1);
	target.addChild(drawn, 1000);
}

Ref<Button> ZadaDTestButton(Node &parent, std::function<void()> fn, bool forceShow)
{
	// On a phone without forceShow nothing is added, and the caller gets an empty reference.
	if (!device().isDesktop() && !forceShow)
		return {};
	auto button = make<Button>("btn_green_small_01.png");
	button->setContentSize(75, 75);
	button->setAnchorPoint({0.5, 0.5});
	button->getTitleRenderer()->setFontSize(20);
	button->setTitleText("go");
	button->setPosition(120, director().screen().size.height - 40);
	button->setClickCallback(std::move(fn));
	parent.addChild(button, 99);
	return button;
}

// --- on the console

void ZadaDPrint(const Value &value, const std::string &text)
{
	const std::string stars(39, '*');
	log(stars);
	if (!text.empty())
		log(text);
	log(value.isNothing() ? "the param is nil" : dumpString(value));
	log(stars);
}

void ZadaDPrintPexTable(const Value &table, int indent)
{
	std::string blanks(size_t(indent) * 4, ' ');
	for (auto [key, value] : table.entries()) {
		// Only text keys stand in quotes, which keeps the text ["1"] apart from the number [1].
		std::string name = blanks + "[" + (key.isText() ? "\"" + key.toText() + "\"" : key.toText()) + "] = ";
		if (!value.isTable() && !value.isList()) {
			log(name + (value.isText() ? "\"" + value.toText() + "\"" : value.dump()) + ",");
			continue;
		}
		log(name + "{");
		// Nested tables and lists go one level deeper, with four more blanks for each level.
		ZadaDPrintPexTable(value, indent + 1);
		log(blanks + "},");
	}
}

bool ZadaDSafeCall(const std::function<void()> &fn, const std::function<std::string(const std::string &error)> &handler)
{
	// Only errors derived from std::exception are caught; anything else thrown passes on to the
	// caller.
	try {
		fn();
		return true;
	} catch (const std::exception &error) {
		log(handler ? handler(error.what()) : error.what());
		return false;
	}
}

// --- tools

void ZadaDPrintAllBuffInfo(int collectionType)
{
	auto &income = ctrl<CollectCtrl>();
	auto yield = income.getItemBaseAddByType(collectionType);
	// The kingdom's part is what is left of the amount without the extra: 30 with an extra of 10
	// is shown as 20 and 10.
	std::string parts = "获取资源产量加成百分比说明 " + std::to_string(yield.totalNum);
	for (auto [name, amount] : {std::pair("kingdom", yield.amount - yield.extra), std::pair("heroes and attributes", yield.extra),
								std::pair("campaign", income.getStageAdd(collectionType))})
		parts += "\n" + std::string(name) + " :" + std::to_string(amount);
	showCommonMsgTip(*gUIContext, {.msg = parts, .okTxt = "确定"});
}

void ZadaDClearUpdatePacker()
{
	for (const char *folder : {"updatePerson/", "updateTest/", "updatePackage/"}) {
		std::string path = files().writablePath() + folder;
		log("removePath" + path);
		files().removeFolder(path);
	}
	// The stored table about updates is emptied together with the folders, so that it doesn't
	// speak of files that are gone.
	ZadaDConfigSet("Game:loginView:codeUpdateCache-table", Value::table());
	ZadaDShowMsgTip("清空旧版内更成功，3秒后退出游戏！");
	// The delay leaves time to read the message, which names the same 3 seconds; change both
	// together.
	ZadaDDelayCallOnce(*gUIContext, "ZadaDClearUpdatePacker", [] { askToQuit(); }, 3);
}

namespace {

// Sits on a building's node and shows or hides a label with its name when the messages come. The
// label is made at the first showing and afterwards only switched, so buildings never shown with a
// name carry none.
class cityBuildName : public baseView {
public:
	using baseView::baseView;
	void init(const TouchName &param)
	{
		// The parameters must be stored before the listeners are set up, since onMessageListener
		// registers nothing while the name is empty.
		param_ = param;
		onMessageListener();
	}

private:
	void onMessageListener() override
	{
		if (param_.name.empty())
			return;
		listen("MESSAGE_SHOW_NAME_ON_TOUCH", [this] {
			if (!label_) {
				label_ = make<Label>(param_.name, 20.0);
				label_->enableOutline({0, 0, 0}, 2);
				label_->setPosition(param_.pos);
				label_->setScale(param_.scale);
				node.addChild(label_, 10000);
			}
			label_->setVisible(true);
		});
		listen("MESSAGE_HIDE_NAME_ON_TOUCH", [this] {
			if (label_)
				label_->setVisible(false);
		});
	}

	TouchName param_;
	Ref<Label> label_;
};

} // namespace

void ZadaDShowNameOnTouchEvent(Node &building, const TouchName &param)
{
	// A building gets the component once; a later call changes nothing, even with another name or
	// position.
	if (!building.has<cityBuildName>())
		building.as<cityBuildName>()->init(param);
}

} // namespace game::developer
