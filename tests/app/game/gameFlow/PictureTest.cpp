/*
 * Fetches pictures from a small web server and checks which are kept as files, which are refused
 * and which are asked for again. The server notes each path in asked, so a test can tell a kept
 * answer from a new request. The second test shows pictures on a sprite, where the latest wish
 * counts.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/PictureCtrl.h"
#include "engine/draw/Jpeg.h"
#include "engine/draw/Png.h"
#include "engine/files/FileUtils.h"
#include "support/Game.h"
#include "support/WebServer.h"

using namespace game;

struct PictureTest : test::Game {
	std::vector<std::string> asked;
	test::WebServer web{[this](const std::string &request) {
		// Cuts the path out of the request line: "GET /a HTTP/1.1" gives "a", as "GET /" is five
		// characters long.
		asked.push_back(request.substr(5, request.find(' ', 5) - 5));
		engine::Pixels pixels(60, 30);
		std::string picture = asked.back() == "a" ? engine::writeJpeg(pixels) : engine::writePng(pixels);
		return asked.back() == "text"    ? test::WebServer::ok("<html>")
			   : asked.back() == "torn"  ? test::WebServer::ok(engine::writeJpeg(pixels).substr(0, 100))
			   : asked.back() == "large" ? test::WebServer::ok(std::string(5 * 1024 * 1024, 'x'))
			   : asked.back() == "busy"  ? test::WebServer::ok("", "503 Busy")
										 : test::WebServer::ok(picture);
	}};
	engine::Scope owner;

	std::string fetch(const std::string &url)
	{
		std::optional<std::string> file;
		ctrl<PictureCtrl>().fetch(owner, url, [&](const std::string &got) { file = got; });
		EXPECT_FALSE(file); // never inside the call
		EXPECT_TRUE(waitUntil([&] { return file.has_value(); }, web));
		// An empty text means the picture was refused, so a missing answer needs words of its own.
		return file.value_or("no answer");
	}
};

TEST_F(PictureTest, KeepsPicturesAndDropsTheRest)
{
	std::string file = fetch(web.url("/../a"));
	EXPECT_TRUE(file.starts_with(folder.path)) << file;
	EXPECT_EQ(engine::loadPicture(file).value_or(engine::Pixels()).width, 60);
	for (const char *bad : {"file:///etc/passwd", "javascript:alert(1)", "/etc/passwd", ""})
		EXPECT_EQ(fetch(bad), "") << bad;
	for (int time : {1, 2})
		for (const char *bad : {"/text", "/torn", "/large", "/busy"})
			EXPECT_EQ(fetch(web.url(bad)), "") << bad << time;
	// What came but was no picture, "text" and "torn", is not asked for twice; "large" and "busy"
	// are. The four bad addresses never reached the server.
	EXPECT_EQ(asked, (std::vector<std::string>{"a", "text", "torn", "large", "busy", "large", "busy"}));
	end();
	start();
	EXPECT_EQ(fetch(web.url("/../a")), file); // it is still there
	EXPECT_EQ(asked.size(), 7u);
}

TEST_F(PictureTest, ASpriteShowsTheLatestWishInItsOwnSize)
{
	auto sprite = make<Sprite>("bg_box_01.png", Size(200, 100));
	auto before = sprite->getTexture();
	sprite->as<WebPicture>()->show(web.url("/first"));
	sprite->as<WebPicture>()->show(web.url("/busy"));
	// Both fetches give the earlier wishes time to arrive. "first" is there by now but was
	// overtaken by "busy", which brings nothing, so the old texture stays.
	fetch(web.url("/first"));
	fetch(web.url("/other"));
	EXPECT_EQ(sprite->getTexture(), before);
	sprite->as<WebPicture>()->show(web.url("/first"));
	wait(0.1);
	EXPECT_NE(sprite->getTexture(), before);
	EXPECT_EQ(sprite->getContentSize(), Size(200, 100));
	sprite->dispose();
}
