#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/MultipleTaskViews/MultipleTaskConfig.h"
#include "app/game/MultipleTaskViews/TaskPage.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"

namespace game {

// The task hub: what to do next, on a tab for each kind of task. It only chooses the page; pages fill themselves.
class MultipleTaskView : public touchPanel, public JumpTarget {
public:
	using Args = Value; // the TaskTag to begin with; none: where something waits
	explicit MultipleTaskView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override;
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "mission": the chapter's first mission

protected:
	void onMessageListener() override;
	void onRestore() override;

private:
	struct Tab;
	static const std::vector<Tab> &allTabs();
	TaskPage &page(const Tab &tab) const;
	void buildTabs();
	int defaultTag(const std::vector<Tab> &shown) const;
	void choose(int tag);

	int assignTag_ = 0, selected_ = 0;
	ViewRef<commonTagNode> bar_;
};

} // namespace game
