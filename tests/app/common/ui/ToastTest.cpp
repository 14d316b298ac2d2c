#include "app/common/ui/commonPromptTip.h"
#include "app/common/ui/msgTip.h"
#include "support/Screens.h"

using namespace game;

struct ToastTest : test::Screens {};

TEST_F(ToastTest, GrowsWithItsMessageUpToAPoint)
{
	auto tip = commonPromptTip::create();
	tip->addToCurrentScene();
	auto height = [&] { return tip->node.find("Image_1")->getContentSize().height; };
	auto message = tip->child<engine::Label>("Text_message");
	auto words = [](int count) {
		std::string text;
		while (count-- > 0)
			text += "word ";
		return text;
	};

	tip->showTip("Done");
	EXPECT_EQ(height(), 49);
	tip->showTip(words(20));
	EXPECT_EQ(message->getContentSize().width, 450);
	EXPECT_EQ(height(), message->getContentSize().height + 23);
	tip->showTip(words(200));
	EXPECT_EQ(height(), 123);
	tip->showTip(words(200), "icon_crystal");
	EXPECT_EQ(height(), 83);
	EXPECT_EQ(tip->child("Image_IconBg")->getChildren().size(), 1u);
	tip->showTip("Done");
	EXPECT_EQ(height(), 49);
	EXPECT_FALSE(isShown("Image_IconBg"));
}

TEST_F(ToastTest, OneAtATimeAndGoneAfterAWhile)
{
	ZadaDShowMsgTip("One");
	wait(0.5);
	ZadaDShowMsgTip("Two");
	EXPECT_EQ(text("PromptStationTip"), "Two");
	wait(2);
	EXPECT_FALSE(isShown("PromptStationTip"));
}
