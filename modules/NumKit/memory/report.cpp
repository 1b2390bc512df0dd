// What the pools still hold when the process ends, and the exit code that a test run gets for it.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iostream>
#include <string>
#include <unordered_set>
#include <vector>

#include "NumKit/memory/QORCGAMEM.h"
#include "NumKit/services/QORZRKIsUnderTSR.h"
#include "NumKit/services/QORZRKOutput.h"
#include "system/environment.h"

namespace {
using Functions = std::vector<int (*)()>;

Functions& BeforeExit() {
  static auto* functions = new Functions;  // read after the statics of this library are gone
  return *functions;
}

Functions& AtExit() {
  static auto* functions = new Functions;
  return *functions;
}

void Register(Functions& functions, int (*function)()) {
  if (functions.size() < 20) functions.push_back(function);
}

int returnCode = 0;
bool returnCodeGiven = false, reported = false;

constexpr int leaks = 77, openFactory = 84;

struct Code {
  int code;
  const char *line, *banner;
};

constexpr Code codes[] = {
    {leaks, "<** RC=77 : MemoryLeaks Regression (funny ZRK watchdog PAMPERS)\n",
     "*   ZRK-Objetcs LEAK REGRESSION on ZRK-objects, PAMPERS control exit with RC=77.              *"},
    {openFactory, "<** RC=84 : Remaining Opened QORGeoFactory (lacking LifeCycleObject->remove() ?)\n",
     "* Test scenario failed with 84 as returned Value, (Lacking a QORGeoFactory Close).            *"},
    {85, "<** RC=85 : Remaining alived QORGeoFactory (Too many AddRef for Release ?)\n",
     "* Test scenario failed with 85 as returned Value.(Lacking at least One QORGeoFactory Release).*"},
    {86, "<** RC=86 : Remaining Opened QORZRKJournalList (delete QORZRKJournalList ?)\n",
     "* Test scenario failed with 86 as returned Value.(Lacking at least QORZRKJournalList deletion).*"}};

const Code* Find(int code) {
  auto* found = std::find_if(std::begin(codes), std::end(codes), [&](const Code& c) { return c.code == code; });
  return found == std::end(codes) ? nullptr : found;
}

// A factory left open outweighs everything else.
int RunFunctions() {
  int code = 0;
  auto run = [&](const Functions& functions) {
    for (auto* function : functions)
      if (int result = function(); result && code != openFactory) code = result;
  };
  run(BeforeExit());
  QORZRKIsUnderTSR::CleanAtExitIfNecessary();
  run(AtExit());
  return returnCodeGiven ? 0 : code;
}

// ---- leaks

void ListObjects(const t_QORJWNewMetaBloc& pool) {
  static const char* const untagged[] = {"QORSubd", "QORJWCellHash", "QORZRKJournal", "QORMath"};
  bool numbered = QORCGAMEM::ShowObjectByNumberInClass;
  bool tagged = pool.objectWords > 5 && std::none_of(std::begin(untagged), std::end(untagged), [&](const char* name) {
                  return !std::strncmp(pool.className, name, std::strlen(name));
                });
  std::unordered_set<const double*> deleted;
  for (double* o = pool.freeList; o; o = reinterpret_cast<QORCGAMEM::Deleted*>(o)->next) deleted.insert(o);
  int listed = 0;
  for (double* block = pool.blocks; block; block = *reinterpret_cast<double**>(block + pool.blockWords)) {
    double* used = block == pool.blocks && pool.cursor ? pool.cursor + pool.objectWords : block;
    for (double* o = block + (pool.objectsPerBlock - 1) * pool.objectWords; o >= used; o -= pool.objectWords) {
      if (deleted.count(o)) continue;
      if (!numbered && listed++ == 17) {
        std::printf("   %s ...\n", pool.className);
        return;
      }
      if (numbered) {
        std::printf("   %s lost # %d ", pool.className, *reinterpret_cast<int*>(o - 1));
      } else {
        std::printf("   %s lost # %8lX ", pool.className, reinterpret_cast<unsigned long>(o));
        if (tagged) std::printf("   Tag=%d", reinterpret_cast<int*>(o)[4]);
      }
      std::printf("\n");
    }
  }
}

struct Total {
  int classes = 0, leaking = 0, lost = 0;
  long born = 0, kilobytes = 0, held = 0;
};

Total ListLeaks(int allowed) {
  Total total;
  bool show = (QORCGAMEM::AvailableLog && allowed >= 0) || QORCGAMEM::ShowObjectByNumberInClass;
  for (auto* pool = QORCGAMEM::first; pool; pool = pool->next) {
    int lost = pool->created - pool->deleted;
    ++total.classes;
    total.born += pool->created;
    total.kilobytes += (pool->allocatedWords + 127) / 128;
    for (double* block = pool->blocks; block; block = *reinterpret_cast<double**>(block + pool->blockWords))
      total.held += (pool->blockWords + 1) * 8;
    if (!lost) continue;
    ++total.leaking;
    total.lost += lost;
    if (!show) continue;
    std::printf(" ***CGA-OBJECT-LEAKS %s  nb=%d\n", pool->className, lost);
    if (QORCGAMEM::strategy == QORMemoryPooled) ListObjects(*pool);
    std::fflush(stdout);
  }
  return total;
}

void PrintBanner(const Code& code) {
  const std::string stars(95, '*');
  std::printf(
      "%s\n%s\n* QORJW_MEMORY=77 numbers the objects, QORJW_FOLLOW stops at one of them in qorjwfollow.        *\n%s\n",
      stars.c_str(), code.banner, stars.c_str());
}

int JudgeLeaks(const Total& total, int allowed, int code) {
  if (QORCGAMEM::AvailableLog && allowed >= 0) {
    std::cout << "\n*** CGA-LEAKED : " << total.lost << " objects of " << total.leaking << " Class leave " << total.held
              << " bytes " << std::endl;
    std::cout << "... CGA-MEMSTA : " << total.classes << " Class used, " << total.born << " objects born, "
              << total.kilobytes << " KBytes cumulated \n"
              << std::endl;
  }
  if (allowed >= 0 && total.lost > allowed) {
    std::printf("*  PAMPERS REGRESSION: nombre de CGA objects PERDUS = %d  AUTORISES=%d\n", total.lost, allowed);
    if (QORCGAMEM::AvailableLog)
      std::printf("*  current usage of CGA Objects accessible in file : \n*    %s\n", QORCGAMEM::AvailableLog);
    std::printf("%s\n", std::string(94, '*').c_str());
    if (returnCode >= 1 && returnCode <= 255) {
      code = returnCode;
    } else if (code != openFactory) {
      code = leaks;
    }
  }
  if (const Code* known = Find(code)) PrintBanner(*known);
  return code;
}

// ---- the exit code

// A user may take the run's name into a file of his own, and its code is 0 then.
int Tell(int code) {
  const char *home = QORGetEnv("HOME"), *name = QORGetEnv("TSR_LOG_NAME"), *user = QORGetEnv("USERNAME");
  std::string path = home && name ? std::string(home) + "/" + (user ? user : "") + ".zrkexit" : "";
  std::ifstream file(path);
  bool inhibited = false;
  for (std::string word; !inhibited && file >> word;) inhibited = numkit::SameName(word, name);
  std::printf("\n%s", Find(code) ? Find(code)->line : "");
  if (inhibited) {
    std::printf(" <** BUT RC inhibition requested with .zrkexit user file\n");
  } else {
    std::printf("  for user debug purpose, you can desactive ZRK Return Code with :\n     echo %s >> %s\n\n",
                name ? name : "", path.c_str());
  }
  std::fflush(stdout);
  return inhibited ? 0 : code;
}
}  // namespace

