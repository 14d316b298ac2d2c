/*
 * Checks how heads are chosen and drawn: the icon that follows from a lord's dress, a hero's head
 * put onto a plain node, and pictures from a web server in place of the icon. The last two tests
 * run a small server that notes the path of each request. So they can check the order and number
 * of the requests as well as what the sprites show.
 */
#include "app/common/ui/UIUtil.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/developer/phone/PlayedPhone.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "engine/draw/Png.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "support/Game.h"
#include "support/WebServer.h"

using namespace game;

struct HeadsTest : test::Game {};

TEST_F(HeadsTest, LordsLookAsTheyAreDressed)
{
	// Three zeros give no icon, and an imageHeadID like 999 falls back to the first king. In the
	// suit 870100001, headID 1 keeps the face of imageHeadID 2, while 870400001 brings an icon of
	// its own that goes before both.
	struct {
		int headID, suitID, imageHeadID;
		const char *icon;
	} cases[] = {{0, 0, 0, ""},
				 {0, 0, 5, "Avatar_head_king_5"},
				 {2, 2, 2, "Avatar_head_queen_2"},
				 {1, 870100001, 2, "Avatar_head_queen_2_wears_17"}, // her own face in the new dress
				 {870400001, 870100001, 2, "Avatar_head_king_16"},  // a head that was put on by itself
				 {0, 0, 999, "Avatar_head_king_1"}};
	for (auto &one : cases)
		EXPECT_EQ(PlayerDressCtr::getHeadIconFromDress(one.headID, one.suitID, one.imageHeadID), one.icon);
}

TEST_F(HeadsTest, AnyNodeBecomesAHerosHead)
{
	logIn();
	auto place = make<Node>();
	place->setContentSize(48, 48);
	auto *head = place->as<heroHeadBox>();
	head->initData(200100002);
	EXPECT_EQ(place->find<Label>("labLevel")->getString(), "20");
	EXPECT_LE(place->getChildren()[0]->getScale(), 0.5); // it fits into the node
	int tapped = 0;
	head->setHandle([&](const Hero &hero) { tapped = hero.getHeroID(); });
	place->find<Button>("btnTouch")->simulateClick();
	EXPECT_EQ(tapped, 200100002);
	// Without a hero the head is hidden but stays usable: the click that follows must do no harm.
	head->init(nullptr);
	place->find<Button>("btnTouch")->simulateClick();
	EXPECT_FALSE(place->find("nodeHead")->isVisible());
	place->dispose();
}

