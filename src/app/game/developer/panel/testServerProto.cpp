/*
 * Takes a request name and its arguments as typed text, sends them through gGameServer and prints
 * the answer with its code. ask() stops with a tip at the first thing that doesn't fit. The answer
 * arrives later through the callback and goes to show(), which replaces the former text and fits
 * the scroll area to it.
 */
#include "app/common/ui/basePanel.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/valueDump.h"
#include "app/game/gameFlow/GameServer.h"
#include "engine/base/TableText.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ScrollView.h"

// Sends any request of the protocol by its name, and shows the answer.
namespace game::developer {

namespace {

class testServerProto : public basePanel {
public:
	explicit testServerProto(Node &layout) : basePanel(layout)
	{
		setHaveTextField(true);
		child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
		child<Button>("btnDefine")->setClickCallback([this] { ask(); });
	}

private:
	void ask()
	{
		std::string name = child<EditBox>("inputCmd")->getString(), typed = child<EditBox>("inputArgs")->getString(), problem;
		if (name.empty())
			return ZadaDShowMsgTip("cmd不能为空");
		Value args = readArguments(typed.empty() ? "{}" : typed, &problem);
		if (!args)
			return ZadaDShowMsgTip("args: " + problem);
		auto answered = [this](const Value &content, int code) {
			show(dumpString(content) + "\ncode = " + std::to_string(code));
		};
		// A server that isn't there and a request() that returns false end in the same tip.
		if (!gGameServer || !gGameServer->request(*this, name, args, answered))
			ZadaDShowMsgTip("没有发送: " + name);
	}

	void show(const std::string &text)
	{
		auto view = child<ScrollView>("scrollView");
		labResult->setString(text);
		// The text is set before this, since its height decides the size. The area is never lower
		// than the view: in a view 300 high, a text of 50 gives 300 and a text of 500 gives 520.
		Size inner{view->getContentSize().width,
				   std::max(view->getContentSize().height, labResult->getContentSize().height + 20)};
		view->setInnerContainerSize(inner);
		labResult->setPosition(10, inner.height - 10);
		view->jumpToTop();
	}

	Ref<Label> labResult = child<Label>("labResult");
};

const Screen<testServerProto> testServerProtoScreen{"testServerProto"};

} // namespace

} // namespace game::developer
