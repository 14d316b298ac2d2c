#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "support/Game.h"

using namespace game;

namespace {

struct SoundsTest : test::Game {
	engine::Button *row(const std::string &name, engine::Node &in = *gUIMgr->getRoot()) // of a list
	{
		if (auto label = in.find<engine::Label>("lab"); label && label->getString() == "[" + name + "]" && label->isShown())
			if (auto button = dynamic_cast<engine::Button *>(&in))
				return button;
		for (auto &child : in.getChildren())
			if (auto found = row(name, *child))
				return found;
		return nullptr;
	}
	void pick(const std::string &name)
	{
		auto button = row(name);
		ASSERT_TRUE(button) << name;
		button->simulateClick();
		wait(0.1);
	}
	std::string title(const char *button) { return dynamic_cast<engine::Button &>(*actor().find(button)).getTitleText(); }
	void type(const char *box, const std::string &text) { dynamic_cast<engine::EditBox &>(*actor().find(box)).setString(text); }
};

} // namespace

TEST_F(SoundsTest, SheetsLeadToCuesAndLabels)
{
	logIn();
	gUIMgr->show("testAudio");
	wait(0.5);
	EXPECT_FALSE(isShown("column2/input"));
	pick("BGM");
	EXPECT_FALSE(isShown("btnCity"));
	pick("BGM_switch");
	tap("btnCity"); // without a label
	EXPECT_TRUE(gGlobalVal->bgm.empty());
	pick("BGM0007");
	EXPECT_EQ(soundAux->getPlayingSelectorInfo().labelName, "BGM0007");
	tap("btnCity");
	EXPECT_EQ(gGlobalVal->bgm["MainCityView"], "BGM0007");
	pick("battle");
	EXPECT_FALSE(isShown("btnCity"));
	EXPECT_FALSE(isShown("column3/input"));
	EXPECT_FALSE(row("BGM_switch"));
}

TEST_F(SoundsTest, SoundsObeyTheirControls)
{
	logIn();
	gUIMgr->show("testAudioControl");
	wait(0.5);
	auto isPaused = [](int type) { return engine::audio().isPause(engine::Audio::Type(type)); };
	tap("row1/btnPause");
	EXPECT_TRUE(isPaused(SoundDef::MusicType::SOUND));
	EXPECT_FALSE(isPaused(SoundDef::MusicType::BGM));
	EXPECT_EQ(title("row1/btnPause"), "已暂停");
	tap("row1/btnPause");
	EXPECT_FALSE(isPaused(SoundDef::MusicType::SOUND));
	for (auto [text, speed] : {std::pair("0", 0.0), {"fast", 0.0}, {"", 0.0}, {"2", 2.0}}) {
		type("inputSpeed", text);
		tap("btnSpeed");
		EXPECT_EQ(soundAux->getAllSpeed(), speed) << text;
		EXPECT_EQ(isPaused(SoundDef::MusicType::VOICE), speed == 0) << text;
	}
	EXPECT_EQ(title("btnLanguage"), "切换到cn(当前en)");
	tap("btnLanguage"); // the title tells what came of it
	EXPECT_EQ(title("btnLanguage"), gConfig->getLanguage() == "en" ? "切换到cn(当前en)" : "切换到en(当前cn)");
}
