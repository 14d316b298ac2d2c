#pragma once

#include "engine/base/Value.h"

// The player's modules as older helpers ask for them. They hold nothing: today's controllers answer.
//
//	Value player = gModuleMgr::getObject("gametop")["playertop_"];
//	int64_t now = player["getModule"].call({"timeCtrl"})["getServerTime"].call().toWhole();
namespace game::gModuleMgr {

Value getObject(const std::string &name); // "gametop", once somebody has logged in; else nothing
Value getModule(const std::string &name); // of the player; nothing for an unknown name

} // namespace game::gModuleMgr

namespace game::serviceFunctions {
using gModuleMgr::getModule;
}

namespace game {

Value ZadaDGetCtrl(const std::string &name, const Value &gametop = {}); // such a module; nothing before the login
Value ZadaDGetFactionType(); // the player's, of the module "factionCtrl"; nothing while there is no such module

} // namespace game
