/*
 * Holds the entries sorted by priority and, once a second, hands the front one its id if nothing
 * is open, no guide runs and the city stands uncovered. The entry stays in the list while its
 * popup shows. closeDeque takes it out and frees the way for the next, so an opener that keeps its
 * id holds up the others until its owner has ended.
 */
#include "app/common/ui/uiDeque.h"

#include "app/common/ui/UIMgr.h"
#include "engine/node/Director.h"

#include <algorithm>

namespace game {

uiDeque *gUiDeque = nullptr;

uiDeque::uiDeque()
{
	gUiDeque = this;
	director().scheduler().schedule(*this, [this](double) { poll(); }, 1);
}

uiDeque::~uiDeque()
{
	endLife();
	gUiDeque = nullptr;
}

int uiDeque::add(const Owner &owner, double priority, bool isPopup, Opener opener)
{
	// One above the largest id still in the list: unique among the entries, but not for good. Once
	// 1 and 2 have both gone, the next is 1 again.
	int id = 1;
	for (auto &entry : entries_)
		id = std::max(id, entry.id + 1);
	// The place before the first larger priority, so that equal ones keep the order in which they
	// came.
	auto behind = std::find_if(entries_.begin(), entries_.end(), [&](const Entry &other) { return other.priority > priority; });
	entries_.insert(behind, {id, priority, isPopup, owner.life(), std::move(opener)});
	return id;
}

int uiDeque::addDeque(const Owner &owner, double priority, Opener opener)
{
	return add(owner, priority, false, std::move(opener));
}

void uiDeque::addNews(const Owner &owner, const std::string &what, Opener opener)
{
	if (std::any_of(entries_.begin(), entries_.end(), [&](const Entry &entry) { return entry.news == what; }))
		return;
	// 2 * 1000 = 2000 sorts news ahead of the keys from 2001 on. As it isn't marked as a popup, it
	// doesn't fill that band.
	int id = add(owner, uiDequeType::POP_2 * UIBOXMAX, false, std::move(opener));
	std::find_if(entries_.begin(), entries_.end(), [id](const Entry &entry) { return entry.id == id; })->news = what;
}

int uiDeque::addPopup(const Owner &owner, Opener opener, std::optional<int> key)
{
	// The band is the key's thousands: 1002 lies in band 1, where just an equal key is refused,
	// and 2014 in band 2, where one popup of any key is enough.
	int place = key ? *key : lastKey() + 1, band = place / UIBOXMAX;
	if (band == uiDequeType::POP_1 ? idOf(place).has_value() : hasBand(band))
		return 0;
	return add(owner, place, true, std::move(opener));
}

int uiDeque::lastKey() const
{
	int last = uiDequeType::POP_2 * UIBOXMAX;
	for (auto &entry : entries_)
		if (entry.isPopup)
			last = std::max(last, static_cast<int>(entry.priority));
	return last;
}

std::optional<int> uiDeque::idOf(int key) const
{
	for (auto &entry : entries_)
		if (entry.isPopup && entry.priority == key)
			return entry.id;
	return {};
}

bool uiDeque::hasBand(int band) const
{
	return std::any_of(entries_.begin(), entries_.end(),
					   [&](const Entry &entry) { return entry.isPopup && static_cast<int>(entry.priority) / UIBOXMAX == band; });
}

bool uiDeque::checkDeque(int queueID) const
{
	return std::any_of(entries_.begin(), entries_.end(), [&](const Entry &entry) { return entry.id == queueID; });
}

void uiDeque::closeDeque(int queueID)
{
	auto entry = std::find_if(entries_.begin(), entries_.end(), [&](const Entry &other) { return other.id == queueID; });
	if (entry == entries_.end())
		return;
	entries_.erase(entry);
	if (openKey_ == queueID)
		openKey_.reset();
}

void uiDeque::clean()
{
	entries_.clear();
	openKey_.reset();
	uiDequeObjID_ = 0;
}

void uiDeque::poll()
{
	// Backwards, since closeDeque erases from the list: what moves up then has been looked at
	// already.
	for (size_t i = entries_.size(); i-- > 0;)
		if (entries_[i].owner.expired())
			closeDeque(entries_[i].id);
	if (isOpen() || entries_.empty() || (isGuiding && isGuiding()))
		return;
	auto city = gUIMgr->getSceneView(), top = gUIMgr->getStackTop();
	if (!city || city->_name != "MainCityView" || (top && top != city))
		return;
	// Set before the opener runs: if that calls closeDeque at once, openKey_ must already hold the
	// id to be cleared.
	openKey_ = uiDequeObjID_ = entries_.front().id;
	Opener opener = entries_.front().opener; // it may give its entry back at once
	try {
		opener(uiDequeObjID_);
	} catch (...) { // it will never give its entry back
		closeDeque(uiDequeObjID_);
		throw;
	}
}

} // namespace game