TEST_F(HeadsTest, PicturesThatLordsHavePutInPlaceOfTheirHeads)
{
	logIn();
	std::vector<std::string> asked;
	bool isOpen = false;
	// Until isOpen is set the requests get an empty answer and stay pending. After that each path
	// gets a picture of 120 by 80, except gone, which gets a 404.
	test::WebServer web{[&](const std::string &request) {
		// GET, the blank and the slash take 5 characters, so "GET /a HTTP/1.1" gives "a".
		asked.push_back(request.substr(5, request.find(' ', 5) - 5));
		return !isOpen                  ? ""
			   : asked.back() == "gone" ? test::WebServer::ok("", "404 Not Found")
										: test::WebServer::ok(engine::writePng(engine::Pixels(120, 80)));
	}};
	gSvrConfig->avatarAddr = web.url("/%s");
	auto pass = [&](auto isDone) { EXPECT_TRUE(waitUntil(isDone, web)); };
	std::map<std::string, Ref<Node>> heads;
	// A place keeps its node between calls, so a second call with another avatar does what a
	// reused cell does.
	auto show = [&](const std::string &place, const char *avatar) {
		auto &head = heads[place];
		if (!head)
			head = loadLayout("headIcon");
		UIUtil::updateHeadNode(*head, Value::table({{"headID", 2}, {"suitID", 2}, {"imageHeadID", 2}, {"avatar", avatar}}));
	};
	auto shown = [&](const char *place) { return heads[place]->find<Sprite>("iconPlayerHead")->getSpriteFrame()->name; };

	for (const char *lord : {"a", "b", "c", "d", "../e", "gone"})
		show(lord, lord);
	show("twice", "a");
	// Seven heads want six different pictures. Only four requests go out while none is answered,
	// and the two heads that want a share one.
	pass([&] { return asked.size() == 4; });
	EXPECT_EQ(asked, (std::vector<std::string>{"a", "b", "c", "d"}));
	EXPECT_EQ(shown("a"), "Avatar_head_queen_2"); // until his own is there

	show("b", "");         // the cell shows somebody else by now
	heads["c"]->dispose(); // or has gone
	isOpen = true;
	gSvrConfig->avatarAddr = web.url("/%s");
	wait(31); // those that were never answered are given up, and the latest wish comes first
	pass([&] { return shown("../e") == "../e"; });
	// Skips the four from before. Of the two that had to wait, gone was wished for last and is
	// asked for first. The slash in ../e is escaped, so that it stays part of the name.
	EXPECT_EQ((std::vector(asked.begin() + 4, asked.end())), (std::vector<std::string>{"gone", "..%2Fe"}));
	EXPECT_EQ(heads["../e"]->find<Sprite>("iconPlayerHead")->getPictureSize(), Size(100, 80));
	EXPECT_EQ(shown("gone"), "Avatar_head_queen_2");
	show("a", "a");
	pass([&] { return shown("a") == "a"; });
	EXPECT_EQ(shown("b"), "Avatar_head_queen_2");

	gSvrConfig->bigAvatarAddr = web.url("/big-%s"); // for heads that are shown large
	heads["large"] = loadLayout("headIcon");
	heads["large"]->setScale(1.7);
	show("large", "a");
	pass([&] { return shown("large") == "a"; });
	// At a scale of 1.7 the picture comes from bigAvatarAddr, although the small one of a is
	// already there, and it keeps its full width of 120 instead of 100.
	EXPECT_EQ(asked.back(), "big-a");
	EXPECT_EQ(heads["large"]->find<Sprite>("iconPlayerHead")->getPictureSize(), Size(120, 80));
	for (auto &[place, head] : heads)
		head->dispose();
}

TEST_F(HeadsTest, APhoneBringsPicturesThatNoAddressHas)
{
	logIn();
	developer::PlayedPhone::play("android");
	std::vector<std::string> asked;
	test::WebServer web{[&](const std::string &request) {
		asked.push_back(request.substr(5, request.find(' ', 5) - 5));
		// The first lord gets an answer that is no picture; the others get one of 120 by 80.
		return asked.back() == "1" ? test::WebServer::ok("none") : test::WebServer::ok(engine::writePng(engine::Pixels(120, 80)));
	}};
	std::vector<Ref<Node>> heads;
	for (int lord = 1; lord <= 6; lord++) {
		heads.push_back(loadLayout("headIcon"));
		// Only the sixth head is large, so it keeps the width of 120 while the fifth ends up with
		// 100.
		heads.back()->setScale(lord == 6 ? 1.7 : 1);
		UIUtil::updateHeadNode(*heads.back(), Value::table({{"headID", 2}, {"avatar", web.url("/") + std::to_string(lord)}}));
	}
	auto widthOf = [&](size_t lord) { return heads[lord - 1]->find<Sprite>("iconPlayerHead")->getPictureSize().width; };
	EXPECT_TRUE(waitUntil([&] { return widthOf(5) == 100; }, web)) << "the first that had none made room";
	EXPECT_EQ(widthOf(6), 120);
	EXPECT_EQ(asked.size(), 6u);
	for (auto &head : heads)
		head->dispose();
	// The played phone isn't tied to this test, so it is set back for those that follow.
	developer::PlayedPhone::play("desktop");
}
