#pragma once

#include "app/game/commonView/alliance/allianceWidgets.h"

namespace game::alliance {

// The search for alliances that two screens share: a field for a name, a filter by language, and a list whose rows tell more. It
// stands on the screen's node, which passes it the messages.
class AllianceFinder : public View {
public:
	explicit AllianceFinder(Node &screen);
	void recommend();
	void listenFor(const Owner &screen);
	std::function<void()> onNobody; // no alliance was found

private:
	void search();
	void showList(const Value &message, bool isRecommendation);
	void askDetail(const AllianceInfo &info);
	void showDetail(const Value &message);
	static void showFound(const Value &message);

	std::optional<AllianceInfo> pending_; // whose members have been asked for
};

} // namespace game::alliance
