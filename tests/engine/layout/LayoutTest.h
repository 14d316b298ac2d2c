#pragma once

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace engine;

// Layouts from text, with what they say on the console.
struct LayoutTest : testing::Test {
	LayoutTest()
	{
		setLogSink([this](std::string_view line) { said.emplace_back(line); });
		files.write(packaged + "styles/a.style", "color gold=#e8b64c\n"
												 "plate opacity=200 120x40\n"
												 "bright : plate\n"
												 "  color=gold\n");
	}
	~LayoutTest() override { setLogSink(nullptr); }
	Ref<Node> load(const std::string &name, const std::string &text)
	{
		layouts.define(name, text);
		return loadLayout(name);
	}

	test::TempFolder folder;
	std::string packaged = folder.path + "res/";
	FileUtils files{folder.path + "own", {packaged}};
	Director director;
	Layouts layouts;
	std::vector<std::string> said;
};
