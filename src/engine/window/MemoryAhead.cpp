#include "engine/window/MemoryAhead.h"

#include <cstdint>
#include <cstdlib>

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

namespace engine {

MemoryAhead::MemoryAhead()
{
	constexpr int largest = 32 << 20, kept = 512 << 20, ahead = 160 << 20, step = 1 << 20; // bytes
	constexpr uintptr_t piece = 2 << 20;                                                   // the system's large ones
	mallopt(M_MMAP_THRESHOLD, largest); // all up to that comes from the heap, and stays there
	mallopt(M_TRIM_THRESHOLD, kept);
	mallopt(M_TOP_PAD, ahead);
	void *first = std::malloc(step); // the heap grows for it, and by what is wanted ahead
	mallopt(M_TOP_PAD, step);
	auto begin = (reinterpret_cast<uintptr_t>(first) + piece - 1) / piece * piece,
		 end = reinterpret_cast<uintptr_t>(sbrk(0)) / piece * piece;
	std::free(first);
	if (!first || end <= begin || end - begin > ahead) // another heap than the system's
		return;
	thread_ = std::thread([begin, end] {
		madvise(reinterpret_cast<void *>(begin), end - begin, MADV_HUGEPAGE);
		for (uintptr_t at = begin; at < end; at += piece)
			madvise(reinterpret_cast<void *>(at), piece, MADV_POPULATE_WRITE); // what stands there stays as it is
	});
}

MemoryAhead::~MemoryAhead()
{
	finish();
}

void MemoryAhead::finish()
{
	if (thread_.joinable())
		thread_.join();
}

} // namespace engine
