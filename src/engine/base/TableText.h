#pragma once

#include "engine/base/Value.h"

namespace engine {

// A table as one line of text: {[1]=1,["ok"]=true}. Functions, handles, endless numbers and a table that holds
// itself can't be written and throw.
std::string serialize(const Value &table);
// Back from that form. Any other text gives nothing, and the reason. Nothing in the text is ever run.
Value unserialize(std::string_view text, std::string *error = nullptr);

// One table as people type it, to say what a command is about: {heroID = 200100001, level = 5}, {{type=1,id=10001,count=7}}.
Value readArguments(std::string_view text, std::string *error = nullptr);

// Reads a data file in the form of a script that only holds tables, such as maps and meshes:
//
//	-- a comment
//	local mesh = { vertices = {0.5, 1,}, [3] = "x", is3d = true }
//	return mesh
//
// Whatever does more than that gives nothing, and the reason with its line.
Value readTableText(std::string_view text, std::string *error = nullptr);

} // namespace engine
