#pragma once

#include "battle/Battle.h"

// Follows a battle from its action trees alone, as the client does, to see whether they tell everything.
class BattleMirror {
public:
	struct Unit {
		int64_t attributes[battle::Attribute::COUNT] = {};
		std::map<int, int> buffs; // added less destroyed
		std::vector<int64_t> followers;
		int index = 0;
		bool dead = false;
	};
	std::map<std::string, std::vector<Unit>> teams;
	std::map<int, int> kinds; // nodes seen, by kind
	engine::Value board, gameOver;
	std::vector<std::string> complaints;

	void play(const engine::Value &node);
	// What differs between the trees told so far and the battle itself.
	std::string compare(const battle::Battle &battle);

private:
	Unit *find(const engine::Value &reference);
	void complain(const std::string &text, const engine::Value &node);
};
