/*
 * Drives the download queue and the unpacking queue without network or disk: two hooks of the
 * fixture say whether a file is here and write down which module has been begun. A test queues
 * modules with ask() or add(), lets next() begin them and reports the outcome with end(), which
 * may begin further ones by itself. What has begun gathers in started, and what the askers heard
 * in told, until the test empties them.
 */
#include "app/game/gameFlow/update/HDDownloads.h"
#include "app/game/gameFlow/update/HDUnzips.h"

#include <gtest/gtest.h>

#include <list>
#include <set>

using namespace game;
using namespace UpdateDef;

namespace {

struct HDDownloadsTest : testing::Test {
	HDModule &module(const std::string &name, double priority = 5, int queue = HDQueueType::None)
	{
		// A list keeps its elements in place as it grows, so the references that tests hold and
		// the pointers in the queues stay good.
		HDModule &made = modules.emplace_back();
		made.module = made.path = name;
		made.priority = made.downPriority = priority;
		made.queueType = queue;
		return made;
	}
	HDEventPair hear(const std::string &who)
	{
		// Cuts the first four letters off the event's name. Each call takes a new ID, so asking
		// twice for one module makes two listeners.
		return {++lastID, [this, who](const std::string &event, const Value &) { told += who + event.substr(4) + " "; }};
	}
	void ask(HDModule &of, int priority = HDResPriority::Normal) { downloads.request(of, priority, hear(of.module)); }
	std::string next() // lets it look for work, and names what it has begun
	{
		downloads.check();
		return std::exchange(started, {});
	}
	void end(HDModule &of, int error = 0) { downloads.finished(of, error == 0, error); }

	std::list<HDModule> modules;
	std::set<std::string> here;
	std::string started, told;
	int lastID = 0;
	// Declared last, so that it is destroyed before the modules and strings that its hooks reach.
	HDDownloads downloads{{.isHere = [this](const HDModule &of) { return here.contains(of.path); },
						   .start = [this](HDModule &of) { started += of.module + " "; }}};
};

} // namespace

TEST_F(HDDownloadsTest, QueuesShareTheSlotsAndWhoAskedFirstComesFirst)
{
	for (const char *name : {"b1", "b2", "b3", "b4", "b5", "b6"})
		ask(module(name, 5, HDQueueType::Battle));
	HDModule &figure = module("figure");
	figure.hasSpine = true;
	ask(figure);
	HDModule &first = module("t1"), &second = module("t2"), &urgent = module("t3");
	ask(first);
	ask(second);
	downloads.add(module("auto"));
	// Eight begin at once: five of the six battle files, the one with a spine, one that was asked
	// for and one that nobody asked for. b6 and t2 have to wait.
	EXPECT_EQ(next(), "b1 b2 b3 b4 b5 figure t1 auto ");
	// t1 is the eighth request, after b1 to b6 and figure, so 8 is taken off and 29997 remains.
	// Whoever asks later loses more and comes later.
	EXPECT_EQ(first.downPriority, 5 + 20000 + 10000 - 8);
	ask(urgent, HDResPriority::High);
	EXPECT_EQ(next(), "") << "all slots are taken";
	end(modules.front());
	EXPECT_EQ(started, "");
	end(first), end(figure), end(*std::next(modules.begin()));
	EXPECT_EQ(std::exchange(started, {}), "b6 t3 ") << "the last battle's, and who is in a hurry";
	end(urgent);
	// The module made last is "auto".
	end(modules.back());
	EXPECT_EQ(started, "t2 ");
}

TEST_F(HDDownloadsTest, WhatFailsIsTriedAgainButNotForEver)
{
	HDModule &poor = module("poor"), &foreign = module("foreign");
	ask(poor);
	EXPECT_EQ(next(), "poor ");
	// downProgress doesn't move in this test, so these failures count towards mostFailures. Each
	// time finished() begins the file again by itself, without a check().
	end(poor, DownLoaderErrorType::NETWORK);
	end(poor, DownLoaderErrorType::NETWORK);
	EXPECT_EQ(told, "poorStarted poorStarted poorStarted ");
	EXPECT_EQ(poor.downStatus, DownStatus::Downloading);
	for (int i = 0; i < 20 && poor.downStatus == DownStatus::Downloading; i++)
		end(poor, DownLoaderErrorType::NETWORK);
	EXPECT_EQ(poor.failedTime, HDDownloads::mostFailures);
	EXPECT_EQ(downloads.downFailedList, HDModules{&poor});
	told.clear();
	ask(poor);
	EXPECT_EQ(told, "poorFailed poorFailed ") << "each that waits";
	downloads.reset(poor);
	ask(poor);
	// The retries have left their names in started.
	started.clear();
	EXPECT_EQ(next(), "poor ");
	end(poor);
	EXPECT_EQ(downloads.downLoadedJobList, HDModules{&poor});

	downloads.add(module("waits"));
	// Keeps "waits" in the queue, so that there is other work left when foreign has failed.
	downloads.setIsAutoPaused(true);
	told.clear();
	ask(foreign);
	next();
	end(foreign, DownLoaderErrorType::FILE_MD5_ERROR);
	EXPECT_EQ(told, "foreignStarted foreignFailed ") << "a foreign file isn't fetched again at once";
	downloads.reset(foreign);
	EXPECT_EQ(foreign.downStatus, DownStatus::DownloadFailed);
	downloads.setIsAutoPaused(false);
	next();
	started.clear();
	end(modules.back());
	EXPECT_EQ(started, "foreign ") << "but when there is nothing else to do";
}

