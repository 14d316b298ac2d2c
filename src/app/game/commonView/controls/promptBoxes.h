#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// A question or a message with a title of its own and one button:
//
//	gUIMgr->showBox<commonPromptBoxTitle>({"Gates closed", "Come back at noon.", "Very well", [] { goHome(); }});
class commonPromptBoxTitle : public touchPanel {
public:
	struct Args {
		std::string title, content, yes;   // plain texts; the title is shown in capitals
		std::function<void()> handle = {}; // runs once, then the box closes; without it only a tap beside the box does
		static Args from(const Value &data) { return {data["title"].toText(), data["content"].toText(), data["yes"].toText()}; }
	};
	explicit commonPromptBoxTitle(Node &layout);
	void initData(Args data);
	void onInit(const Args &data) { initData(data); }

private:
	void btnClickCallBack();
	std::function<void()> handle_;
};

// A title and any number of paragraphs, by the ids of their texts: ZadaDShowTextTip() opens it.
class CommonTextTip : public touchPanel {
public:
	struct Args {
		Value titleID;
		std::vector<Value> msgIDs;
		static Args from(const Value &data);
	};
	explicit CommonTextTip(Node &layout);
	void initData(const Args &data);
	void onInit(const Args &data) { initData(data); }
};

} // namespace game
