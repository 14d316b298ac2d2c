#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"

namespace game {

// What a child is like, and whose it is. Here it gets another name.
class ChildAttributeView : public touchPanel {
public:
	struct Args {
		Child child;
		static Args from(const Value &data) { return {fromRecord<Child>(data)}; }
	};
	explicit ChildAttributeView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void showName(const std::string &name);
	void btnReName_onClick();
	Child child_;
};

} // namespace game
