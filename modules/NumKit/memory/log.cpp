// The memory log of a test run: one line a sample, and a table of all pools at the end.
#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <vector>

#include "NumKit/memory/QORCGAMEM.h"
#include "system/files.h"
#include "system/processes.h"

static QORTimer& Timer() {
  static auto* timer = new QORTimer;
  return *timer;
}

const char* QORCGAMEM::GetAvailableLog() {
  ReadSettings();
  static bool created = false;
  if (created || !AvailableLog) return AvailableLog;
  created = true;
  if (std::FILE* file = qor::OpenFile(AvailableLog, "w")) {
    std::fclose(file);
    Timer().Start();
  } else {
    free(MemoryLog);
    MemoryLog = nullptr;
    AvailableLog = nullptr;
  }
  return AvailableLog;
}

// ---- the table at the end

// Sorts the chain of pools by their names.
static std::vector<t_QORJWNewMetaBloc*> SortPools() {
  std::vector<t_QORJWNewMetaBloc*> pools;
  for (auto* pool = QORCGAMEM::first; pool; pool = pool->next) pools.push_back(pool);
  std::sort(pools.begin(), pools.end(), [](auto* a, auto* b) { return std::strcmp(a->className, b->className) < 0; });
  t_QORJWNewMetaBloc** link = &QORCGAMEM::first;
  for (auto* pool : pools) {
    *link = pool;
    link = &pool->next;
  }
  *link = nullptr;
  return pools;
}

static void WriteBytes(std::FILE* file, long bytes) {
  std::fprintf(file, "%4ld MB %4ld KB %4ld B |\n", bytes >> 20, bytes >> 10 & 1023, bytes & 1023);
}

static std::string Grouped(long number) {
  std::string text = std::to_string(number);
  for (int at = int(text.size()) - 3; at > 0; at -= 3) text.insert(at, 1, ' ');
  return text;
}

static void WriteUsed(std::FILE* file, const std::vector<t_QORJWNewMetaBloc*>& pools) {
  long born = 0, held = 0;
  std::fprintf(file, " |     used CGA-classname         | Obj.  born, at_max | sum.bytes | DW/Obj, Nb/Blk |\n");
  for (auto* pool : pools) {
    pool->peakAlive = std::max(pool->peakAlive, pool->created - pool->deleted);
    std::fprintf(file, "=|%-32s|%11d%8d |%10ld |%7d%8d |\n", pool->className, pool->created, pool->peakAlive,
                 pool->allocatedWords * 8L, pool->objectWords, pool->blockWords / pool->objectWords);
    born += pool->created;
    held += pool->allocatedWords * 8L;
  }
  std::fprintf(file, " | %5zu CGA_Class %16s|%19ld |", pools.size(), "", born);
  WriteBytes(file, held);
  std::fprintf(file, " |      highest CGA working set   |                    | ");
  WriteBytes(file, QORCGAMEM::workingset_atmax * 8);
  std::fprintf(file, " %ld allocations for CGA  |              %s\n", long(QORCGAMEM::cumulatedNumberOfAllocate),
               Grouped(QORCGAMEM::cumulatedBytes64bits).c_str());
}

static void WriteLost(std::FILE* file, const std::vector<t_QORJWNewMetaBloc*>& pools) {
  int classes = 0;
  long objects = 0;
  for (auto* pool : pools) {
    int lost = pool->created - pool->deleted, blocks = 0;
    if (!lost) continue;
    if (!classes++)
      std::fprintf(file, " |     lost CGA-Objects           | Nb Obj lost|  %%born | lock.bytes, NbBlk |\n");
    for (double* block = pool->blocks; block; block = *reinterpret_cast<double**>(block + pool->blockWords)) ++blocks;
    std::fprintf(file, "*|%-32s|%11d |%7ld |%11d%7d |\n", pool->className, lost, lost * 100L / pool->created,
                 blocks * (pool->blockWords + 1) * 8, blocks);
    objects += lost;
  }
  if (classes) std::fprintf(file, " | %5d CGA_Class_lost            |%11ld |\n", classes, objects);
}

// ---- samples

static void WriteSample(std::FILE* file, const char* event, int number) {
  static long before = 0;
  struct mallinfo2 heap = mallinfo2();
  long used = long(heap.uordblks), pools = QORCGAMEM::workingset_current * 8, whole = used + long(heap.fordblks);
  std::fprintf(file, "#|%6d %10ld%9ld |%10ld  %3ld |%11ld%6ld   %3ld | %s\n", number, used - before,
               long(Timer().GetElapsedTime()), pools, used ? pools * 100 / used : 0, used, long(heap.ordblks),
               whole ? used * 100 / whole : 0,
               event         ? event
               : number == 1 ? "BEGIN"
                             : " CGA_FINAL_atexit");
  before = used;
  Timer().Start();
}

void QORCGAMEM::EventforSample(const char* event) {
  if (!GetAvailableLog()) return;
  bool last = event && !std::strcmp(event, "QORCGAMEM::exit()");
  if (!last && !WorkingSetStatistics) return;
  std::FILE* file = qor::OpenFile(AvailableLog, "a");
  if (!file) return;
  static int number = 0;
  if (!number++)
    std::fprintf(file, "\n%s\n%s\n%s\n",
                 " +---------------------------+----------------+------------------------+-------------------",
                 " | event   <> bytes    <> ms | CGA bytes %Heap| Heap bytes blocs %Used | at ",
                 " +---------------------0-----+----------------+------------------------+-------------------");
  WriteSample(file, event, number);
  if (last) {
    auto pools = SortPools();
    WriteUsed(file, pools);
    WriteLost(file, pools);
  }
  std::fclose(file);
}
