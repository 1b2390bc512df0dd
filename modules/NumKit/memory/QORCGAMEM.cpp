#include "NumKit/memory/QORCGAMEM.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <iostream>
#include <mutex>
#include <new>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "NumKit/QORMathErrors.h"
#include "NumKit/memory/ZRKDebugLife.h"
#include "system/environment.h"

QORMemoryStrategy QORCGAMEM::strategy = QORMemoryPooled;
int QORCGAMEM::allocationByNew = 0, QORCGAMEM::InitAndExitValue = 0, QORCGAMEM::InitialValue = -1,
    QORCGAMEM::FinalValue = -1, QORCGAMEM::needfollow = 0, QORCGAMEM::ArrayOnPage = 0,
    QORCGAMEM::DetectUseCountStillUsedAtDelete = 0, QORCGAMEM::ShowObjectByNumberInClass = 0,
    QORCGAMEM::WorkingSetStatistics = 0, QORCGAMEM::ExecutionUnderPurify = 0, QORCGAMEM::MemoryManagementIsDefined = 0;
char *QORCGAMEM::MemoryLog = nullptr, *QORCGAMEM::AvailableLog = nullptr;
double* QORCGAMEM::TheHolesHandbag = nullptr;
t_QORJWNewMetaBloc* QORCGAMEM::first = nullptr;
void* QORCGAMEM::followAdress = nullptr;
int QORCGAMEM::followClassInstance = 0;
char* QORCGAMEM::followClassName = nullptr;
std::int64_t QORCGAMEM::QORJW_QUOTA64bits = 0, QORCGAMEM::cumulatedBytes64bits = 0,
             QORCGAMEM::cumulatedNumberOfAllocate = 0, QORCGAMEM::workingset_current = 0,
             QORCGAMEM::workingset_atmax = 0;

extern "C" void qorjwquota() {}

extern "C" void qorjwfollow() {}

extern "C" void qorjwdel() {
  if (QORGetEnv("TSR_LOG_NAME")) QORCGAMEM::EndProcess(33);
}

void QORCGAMEM::EndProcess(int code) {
  std::fflush(nullptr);
  std::_Exit(code);
}

// Words in front of an object that stands alone: its number, and what links it when it is kept.
static int HeaderWords() {
  return (QORCGAMEM::ShowObjectByNumberInClass ? 1 : 0) + (QORCGAMEM::strategy == QORMemoryKept ? 2 : 0);
}

static int WordsOf(const t_QORJWNewMetaBloc& pool) {
  return pool.blockWords + HeaderWords() + (QORCGAMEM::strategy == QORMemoryPooled ? 1 : 0);
}

static int& NumberOf(double* object) { return *reinterpret_cast<int*>(object - HeaderWords()); }

namespace {
struct Kept {  // in front of a deleted object that is kept
  double* next;
  t_QORJWNewMetaBloc* pool;
};

Kept& KeptAt(double* object) { return *reinterpret_cast<Kept*>(object - 2); }

double*& LinkOf(const t_QORJWNewMetaBloc& pool, double* block) {
  return *reinterpret_cast<double**>(block + pool.blockWords);
}
}  // namespace

// ---- blocks

// Each pool has a guard of its own, but workers may take blocks of several pools at the same time.
static std::mutex heapGuard;

void QORCGAMEM::init(t_QORJWNewMetaBloc* pool, std::size_t bytes, int objectsPerBlock, const char* className) {
  std::lock_guard lock(heapGuard);
  ReadSettings();
  // Room for the mark and the next one of a deleted object.
  pool->objectWords = std::max(int((bytes + 7) / 8), int(sizeof(Deleted) / 8));
  int onPage = 511 / pool->objectWords;
  bool alone = strategy != QORMemoryPooled || ShowObjectByNumberInClass, page = !alone && ArrayOnPage && onPage >= 4;
  pool->objectsPerBlock = alone ? 1 : page ? onPage : objectsPerBlock;
  pool->blockWords = page ? 511 : pool->objectsPerBlock * pool->objectWords;
  std::snprintf(pool->className, sizeof pool->className, "%s", className);
  pool->next = first;
  first = pool;
}

