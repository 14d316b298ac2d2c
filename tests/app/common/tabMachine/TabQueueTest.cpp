#include "app/common/tabMachine/tabQueue.h"

#include "app/common/linkList.h"
#include "app/common/pexQueue.h"
#include "app/common/tabMachine/MachineFixture.h"
#include "app/common/tabMachine/tabSocket.h"
#include "support/until.h"

using namespace game;

TEST_F(MachineTest, QueuedTablesRunByPriority)
{
	run(Tab{{"event", g_t::empty_event}});
	tabQueue &queue = *machine.root()->call<tabQueue>("queue").get();
	auto task = [&](const std::string &name, double priority, const Value &tag = {},
					tabQueue::DUPLICATE_ACTION action = tabQueue::NONE) {
		return tabQueue::Task{Tab{{"s1",
								   [=, this](Context &c) {
									   write(name);
									   c.call("s2", g_t::delay(1));
								   }}},
							  priority, tag, action, [](auto &added, auto &waiting) {
								  return tabQueue::Task{g_t::seq(added.tab, waiting.tab), added.priority, added.tag};
							  }};
	};
	queue.add(task("first", 0, "x"));
	queue.add(task("1", 1));
	queue.add(task("3", 3, "x"));
	queue.add(task("2", 2, "y"));
	queue.add(task("2b", 2, "gone"));
	queue.add(task("2c", 2, "y", tabQueue::IGNORE));
	queue.add(task("3b", 3, "x", tabQueue::REPLACE));
	queue.add(task("4", 4, "y", tabQueue::MERGE));
	queue.removeAllByTag("gone");
	EXPECT_EQ("first | 4 | 2 | 3b | 1", pass(9));
	EXPECT_TRUE(machine.isRunning());
}

TEST_F(MachineTest, ASocketIsAwaitedByItsStatesAndReadInSegments)
{
	engine::TcpListener listener;
	std::optional<engine::TcpClient> server;
	run(Tab::of<tabSocket>());
	auto &socket = dynamic_cast<tabSocket &>(*machine.root());
	auto line = [](const std::string &stream) {
		size_t end = stream.find('\n');
		return end == stream.npos ? tabSocket::Decoded{{}, stream}
								  : tabSocket::Decoded{stream.substr(0, end), stream.substr(end + 1)};
	};
	auto until = [&](auto isDone) {
		EXPECT_TRUE(test::until(isDone, [&] {
			scheduler->step(0.000001);
			if (!server)
				server = listener.accept();
		}));
	};
	EXPECT_THROW(socket.send("x"), std::runtime_error);
	socket.call("wait", Tab{{"s1", [&](Context &c) { c.call("s2", socket.connect("127.0.0.1", listener.port()), {"ok"}); }},
							{"s3", [&](Context &c) { write("connected " + c.v["ok"].dump()); }}});
	until([&] { return server.has_value() && socket.getState() == tabSocket::STATE::CONNECTED; });
	socket.send("hello");
	std::string heard;
	until([&] { return (heard += server->receive().data).size() == 5; });

	Tab read = socket.tabReadOneSegment(line);
	server->send("zero\nhalf\none\ntwo\nthr");
	for (const char *expected : {"zero", "half", "one"}) { // also what came with the one before
		socket.call("one", read, {"segment"});
		until([&] { return !socket.hasSub("one"); });
		EXPECT_EQ(expected, socket.v["segment"].text());
	}
	socket.call("all", socket.tabPullSegments(line, [&](auto &segment) { write(segment); }));
	server->send("ee\nfour\n");
	until([&] { return lines.ends_with("four"); });
	socket.call("left", Tab{{"s1", [&](Context &c) { c.call("s2", socket.tabInState(tabSocket::STATE::CONNECTED)); }},
							{"s3", writes("closed")}});
	server.reset();
	until([&] { return socket.getState() == tabSocket::STATE::DISCONNECTED; });
	EXPECT_EQ("connected true | two | three | four | closed", taken());

	socket.connect("127.0.0.1", 1, 0.5);
	if (socket.getState() == tabSocket::STATE::CONNECTING)
		socket.disconnect();
	EXPECT_EQ(tabSocket::STATE::DISCONNECTED, socket.getState());

	for (auto [host, address] : {std::pair{"::1", "::1"}, {"127.0.0.1", ""}}) {
		socket.call("address", tabSocket::getIpV6Address(host), {"address"});
		until([&] { return !socket.hasSub("address"); });
		EXPECT_EQ(address, socket.v["address"].text());
	}
}

TEST(LinkList, NodesStandWhereTheCompareFunctionPutsThem)
{
	engine::LogSink quiet = engine::setLogSink([](std::string_view) {});
	linkList<int> list([](int added, int existing) { return added < existing; });
	linkList<int>::Node nodes[] = {linkList<int>::Node(3), linkList<int>::Node(1), linkList<int>::Node(2),
								   linkList<int>::Node(1)};
	for (auto &node : nodes)
		list.insert(node);
	auto order = [&] {
		std::string all;
		for (auto *node = list.front(); node; node = node->next)
			all += std::to_string(&node->data == &nodes[3].data ? 9 : node->data);
		return all;
	};
	EXPECT_EQ("1923", order());
	std::string told;
	engine::setLogSink([&](std::string_view line) { told.append(line); });
	list.dump("four", [](int data) { return std::to_string(data); });
	EXPECT_EQ("============four===========first node:\t1\nthe 2 node!:\t1\nthe 3 node!:\t2\nthe 4 node!:\t3\n", told);
	engine::setLogSink([](std::string_view) {});
	list.insert(nodes[0]);
	list.setCompare([](int added, int existing) { return added > existing; });
	list.sort();
	EXPECT_EQ("3219", order());
	EXPECT_EQ(3u, list.getPos(nodes[1]));
	EXPECT_EQ(&nodes[2], list.removePos(2));
	list.remove(nodes[2]);
	EXPECT_EQ("319", order());
	while (list.pop()) {
	}
	EXPECT_TRUE(list.empty() && !list.last() && list.size() == 0);
	engine::setLogSink({});
}

TEST(PexQueue, TellsItsEntriesFromTheOldest)
{
	pexQueue<std::string, int> queue;
	for (auto [key, value] : {std::pair{"a", 1}, {"b", 2}, {"a", 3}})
		queue.pushFront(key, value);
	std::string told;
	engine::LogSink former = engine::setLogSink([&](std::string_view line) { told.append(line).append(" "); });
	queue.printCache();
	engine::setLogSink(former);
	EXPECT_EQ("b 2 a 3 ------------------------------\t2 ", told);
}
