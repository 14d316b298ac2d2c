#include "engine/media/Skeleton.h"
#include "engine/media/VideoSprite.h"
#include "engine/node/Director.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct FilmTest : testing::Test {
	void frames(int count, double seconds = 1 / 60.0)
	{
		for (int i = 0; i < count; i++)
			director.frame(seconds);
	}
	test::TempFolder folder;
	FileUtils files{folder.path + "own", {folder.path + "res", FileUtils::defaultPackagedPath()}};
	Director director;
	Scope owner;
	std::string told;
};

} // namespace

TEST_F(FilmTest, VideosTellInOrderWhatHappensSeenOrNot)
{
	auto video = make<VideoSprite>();
	auto listen = [&] {
		video->setFrameEventCallback(owner, [&](const std::string &event) { told += event + " "; });
		video->setCompleteCallback(owner, [&] { told += "done "; });
	};
	listen();
	video->setFile(videoPath("vfx_skill01_hero_10020"));
	EXPECT_EQ(30, video->getFrameCount());
	video->addFrameEvent(63, "Next");
	video->addFrameEvent(10, "Hit");
	video->prepare(owner, [&] { told += "ready "; });
	video->setVisible(false);
	EXPECT_EQ("", told);
	frames(60);
	EXPECT_EQ("ready ", told);
	video->start();
	frames(1, 60); // a very long frame
	EXPECT_EQ("ready Hit Next done ", told);
	EXPECT_FALSE(video->isPlaying());

	told.clear();
	video->setLoop(true);
	video->setPlayFrame(11);
	video->setSpeed(20, 10);
	video->start();
	frames(40); // two passes and a bit of 12 frames each
	EXPECT_EQ("Hit Hit Hit ", told);

	told.clear();
	video = make<VideoSprite>(); // its file comes later
	listen();
	video->setFile("media/later.usm");
	video->start();
	frames(100);
	EXPECT_EQ(0, video->getFrameCount());
	files.write(folder.path + "res/media/later.usm", "later 200x100 6");
	files.purgeCachedEntries();
	video->replaceFile("media/later.usm");
	EXPECT_EQ(Size(200, 100), video->getContentSize());
	frames(14);
	EXPECT_EQ("done ", told);
}

TEST_F(FilmTest, SkeletonsTellTheirPassesAndCarryNodes)
{
	auto hero = make<Skeleton>("spine/action_hero_10011.skel", "spine/action_hero_10011.atlas", 0.5);
	director.scene().addChild(hero);
	auto note = [&](const char *kind) {
		return [this, kind](const Skeleton::Event &event) { told += kind + event.animation + std::to_string(event.loop) + event.event + " "; };
	};
	hero->setHandler(Skeleton::EventKind::start, owner, note("+"));
	hero->setHandler(Skeleton::EventKind::complete, owner, note("="));
	hero->setHandler(Skeleton::EventKind::end, owner, note("-"));
	hero->setHandler(Skeleton::EventKind::event, owner, note("!"));
	hero->setAnimation(0, "attack", false);
	hero->addAnimation(0, "idle", true);
	frames(1, 2.7);
	EXPECT_EQ("+attack0 !attack0skillaction1 =attack0 -attack0 +idle0 !idle0skillaction1 =idle0 !idle1skillaction1 ", told);

	auto flag = make<Node>();
	hero->addChild(flag);
	hero->attachToBone(flag, "bone_1");
	std::vector<Point> places;
	for (int round = 0; round < 2; round++) { // a pose depends on the time since the start alone
		hero->setAnimation(0, "attack", true);
		hero->advance(0.4);
		places.push_back(flag->getPosition());
	}
	EXPECT_EQ(places[0], places[1]);
	hero->advance(0.3);
	EXPECT_NE(places[0], flag->getPosition());

	auto copy = Ref<Skeleton>(static_cast<Skeleton *>(hero->clone().get()));
	EXPECT_EQ("attack", copy->getCurrentAnimation());
	hero->setHandler(Skeleton::EventKind::complete, owner, [&](const Skeleton::Event &) { hero->removeFromParent(); });
	frames(3, 5);
	EXPECT_FALSE(hero);
}
