/*
 * Answers what a duel screen asks from the last duelSync, kept whole in sync_: the rival's
 * remaining power, the heroes' order and strength, the partners. Nothing is changed here by a
 * blow; requests go through ask(), which turns the outcome into one message. entered_ and seen_
 * are the client's own notes and aren't sent. All three are dropped only on the way back to the
 * login.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"

#include "app/common/read/DuelRead.h"
#include "app/common/read/peopleRead.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/ActivityAllianceDuelCtrl.h"

#include <algorithm>

namespace game {

const Controller<DuelCtrl> duelCtrlEntry{"DuelCtrl", Stage::EARLY};

constexpr int64_t mostPower = 1'000'000'000'000; // no kingdom gets there; what a damaged save claims can be counted with

void DuelCtrl::onMessageRegister()
{
	push("duelSync", [this](const Value &content) {
		// The old rival and his power have to be read before sync_ is replaced, as both come out
		// of it.
		int before = getDailyDuelID();
		battle::DuelPower left = getPower(before);
		sync_ = content;
		send("MESSAGE_DUEL_RESPONSE_INFO");
		battle::DuelPower now = getPower(before);
		// A rival who is being fought only moves on to higher segments or loses power within one.
		// Going from segment 3 to 1, or from 200 left to 500 in the same segment, therefore means
		// that he has started afresh.
		bool isWhole = now.powerIdx < left.powerIdx || (now.powerIdx == left.powerIdx && now.leftPower > left.leftPower);
		if (before && (before != getDailyDuelID() || isWhole)) // he has left at midnight, or come anew
			send("MESSAGE_DUEL_ACTIVITY_TIMEOVER", {{"duelID", before}});
	});
}

Value DuelCtrl::duel(int duelID) const
{
	for (const Value &one : sync_["duels"].items())
		if (one["duelID"] == duelID)
			return one;
	return {};
}

battle::DuelPower DuelCtrl::getPower(int duelID) const
{
	auto segments = DuelRead::rival_get_duelPower(duelID);
	auto power = battle::DuelPower::fresh(segments);
	// Without an entry in the sync the rival keeps the fresh state made from his segments.
	if (Value known = duel(duelID))
		power.place(segments, known["powerIdx"].toWhole(), known["leftPower"].toWhole());
	return power;
}

Value DuelCtrl::getDuelInfo(int duelID) const
{
	battle::DuelPower power = getPower(duelID);
	Value heroes = Value::table();
	for (const HeroFight &hero : getHeroFightInfoList(duelID))
		heroes.set(hero.heroID, Value::table({{"usable", hero.canFight}}));
	return Value::table({{"powerIdx", power.powerIdx}, {"leftPower", power.leftPower}, {"duelHeros", heroes}});
}

std::optional<int64_t> DuelCtrl::getDuelOldBattleCount(int duelID) const
{
	auto found = seen_.find(duelID);
	return found == seen_.end() ? std::nullopt : std::optional(found->second);
}

std::vector<DuelCtrl::HeroFight> DuelCtrl::getHeroFightInfoList(int duelID, bool isWeakestFirst) const
{
	std::vector<HeroFight> heroes;
	Value known = duel(duelID);
	auto &alliance = ctrl<ActivityAllianceDuelCtrl>(); // its members inspire each other against their rival
	// The bonus is in ten-thousandths and applies only to the alliance's current rival; the test
	// of duelID keeps an ID of 0 from matching when there is no such duel.
	int64_t bonus = duelID && duelID == alliance.getCurrentAllianceDuelID() ? alliance.getInfo().inspireValue : 0;
	for (const Value &strength : sync_["strengths"].items()) {
		// A power of 5000 with a bonus of 500 gives 5000 * 10500 / 10000 = 5250. The power is
		// clamped before it is multiplied: at the upper limit and without a bonus the product is
		// 10^16, well within int64_t, and a negative value becomes 0.
		HeroFight hero{.heroID = strength["heroID"].toInt(),
					   .power = std::clamp<int64_t>(strength["power"].toWhole(), 0, mostPower) * (10000 + bonus) / 10000};
		// A hero whom the duel doesn't mention keeps the defaults: he can fight and was never
		// revived.
		for (const Value &state : known["heros"].items())
			if (state["heroID"] == hero.heroID) {
				hero.canFight = state["canFightState"].toInt() == 1;
				hero.reviveCount = state["reviveCount"].toInt();
			}
		heroes.push_back(hero);
	}
	// false sorts before true, so those who can fight lead. Negating the power puts the strongest
	// first unless the weakest are wanted, and of equals the higher heroID comes first, which
	// keeps the order the same at each call.
	auto order = [isWeakestFirst](const HeroFight &one) {
		return std::tuple(!one.canFight, isWeakestFirst ? one.power : -one.power, -one.heroID);
	};
	std::sort(heroes.begin(), heroes.end(), [&](auto &a, auto &b) { return order(a) < order(b); });
	return heroes;
}

int64_t DuelCtrl::getDuelCanFightHeroTotalPower(int duelID) const
{
	int64_t sum = 0;
	// Those who can't fight are in the list too and add 0.
	for (const HeroFight &hero : getHeroFightInfoList(duelID))
		sum += hero.canFight ? hero.power : 0;
	return sum;
}

int64_t DuelCtrl::getDuelHeroTotalPower(int duelID) const
{
	int64_t sum = 0;
	for (const HeroFight &hero : getHeroFightInfoList(duelID))
		sum += hero.power;
	return sum;
}

int DuelCtrl::getDuelCanFightHeroCount(int duelID) const
{
	auto heroes = getHeroFightInfoList(duelID);
	return int(std::count_if(heroes.begin(), heroes.end(), [](auto &hero) { return hero.canFight; }));
}

std::vector<DuelCtrl::Partner> DuelCtrl::getAllBeautyList(int faction) const
{
	std::vector<Partner> partners;
	for (const Value &one : sync_["partners"].items())
		if (int64_t id = one["partnerID"].toWhole(); beautyRead::getBeautyFaction(id) == faction)
			partners.push_back({id, one["powerValue"].toWhole(), one["isUnlock"].toBool()});
	// Rarity ascends, and the ID settles ties.
	auto order = [](const Partner &one) { return std::tuple(beautyRead::getBeautyRarity(one.partnerID), one.partnerID); };
	std::sort(partners.begin(), partners.end(), [&](auto &a, auto &b) { return order(a) < order(b); });
	return partners;
}

void DuelCtrl::req_duelBattleReq(int duelID, int heroID)
{
	ask("duelBattle", Value::table({{"duelID", duelID}, {"heroID", heroID}}), "MESSAGE_DUEL_RESPONSE_HERO_BATTLE");
}
void DuelCtrl::req_duelReviveReq(int duelID, int heroID)
{
	ask("duelRevive", Value::table({{"duelID", duelID}, {"heroID", heroID}}), "MESSAGE_DUEL_RESPONSE_HERO_REVIVE");
}
void DuelCtrl::req_duelBattleSkipReq(int duelID)
{
	ask("duelSkip", Value::table({{"duelID", duelID}, {"isSkip", true}}), "MESSAGE_DUEL_RESPONSE_BATTLESKIPREQ");
}

// One request is out at a time; the answer to a former one comes too late for anybody.
void DuelCtrl::ask(const char *name, const Value &asked, const char *message)
{
	// With asked_ at 4 this request gets number 5. Another ask() or the end of this one moves
	// asked_ on, so a late or second call finds no match and sends nothing.
	auto end = [this, message, number = ++asked_](int code, const Value &content) {
		if (number != asked_)
			return;
		// Raised before the message goes out, so that a listener may ask anew at once and get a
		// number of its own.
		asked_++;
		// Both ways of not reaching the server appear as linkLost, so listeners have one code to
		// test for.
		send(message,
			 {{"success", code == 0}, {"code", code == MsgCenter::notSent ? MsgCenter::linkLost : code}, {"content", content}});
	};
	// What comes along with a refusal is dropped; listeners get empty content then.
	auto answered = [end](const Value &content, int code) { end(code, code ? Value() : content); };
	if (!gGameServer->request(*this, name, asked, answered, true)) // the duel goes on beside it, and can be left
		end(MsgCenter::linkLost, {});
}

// While the link is down a duel goes on with what was known last; the next login tells anew.
void DuelCtrl::resetData(bool backToLogin)
{
	// asked_ isn't reset below, so that numbers aren't given out twice.
	if (!backToLogin)
		return;
	sync_ = {};
	entered_.clear();
	seen_.clear();
}

} // namespace game
