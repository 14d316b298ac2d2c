#include "engine/window/MemoryAhead.h"

#include <cstdlib>
#include <future>

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

namespace engine {

static constexpr uintptr_t piece = 2 << 20; // bytes: the system's large ones

static uintptr_t heapEnd()
{
	return reinterpret_cast<uintptr_t>(sbrk(0)) / piece * piece;
}

MemoryAhead::MemoryAhead()
{
	constexpr int largest = 32 << 20, kept = 512 << 20, atStart = 96 << 20, later = 32 << 20, any = 1 << 20, heaps = 4;
	mallopt(M_MMAP_THRESHOLD, largest); // all up to that comes from the heap, and stays there
	mallopt(M_TRIM_THRESHOLD, kept);
	mallopt(M_ARENA_MAX, heaps); // else each thread keeps what it has freed for itself
	mallopt(M_TOP_PAD, atStart);
	void *first = std::malloc(any); // the heap grows for it, and by what is wanted ahead
	mallopt(M_TOP_PAD, later);
	auto begin = (reinterpret_cast<uintptr_t>(first) + piece - 1) / piece * piece;
	std::free(first);
	if (!first || heapEnd() <= begin || heapEnd() - begin > atStart + piece)
		return;
	end_ = begin;
	find(heapEnd());
}

void MemoryAhead::find(uintptr_t end)
{
	thread_.run([begin = std::exchange(end_, end), end] {
		madvise(reinterpret_cast<void *>(begin), end - begin, MADV_HUGEPAGE);
		for (uintptr_t at = begin; at < end; at += piece)
			madvise(reinterpret_cast<void *>(at), piece, MADV_POPULATE_WRITE); // what stands there stays as it is
	});
}

void MemoryAhead::keep()
{
	constexpr size_t largePicture = 20 << 20; // bytes
	constexpr int pause = 30;                 // frames
	if (!end_)
		return;
	if (++frames_ % pause == 0)
		if (auto *room = static_cast<volatile char *>(std::malloc(largePicture))) { // else the heap grows for it now
			room[0] = 0;
			std::free(const_cast<char *>(room));
		}
	if (heapEnd() > end_)
		find(heapEnd());
}

void MemoryAhead::finish()
{
	std::promise<void> done;
	thread_.run([&done] { done.set_value(); });
	done.get_future().wait();
}

} // namespace engine
