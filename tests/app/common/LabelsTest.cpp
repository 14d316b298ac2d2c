/*
 * Checks labels that rewrite themselves, either when the language changes or as seconds pass. The
 * fixture keeps one label in a scene and sets up the services it needs; speak swaps the texts and
 * announces it, and seconds advances clock and frames while collecting what the label shows. The
 * countdown results are therefore whole sequences, with an empty entry where the label is blank.
 */
#include "app/common/Cd/CdMgr.h"
#include "app/common/Cd/TimeText.h"
#include "app/common/gameMessageManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "engine/text/FontModelMgr.h"
#include "engine/text/Label.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct LabelsTest : testing::Test {
	LabelsTest()
	{
		gMessage = &bus;
		gTexts = &texts;
		gTimeTrigger = &triggers;
		gCdMgr = &cooldowns;
		director.scene().addChild(label);
		speak("%{n} seats");
	}
	// The labels leave the scene while the services they may still use are in place.
	~LabelsTest() override
	{
		director.scene().removeAllChildren();
		gMessage = nullptr;
		gTexts = nullptr;
		gTimeTrigger = nullptr;
		gCdMgr = nullptr;
		engine::setLogSink({});
	}
	// The message follows the new data, so a label that reads its text again on hearing it finds
	// the new one. The second entry is the pattern of the countdowns.
	void speak(const std::string &text)
	{
		texts.setOriginalData(Value::table({{1, text}, {450051, "%{minute}:%{sec}"}}));
		send("MESSAGE_LOCALIZATION_CHANGED");
	}
	// what the label shows now and after each second
	std::string seconds(int count)
	{
		// Gives count + 1 entries, since the text before the first second is included. The clock
		// moves before the frame, so the frame works with the new time.
		std::string all = label->getString();
		for (int i = 0; i < count; i++) {
			serverTime++;
			director.frame(1);
			all += "|" + label->getString();
		}
		return all;
	}

	engine::FileUtils files;
	engine::LogSink quiet = engine::setLogSink([](std::string_view) {});
	engine::Director director;
	double serverTime = 1000;
	gameMessageManager bus;
	TextTable texts;
	timeTrigger triggers{engine::Ref<engine::Scheduler>(&director.scheduler()), [this] { return serverTime; }};
	CdMgr cooldowns{triggers};
	engine::Ref<engine::Label> label = engine::make<engine::Label>();
};

} // namespace

TEST_F(LabelsTest, DeferredTextsShowThemselvesInANewLanguage)
{
	setLocalString(label, i18nt(1, {{"n", 3}}), true);
	EXPECT_EQ("3 SEATS", label->getString());
	speak("%{n} Stühle");
	EXPECT_EQ("3 STÜHLE", label->getString());
	// A plain string ends the tie to the deferred text, so the next language leaves it alone.
	label->setString("plain");
	speak("%{n} seats");
	EXPECT_EQ("plain", label->getString());

	setLocalString(label, i18nt(1, {{"n", 4}}));
	label->removeFromParent(false);
	speak("%{n} places");
	EXPECT_EQ("4 places", label->getString()) << "it may come back";
	director.scene().addChild(label);
	auto copy = label->clone();
	director.scene().addChild(copy);
	speak("%{n} seats");
	EXPECT_EQ("4 seats", static_cast<engine::Label &>(*copy).getString());

	texts.isDebug = texts.isShowTextMould = true;
	label->setString("plain");
	EXPECT_EQ("(0)plain", label->getString());
	engine::FontModelMgr::getInstance().addFontModel(R"({"name": "54_TUBIAODI"})");
	label->setFontModelName("54_TUBIAODI");
	// The prefix is brought up to date by a frame, not by the change of model itself.
	director.frame(0.1);
	EXPECT_EQ("(54)plain", label->getString()) << "the number follows the model";
	texts.isShowTextMould = false;
	speak("");
	EXPECT_EQ("plain", label->getString());
}

TEST_F(LabelsTest, LabelsCountDown)
{
	auto *time = label->as<TimeText>();
	int ended = 0;
	time->setTimeEndCallback([&] { ended++; });
	time->startCountdown(2);
	// Starting again replaces the running countdown, which is why the end is counted once below.
	time->startCountdown(2);
	EXPECT_EQ("0:2|0:1||", seconds(3));
	EXPECT_EQ(1, ended);
	time->startTimestamp(serverTime + 2);
	serverTime++; // the server's clock has jumped
	// The clock moved 1 without a frame, so the first entry is still old. One more second reaches
	// the end, and the label goes from 2 to blank.
	EXPECT_EQ("0:2||", seconds(2));
	time->startTimestamp(serverTime - 1);
	EXPECT_EQ("|", seconds(1));
	EXPECT_EQ(2, ended);
}

TEST_F(LabelsTest, StaminaLabelsStopWhileTheyAreHidden)
{
	struct : Owner {
	} owner;
	bool isFull = false;
	cooldowns.setStaminaRule(owner, 4, {[] {}, [&] { return isFull; }, [] { return 3.0; }, ""});
	auto *time = label->as<STACdTimeText>();
	time->setInfo(4);
	time->start();
	EXPECT_EQ("0:3|0:2|0:1||", seconds(4));
	time->start();
	director.scene().setVisible(false);
	// Hiding the scene above the label is enough. The countdown ends there instead of pausing:
	// visible again, it still shows 0:3 a second later.
	EXPECT_EQ("0:3|0:3", seconds(1));
	director.scene().setVisible(true);
	EXPECT_EQ("0:3|0:3", seconds(1));
	isFull = true;
	time->start();
	EXPECT_EQ("|", seconds(1));
}
