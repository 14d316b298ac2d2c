/*
 * Runs background jobs for downloading, unpacking and writing files, and checks the events they
 * report and the files they leave. Jobs are started by number and name with JSON arguments, and
 * their events arrive while the job system is polled. The fixture turns each event but progress
 * into a line of text and counts the ends, so a test can wait for an end and compare all that was
 * told. Downloads come from a local server that is polled in the same loop.
 */
#include "engine/net/JobSystem.h"

#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "support/TempFolder.h"
#include "support/WebServer.h"
#include "support/ZipFile.h"
#include "support/until.h"

#include <gtest/gtest.h>

#include <thread>

using namespace engine;

namespace {

struct JobSystemTest : testing::Test {
	JobSystemTest()
	{
		// 200003 bytes in all, the total that the progress has to reach.
		content.append(200000, 'x').append("end");
		jobs.addJobEventListener([this](int64_t job, const std::string &event, const std::string &json) {
			// How many progress events come depends on timing, so just the last is kept, apart
			// from the lines.
			if (event == "JOB_EVENT_PROGRESS") {
				lastProgress = json;
				return;
			}
			// Cuts off the ten characters of "JOB_EVENT_", leaving for example "STOP".
			lines += std::to_string(job) + " " + event.substr(10) + " " + json + "\n";
			// An error may be followed by a stop. Counting both would let wait return too early.
			if (event != "JOB_EVENT_ERROR")
				ended++;
		});
	}
	// Starts it and waits for its end; what it told, but for the progress.
	std::string run(const std::string &name, const Value &arguments)
	{
		jobs.startJob(++id, name, Json::encode(arguments));
		EXPECT_EQ(lines, "") << "never inside the start";
		wait();
		// Hands over the lines and empties them, ready for the next run's check.
		return std::exchange(lines, {});
	}
	void wait(int count = 1) // until so many more have ended
	{
		// The goal is fixed once, from the ends counted so far, and doesn't move while jobs end.
		EXPECT_TRUE(test::until([this, all = ended + count] { return ended >= all; }, [this] { web.poll(), jobs.poll(); }));
	}

	test::TempFolder folder;
	std::string content;
	int64_t id = 0;
	int ended = 0;
	std::string lines, lastProgress, asked;
	// Plays the hosts of a download: one lacks the file, one is busy, and any other path gives the
	// content, whole or from the wanted byte on. A range from 150000 is answered with "bytes
	// 150000-200002/200003".
	test::WebServer web{[this](const std::string &request) {
		asked = request;
		size_t range = request.find("Range: bytes=");
		if (request.find("/gone") != std::string::npos)
			return test::WebServer::ok("no", "404 Not Found");
		if (request.find("/busy") != std::string::npos)
			return test::WebServer::ok("later", "503 Service Unavailable");
		if (range == std::string::npos)
			return test::WebServer::ok(content);
		size_t from = std::stoul(request.substr(range + 13));
		return test::WebServer::ok(content.substr(from), "206 Partial Content",
								   "Content-Range: bytes " + std::to_string(from) + "-" + std::to_string(content.size() - 1) +
									   "/" + std::to_string(content.size()) + "\r\n");
	}};
	// Silences the log before the jobs exist; some tests make them fail on purpose.
	LogSink quiet = setLogSink([](std::string_view) {});
	// Sits between quiet and jobs so that its destructor runs after that of jobs: the log stays
	// silent until they have ended.
	struct Loud {
		~Loud() { setLogSink({}); }
	} loud;
	// Last, so that it is destroyed first, while the server, the lines and the folder its jobs use
	// still exist.
	JobSystem jobs;
};

} // namespace

TEST_F(JobSystemTest, DownloadsAreTestedTakenOnAndTriedElsewhere)
{
	std::string path = folder.files.writablePath() + "down/a.zip";
	Value arguments = Value::table(
		{{"downUrl", web.url("/gone")}, {"backDownUrl", web.url("/a")}, {"downMd5", md5(content)}, {"fileWritePath", path}});
	// The first address answers 404, so this success comes from the second one.
	EXPECT_EQ(run("DownFile", arguments), "1 STOP {\"downErrorCode\":0,\"code\":0}\n");
	EXPECT_EQ(md5File(path), md5(content));
	EXPECT_EQ(lastProgress, "{\"progress\":200003,\"total\":200003}");

	folder.files.remove(path);
	// The first 150000 bytes lie there as if a download had been broken off. The range asked for
	// shows that they are kept, and the sum that the joined file is right.
	folder.files.write(path + ".part", content.substr(0, 150000));
	arguments.set("downUrl", web.url("/busy"));
	EXPECT_EQ(run("HDDownFile", arguments), "2 STOP {\"downErrorCode\":0,\"code\":0}\n");
	EXPECT_NE(asked.find("Range: bytes=150000-"), std::string::npos);
	EXPECT_EQ(md5File(path), md5(content));

	arguments.set("downMd5", md5("other"));
	EXPECT_EQ(run("DownFile", arguments), "3 STOP {\"downErrorCode\":12,\"code\":1}\n");
	arguments.set("downMd5", md5(content));
	arguments.set("downSize", 1000); // the host sends more than that
	EXPECT_EQ(run("DownFile", arguments), "4 STOP {\"downErrorCode\":12,\"code\":1}\n");
	// Nothing may be left that a later download would continue from.
	EXPECT_FALSE(folder.files.isFileExist(path + ".part"));
	arguments.set("fileWritePath", folder.path + "data/../x");
	EXPECT_EQ(run("DownFile", arguments), "5 STOP {\"downErrorCode\":9,\"code\":1}\n");
	EXPECT_FALSE(std::filesystem::exists(folder.path + "x"));
}

