#pragma once

#include "app/game/troopSelect/troopSelectBase.h"

namespace game {

// Who goes into a battle of the campaign. The way back leads to the stage that was to be fought.
class ChapterTroopSelectView : public troopSelectBase {
public:
	struct Args {
		Value chapterData;
		static Args from(const Value &data) { return {data["chapterData"]}; }
	};
	using troopSelectBase::troopSelectBase;
	void onInit(const Args &args);

private:
	void onNavigateBack() override;
	void makewar(const Value &party) override;

	Value chapterData_;
};

} // namespace game
