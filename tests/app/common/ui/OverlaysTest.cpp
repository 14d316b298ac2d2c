/*
 * Checks the layers that cover the screen or a part of it: videos, their subtitles and the loading
 * cover. video() builds a description whose callbacks count in the fixture, ended for a video that
 * is over and stopped for one that another replaces. The tests compare these counters after set
 * times, so they rely on how long the sample videos run. Each video belongs to a Scope and falls
 * silent with it.
 */
#include "app/common/ui/overlays.h"
#include "support/Screens.h"

using namespace game;

namespace {

struct OverlaysTest : test::Screens {
	engine::Scope owner;
	int ended = 0, stopped = 0;
	FullScreenVideo video(std::string file)
	{
		return {.file = std::move(file), .onComplete = [this] { ended++; }, .canSkip = true, .onStop = [this] { stopped++; }};
	}
};

} // namespace

TEST_F(OverlaysTest, OneVideoAtATimeAndEachEndsOnce)
{
	ZadaDCreateVideoPlayer(owner, video("vfx_battle_victory"));
	wait(0.3);
	ZadaDCreateVideoPlayer(owner, video("vfx_battle_victory"));
	EXPECT_EQ(stopped, 1) << "whoever waits for the first one needn't wait any longer";
	wait(0.8);
	EXPECT_EQ(ended, 0);
	// The second video has run for 0.8 seconds without an end and is over after 1.3.
	wait(0.5);
	EXPECT_EQ(ended, 1);
	EXPECT_FALSE(isShown("videoNode"));

	ZadaDCreateVideoPlayer(owner, video("vfx_battle_victory"));
	wait(0.3);
	tap("btnSkip");
	// Long enough for the skipped video to have ended by itself, which must not count a second
	// time.
	wait(2);
	EXPECT_EQ(ended, 2);
	ZadaDCreateVideoPlayer(owner, video("nobody knows it"));
	EXPECT_EQ(ended, 2) << "not inside the call";
	wait(0.1);
	EXPECT_EQ(ended, 3);
	{
		// The owner goes while its video plays, so neither callback may come any more.
		engine::Scope gone;
		ZadaDCreateVideoPlayer(gone, video("vfx_battle_victory"));
	}
	wait(2);
	EXPECT_EQ(ended, 3);
	EXPECT_EQ(stopped, 1);
}

TEST_F(OverlaysTest, AVideoAlsoPlaysInAPlaceOfOnesOwn)
{
	auto place = engine::make<engine::Node>();
	place->setContentSize(300, 200);
	engine::director().scene().addChild(place);
	ZadaDCreateVideoPlayer(owner, video("vfx_duel_vs"));
	ZadaDRegisterVideoPlayerCallBack(owner, *place, video("vfx_battle_victory"));
	EXPECT_EQ(place->find("touchPanel")->getContentSize().width, 300);
	wait(1.3);
	// The local reference keeps the node alive, so it can still be asked for its parent.
	EXPECT_FALSE(place->getParent()) << "it goes at the end";
	EXPECT_EQ(ended, 1);
	EXPECT_TRUE(isShown("videoNode")) << "and has left the other one alone";
	ZadaDCloseVideoPlayer();
}

TEST_F(OverlaysTest, WhatIsSaidInAVideoStandsBelowItWhileItIsSaid)
{
	FullScreenVideo film = video("vfx_duel_vs");
	film.subtitles = {{0.2, 0.5, "Halt!"}, {0.8, 1.4, "Who is there?"}};
	ZadaDCreateVideoPlayer(owner, film);
	std::string heard;
	// Takes ten samples in one second, each closed by a bar. Two bars in a row therefore mean a
	// moment without words, and the last sample falls into the second line, which begins at 0.8.
	for (int i = 0; i < 10; i++) {
		wait(0.1);
		heard += text("labSubtitle") + "|";
	}
	EXPECT_NE(heard.find("|Halt!|"), std::string::npos);
	EXPECT_NE(heard.find("Halt!||"), std::string::npos) << "silence";
	EXPECT_TRUE(heard.ends_with("Who is there?|"));
	for (const char *part : {"btnSkip", "labSubtitle"}) {
		engine::Point at = engine::director().scene().find(part)->toWorld({0, 0});
		EXPECT_GT(at.x, 0) << part;
		EXPECT_GT(at.y, 0) << part;
	}
	ZadaDCloseVideoPlayer();
}

TEST_F(OverlaysTest, APartOfTheScreenWaitsAndKeepsWhatItHolds)
{
	auto part = engine::make<engine::Node>();
	part->setContentSize(300, 200);
	part->addChild(engine::make<engine::Node>(), 0, "content");
	engine::director().scene().addChild(part);
	// The second call must not add another cover: the content and one btnBlock make two children.
	for (int i = 0; i < 2; i++)
		ZadaDShowCustomizedLoading(*part, {.isHideColor = true});
	EXPECT_EQ(part->getChildren().size(), 2u);
	EXPECT_EQ(part->find("btnBlock")->getContentSize(), part->getContentSize());
	ZadaDCloseCustomizedLoading(*part);
	EXPECT_EQ(part->getChildren().size(), 1u);
}
