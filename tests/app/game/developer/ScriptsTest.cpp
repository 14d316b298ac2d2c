#include "app/game/developer/panel/RemoteConsole.h"
#include "app/game/developer/scripts/DebugScripts.h"
#include "app/game/gameFlow/gameFlow.h"
#include "engine/net/Tcp.h"
#include "support/Complaints.h"
#include "support/Game.h"

#include <sstream>

using namespace game;

// Scripts as a developer sends them, from a terminal.
struct ScriptsTest : test::Game {
	ScriptsTest()
	{
		logIn();
		developer::RemoteConsole::open(0);
		wait(0.1);
		auto console = gGameFlowContext->getSub<developer::RemoteConsole>(developer::RemoteConsole::name);
		EXPECT_TRUE(waitUntil([&] { return terminal_.connect("127.0.0.1", console->port()); }));
	}

	void say(const std::string &text) { terminal_.send(text); }
	std::string hear(const std::string &end = "\n") // up to this
	{
		std::string heard;
		EXPECT_TRUE(waitUntil([&] { return (heard += terminal_.receive().data).ends_with(end); })) << heard;
		return heard.substr(0, heard.size() - end.size());
	}
	std::string done(const std::string &script)
	{
		say("done " + script + "\n");
		return hear();
	}

private:
	engine::TcpClient terminal_;
};

TEST_F(ScriptsTest, WhatOneSetsTheNextOneKnows)
{
	EXPECT_EQ(done("gold = 5; var silver = 3"), "5");
	EXPECT_EQ(done("function sum() { return gold + silver }"), "");
	EXPECT_EQ(done("print('sum', sum(), [gold], '😀'); sum() + 1"), "sum 8 [5] 😀\n9");
	EXPECT_EQ(done("try { nobody() } catch (error) { print(error) }"), "ReferenceError: identifier 'nobody' undefined");
	EXPECT_EQ(done("rows = 1; rows"), "1"); // as a function is called: it is there again without the variable
	EXPECT_EQ(done("delete rows; rows('server/unlock_config', 38).unlock"), "[[1,3]]");
}

TEST_F(ScriptsTest, LinesInAFrameAreOneScript)
{
	say("----PEX----lost = 1\n");
	std::string framed =
		developer::ZadaDDebugWarpScript("var all = 0\n\nfor (var i = 1; i <= 3; i++)\n\tall += i\nall + typeof lost");
	EXPECT_TRUE(framed.starts_with("----PEX------PEX_BEGIN\n----PEX----var all = 0\n"));
	say(framed);
	EXPECT_EQ(hear(), "6undefined");
	EXPECT_NE(done("----PEX----").find("PEX ERROR"), std::string::npos); // the mark alone is a script
}

// Each is told with its trace, and neither the game nor what was set before is lost.
TEST_F(ScriptsTest, AFaultIsToldAndTheGameGoesOn)
{
	done("gold = 5; function deep() { return deep() + 1 }");
	struct Case {
		const char *script, *told;
	} cases[] = {
		{"return gold", "SyntaxError"},
		{"gold.a.b", "TypeError"},
		{"deep()", "at deep (gold = 5; function deep() { return deep(...:1)"},
		{"listen('MESSAGE_ACADEMY_UP_LEV', function again(m) { send(m.msg) }); send('MESSAGE_ACADEMY_UP_LEV')", "for ever"},
		{"var ring = {}; ring.ring = ring; print(ring)", "cyclic"},
		{"throw ''", "PEX ERROR: \n"},
		{"print('😀'.charAt(0))", "UTF-8"},
		{"open('NoView')", "no screen is called NoView"},
		{"node('btnNobody')", "no node is called btnNobody"},
		{"tap('btnNobody')", "btnNobody is not on screen"},
		{"tap(undefined)", "is not on screen"},
		{"tap('MainCityView/')", "is not on screen"},
		{"rows('server/../../localSetting')", "as in res/tables"},
		{"data('nobody')", "mainBtn"}};
	for (auto [script, told] : cases) {
		std::string heard = done(script);
		EXPECT_TRUE(heard.starts_with("-------------console error -------------\nPEX ERROR: ")) << heard;
		EXPECT_TRUE(heard.ends_with("\n" + std::string(40, '-'))) << heard;
		EXPECT_NE(heard.find(told), std::string::npos) << heard;
	}
	EXPECT_EQ(done("gold"), "5");
}

// The rows of a list have the same names, and this one stands below the edge.
TEST_F(ScriptsTest, ARowIsTappedByWhatItSays)
{
	done("open('MultipleTaskView')");
	wait(1);
	done("tap('DAILY')");
	wait(1);
	done("tap('Sweep stages 3 times/btnGo')");
	EXPECT_TRUE(waitFor("SectionInfoAdvView"));
	say("done tap('btnSweep'); node('btnSweep', {Visible: 0}).Visible\n");
	EXPECT_EQ(hear("can't be tapped now\n"), "0\nbtnSweep ");
}

// docs/panel.md shows how one looks for a fault: commands, each with the answer below it.
TEST_F(ScriptsTest, WhatTheDocsShowIsAnsweredSo)
{
	std::ifstream page("docs/panel.md");
	std::string line;
	int commands = 0;
	for (bool isMore = bool(std::getline(page, line)); isMore;) {
		bool isCommand = line.starts_with("\tdone ");
		std::string command = line, told;
		while ((isMore = bool(std::getline(page, line))) && isCommand && line.starts_with('\t') && !line.starts_with("\tdone "))
			told += line.substr(1);
		if (!isCommand)
			continue;
		EXPECT_EQ(done(command.substr(6)), told) << command;
		wait(2); // a person reads, and numbers run up
		commands++;
	}
	EXPECT_EQ(commands, 4);
}
