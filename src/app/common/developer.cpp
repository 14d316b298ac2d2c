#include "app/common/developer.h"

#include "engine/files/localSettingRead.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game::developer {

namespace {

constexpr int overAll = 1000; // that the node shows
constexpr const char *labelName = "labDeveloper";

const Tools *&tools() // set before main()
{
	static const Tools *these = nullptr;
	return these;
}

} // namespace

Tools::Tools(bool (*labels)(), void (*request)(const std::string &, const Value &), void (*entrance)(Node &))
	: showsLabels(labels), cheat(request), enter(entrance)
{
	tools() = this;
}

bool isBuild() { return tools(); }
bool showCheatLabel() { return tools() && tools()->showsLabels(); }
bool canClearStages() // until it has been switched off or on, whoever has the panel's button on his screen can
{
	Value own = localSettings().getItem("Game:onkeyBattleWin:cheat-bool");
	return tools() && (own.isBool() ? own : localSettings().getItem("System:CheatViewFlag-bool")).toBool();
}

void showLabel(Node &on, const std::string &text, Point at, double size)
{
	Ref<Node> label = on.childByName(labelName);
	if (!showCheatLabel()) {
		if (label)
			label->removeFromParent();
		return;
	}
	if (!label) {
		label = make<Label>();
		on.addChild(label, overAll, labelName);
	}
	auto &shown = static_cast<Label &>(*label);
	shown.setFontSize(size);
	shown.enableOutline({0, 0, 0}, 2);
	shown.setString(text);
	shown.setPosition(at);
}

void showButton(Node &on, const std::string &title, Point at, std::function<void()> act)
{
	if (!tools())
		return;
	std::string name = "btnDeveloper" + title;
	Ref<Node> found = on.childByName(name);
	if (!found) {
		auto made = make<Button>("btn_blue");
		made->setContentSize(160, 54);
		made->setTitleText(title);
		on.addChild(found = made, overAll, name);
	}
	auto &button = static_cast<Button &>(*found);
	button.setPosition(at);
	button.setClickCallback(std::move(act));
}

void cheat(const std::string &cmd, std::initializer_list<std::pair<Value, Value>> args)
{
	if (tools())
		tools()->cheat(cmd, Value::table(args));
}

void showEntrance(Node &scene)
{
	if (tools())
		tools()->enter(scene);
}

} // namespace game::developer
