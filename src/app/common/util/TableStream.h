#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

namespace game {

// A list whose operations are written one after another. Functions get an element and its place, from 1:
//
//	stream(heroes).filter([](const HeroPtr &hero, int) { return hero->level > 10; }).map([](...) {...}).value()
template <class T> class TableStream {
public:
	explicit TableStream(std::vector<T> list) : list_(std::move(list)) {}
	const std::vector<T> &value() const { return list_; }

	template <class F> TableStream filter(F f) const
	{
		std::vector<T> kept;
		each([&](const T &item, int place) {
			if (f(item, place))
				kept.push_back(item);
		});
		return TableStream(std::move(kept));
	}
	template <class F> auto map(F f) const
	{
		std::vector<std::decay_t<std::invoke_result_t<F, const T &, int>>> made;
		each([&](const T &item, int place) { made.push_back(f(item, place)); });
		return TableStream<typename decltype(made)::value_type>(std::move(made));
	}
	template <class F> auto flatMap(F f) const // f gives a list for each
	{
		std::decay_t<std::invoke_result_t<F, const T &, int>> made;
		each([&](const T &item, int place) {
			auto more = f(item, place);
			made.insert(made.end(), more.begin(), more.end());
		});
		return TableStream<typename decltype(made)::value_type>(std::move(made));
	}
	template <class F> const TableStream &walk(F f) const
	{
		int place = 0;
		for (const T &item : list_)
			f(item, ++place);
		return *this;
	}
	template <class F> const TableStream &each(F f) const { return walk(std::move(f)); }
	template <class F = std::less<>> TableStream sort(F comparison = {}) const
	{
		auto sorted = list_;
		std::stable_sort(sorted.begin(), sorted.end(), comparison);
		return TableStream(std::move(sorted));
	}
	template <class F> std::optional<T> reduce(F f) const // f(so far, element, place); nothing of an empty list
	{
		std::optional<T> sum;
		each([&](const T &item, int place) { sum = sum ? T(f(*sum, item, place)) : item; });
		return sum;
	}
	template <class F> bool any(F f) const { return !filter(f).list_.empty(); }
	template <class F> bool all(F f) const { return filter(f).list_.size() == list_.size(); }

private:
	std::vector<T> list_;
};

template <class T> TableStream<T> stream(std::vector<T> list)
{
	return TableStream<T>(std::move(list));
}

} // namespace game
