#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/widget/EditBox.h"

#include <set>

// Texts in all languages, and lists of names that are written into files.
namespace game::developer {

namespace {

struct Language {
	const char *suffix, *name;
};
constexpr Language languages[] = {{"zh_cn", "简体中文"}, {"en", "英文"},       {"arab", "阿语"},   {"cn", "简体中文"},
								  {"zh_tw", "繁体中文"}, {"fa", "波斯语"},     {"es", "西班牙语"}, {"tr", "土耳其语"},
								  {"fr", "法语"},        {"de", "德语"},       {"pt", "葡萄牙语"}, {"it", "意大利语"},
								  {"ru", "俄语"},        {"ro", "罗马尼亚语"}, {"ja", "日语"},     {"id", "印尼语"},
								  {"vi", "越南语"},      {"pl", "波兰语"},     {"ko", "韩语"}};

// What each language says for one key; the key itself where it has no such text.
class checkMultiLanguageView : public TextPanel {
public:
	explicit checkMultiLanguageView(Node &layout) : TextPanel(layout)
	{
		setHaveTextField(true);
		on("Button_search", [this] {
			std::string key = child<EditBox>("boxKey")->getString(), text;
			auto number = numberIn<int64_t>(key);
			Value id = number ? Value(*number) : Value(key);
			for (auto [suffix, name] : languages) {
				std::string folder = std::string("texts/") + suffix;
				bool isThere = files().isDirectoryExist(folder) || files().isFileExist(folder + ".json");
				Value translation = isThere ? gConfig->getClientTable(std::string("local_") + suffix)[id] : Value();
				text += std::string(suffix) + "(" + name + ")：  " + (translation ? translation.toText() : key) + "\n\n";
			}
			showText(text);
		});
	}
};
const Screen<checkMultiLanguageView> lookUp{"checkMultiLanguageView"};

void write(const std::string &name, const std::string &text)
{
	FileResult written = files().write(name, text);
	log("actionLogs " + files().writablePath() + name);
	ZadaDShowMsgTip(written ? "完成" : written.error);
}

// A thousand different names of men and as many of women, to be looked through. A generator that has fewer gives what it has.
void writeNames()
{
	constexpr int wanted = 1000, mostTries = 200'000;
	std::set<std::string> known;
	std::string text = "index,name,gender\n";
	for (int gender : {1, 2}) {
		int found = 0;
		for (int i = 0; i < mostTries && found < wanted; i++) {
			std::string name = PlayerBaseCtr::getName(gender);
			if (!known.insert(name).second)
				continue;
			text += std::to_string(known.size()) + "," + name + "," + std::to_string(gender) + "\n";
			found++;
		}
	}
	write("FakePlayerName.csv", text);
}

// The pictures of all heads that a lord can have, each with its bust, to be copied into lists.
void writeHeadPictures()
{
	std::string text;
	for (const Value &row : gConfig->getServerTable("player_image").items()) {
		int avatarID = row["avatar"].toInt();
		for (const std::string &picture :
			 {resourceRead::getAvatarHeadL(avatarID), resourceRead::getAvatarMinisterAvatar(avatarID)})
			text += "\"" + picture + "\",\n";
	}
	write("testPlayerHeadImg.txt", (text.empty() ? "" : "iconName = {\n" + text) + "}");
}

const CheatGroup group{CheatGroup::programmers, 41, "文本与名单", [] {
						   return std::vector<CheatButton>{{"多语言查询", opensBox("checkMultiLanguageView")},
														   {"测试随机名字", does(writeNames)},
														   {"头像图片名单", does(writeHeadPictures)},
														   {"本地推送", opens("testNoticeView")},
														   {"测试生产", opensTip("testProduce")},
														   {"悬赏宝箱节点坐标", opens("testPrintingNodeWPosView")}};
					   }};

} // namespace

} // namespace game::developer
