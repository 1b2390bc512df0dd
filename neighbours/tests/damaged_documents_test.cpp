// Documents of real parts with random damage under a checksum that fits. Each is refused with a text that says why, or
// it opens and can be worked on. DAMAGED_FILES is the number of files in a long run, FIRST_FILE the seed of the first.
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <random>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "features/documents/files.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "neighbours/testing/Workpiece.h"

namespace {
struct DamagedDocuments : Workpiece {
  // All that a document can hold of a part: bodies, an inactive shape, a sketch on a face, edges that were selected.
  void Fill() {
    Feature sketch = Rectangle(0, 0, 100, 60);
    QORListValQORISpecObject_var lines;
    QORIDescendants_var(sketch)->GetAllChildren("QORI2DGeomReport", lines);
    Feature pad = Shape("Pad", sketch, 20);
    Shape("Pocket", Circle(30, 30, 10), 20);
    DressUp("Chamfer", pad, EdgeOf(FaceOf(pad, 2), FaceOf(pad, 0, lines[1])), 2);
    Update();
  }

  std::string file = std::filesystem::temp_directory_path() / ("damaged" + std::to_string(getpid()) + ".QORPart");

  void TearDown() override { std::filesystem::remove(file); }
};

// A few bytes, a number, a piece that is missing or there twice, an early end.
std::string Damage(std::string content, int seed) {
  std::mt19937 random(seed);
  auto below = [&](size_t end) { return random() % end; };
  for (int changes = 1 + int(below(3)); changes--;) {
    size_t at = below(content.size());
    switch (below(6)) {
      case 0:
        content[at] = char(random());
        break;
      case 1:
        content[at] = char(content[at] + 1 - 2 * int(below(2)));
        break;
      case 2:
        content[at] = char(below(4));
        break;
      case 3:
        for (size_t i = at; i < std::min(at + 4, content.size()); ++i) content[i] = char(below(2) ? 0xff : 0x7f);
        break;
      case 4: {
        size_t from = below(content.size()),
               length = std::min({size_t(8) << below(6), content.size() - from, content.size() - at});
        content.replace(at, length, std::string(content, from, length));
        break;
      }
      case 5:
        if (!below(8)) content.resize(at + 1);
        break;
    }
  }
  return content;
}
}  // namespace

TEST_F(DamagedDocuments, AreRefusedOrOpen) {
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  int files = number("DAMAGED_FILES", 100), first = number("FIRST_FILE", 1);
  Fill();
  model.document->Save(file.c_str());
  const std::string content = features::ReadDocumentFile(file);
  int refused = 0;

  for (int seed = first; seed < first + files; ++seed) {
    std::ofstream(file, std::ios::binary) << features::PackDocument(Damage(content, seed));

    enum { Opened, Refused, Unclear };

    pid_t child = fork();
    if (!child) {
      rlimit seconds{20, 20};
      setrlimit(RLIMIT_CPU, &seconds);
      auto work = [&] {
        model.Load(file.c_str());
        part = QORIPrtContainer_var(model.container)->GetPart();
      };
      if (QORError* error = qor::Guard(work)) {
        std::string text = error->GetNLSMessage().ToUtf8();
        if (text.find(file) == text.npos) std::cout << seed << ": " << text << std::endl;
        _exit(text.find(file) == text.npos ? Unclear : Refused);
      }
      Flush(qor::Guard([&] {
        for (const Feature feature : model.container->ListMembers("QORISpecObject")) feature->GetFather();
        part->Update(nullptr);
        Volume();
        for (const Feature feature : model.container->ListMembers("QORISpecObject"))
          if (feature->IsSubTypeOf("Sketch")) feature->MarkForRebuild();
        part->Update(nullptr);
        Volume();
        for (const QORCell_var& cell : Face()->GetMainToolBody()->cells(-1)) cell->geometry();
      }));
      Flush(qor::Guard([&] { model.document->Save(file.c_str()); }));
      Flush(qor::Guard([&] { model.document->Close(); }));
      _exit(Opened);
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) != Unclear) << "file " << seed << " ends with " << status;
    refused += WIFEXITED(status) && WEXITSTATUS(status) == Refused;
  }
  std::cout << refused << " of " << files << " refused" << std::endl;
}
