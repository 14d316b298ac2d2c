#pragma once

#include "app/common/ui/Presentation.h"
#include "app/game/MultipleTaskViews/TaskPage.h"

namespace game {

// The page of achievements: of each chain the goal that comes next.
class AchievementView : public TaskPage {
public:
	using TaskPage::TaskPage;

protected:
	void fill() override { leaving_.refresh(); }
	void onMessageListener() override;

private:
	void updateList();
	Presentation leaving_{*this, [this] { updateList(); }}; // the row whose reward has been taken
};

} // namespace game
