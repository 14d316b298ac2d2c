#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/owned.h"

namespace game {

// The rules of a feature, which its question mark opens:
//
//	child<Button>("btnHelp")->setClickCallback([] { showDescription(introduceDef::SystemIntroduceType::ACADEMY); });
class DescriptionView : public touchPanel {
public:
	struct Args {
		Value title;                             // a text's id
		std::vector<Value> text;                 // those of its paragraphs
		std::optional<bool> isHidePrePanel = {}; // the screen below goes meanwhile
		static Args from(const Value &data);
	};
	explicit DescriptionView(Node &layout);
	void onInit(const Args &data);
	// once it has been read
	void setHandle(const Owner &owner, std::function<void()> callback) { closed_ = owned(owner, std::move(callback)); }

protected:
	void onExitPanel() override;

private:
	std::function<void()> closed_;
};

// What to open for a feature's rules, and with which texts.
namespace DescriptionManager {
struct Description {
	std::string view; // "" for rules that are shown elsewhere
	DescriptionView::Args data;
};
Description getDescription(int introduceID); // throws for an id without rules
} // namespace DescriptionManager

ViewRef<DescriptionView> showDescription(int introduceID, std::optional<bool> isHidePrePanel = {});

} // namespace game
