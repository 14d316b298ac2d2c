#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/controls/commonDropDownBox.h"
#include "engine/text/Label.h"

namespace engine {
class EditBox;
}

namespace game {

// The papers of an alliance: for who has none, to found one; for who may, to change his own.
class AllianceCreateView : public touchPanel {
public:
	explicit AllianceCreateView(Node &layout);
	void onInit(const Args &);

private:
	void onMessageListener() override;
	void createBoxes();
	void bindLimit(const char *field, const char *counter, int most);
	void showBadge();
	void showCost();
	Value written() const; // all fields, as they stand in the form
	std::string problem(const Value &form) const;
	void confirm();
	void save(const Value &form);

	bool isNew_ = true;
	int flagID_ = 1, patternID_ = 1;
	Color costColor_ = child<Label>("labCostNum")->getColor(); // of what can be paid
};

} // namespace game
