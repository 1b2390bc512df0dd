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
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "features/QORIDescendants.h"
#include "features/documents/files.h"
#include "features/journal/Journal.h"
#include "features/testing/damage.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORCell.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "neighbours/testing/Workpiece.h"

namespace {
struct DamagedDocuments : Workpiece {
  // All that a document can hold of a part: a constraint, a body that was taken in, an inactive shape, a sketch on a
  // face, an edge that was selected.
  void Fill() {
    Feature sketch = Rectangle(0, 0, 100, 60);
    QORListValQORISpecObject_var lines = qor::DescendantsOf(sketch, "QORI2DGeomReport");
    QORI2DWFFactory_var(sketch)->CreateConstraint(lines[1], nullptr, nullptr, QOR2DCstType_Length, 0, 0);
    Feature pad = Shape("Pad", sketch, 20), hole = Shape("Pocket", Circle(30, 30, 10), 20);
    Update();
    Feature top = QORIMfBRepFactory_var(model.container)->CreateFsurOnKeyword(pad, "Top", model.container),
            onFace = neighbours::MakeSketch(part, top);
    QORI2DWFFactory_var(onFace)->CreateCircle({60, 0}, 5);
    Shape("Pad", onFace, 10);
    DressUp("Chamfer", pad, EdgeOf(FaceOf(pad, 2), FaceOf(pad, 0, lines[1])), 2);
    Feature other = QORIMechanicalRootFactory_var(model.container)->CreateTool("Other");
    Shape("Pad", Rectangle(80, 40, 120, 80), 30);
    QORIPrtManagement_var(part)->SetCurrentFeature(body);
    neighbours::MakeCombination(other, "Add");
    QORIMechanicalProperties_var(hole)->InActivate();
    ASSERT_EQ(Update().find('!'), std::string::npos);
  }

  void Look() const {
    Volume();
    QORBody_var solid = Face()->GetMainToolBody();
    for (const QORCell_var& cell : solid->cells(-1)) cell->geometry();
    GetBodyMesh(solid, 0.1, 0.3);
  }

  std::string file = std::filesystem::temp_directory_path() / ("damaged" + std::to_string(getpid()) + ".QORPart");

  void TearDown() override { std::filesystem::remove(file); }
};
}  // namespace

TEST_F(DamagedDocuments, AreRefusedOrOpen) {
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  int files = number("DAMAGED_FILES", 20), first = number("FIRST_FILE", 1);
  Fill();
  model.document->Save(file.c_str());
  const std::string content = features::ReadDocumentFile(file);
  int refused = 0;

  for (int seed = first; seed < first + files; ++seed) {
    std::mt19937 random(seed);
    std::ofstream(file, std::ios::binary) << features::PackDocument(features::Damage(content, random));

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
        part->Update(nullptr);
        Look();
        for (const Feature feature : model.container->ListMembers("QORISpecObject"))
          if (feature->IsSubTypeOf("Sketch")) feature->MarkForRebuild();
        part->Update(nullptr);
        Look();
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