void QORCGAMEM::exit() {
  if (reported) return;
  reported = true;
  QORZRKThreadManager::End();
  int code = 0;
  if (first) {
    code = RunFunctions();
    optimize();
    if (!ExecutionUnderPurify) {
      EventforSample("QORCGAMEM::exit()");
      int allowed = numkit::NumberInList("autorised.QORJW_MEMORY");
      Total total = ListLeaks(allowed);
      if (total.leaking) code = JudgeLeaks(total, allowed, code);
      if (code) code = Tell(code);
    }
  }
  free(MemoryLog);
  MemoryLog = nullptr;
  AvailableLog = nullptr;
  if (code) EndProcess(code);
}

void QORCGAMEM_BeforeExit(int (*function)()) { Register(BeforeExit(), function); }

void QORCGAMEM_AtExit(int (*check)()) { Register(AtExit(), check); }

void QORCGAMEM_RC(int code) {
  returnCode = code;
  returnCodeGiven = true;
}

void QORCGAMEM_BEGIN() {
  QORCGAMEM::ReadSettings();
  reported = true;
  if (!QORCGAMEM::AvailableLog) QORCGAMEM::AvailableLog = QORCGAMEM::MemoryLog;
}

void QORCGAMEM_END(int code) {
  reported = false;
  QORCGAMEM_RC(code);
  QORCGAMEM::exit();
}

