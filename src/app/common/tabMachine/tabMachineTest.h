#pragma once

#include "app/common/tabMachine/g_t.h"
#include "app/common/tabMachine/vandoTabMachine.h"

#include <map>

namespace game {

// Small step tables for developers, one for each thing that the task machine can do. They write to the
// console what happens, and show how flows are meant to be written.
class tabMachineTest {
public:
	tabMachineTest();
	std::vector<std::string> names() const; // sorted
	const Tab &table(const std::string &name) const { return tables_.at(name); }

	// Runs one on a machine of its own, which tells every step; the one before it is stopped.
	void testTab(const std::string &name);
	const std::unique_ptr<vandoTabMachine> &g_tabMachine() const { return machine_; }
	Ref<vandoContext> g_head; // what "extTrigger" waits in: stop it to go on

private:
	void addSteps();
	void addErrors();
	void addWaits();
	void addLoops();

	std::map<std::string, Tab> tables_;
	tabDebugger debugger_;
	std::unique_ptr<vandoTabMachine> machine_;
};

} // namespace game
