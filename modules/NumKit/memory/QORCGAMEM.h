#pragma once
// Memory for classes that create and destroy very many small objects of one size. Each class has a pool: blocks of many
// objects, and a list of deleted ones for the next. Blocks return to the heap only by optimize or with the process.
//
//   class Small {
//     QOR_POOLED(Small, 200)  // objects a block
//     …
//   };
//   QOR_POOL(Small)  // in the source
//
// Sizes count in words of 8 bytes. The variables "QORJW_MEMORY", "QORJW_QUOTA" and "QORJW_FOLLOW" switch checks on.
#include <cstddef>
#include <cstdint>

#include "NumKit/services/QORZRKThreadManager.h"

class QORZRKOutput;

struct t_QORJWNewMetaBloc {
  t_QORJWNewMetaBloc* next;
  char className[32];
  int objectWords;  // 0 until the first object
  int blockWords;   // of objects; a word that links the blocks follows
  int objectsPerBlock;
  double* blocks;    // newest first
  double* cursor;    // next object of the newest block that was never used
  double* freeList;  // deleted objects
  int deleted, created, peakAlive, allocatedWords;
};

enum QORMemoryStrategy {
  QORMemoryPooled = 1,
  QORMemoryDirect,  // one piece of the heap an object
  QORMemoryKept     // the same, and deleted objects are kept until optimize
};

// An application with a static instance takes over the settings from the environment.
class QORCGAMEM_INIT {
 public:
  QORCGAMEM_INIT() { TheMemoryManagement = this; }

  virtual void configure(QORMemoryStrategy* strategy, int* allocationByNew, int* initAndExitValue, int* needfollow,
                         int* arrayOnPage, int* detectUseCountStillUsedAtDelete, int* showObjectByNumberInClass,
                         int* workingSetStatistics, int* executionUnderPurify, int* initialValue, int* finalValue) = 0;
  static QORCGAMEM_INIT* TheMemoryManagement;

 protected:
  ~QORCGAMEM_INIT() = default;
};

class QORCGAMEM {
 public:
  static void init(t_QORJWNewMetaBloc* pool, std::size_t bytes, int objectsPerBlock, const char* className);
  static double* allocate(t_QORJWNewMetaBloc* pool);  // null: the quota or the heap is exhausted
  static void desallocate(t_QORJWNewMetaBloc* pool, double* blockOrObject);
  static void lognew(double* object, t_QORJWNewMetaBloc* pool);
  static void logdel(double* object, t_QORJWNewMetaBloc* pool);
  static void optimize();
  static void exit();  // the report at the end of the process
  static const char* GetAvailableLog();
  static void EventforSample(const char* event);
  static int IsExecutedUnderPurify();
  [[noreturn]] static void EndProcess(int code);  // at once, without the report
  static void ReadSettings();                     // once

  // What the operators of a pooled class do.
  static void* New(t_QORJWNewMetaBloc& pool, QORZRKMutex& guard, std::size_t bytes, int perBlock, const char* name) {
    if (QORZRKThreadManager::GetMode() || needfollow) return Create(pool, guard, bytes, perBlock, name);
    if (pool.cursor) return TakeNext(pool);
    return pool.freeList ? TakeDeleted(pool) : Create(pool, guard, bytes, perBlock, name);
  }

  static void Delete(t_QORJWNewMetaBloc& pool, QORZRKMutex& guard, void* object) {
    if (QORZRKThreadManager::GetMode() || needfollow || strategy != QORMemoryPooled)
      return Destroy(pool, guard, object);
    if (object) GiveBack(pool, object);
  }

  static QORMemoryStrategy strategy;
  static int allocationByNew, InitAndExitValue, InitialValue, FinalValue, needfollow, ArrayOnPage,
      DetectUseCountStillUsedAtDelete, ShowObjectByNumberInClass, WorkingSetStatistics, ExecutionUnderPurify,
      MemoryManagementIsDefined;
  static char *MemoryLog, *AvailableLog;
  static double* TheHolesHandbag;
  static t_QORJWNewMetaBloc* first;
  static void* followAdress;
  static int followClassInstance;
  static char* followClassName;
  static std::int64_t QORJW_QUOTA64bits, cumulatedBytes64bits, cumulatedNumberOfAllocate, workingset_current,
      workingset_atmax;

  // A deleted object of a pool: its mark, then the next one.
  struct Deleted {
    std::uint32_t mark;
    double* next;
  };

  static constexpr std::uint32_t deletedMark = 0xFACADE17;

 private:
  static void* TakeNext(t_QORJWNewMetaBloc& pool) {
    double* object = pool.cursor;
    pool.cursor = object == pool.blocks ? nullptr : object - pool.objectWords;
    ++pool.created;
    return object;
  }

  static void* TakeDeleted(t_QORJWNewMetaBloc& pool) {
    double* object = pool.freeList;
    pool.freeList = reinterpret_cast<Deleted*>(object)->next;
    ++pool.created;
    return object;
  }

  static void GiveBack(t_QORJWNewMetaBloc& pool, void* object) {
    if (pool.created - pool.deleted > pool.peakAlive) pool.peakAlive = pool.created - pool.deleted;
    ++pool.deleted;
    *static_cast<Deleted*>(object) = {deletedMark, pool.freeList};
    pool.freeList = static_cast<double*>(object);
  }

  static void* Create(t_QORJWNewMetaBloc&, QORZRKMutex&, std::size_t bytes, int perBlock, const char* name);
  static void Destroy(t_QORJWNewMetaBloc&, QORZRKMutex&, void* object);
};

#define QOR_POOLED(CLASS, PER_BLOCK)                                  \
 public:                                                              \
  static t_QORJWNewMetaBloc cganew;                                   \
  static QORZRKMutex cgaguard;                                        \
  static void* operator new(std::size_t size) noexcept {              \
    return QORCGAMEM::New(cganew, cgaguard, size, PER_BLOCK, #CLASS); \
  }                                                                   \
  static void operator delete(void* object) { QORCGAMEM::Delete(cganew, cgaguard, object); }
#define QOR_POOL(CLASS)               \
  t_QORJWNewMetaBloc CLASS::cganew{}; \
  QORZRKMutex CLASS::cgaguard;

void QORCGAMEMCheck(const void* object);  // raises an error for null and for a deleted object

// Places for breakpoints; the last one ends a test run with the code 33.
extern "C" void qorjwquota();
extern "C" void qorjwfollow();
extern "C" void qorjwdel();

// ---- the end of the process

void QORCGAMEM_BeforeExit(int (*function)());
void QORCGAMEM_AtExit(int (*check)());  // another result than 0 becomes the exit code of a test run
void QORCGAMEM_RC(int returnCode);      // the code for leaks beyond what is allowed; the checks don't count then
void QORCGAMEM_BEGIN();                 // a test program brackets its work with these two
void QORCGAMEM_END(int returnCode);

struct QORCGAMEMStats {
  const char* className;
  std::uint32_t objectBytes, blockCount, blockBytes, allocatedBytes, usedBytes, freeBytes;
  double usedPercent;
};

void QORCGAMEMPrintStats(QORZRKOutput& output);
// The array belongs to the caller, who frees it with delete[].
void QORCGAMEMGetStats(unsigned long& poolCount, QORCGAMEMStats*& pools, unsigned long& usedBytes,
                       unsigned long& allocatedBytes, double& percentage);
