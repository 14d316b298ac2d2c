#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

std::string withLines(std::string html); // labels know a new line, but not a page's marks for it

// News from the game's maker before the login, and where to ask about them. Neither the back key nor a tap beside it
// closes it; its cross does, and so does entering the game.
class AnnouncementMaintainView : public touchPanel {
public:
	struct Args {
		std::string title, html;
		static Args from(const Value &data) { return {data["title"].toText(), data["html"].toText()}; }
	};
	explicit AnnouncementMaintainView(Node &layout);
	void onInit(const Args &);
	void updateAnnounceByHtml(const std::string &title, const std::string &strHtml);

protected:
	void onDestroy(bool cleanup, bool byExit) override;
};

} // namespace game
