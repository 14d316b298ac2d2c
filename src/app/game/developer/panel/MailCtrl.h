#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The player's letters. As long as nobody but developers writes any, it lives with their tools, and players have no mail.
class MailCtrl : public CtrlBase {
public:
	struct Mail {
		std::string id;
		int mailType = 0;
		int64_t sendTime = 0, expireTime = 0;
		Value reward;
		bool isRead = false, isTaken = false;
		FIELDS(id, mailType, sendTime, expireTime, reward, isRead, isTaken)
	};
	std::vector<Mail> getMails() const { return mails_; } // the newest first
	static std::vector<Value> getAllMailConfigRead();     // kinds {mailType, mailTitle, mailText}
	void reqRead(const std::string &id);
	void reqReward(const std::string &id); // shows what was in it

	void onMessageRegister() override;
	void resetData(bool) override { mails_.clear(); }

private:
	std::vector<Mail> mails_;
};

} // namespace game
