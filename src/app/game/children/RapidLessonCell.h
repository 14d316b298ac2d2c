#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"
#include "engine/node/View.h"

namespace game {

// What lessons for all have made of a child: the layout nodeChildRapid. The bar grows when the cell has come.
class RapidLessonCell : public View {
public:
	struct Record {
		Child child, oldChild;
		bool isMiracle = false;
	};
	using View::View;
	~RapidLessonCell() override;
	void init(const Record &record);
	void runAnimation();

private:
	std::string task() const { return "tabChildProgressBar" + std::to_string(record_.child.uniqueID); }
	void showLevel(int level);
	Record record_;
};

} // namespace game
