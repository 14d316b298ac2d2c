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

TEST_F(FilmTest, SkeletonsTellTheirPasses)
{
	auto thing = make<Skeleton>("spineEffect/action_ui_test.skel"); // has no file: its movements last a second
	director.scene().addChild(thing);
	auto note = [&](const char *kind) {
		return [this, kind](const Skeleton::Event &event) {
			told += kind + event.animation + std::to_string(event.loop) + event.event + " ";
		};
	};
	thing->setHandler(Skeleton::EventKind::start, owner, note("+"));
	thing->setHandler(Skeleton::EventKind::complete, owner, note("="));
	thing->setHandler(Skeleton::EventKind::end, owner, note("-"));
	thing->setHandler(Skeleton::EventKind::event, owner, note("!"));
	thing->setAnimation(0, "attack", false);
	thing->addAnimation(0, "idle", true);
	frames(1, 2.7);
	EXPECT_EQ("+attack0 !attack0skillaction1 =attack0 -attack0 +idle0 !idle0skillaction1 =idle0 !idle1skillaction1 ", told);

	thing->setHandler(Skeleton::EventKind::complete, owner, [&](const Skeleton::Event &) { thing->removeFromParent(); });
	frames(3, 5);
	EXPECT_FALSE(thing);
}

TEST_F(FilmTest, NodesFollowBonesWhoeverTheirParentIs)
{
	auto hero = make<Skeleton>("spine/action_hero_lord_ice_2.skel", "spine/action_hero_lord_ice_2.atlas", 0.5);
	director.scene().addChild(hero);
	hero->setPosition(100, 50);
	auto own = make<Node>(), other = make<Node>();
	hero->addChild(own);
	director.scene().addChild(other);
	hero->attachToBone(own, "weapon");
	hero->attachToBone(other, "weapon");
	std::vector<Point> places;
	for (int round = 0; round < 2; round++) { // a pose depends on the time since the start alone
		hero->setAnimation(0, "attack", true);
		hero->advance(0.3);
		places.push_back(own->getPosition());
	}
	EXPECT_EQ(places[0], places[1]);
	hero->advance(0.1);
	EXPECT_GT((places[0] - own->getPosition()).length(), 10);
	EXPECT_LT((hero->toWorld(own->getPosition()) - other->getPosition()).length(), 0.01);
	EXPECT_NEAR(own->getRotation(), other->getRotation(), 0.01);

	auto copy = Ref<Skeleton>(static_cast<Skeleton *>(hero->clone().get()));
	EXPECT_EQ("attack", copy->getCurrentAnimation());

	// what is laid over it ends by itself; what follows another movement grows out of it
	hero->setAnimation(0, "idle", true);
	hero->setAnimation(1, "hit", false);
	hero->addAnimation(1, {}, false);
	hero->advance(0);
	EXPECT_GT(std::abs(own->getRotation()), 100); // the sword still comes down
	hero->advance(2.6);
	EXPECT_LT(std::abs(own->getRotation()), 60);
}
