#pragma once

#include <string>

namespace test {

// What the console complains of (a missing text or picture, an unknown request, a layout that doesn't fit) fails the
// test in which it happens: it is how one feature breaks another unseen. A test of such a fault says so first:
//
//	test::expectComplaint("missing text 5"); // a part of the line, "" for all; to the end of the test, and it must come
void expectComplaint(const std::string &part);
void watchComplaints(); // main() does

} // namespace test