static void CheckAlignment(const void* address, const char* what) {
  if (reinterpret_cast<std::uintptr_t>(address) % 8 == 0) return;
  std::string text = std::string("<** exit(22) ** Mathematics/QORZRKKernel.m : double ") + what + " unaligned\n";
  std::cout << text << std::flush;
  std::cerr << text;
  QORCGAMEM::EndProcess(22);
}

double* QORCGAMEM::allocate(t_QORJWNewMetaBloc* pool) {
  std::lock_guard lock(heapGuard);
  ReadSettings();
  std::size_t words = WordsOf(*pool), bytes = words * 8;
  bool allowed = QORJW_QUOTA64bits <= 0 || cumulatedBytes64bits + std::int64_t(bytes) <= QORJW_QUOTA64bits;
  void* memory = !allowed ? nullptr : allocationByNew ? ::operator new(bytes, std::nothrow) : std::malloc(bytes);
  if (!memory) {
    qorjwquota();
    return nullptr;
  }
  CheckAlignment(memory, "allocation");
  pool->allocatedWords += int(words);
  workingset_current += words;
  workingset_atmax = std::max(workingset_atmax, workingset_current);
  cumulatedBytes64bits += bytes;
  ++cumulatedNumberOfAllocate;

  double* block = static_cast<double*>(memory) + HeaderWords();
  if (strategy != QORMemoryPooled) return block;
  LinkOf(*pool, block) = pool->blocks;
  pool->blocks = block;
  double* last = block + (pool->objectsPerBlock - 1) * pool->objectWords;  // objects go out from there downwards
  pool->cursor = last == block ? nullptr : last - pool->objectWords;
  return last;
}

void QORCGAMEM::desallocate(t_QORJWNewMetaBloc* pool, double* blockOrObject) {
  std::lock_guard lock(heapGuard);
  ReadSettings();
  double* memory = blockOrObject - HeaderWords();
  CheckAlignment(memory, "desallocation");
  if (pool) workingset_current -= WordsOf(*pool);
  allocationByNew ? ::operator delete(memory) : std::free(memory);
}

// ---- objects

namespace {
struct Lock {
  QORZRKMutex* mutex;

  explicit Lock(QORZRKMutex& guard) : mutex(QORZRKThreadManager::GetMode() ? &guard : nullptr) {
    if (mutex) mutex->Lock();
  }

  ~Lock() {
    if (mutex) mutex->Unlock();
  }
};
}  // namespace

void* QORCGAMEM::Create(t_QORJWNewMetaBloc& pool, QORZRKMutex& guard, std::size_t bytes, int perBlock,
                        const char* name) {
  Lock lock(guard);
  void* object = nullptr;
  if (pool.cursor) {
    object = TakeNext(pool);
  } else if (pool.freeList) {
    object = TakeDeleted(pool);
  } else {
    if (!pool.objectWords) init(&pool, bytes, perBlock, name);
    object = allocate(&pool);
    if (!object) return nullptr;
    ++pool.created;
  }
  if (needfollow) lognew(static_cast<double*>(object), &pool);
  return object;
}

void QORCGAMEM::Destroy(t_QORJWNewMetaBloc& pool, QORZRKMutex& guard, void* address) {
  if (!address) return;
  Lock lock(guard);
  double* object = static_cast<double*>(address);
  if (needfollow) logdel(object, &pool);
  if (strategy == QORMemoryPooled) return GiveBack(pool, object);
  pool.peakAlive = std::max(pool.peakAlive, pool.created - pool.deleted);
  ++pool.deleted;
  if (strategy == QORMemoryDirect) return desallocate(&pool, object);
  KeptAt(object) = {TheHolesHandbag, &pool};
  TheHolesHandbag = object;
}

// ---- checks on single objects

static void Follow(double* object, const t_QORJWNewMetaBloc& pool, int number) {
  bool instance = QORCGAMEM::ShowObjectByNumberInClass && QORCGAMEM::followClassInstance &&
                  number == QORCGAMEM::followClassInstance && QORCGAMEM::followClassName &&
                  !std::strcmp(pool.className, QORCGAMEM::followClassName);
  if (instance) qorjwfollow();
  if (object == QORCGAMEM::followAdress) qorjwfollow();
}

