// Documents with random damage under a checksum that fits. Each is refused with a text, or it opens and can be worked
// on: nothing may crash, hang or eat up the memory. "damager BEGINNING.scenario FIRST COUNT" tries so many in other
// processes; "damager BEGINNING.scenario SEED" works on one in this process, for a debugger.
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <random>
#include <sstream>

#include "commands/scenarios/driver.h"
#include "features/documents/files.h"
#include "features/records/Session.h"
#include "features/testing/damage.h"
#include "host/testing/features_of.h"
#include "system/environment.h"
#include "system/errors.h"

namespace {
namespace fs = std::filesystem;
using features::Container, features::Feature;

constexpr rlim_t longest = 10, largest = rlim_t(2) << 30;  // seconds and bytes that one document may take

class Damager {
 public:
  explicit Damager(unsigned seed) : random(seed) {}

  std::string DamageBytes(const std::string& content) { return features::Damage(content, random); }

  // Whole records are missing, empty, or hold what belongs to another one.
  void DamageRecords(Container& all) {
    features::Session::Quiet quiet;
    std::vector<Container*> containers;
    Collect(all, containers);
    for (int changes = 1 + Below(3); changes--;) {
      Container& container = *containers[Below(containers.size())];
      if (!Below(12) && container.containers.size()) {
        auto gone = container.containers.begin() + Below(container.containers.size());
        lost = *gone;
        container.containers.erase(gone);
        return;
      }
      if (container.features.empty()) continue;
      Feature &feature = Any(container), &other = Any(container);
      if (!Below(6)) {
        feature.Die();
        continue;
      }
      if (feature.slots.empty() || other.slots.empty()) continue;
      features::Name name = feature.slots[Below(feature.slots.size())].name;
      switch (Below(5)) {
        case 0:
          feature.Reset(name);
          break;
        case 1:
          feature.Write(name, std::make_unique<features::Link>(&other));
          break;
        case 2:
          if (feature.Read(name).index() == features::Value(features::Links()).index())
            feature.Write(name, features::Links());
          break;
        case 3:
          if (auto* list = std::get_if<features::Links>(&feature.Read(name)); list && !list->empty())
            feature.Erase(name, 1 + Below(list->size()));
          break;
        case 4:
          feature.Write(name, Below(2) ? features::Value(Below(100) - 50) : features::Value(QORUnicodeString("?")));
          break;
      }
    }
  }

  // What was taken out of a document leads nowhere once that is closed.
  void CloseLost() {
    if (lost) lost->Close();
    lost = nullptr;
  }

  int Below(std::size_t end) { return int(random() % end); }

 private:
  static void Collect(Container& container, std::vector<Container*>& all) {
    all.push_back(&container);
    for (auto& member : container.containers) Collect(*member, all);
  }

  Feature& Any(Container& container) {
    return *std::next(container.features.begin(), Below(container.features.size()))->second;
  }