TEST_F(HDDownloadsTest, AConnectionThatBreaksOffHasNotFailed)
{
	HDModule &broken = module("broken");
	ask(broken);
	for (int i = 1; i < 20; i++) { // each time it goes on from where it has broken off
		next();
		// Each break comes further on than the one before, at 100000, then at 200000, so none of
		// the nineteen counts as a failure.
		broken.downProgress = i * 100000;
		end(broken, DownLoaderErrorType::NETWORK);
	}
	EXPECT_EQ(broken.failedTime, 0);
	end(broken);
	EXPECT_EQ(downloads.downLoadedJobList, HDModules{&broken});
}

TEST_F(HDDownloadsTest, AFullDiskEndsAllThatWaits)
{
	HDModule &one = module("one"), &two = module("two");
	ask(one), ask(two);
	EXPECT_EQ(next(), "one ");
	end(one, DownLoaderErrorType::INSUFFICIENT_MEMORY);
	// Who waits hears of it before the one that ran. The disk counts as full until
	// setIsFull(false), so the new request for two begins nothing.
	EXPECT_EQ(told, "oneStarted twoFailed oneFailed ");
	ask(two);
	EXPECT_EQ(next(), "");
	downloads.setIsFull(false);
	EXPECT_EQ(next(), "one ") << "it tries anew";
	here.insert("one");
	told.clear();
	ask(one);
	EXPECT_EQ(told, "oneSuccess oneSuccess ") << "it is here";
}

TEST_F(HDDownloadsTest, AFullDiskEndsWhatStillRunsToo)
{
	for (int error : {DownLoaderErrorType::INSUFFICIENT_MEMORY, DownLoaderErrorType::NETWORK}) {
		HDModule &first = module("first", 5, HDQueueType::Battle), &second = module("second", 5, HDQueueType::Battle);
		ask(first), ask(second);
		next();
		told.clear();
		end(first, DownLoaderErrorType::INSUFFICIENT_MEMORY);
		// second was still running when the disk was found full. Even a network error, which would
		// otherwise bring another try, then ends it.
		end(second, error);
		EXPECT_EQ(told, "firstFailed secondFailed ");
		EXPECT_EQ(downloads.downLoadingJobList, HDModules());
		downloads.setIsFull(false);
		next();
		end(first), end(second);
	}
}

TEST_F(HDDownloadsTest, PausesHoldBackWhatHasNotBegun)
{
	HDModule &asked = module("asked"), &quiet = module("quiet");
	downloads.add(quiet);
	downloads.setIsAutoPaused(true);
	ask(asked);
	EXPECT_EQ(next(), "asked ");
	// The request takes it off the automatic list, so the automatic pause no longer holds it.
	ask(quiet);
	EXPECT_TRUE(downloads.autoDownJobList.empty()) << "somebody wants it now";
	downloads.setIsPaused(true);
	end(asked);
	EXPECT_EQ(next(), "");
	downloads.setIsPaused(false);
	EXPECT_EQ(next(), "quiet ");
}

TEST_F(HDDownloadsTest, ArchivesAreUnpackedInTurnAndOnce)
{
	std::string events;
	HDUnzips unzips({.start = [this](HDModule &of) { started += of.module + " "; }});
	HDModule &a = module("a"), &b = module("b"), &c = module("c");
	auto request = [&](HDModule &of) {
		unzips.request(
			of, {++lastID, [&events, &of](const std::string &event, const Value &) { events += of.module + event + " "; }});
	};
	// b gets two listeners but is unpacked once. Nothing begins beside a; finished() goes on to
	// the next archive, even after a failure.
	request(a), request(b), request(c), request(b);
	EXPECT_EQ(events, "aUnzipStart ");
	unzips.finished(a, true);
	unzips.finished(b, false);
	EXPECT_EQ(started, "a b c ");
	EXPECT_EQ(events, "aUnzipStart aUnzipSuccess bUnzipStart bUnzipStart bUnzipError bUnzipError cUnzipStart ");
	events.clear();
	request(a);
	EXPECT_EQ(events, "aUnzipSuccess aUnzipSuccess ");
	EXPECT_EQ(started, "a b c ");
}
