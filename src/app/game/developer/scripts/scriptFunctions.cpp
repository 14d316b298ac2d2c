#include "app/game/developer/scripts/scriptFunctions.h"

#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/game/developer/diagnostics/dataDumps.h"
#include "app/game/developer/panel/RemoteConsole.h"
#include "app/game/developer/panel/nodeProperties.h"
#include "app/game/developer/scripts/DebugScripts.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/play/Actor.h"
#include "engine/base/TableText.h"
#include "engine/files/Json.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <sstream>

namespace game::developer {

namespace {

std::string written(const Value &value)
{
	return value.isText() ? value.toText() : Json::encode(value);
}

Value print(DebugScripts &scripts, const Value &arguments)
{
	std::string line;
	for (const Value &argument : arguments.items())
		line += (line.empty() ? "" : " ") + written(argument);
	scripts.print(line);
	return {};
}

Value help(DebugScripts &, const Value &)
{
	std::string lines;
	for (const ScriptFunction &function : scriptFunctions())
		lines += std::string(lines.empty() ? "" : "\n") + function.name + function.usage;
	return lines;
}

// --- data

Value rows(DebugScripts &, const Value &arguments)
{
	std::string path = arguments.at(1).toText(), kind = path.substr(0, path.find('/'));
	std::string table = path.substr(std::min(kind.size() + 1, path.size()));
	bool isName = !table.empty() && std::ranges::all_of(table, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
	if (!isName) // no way to other files
		throw std::runtime_error("a table is called like \"server/unlock_config\", as in res/tables");
	return arguments.size() < 2 ? gConfig->getTable(table, kind) : gConfig->getConfig(table, kind, arguments.at(2));
}

std::string withoutMarks(std::string text) // "%{sgreen}" and the like
{
	for (size_t begin; (begin = text.find("%{")) != text.npos;)
		text.erase(begin, text.find('}', begin) - begin + 1);
	return text;
}

Value data(DebugScripts &, const Value &arguments)
{
	std::string keys;
	for (const DataDump &dump : dataDumps()) {
		if (arguments.at(1) == dump.key)
			return withoutMarks(dump.text(arguments.at(2).toWhole()));
		keys += std::string(" ") + dump.key;
	}
	throw std::runtime_error("there is data of" + keys);
}

Value chapter(DebugScripts &, const Value &arguments)
{
	return ctrl<ChapterBattleCtrl>().getChaptersInfo(arguments.at(1).toInt());
}

// --- nodes

std::optional<std::string> textOf(const Node &node) // a button's title is no child of it
{
	if (auto *label = dynamic_cast<const Label *>(&node))
		return label->getString();
	auto *button = dynamic_cast<const Button *>(&node);
	return button && !button->getTitleText().empty() ? std::optional(button->getTitleText()) : std::nullopt;
}

Ref<Node> withText(const Node &in, std::string_view text) // the topmost
{
	auto &children = in.getChildren();
	for (auto child = children.rbegin(); child != children.rend(); ++child) {
		if (!(*child)->isVisible())
			continue;
		if (Ref<Node> found = withText(**child, text))
			return found;
		if (textOf(**child) == text)
			return *child;
	}
	return {};
}

// By name, else by what is written there: the rows of a list all have the same names.
Ref<Node> shownAt(std::string_view path)
{
	if (path.empty() || path.ends_with('/')) // many nodes have no name, and somebody would tap one of them
		return {};
	if (Ref<Node> node = Actor::find(path))
		return node;
	size_t slash = std::min(path.find('/'), path.size());
	Ref<Node> text = withText(director().scene(), path.substr(0, slash));
	if (slash == path.size())
		return text;
	for (const Node *row = text.get(); row; row = row->getParent())
		if (Ref<Node> found = row->find(path.substr(slash + 1)))
			return found;
	return {};
}

// What is shown comes first; what is hidden is found, too.
Ref<Node> nodeAt(const Value &path)
{
	Ref<Node> node = shownAt(path.text());
	if (!node) {
		node = Ref<Node>(&director().scene());
		std::istringstream names(path.toText());
		for (std::string name; node && std::getline(names, name, '/');)
			node = node->find(name);
	}
	if (!node || path.toText().empty())
		throw std::runtime_error("no node is called " + path.toText());
	return node;
}

void change(Node &node, const std::string &name, const Value &wanted)
{
	if (auto *label = dynamic_cast<Label *>(&node); label && name == "String")
		return label->setString(wanted.toText());
	for (const NodeProperty &property : nodeProperties())
		if (property.name == name) {
			std::vector<double> numbers = property.get(node);
			for (size_t i = 0; i < numbers.size(); i++)
				numbers[i] = (wanted.isList() ? wanted.at(int64_t(i) + 1) : wanted).toReal(numbers[i]);
			return property.set(node, numbers);
		}
	throw std::runtime_error("this node has no " + name);
}

Value node(DebugScripts &, const Value &arguments)
{
	Ref<Node> node = nodeAt(arguments.at(1));
	for (auto [name, value] : arguments.at(2).entries())
		change(*node, name.toText(), value);
	Value told = Value::table();
	for (const NodeProperty &property : nodeProperties()) {
		std::vector<double> numbers = property.get(*node);
		told.set(property.name, numbers.size() == 1 ? Value(numbers[0]) : Value(numbers));
	}
	if (auto *label = dynamic_cast<Label *>(node.get()))
		told.set("String", label->getString());
	return told;
}

void addTree(const Node &node, int depth, std::string &lines)
{
	std::optional<std::string> text = textOf(node);
	lines += (lines.empty() ? "" : "\n") + std::string(size_t(depth) * 2, ' ') + (node.getName().empty() ? "-" : node.getName()) +
			 (node.isVisible() ? "" : " (hidden)") + (text ? " " + Json::encode(*text) : "");
	for (const Ref<Node> &child : node.getChildren())
		addTree(*child, depth + 1, lines);
}

Value tree(DebugScripts &, const Value &arguments)
{
	std::string lines;
	addTree(arguments.empty() ? director().scene() : *nodeAt(arguments.at(1)), 0, lines);
	return lines;
}

Value tap(DebugScripts &scripts, const Value &arguments)
{
	Ref<Node> node = shownAt(arguments.at(1).text());
	if (!node || !node->isShown())
		throw std::runtime_error(arguments.at(1).toText() + " is not on screen");
	scripts.tap(node);
	return {};
}

// --- messages

Value sendMessage(DebugScripts &, const Value &arguments)
{
	std::string name = arguments.at(1).toText();
	if (!gMessage->getMessageByDefine(name))
		throw std::runtime_error("no message is called " + name);
	Value message = arguments.at(2).isTable() ? arguments.at(2) : Value::table();
	message.set("msg", name);
	gMessage->send(message);
	return {};
}

Value listenTo(DebugScripts &scripts, const Value &arguments)
{
	scripts.listen(arguments.at(1).toText(), arguments.at(2).toInt());
	return {};
}

// A command takes its arguments as they are typed in a line.
ScriptFunction asFunction(const RemoteConsole::Command &command)
{
	return {command.name, std::string("(...): ") + command.usage, [run = command.run](DebugScripts &, const Value &arguments) {
				std::string line;
				for (const Value &argument : arguments.items())
					line += (line.empty() ? "" : " ") +
							(argument.isTable() || argument.isList() ? serialize(argument) : argument.toText());
				std::string answer = run(line);
				return answer.empty() ? Value() : Value(answer);
			}};
}

} // namespace

std::vector<ScriptFunction> scriptFunctions()
{
	std::vector<ScriptFunction> functions{
		{"help", "()", help},
		{"print", "(anything, ...)", print},
		{"rows", "('server/unlock_config', 38): a row, without the id all of them", rows},
		{"data", "('mainBtn', 38): what a controller knows, as testDataLog tells it", data},
		{"chapter", "(901000001): how far the player has come in it; nothing while it is closed", chapter},
		{"tree", "('Screen'): its nodes, with their texts", tree},
		{"node", "('Screen/name', {Position: [10, 20]}): changes a node, and tells what it is like", node},
		{"tap", "('Screen/name'), or by what is written there or beside it: 'DAILY', 'Win 3 stages/btnGo'", tap},
		{"send", "('MESSAGE_X', {...})", sendMessage},
		{"listen", "('MESSAGE_X', function (message) {...}): only the last one; without any it prints the message", listenTo},
	};
	for (const RemoteConsole::Command &command : RemoteConsole::commands())
		functions.push_back(asFunction(command));
	return functions;
}

} // namespace game::developer