  std::mt19937 random;
  features::Ref<Container> lost;
};

// Everything is built anew at the next update, not only what a change would reach.
void MakeAllStale(const fs::path& file) {
  for (const QORISpecObject_var& feature : FeaturesOf(GetDocumentFromStorageName(file.string())))
    feature->MarkForRebuild();
}

void Draw(qor::Driver& driver) {
  for (const char* line :
       {"start UpdateProduct", "start UpdateHeader", "idle", "view corner", "show colour pixel 1 1", "show tree"})
    driver.Do(line);
}

// What a person does with a document that he opens. False when it is refused.
bool WorkOn(const fs::path& file, const fs::path& folder) {
  std::ofstream log(folder / "log.txt");
  qor::Driver driver(log);
  // Also what is refused alone can stand in an assembly.
  if (file.extension() == ".QORPart" && driver.Do("new QORProduct")) {
    driver.Do("start InsertComponent " + file.string());
    Draw(driver);
    driver.Do("close");
  }
  if (!driver.Do("open \"" + file.string() + '"')) return false;
  Flush(qor::Guard([&] { MakeAllStale(file); }));
  Draw(driver);
  std::string copy = (folder / "copy").string() + file.extension().string();
  // A script of its own: "save" refuses after a line that failed, and no document has both updates.
  std::istringstream ending("save \"" + copy + "\"\nclose");
  driver.Play(ending, "the end");
  fs::remove(copy);  // it is no source for the next run
  return true;
}

fs::path MakeDamaged(const std::string& source, Damager& damager, const fs::path& folder) {
  fs::path file = folder / source;
  if (damager.Below(2)) {
    std::ofstream(file, std::ios::binary)
        << features::PackDocument(damager.DamageBytes(features::ReadDocumentFile(source)));
    return file;
  }
  QORDocument* document = QORDocument::Create(source.c_str());
  document->Load(source.c_str());
  damager.DamageRecords(*document->compound);
  document->Save(file.c_str());
  damager.CloseLost();
  document->Close();
  return file;
}

bool WorkOn(const std::vector<std::string>& sources, unsigned seed) {
  Damager damager(seed);
  fs::path folder = "damaged" + std::to_string(seed);
  fs::create_directory(folder);
  fs::path file;
  Flush(qor::Guard([&] { file = MakeDamaged(sources[damager.Below(sources.size())], damager, folder); }));
  return fs::exists(file) && WorkOn(file, folder);
}

enum Ending { Opened, Refused };

// From now on, as often as a document begins.
void LimitTime() {
  rusage used;
  getrusage(RUSAGE_SELF, &used);
  rlimit seconds{rlim_t(used.ru_utime.tv_sec + used.ru_stime.tv_sec) + longest + 1, RLIM_INFINITY};
  setrlimit(RLIMIT_CPU, &seconds);
}

// Runs it in a process of its own, and tells how that ended.
template <class Action>
int Apart(Action action) {
  std::cout.flush();
  pid_t child = fork();
  if (!child) {
    LimitTime();
#ifndef __SANITIZE_ADDRESS__  // it keeps terabytes of addresses for itself
    rlimit bytes{largest, largest};
    setrlimit(RLIMIT_DATA, &bytes);
#endif
    _exit(action() ? Opened : Refused);
  }
  int status = 0;
  waitpid(child, &status, 0);
  return status;
}

// What the processes did so far. One works on many documents, since it takes as long to begin as a few of them, and is
// followed by another one when it ends early.
struct Progress {
  unsigned seed;
  int refused = 0, faults = 0;
};

void WorkOnMany(const std::vector<std::string>& sources, Progress& done, unsigned end) {
  constexpr unsigned many = 50;
  int status = Apart([&] {
    for (unsigned last = std::min(done.seed + many, end); done.seed < last; ++done.seed) {
      LimitTime();
      done.refused += !WorkOn(sources, done.seed);
      fs::remove_all("damaged" + std::to_string(done.seed));
    }
    return true;
  });
  if (WIFEXITED(status) && WEXITSTATUS(status) == Opened) return;
  const char* fault = WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "an exit";  // as after a sanitizer's report
  std::cout << "document " << done.seed << " ends with " << fault << std::endl;
  fs::remove_all("damaged" + std::to_string(done.seed));
  ++done.faults;
  ++done.seed;
}
}  // namespace

int main(int count, char** arguments) {
  if (count != 3 && count != 4) {
    std::cerr << "usage: damager BEGINNING.scenario FIRST COUNT\n       damager BEGINNING.scenario SEED\n";
    return 2;
  }
  int beginning = Apart([&] {
    std::ifstream script(arguments[1]);
    std::ostringstream log;
    bool played = qor::Driver(log).Play(script, arguments[1]);
    if (!played) std::cout << "the beginning fails: " << log.str() << std::endl;
    return played;
  });
  if (beginning != Opened) return 1;
  std::vector<std::string> sources;
  for (const auto& entry : fs::directory_iterator("."))
    if (entry.path().extension().string().starts_with(".QOR")) sources.push_back(entry.path().filename());
  std::ranges::sort(sources);
  unsigned first = unsigned(std::atoi(arguments[2]));
  if (count == 3) return WorkOn(sources, first) ? Opened : Refused;
  for (const std::string& source : sources) WorkOn(source, ".");  // libraries that all need are loaded once
  void* shared = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  auto& done = *new (shared) Progress{first};
  for (unsigned end = first + unsigned(std::atoi(arguments[3])); done.seed < end;) WorkOnMany(sources, done, end);
  std::cout << done.refused << " were refused, " << done.faults << " did harm" << std::endl;
  return done.faults ? 1 : 0;
}