void QORCGAMEM::lognew(double* object, t_QORJWNewMetaBloc* pool) {
  ReadSettings();
  if (InitAndExitValue) std::memset(object, InitialValue, pool->objectWords * 8);
  if (ShowObjectByNumberInClass) NumberOf(object) = pool->created;
  Follow(object, *pool, pool->created);
}

void QORCGAMEM::logdel(double* object, t_QORJWNewMetaBloc* pool) {
  ReadSettings();
  if (DetectUseCountStillUsedAtDelete && !std::strcmp(pool->className, "QORIZRKObject") &&
      ZRKDebugLife::IsInterfaceUsed(object)) {
    std::cout << "**qorjwdel** QORCGAMEM::logdel : deleting an Object INTERFACE still Used  .." << std::endl;
    qorjwdel();
  }
  Follow(object, *pool, ShowObjectByNumberInClass ? NumberOf(object) : 0);
  if (InitAndExitValue) std::memset(object, FinalValue, pool->objectWords * 8);
}

void QORCGAMEMCheck(const void* object) {
  if (!object || static_cast<const QORCGAMEM::Deleted*>(object)->mark == QORCGAMEM::deletedMark)
    qor::Raise(new QORMathIntError(1));
}

// ---- compaction

// Frees the blocks of which nothing is in use, when little of the whole is.
static void OptimizePool(t_QORJWNewMetaBloc& pool) {
  std::vector<double*> blocks;
  for (double* block = pool.blocks; block; block = LinkOf(pool, block)) blocks.push_back(block);
  if (blocks.empty()) return;
  int alive = pool.created - pool.deleted;
  if (!alive) {
    for (double* block : blocks) QORCGAMEM::desallocate(&pool, block);
    pool.blocks = nullptr;
    pool.cursor = nullptr;
    pool.freeList = nullptr;
    return;
  }
  auto firstUsed = [&](double* block) {
    return block == blocks[0] && pool.cursor ? pool.cursor + pool.objectWords : block;
  };
  auto endOf = [&](double* block) { return block + pool.objectsPerBlock * pool.objectWords; };
  int newest = int(endOf(blocks[0]) - firstUsed(blocks[0])) / pool.objectWords;
  int handedOut = newest + int(blocks.size() - 1) * pool.objectsPerBlock;
  if (blocks.size() == 1 || alive > int(0.3 * handedOut)) return;

  std::unordered_set<double*> deleted;
  for (double* object = pool.freeList; object; object = reinterpret_cast<QORCGAMEM::Deleted*>(object)->next)
    deleted.insert(object);
  if (alive + int(deleted.size()) != handedOut) return;
  auto isUnused = [&](double* block) {
    for (double* object = firstUsed(block); object < endOf(block); object += pool.objectWords)
      if (!deleted.count(object)) return false;
    return true;
  };
  if (std::none_of(blocks.begin(), blocks.end(), isUnused)) return;

  double** lastFree = &pool.freeList;
  double** lastBlock = &pool.blocks;
  for (double* block : blocks) {
    if (isUnused(block)) {
      if (block == blocks[0]) pool.cursor = nullptr;
      QORCGAMEM::desallocate(&pool, block);
      continue;
    }
    for (double* object = endOf(block) - pool.objectWords; object >= firstUsed(block); object -= pool.objectWords) {
      if (!deleted.count(object)) continue;
      *lastFree = object;
      lastFree = &reinterpret_cast<QORCGAMEM::Deleted*>(object)->next;
    }
    *lastBlock = block;
    lastBlock = &LinkOf(pool, block);
  }
  *lastFree = nullptr;
  *lastBlock = nullptr;
}

void QORCGAMEM::optimize() {
  ReadSettings();
  EventforSample("QORCGAMEM::optimize(before)");
  if (strategy == QORMemoryDirect) return;
  while (double* object = TheHolesHandbag) {
    TheHolesHandbag = KeptAt(object).next;
    desallocate(KeptAt(object).pool, object);
  }
  if (strategy == QORMemoryPooled)
    for (t_QORJWNewMetaBloc* pool = first; pool; pool = pool->next) OptimizePool(*pool);
  EventforSample("QORCGAMEM::optimize(after)");
}