TEST_F(JobSystemTest, UnpackingRefusesWhatLeadsOut)
{
	test::makeZip(folder.path + "a.zip", {{"a.txt", "1"}, {"b/c.txt", "2"}});
	std::string out = folder.files.writablePath() + "updatePackage";
	EXPECT_EQ(run("UnzipFile", Value::table({{"zipFileName", folder.path + "a.zip"}, {"updatePath", out}})),
			  "1 STOP {\"code\":0}\n");
	// Unpacking counts files here, not bytes.
	EXPECT_EQ(lastProgress, "{\"progress\":2,\"total\":2}");
	// This variant finds the archive by its name inside the target folder and adds .HD to the
	// names it writes.
	EXPECT_EQ(run("HDUnzipFile", Value::table({{"zipFileName", "a.zip"}, {"fileWritePath", folder.path}})),
			  "2 STOP {\"code\":0}\n");
	EXPECT_EQ(folder.files.read(folder.path + "b/c.txt.HD"), "2");
	// The harmless file comes first: its absence afterwards shows that nothing is written before
	// all names have been checked.
	test::makeZip(folder.path + "a.zip", {{"new.txt", "1"}, {"../x", "2"}});
	EXPECT_TRUE(run("UnzipFile", Value::table({{"zipFileName", folder.path + "a.zip"}, {"updatePath", out}}))
					.starts_with("3 ERROR {\"errorCode\":0,"));
	EXPECT_FALSE(std::filesystem::exists(out + "/new.txt"));
}

TEST_F(JobSystemTest, AnUpdateComesWholeOrNotAtAll)
{
	std::string out = folder.files.writablePath() + "updatePackage", zip = folder.path + "a.zip";
	auto unzip = [&](const char *version) {
		return run("UnzipFile", Value::table({{"zipFileName", zip},
											  {"updatePath", out},
											  {"newVersion", version},
											  {"curVersionManifestPath", out + "/version.manifest"}}));
	};
	folder.files.write(out + "/old.txt", "old");
	folder.files.write(out + "/a.txt", "old");
	std::string noise;
	// Makes b.txt by far the largest part of the archive, so that the byte in the middle belongs
	// to it.
	for (int i = 0; i < 1000; i++)
		noise += md5(std::to_string(i));
	test::makeZip(zip, {{"a.txt", "new"}, {"b.txt", noise}});
	std::string whole = folder.files.read(zip), broken = whole;
	broken[broken.size() / 2] ^= 1; // in its second file
	folder.files.write(zip, broken);
	EXPECT_TRUE(unzip("2").find("ERROR") != std::string::npos);
	// a.txt was intact in the broken archive, but must not be replaced unless everything unpacks.
	EXPECT_EQ(folder.files.read(out + "/a.txt"), "old");
	folder.files.write(zip, whole);
	EXPECT_TRUE(unzip("2").ends_with("STOP {\"code\":0}\n"));
	// Files the archive doesn't contain survive the update: a.txt is "new", old.txt still "old".
	EXPECT_EQ(folder.files.read(out + "/a.txt") + folder.files.read(out + "/old.txt"), "newold");
	EXPECT_EQ(folder.files.read(out + "/version.manifest"), "{\"version\":\"2\"}");
	// No folder of half-finished work may stay beside the target.
	EXPECT_FALSE(std::filesystem::exists(out + "_new"));
}

TEST_F(JobSystemTest, EachJobEndsOnceAndAnErrorIsNoEnd)
{
	jobs.add("Errs", JobSystem::general, [](Job &job) {
		job.error(2, "a patch");
		return true;
	});
	// The job returned true, so it stops with code 0 in spite of the error it told.
	EXPECT_EQ(run("Errs", {}), "1 ERROR {\"errorCode\":2,\"errorMsg\":\"a patch\"}\n1 STOP {\"code\":0}\n");
	EXPECT_EQ(run("NoSuchJob", {}), "2 STOP {\"code\":1}\n");
	// What a job throws has to end that job with code 1, not the program.
	jobs.add("Throws", JobSystem::general, [](Job &) -> bool { throw std::runtime_error("a slip"); });
	EXPECT_EQ(run("Throws", {}), "3 STOP {\"code\":1}\n");
	jobs.add("Waits", JobSystem::general, [](Job &job) {
		while (!job.isAborted())
			std::this_thread::yield();
		return true;
	});
	jobs.startJob(4, "Waits", "");
	jobs.poll();
	jobs.abortJob(4);
	wait();
	// An aborted job ends with ABORT in place of STOP, even though its function returned true.
	EXPECT_EQ(lines, "4 ABORT {\"code\":1}\n");
	// The loop leaves only when aborted, so destroying the job system has to abort it or the test
	// would hang.
	jobs.startJob(5, "Waits", ""); // ended with the system
}

TEST_F(JobSystemTest, WritesKeepTheirOrder)
{
	std::string path = folder.files.writablePath() + "log.txt";
	for (int i = 1; i <= 20; i++)
		jobs.startJob(i, "WriteFileAsync",
					  Json::encode(Value::table({{"fileWritePath", path}, {"fileContent", std::to_string(i)}})));
	// All twenty must have ended; each replaces the whole file, so a later write overtaken by an
	// earlier one would leave another number than 20.
	wait(20);
	EXPECT_EQ(folder.files.read(path), "20");
}