// ---- statistics

static int BlocksOf(const t_QORJWNewMetaBloc& pool) {
  int count = 0;
  for (double* block = pool.blocks; block; block = *reinterpret_cast<double**>(block + pool.blockWords)) ++count;
  return count;
}

void QORCGAMEMGetStats(unsigned long& poolCount, QORCGAMEMStats*& pools, unsigned long& usedBytes,
                       unsigned long& allocatedBytes, double& percentage) {
  std::vector<QORCGAMEMStats> all;
  usedBytes = 0;
  allocatedBytes = 0;
  for (auto* pool = QORCGAMEM::first; pool; pool = pool->next) {
    QORCGAMEMStats stats{pool->className,
                         std::uint32_t(pool->objectWords * 8),
                         std::uint32_t(BlocksOf(*pool)),
                         std::uint32_t(pool->blockWords * 8 + 8),
                         0,
                         0,
                         0,
                         0};
    stats.allocatedBytes = stats.blockCount * stats.blockBytes;
    stats.usedBytes = (pool->created - pool->deleted) * stats.objectBytes + stats.blockCount * 8;
    stats.freeBytes = stats.allocatedBytes - stats.usedBytes;
    stats.usedPercent = stats.allocatedBytes ? stats.usedBytes * 100. / stats.allocatedBytes : 0;
    usedBytes += stats.usedBytes;
    allocatedBytes += stats.allocatedBytes;
    all.push_back(stats);
  }
  poolCount = all.size();
  pools = new QORCGAMEMStats[all.size()];
  std::copy(all.begin(), all.end(), pools);
  percentage = allocatedBytes ? double(usedBytes * 100 / allocatedBytes) : 0;
}

void QORCGAMEMPrintStats(QORZRKOutput& output) {
  const std::string dashes(70, '-');
  long live = 0, held = 0;
  output << dashes.c_str() << "\n";
  for (auto* pool = QORCGAMEM::first; pool; pool = pool->next) {
    int blocks = BlocksOf(*pool), alive = pool->created - pool->deleted, blockBytes = (pool->blockWords + 1) * 8;
    double capacity = blocks * pool->blockWords / pool->objectWords;
    output << " Class:" << pool->className << ", " << blocks << " Blocs of " << blockBytes
           << " bytes, Class Size:" << pool->objectWords * 8 << " bytes."
           << " Alive=" << alive << " / " << capacity << ", Used=" << (capacity ? alive / capacity * 100 : 0) << " %"
           << "\n"
           << dashes.c_str() << "\n";
    live += alive * pool->objectWords * 8;
    held += blocks * blockBytes;
  }
  output << " Total Usage : " << live << " bytes / " << held << " bytes  " << (held ? live * 100. / held : 0) << " %"
         << "\n"
         << dashes.c_str() << "\n";
}
