// Libraries, and their materials on a plate of 100 x 60 x 10.
#include <gmock/gmock.h>

#include <array>
#include <filesystem>
#include <memory>
#include <random>
#include <sstream>

#include "FinishModel/services/library_table.h"
#include "FinishModel/services/material_services.h"
#include "FinishModel/shared/model.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIPartLinks.h"
#include "PartKernel/clipboard/QORIMaterialStorage.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "commands/history/turn.h"
#include "features/CORBAAny.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORICatalogManager.h"
#include "features/QORICutAndPastable.h"
#include "features/QORIDocRoots.h"
#include "features/QORILinkableObject.h"
#include "features/QORIProperty.h"
#include "features/QORInit.h"
#include "features/journal/Journal.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORIFeatureFactory.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "knowledge/outside/QORIMigrate.h"
#include "knowledge/outside/QORIPositionedMaterial.h"
#include "neighbours/materials/density.h"
#include "neighbours/testing/Workpiece.h"
#include "scene/images/QORPixelImage.h"
#include "system/environment.h"
#include "system/testing/errors.h"
#include "tree/QORINavigateObject.h"

namespace {
using Feature = QORISpecObject_var;
using materials::Field, materials::Keys;
namespace files = std::filesystem;

// An open library as a user makes it.
struct Library {
  explicit Library(const std::string& name = "Own.QORMaterial") : document(QORDocument::Create(name, "QORMaterial")) {
    QORInit_var(document)->Init(0);
  }

  ~Library() { document->Close(); }

  QORILibraryFeature_var Root() const {
    return qor::Take(QORIMaterialDocument_var(QORBaseUnknown_var(document))->GetRootFeature());
  }

  QORIFamilyFeature_var Family(int index = 1) const { return qor::Take(Root()->GetFamily(index)); }

  QORIContainer_var Container() const { return Feature(Root())->GetFeatContainer(); }

  QORIMaterialFeature_var Add(const char* label, double density) const {
    QORIMaterialFeature_var material = qor::Take(CreateMaterial(label, document));
    Family()->SetMaterial(material, 0);
    material->SetLabel(label);
    QORPixelImage icon(2, 1, QORPixelImage::RGB);
    material->SetIcon(&icon);
    neighbours::SetDensity(material, density);
    return material;
  }

  QORDocument* document;
};

// The installation has one library, which all tests of the process share.
const files::path& DefaultLibrary() {
  static const files::path file = [] {
    files::path folder = files::temp_directory_path() / ("startup" + std::to_string(getpid()));
    files::create_directories(folder / "materials");
    files::path path = folder / "materials" / "Catalog.QORMaterial";
    Library library(path);
    library.Add("Steel", 7850);
    library.Add("Copper", 8960);
    library.document->Save(path.c_str());
    QORPutEnv(("QORStartupPath=" + folder.string()).c_str());
    return path;
  }();
  return file;
}

struct Plate : Workpiece {
  Plate() {
    DefaultLibrary();
    Shape("Pad", Rectangle(0, 0, 100, 60), 10);
    Update();
  }

  ~Plate() override {
    if (QORDocument* library = QORDocument::FindOpen(files::weakly_canonical(DefaultLibrary()))) library->Close();
  }

  double Mass() const { return QORIMechanicalPartProperties_var(Face()->GetPartProperties())->GetMass(); }

  QORIMaterialSupport_var Support() const { return part; }

  QORIPositionedMaterial_var Lying() const { return qor::Take(Support()->GetMaterial()); }

  QORICkeParm_var Parameter() const {
    QORListValQORISpecObject_var all;
    QORIParmPublisher_var(Field(part, "UserParameters").Feature())->GetDirectChildren("QORICkeParm", all);
    return all[1];
  }

  std::string Value() const { return Parameter()->Value()->AsText().ToUtf8(); }

  // The name of the feature that trees show.
  std::string Shown() const {
    std::unique_ptr<QORListValQORBaseUnknown_var> below(QORINavigateObject_var(Lying())->GetChildren());
    Feature material = (*below)[1];
    return material->GetName() == "LostMaterial" ? "LostMaterial" : QORIAlias_var(material)->GetAlias().ToUtf8();
  }

  // What is in the container of the part's materials.
  std::string Kept() const {
    std::string names;
    if (QORIContainer_var container = materials::MaterialContainer(part, false))
      for (Feature member : container->ListMembers("QORISpecObject"))
        names += (names.empty() ? "" : " ") + member->GetType().ToUtf8();
    return names;
  }
};

// The names of the notices that an object dispatches.
class NoticesOf : public QOREventSubscriber {
 public:
  explicit NoticesOf(const QORIModelEvents_var& object) {
    QORNotificationDispatcher* events = object->GetDispatcher();
    AddCallback<NoticesOf>(events, events->GetConnexion(), &NoticesOf::Hear);
  }

  std::string Heard() { return std::exchange(names, ""); }  // since the last question

 private:
  void Hear(const char*, void*, QORNotification* notice, void*, long) { names += notice->IsA() + std::string(" "); }

  std::string names;
};

std::string Labels(const QORIFamilyFeature_var& family) {
  std::string labels;
  for (int i = 1; i <= family->GetMaterialCount(); ++i)
    labels += (i > 1 ? " " : "") + qor::Take(family->GetMaterial(i))->GetLabel().ToUtf8();
  return labels;
}
}  // namespace

// --- Libraries ---

TEST(Library, BeginsWithAFamilyAndAMaterial) {
  Library library;
  EXPECT_EQ(library.Root()->GetFamilyCount(), 1);
  EXPECT_EQ(library.Family()->GetLabel(), "New Family");
  EXPECT_EQ(Labels(library.Family()), "New Material");
  EXPECT_EQ(QORIProperty_var(library.Family())->get_property_value("Identifier").GetText(), "New Family");
  std::unique_ptr<QORListValQORBaseUnknown_var> roots(
      QORIDocRoots_var(QORBaseUnknown_var(library.document))->GiveDocRoots());
  ASSERT_EQ(roots->Size(), 1);
  EXPECT_EQ((*roots)[1], library.Family());
  EXPECT_EQ(TextOfError([&] { QORIFeatureFactory_var(library.Container())->CreateFeature("x", "Cheese"); }),
            "UnknownType");
}

TEST(Library, TellsWhatHappensToItsMaterials) {
  Library library;
  QORIMaterialFeature_var steel = library.Add("Steel", 7850);
  NoticesOf ofLibrary(library.Root());

  steel->SetLabel("Steel");
  EXPECT_EQ(ofLibrary.Heard(), "");
  QORIAlias_var(steel)->SetAlias("Iron");
  EXPECT_EQ(ofLibrary.Heard(), "QORModify ");
  EXPECT_EQ(QORIAlias_var(steel)->GetAlias(), "Iron");
  EXPECT_EQ(QORIProperty_var(steel)->get_property_value("Identifier").GetText(), "Iron");
  neighbours::SetDensity(steel, 7800);
  EXPECT_EQ(ofLibrary.Heard(), "QORModify ");
  materials::RemoveFeature(steel);
  EXPECT_EQ(ofLibrary.Heard(), "QORBeginTransaction QORDelete QOREndTransaction ");
  EXPECT_EQ(Labels(library.Family()), "New Material");
}

TEST(Library, KeepsIconsAndNotes) {
  Library library;
  QORIMaterialFeature_var material = qor::Take(library.Family()->GetMaterial(1));
  EXPECT_TRUE(std::unique_ptr<QORPixelImage>(material->GetIcon())) << "a new one can be used at once";
  unsigned char bytes[] = {1, 2, 3, 253, 254, 255};
  QORPixelImage image(2, 1, QORPixelImage::RGB, bytes);
  material->SetIcon(&image);
  std::unique_ptr<QORPixelImage> icon(material->GetIcon());
  ASSERT_TRUE(icon);
  EXPECT_TRUE(std::equal(bytes, bytes + 6, icon->GetPixels()));

  // A damaged file may say anything of the size.
  Field width(material, Keys::GetKeyMaterialPixmapW);
  for (int wrong : {0, -2, 3, 0x40000000}) {
    width.access->SetInteger(width.key, wrong);
    EXPECT_EQ(material->GetIcon(), nullptr) << wrong;
  }

  Feature first = QORIFeatureFactory_var(library.Container())->CreateFeature("First", "MaterialFeature"),
          second = QORIFeatureFactory_var(library.Container())->CreateFeature("Second", "MaterialFeature");
  for (auto& note : {first, second}) material->AddApplicativeSpec("Note", note);
  EXPECT_EQ(qor::Take(material->GetApplicativeSpec("Note")), first);
  material->RemoveApplicativeSpec("Note");
  EXPECT_EQ(qor::Take(material->GetApplicativeSpec("Note")), second);
  EXPECT_EQ(material->GetApplicativeSpec("note"), nullptr);
}

TEST(Library, ComesBackFromItsFile) {
  std::string path = files::temp_directory_path() / ("library" + std::to_string(getpid()) + ".QORMaterial");
  {
    Library library(path);
    library.Add("Steel", 7850);
    library.document->Save(path.c_str());
  }
  QORDocument* document = QORDocument::Create(path);
  document->Load(path.c_str());
  QORInit_var(document)->Init(0);
  QORIMaterialDocument_var face = QORBaseUnknown_var(document);
  QORIFamilyFeature_var family = qor::Take(qor::Take(face->GetRootFeature())->GetFamily(1));
  EXPECT_EQ(Labels(family), "New Material Steel");
  EXPECT_EQ(neighbours::DensityOf(qor::Take(family->GetMaterial(2))), 7850);
  family = nullptr;
  face = nullptr;
  document->Close();
  files::remove(path);
}

// --- Parts ---

TEST_F(Plate, WeighsWhatItsMaterialDoes) {
  Library library;
  QORIMaterialFeature_var steel = library.Add("Steel", 7850), aluminium = library.Add("Aluminium", 2700);
  EXPECT_EQ(Mass(), 0);
  EXPECT_EQ(Value(), "None");

  EXPECT_EQ(ApplyMaterial(steel, Support(), 0), 0);
  EXPECT_NEAR(Mass(), 0.471, 1e-9);
  EXPECT_EQ(Value(), "Steel");
  EXPECT_EQ(Kept(), "MaterialFeature MaterialDensity PositionedMaterial");

  EXPECT_EQ(ApplyMaterial(aluminium, Support(), 1), 0);
  EXPECT_NEAR(Mass(), 0.162, 1e-9);
  EXPECT_EQ(Value(), "Aluminium");
  QORListValQORUnicodeString names;
  QORListVal_SEQUENCE_octet identifiers;
  QORRawCollint kinds;
  QORIPartLinks_var(materials::MaterialContainer(part))->GetLinksNames(names, identifiers, kinds);
  ASSERT_EQ(names.Size(), 1);
  EXPECT_EQ(names[1], "Aluminium");
  EXPECT_EQ(kinds[1], 1);

  library.document->Save((files::temp_directory_path() / "saved.QORMaterial").c_str());
  Update();
  EXPECT_FALSE(library.document->HasChanges());

  materials::RemoveFeature(Lying());
  EXPECT_EQ(Mass(), 0);
  EXPECT_EQ(Value(), "None");
  EXPECT_EQ(aluminium->GetLabel(), "Aluminium");
}

TEST_F(Plate, FollowsTheMaterialThatItLinksTo) {
  struct OtherPlate : Plate {
    void TestBody() override {}
  } other, withCopy;

  Library library;
  QORIMaterialFeature_var steel = library.Add("Steel", 7850);
  for (Plate* plate : std::initializer_list<Plate*>{this, &other, &withCopy})
    ApplyMaterial(steel, plate->Support(), plate != &withCopy);
  neighbours::SetDensity(steel, 8000);
  steel->SetLabel("Hard Steel");
  for (Plate* plate : std::initializer_list<Plate*>{this, &other}) {
    EXPECT_NEAR(plate->Mass(), 0.48, 1e-9);
    EXPECT_EQ(plate->Value(), "Hard Steel");
    EXPECT_EQ(plate->Shown(), "Hard Steel");
  }
  EXPECT_NEAR(withCopy.Mass(), 0.471, 1e-9);
  EXPECT_EQ(withCopy.Value(), "Steel");
  EXPECT_EQ(withCopy.Shown(), "Steel");
}

// Undo joins again what a removal or another material cut off.
TEST_F(Plate, FollowsItsMaterialAfterUndo) {
  Library library;
  QORIMaterialFeature_var steel = library.Add("Steel", 7850), tin = library.Add("Tin", 7300);
  ApplyMaterial(steel, Support(), 1);
  NoticesOf ofLibrary(library.Root());
  const std::pair<const char*, std::function<void()>> undone[] = {
      {"another material", [&] { Lying()->SetMaterial(tin); }},
      {"taken off", [&] { materials::RemoveFeature(Lying()); }},
      {"removed", [&] { materials::RemoveFeature(steel); }},
      {"out of its family", [&] { library.Family()->RemoveMaterial(steel); }},
      {"family removed", [&] { library.Root()->RemoveFamily(library.Family()); }},
  };
  auto& journal = features::Journal::Get();
  for (auto& [label, work] : undone) {
    int step = journal.Begin();
    work();
    journal.Commit();
    journal.Undo(step, step);
    ofLibrary.Heard();
    journal.Begin();
    steel->SetLabel(label);
    EXPECT_EQ(ofLibrary.Heard(), "QORModify ") << label;
    neighbours::SetDensity(steel, 7000);
    neighbours::SetDensity(steel, 7850);
    EXPECT_EQ(ofLibrary.Heard(), "QORModify QORModify ") << label;
    journal.Commit();
    EXPECT_EQ(Value(), label);
  }
}

TEST_F(Plate, StaysAsItWasWhenAMaterialIsRefused) {
  Library library;
  QORIMaterialFeature_var steel = library.Add("Steel", 7850),
                          bare = qor::Take(CreateMaterial("Bare", library.document));
  ASSERT_EQ(ApplyMaterial(steel, Support(), 0), 0);
  std::string kept = Kept();
  for (int asLink : {0, 1}) EXPECT_NE(ApplyMaterial(bare, Support(), asLink), 0);
  EXPECT_NE(ApplyMaterial(nullptr, Support(), 1), 0);
  Lying()->SetMaterial(bare);
  Lying()->SetMaterial(qor::Take(Lying()->GetMaterial()));
  EXPECT_EQ(Kept(), kept);
  EXPECT_NEAR(Mass(), 0.471, 1e-9);

  // A formula that still says "Steel" keeps it.
  QORICkeParmFactory_var(model.container)->MakeFormula("", "", Parameter(), {}, "\"Steel\"", nullptr);
  for (int asLink : {0, 1}) EXPECT_NE(ApplyMaterial(library.Add("Gold", 19300), Support(), asLink), 0);
  EXPECT_EQ(Kept(), kept);
  EXPECT_NEAR(Mass(), 0.471, 1e-9);
}

TEST_F(Plate, TakesTheMaterialThatItsParameterNames) {
  Support();  // as when a part is opened
  Parameter()->PutText("Copper");
  EXPECT_NEAR(Mass(), 0.5376, 1e-9);
  Parameter()->PutText("Cheese");
  EXPECT_EQ(Value(), "Copper");
  EXPECT_NEAR(Mass(), 0.5376, 1e-9);
  Parameter()->PutText("Steel");
  EXPECT_NEAR(Mass(), 0.471, 1e-9);
  Parameter()->PutText("None");
  EXPECT_EQ(Mass(), 0);
  EXPECT_FALSE(Lying());
}

TEST_F(Plate, FollowsUndoAndRedo) {
  Library library;
  QORIMaterialFeature_var steel = library.Add("Steel", 7850), aluminium = library.Add("Aluminium", 2700);
  Support();
  auto& journal = features::Journal::Get();
  int first = journal.Begin();
  ApplyMaterial(steel, Support(), 0);
  journal.Commit();
  int second = journal.Begin();
  ApplyMaterial(aluminium, Support(), 1);
  journal.Commit();
  auto state = [&] { return Value() + " " + std::to_string(std::lround(Mass() * 1e3)); };
  EXPECT_EQ(state(), "Aluminium 162");
  journal.Undo(second, second);
  EXPECT_EQ(state(), "Steel 471");
  journal.Undo(first, first);
  EXPECT_EQ(state(), "None 0");
  journal.Redo(first, second);
  EXPECT_EQ(state(), "Aluminium 162");
  journal.Undo(first, second);
  EXPECT_EQ(Kept(), "");
  int third = journal.Begin();
  EXPECT_EQ(ApplyMaterial(steel, Support(), 0), 0);
  journal.Commit();
  EXPECT_EQ(state(), "Steel 471");
  materials::RemoveFeature(Lying());
  EXPECT_EQ(state(), "None 0");
  (void)third;

  // Where the parameter went alone, the next material brings another one. The first one comes back with undo, and still
  // says what the part is made of.
  int deletion = journal.Begin();
  materials::RemoveFeature(Parameter());
  journal.Commit();
  int fourth = journal.Begin();
  EXPECT_EQ(ApplyMaterial(steel, Support(), 0), 0);
  journal.Commit();
  EXPECT_EQ(state(), "Steel 471");
  journal.Undo(deletion, fourth);
  Parameter()->PutText("Copper");
  EXPECT_EQ(state(), "Copper 538");
}

TEST_F(Plate, KeepsItsMaterialInItsFile) {
  std::string path = files::temp_directory_path() / ("links" + std::to_string(getpid()) + ".QORMaterial");
  for (bool asLink : {false, true}) {
    {
      Library library(path);
      ApplyMaterial(library.Add("Steel", 7850), Support(), asLink);
      QORMathTransformation moved;
      moved.SetCoef(std::array<double, 12>{0, 1, 0, -1, 0, 0, 0, 0, 1, 5, 6, 7}.data(), 12);
      Lying()->ApplyTransformation(moved);
      library.document->Save(path.c_str());
    }
    model.SaveAndLoad();
    part = model.Find("Part");
    Update();
    EXPECT_NEAR(Mass(), 0.471, 1e-9) << asLink;
    double position[12];
    Lying()->GetPosition().GetCoef(position, 12);
    EXPECT_EQ(position[1], 1);
    EXPECT_EQ(position[11], 7);

    QORDocument* library = QORDocument::FindOpen(path);
    EXPECT_EQ(!!library, asLink);
    if (library) library->Close();
    files::rename(path, path + "x");
    EXPECT_NEAR(Mass(), 0.471, 1e-9);  // what was computed with it stays
    model.SaveAndLoad();
    part = model.Find("Part");
    EXPECT_EQ(Shown(), asLink ? "LostMaterial" : "Steel");
    EXPECT_FALSE(model.document->HasChanges()) << "somebody only looked at it";
    files::rename(path + "x", path);
    EXPECT_NEAR(Mass(), 0.471, 1e-9);
    EXPECT_EQ(Shown(), "Steel");
    for (Feature member : materials::MaterialContainer(part)->ListMembers("QORISpecObject"))
      EXPECT_FALSE(member->GetName() == "LostMaterial");
    if (QORDocument* opened = QORDocument::FindOpen(path)) opened->Close();
  }
  files::remove(path);
}

TEST_F(Plate, StaysUsableWhenTheDefaultLibraryIsDamaged) {
  Support();
  files::path file = DefaultLibrary(), whole = file.string() + "whole";
  files::copy_file(file, whole);
  files::resize_file(file, files::file_size(file) / 2);
  Parameter()->PutText("Copper");  // a program with a frame shows why not
  EXPECT_EQ(Value(), "None");
  EXPECT_FALSE(QORDocument::FindOpen(files::weakly_canonical(file)));
  files::rename(whole, file);
  Parameter()->PutText("Copper");
  EXPECT_NEAR(Mass(), 0.5376, 1e-9);
}

// As when the part goes to somebody whose installation lies elsewhere.
TEST_F(Plate, FindsTheDefaultLibraryWhereItIsInstalled) {
  Support();
  Parameter()->PutText("Copper");
  files::path folder = DefaultLibrary().parent_path().parent_path(), elsewhere = folder.string() + "new";
  std::string part = files::temp_directory_path() / ("travels" + std::to_string(getpid()) + ".QORPart");
  model.document->Save(part.c_str());
  QORDocument::FindOpen(files::weakly_canonical(DefaultLibrary()))->Close();
  files::rename(folder, elsewhere);
  QORPutEnv(("QORStartupPath=" + elsewhere.string()).c_str());
  model.Load(part.c_str());
  this->part = model.Find(files::path(part).stem().c_str());  // it is called as its file
  EXPECT_NEAR(Mass(), 0.5376, 1e-9);
  QORDocument* library = QORDocument::Of(qor::Take(Lying()->GetMaterial()));
  EXPECT_EQ(library->GetFolder(), files::weakly_canonical(elsewhere / "materials"));
  library->Close();
  files::rename(elsewhere, folder);
  QORPutEnv(("QORStartupPath=" + folder.string()).c_str());
  files::remove(part);
}

// Links hold the number of a feature.
TEST(Library, KeepsThePlacesOfMaterialsWhenRowsComeAndGo) {
  auto placeOfGold = [](const char* rows) {
    Library library;
    std::istringstream table(rows);
    FillLibrary(library.document, table);
    for (QORIMaterialFeature_var material : library.Container()->ListMembers("QORIMaterialFeature"))
      if (material->GetLabel() == "Gold") {
        _SEQUENCE_octet place;
        QORILinkableObject_var(material)->GetIdentifier(place);
        return place;
      }
    return _SEQUENCE_octet();
  };
  auto place = placeOfGold("# numbers\n1 | A | Tin | 1 | #000000\n2 | A | Gold | 2 | #ffffff\n");
  EXPECT_FALSE(place.empty());
  EXPECT_EQ(placeOfGold("3 | B | Zinc | 1 | #000000\n2 | B | Gold | 2 | #ffffff\n"), place);
  EXPECT_EQ(TextOfError([&] { placeOfGold("1 | A | Tin | heavy | #000000\n"); }), "WrongRow");
}

// Materials come and go in any way, with undo, redo and saving between: the parameter, the mass and the positioned
// material always say the same.
TEST_F(Plate, AgreesWithItselfWhateverPeopleDo) {
  struct State {
    std::string label;
    double density;
  };

  const State known[] = {{"None", 0}, {"Steel", 7850}, {"Copper", 8960}, {"Gold", 19300}, {"Tin", 7300}};
  Library library((files::temp_directory_path() / "any.QORMaterial").string());
  QORIMaterialFeature_var own[] = {library.Add("Gold", 19300), library.Add("Tin", 7300)};
  library.document->Save(library.document->GetStorageName());
  Support();
  auto& journal = features::Journal::Get();
  std::mt19937 random(7);
  std::vector<std::pair<int, int>> steps;  // transaction, state after it
  size_t done = 0;
  int atStart = 0;
  for (int i = 0; i < 300; ++i) {
    int action = random() % 8, now = done ? steps[done - 1].second : atStart;
    if (action < 5) {
      steps.resize(done);
      int transaction = journal.Begin(), next = random() % 5;
      if (action < 2 && next >= 3)
        ASSERT_EQ(ApplyMaterial(own[next - 3], Support(), action), 0);
      else if (action < 4 && next < 3)
        Parameter()->PutText(known[next].label.c_str());
      else if (Lying())
        materials::RemoveFeature(Lying()), next = 0;
      else
        next = now;
      journal.Commit();
      steps.emplace_back(transaction, next);
      ++done;
    } else if (action == 5 && done) {
      journal.Undo(steps[done - 1].first, steps[done - 1].first);
      --done;
    } else if (action == 6 && done < steps.size()) {
      journal.Redo(steps[done].first, steps[done].first);
      ++done;
    } else if (action == 7 && i % 3 == 0) {
      atStart = now;
      steps.clear();
      done = 0;
      model.SaveAndLoad();
      part = model.Find("Part");
      Support();
    }
    const State& expected = known[done ? steps[done - 1].second : atStart];
    ASSERT_EQ(Value(), expected.label) << "step " << i << ", action " << action;
    ASSERT_EQ(!!Lying(), expected.density != 0) << "step " << i << ", action " << action;
    ASSERT_EQ(neighbours::DensityOf(Lying() ? qor::Take(Lying()->GetMaterial()) : nullptr), expected.density) << i;
  }
  EXPECT_EQ(Labels(library.Family()), "New Material Gold Tin");
}

// --- Copy and paste ---

namespace {
// All that a copy command does, then what a paste does.
struct Clipboard {
  Clipboard(const QORIMaterialFeature_var& material, const char* name) : format(QORFormat::GetRegisteredFormat(name)) {
    QORICutAndPastable_var source = Feature(material)->GetFeatContainer();
    QORListValQORBaseUnknown_var boundary, objects{material->GetImpl()};
    source->BoundaryExtract(boundary, &objects, format);
    content = source->Extract(boundary, format);
  }

  int PasteOn(const QORBaseUnknown_var& container, QORListValQORBaseUnknown_var targets) const {
    QORListValQORBaseUnknown_var objects;
    for (Feature member : content->ListMembers("QORISpecObject"))
      if (!member->GetFather()) objects.Append(member);
    return QORICutAndPastable_var(container)->Paste(objects, &targets, format).Size();
  }

  QORFormat* format;
  QORIContainer_var content;
};

QORBaseUnknown_var PathTo(const QORBaseUnknown_var& object) { return qor::Take(new QORPathElement(object->GetImpl())); }
}  // namespace

TEST_F(Plate, TakesPastedMaterials) {
  Library library, other("Other.QORMaterial");
  QORIMaterialFeature_var steel = library.Add("Steel", 7850);
  QORIContainer_var home = QORIMaterialStorage_var(model.container)->GetMaterialContainer();

  Clipboard copy(steel, "QORMaterialCont"), link(steel, "AsMaterialLink");
  EXPECT_EQ(copy.PasteOn(home, {PathTo(part)}), 1);
  EXPECT_EQ(Kept(), "MaterialFeature MaterialDensity PositionedMaterial");
  EXPECT_NEAR(Mass(), 0.471, 1e-9);
  materials::RemoveFeature(Lying());
  EXPECT_EQ(Kept(), "");

  EXPECT_EQ(link.PasteOn(home, {PathTo(part)}), 1);
  EXPECT_EQ(Kept(), "PositionedMaterial");
  EXPECT_EQ(qor::Take(Lying()->GetMaterial()), steel);

  QORPathElement_var onMaterial = PathTo(part);
  onMaterial->AddChildElement(steel->GetImpl());
  EXPECT_EQ(copy.PasteOn(home, {onMaterial}), 0);
  EXPECT_EQ(Kept(), "PositionedMaterial");

  EXPECT_EQ(copy.PasteOn(other.Container(), {PathTo(other.Family())}), 1);
  EXPECT_EQ(Labels(other.Family()), "New Material Steel");
  EXPECT_EQ(neighbours::DensityOf(qor::Take(other.Family()->GetMaterial(2))), 7850);

  PartModel second;
  Feature next = second.MakePart("Second");
  EXPECT_EQ(copy.PasteOn(home, {PathTo(part), PathTo(next)}), 1);
  QORIPositionedMaterial_var there = qor::Take(QORIMaterialSupport_var(next)->GetMaterial());
  ASSERT_TRUE(there);
  EXPECT_EQ(QORDocument::Of(qor::Take(there->GetMaterial())), QORDocument::Of(next)) << "not a link to the first part";
  EXPECT_EQ(link.PasteOn(home, {PathTo(part)}), 1);
  std::string kept = Kept();

  materials::RemoveFeature(steel);
  link.PasteOn(home, {PathTo(part)});
  EXPECT_EQ(Kept(), kept) << "there is nothing to link to";
}

// --- Older parts ---

namespace {
struct OlderPlate : Plate {
  void Put(const QORIMaterialFeature_var& material) {
    QORICatalogManager_var(model.container)->OpenCatalog("Material.feat", "QORIContainer");
    Feature older = model.Make("PositionedMaterial", "Older");
    older->AddAttribute("Material", tk_specobject, sp_NEUTRAL)->SetSpecObject(material);
    part->AddAttribute("PositionedMaterial", tk_component, sp_NEUTRAL)->SetSpecObject(older);
  }
};
}  // namespace

TEST_F(OlderPlate, IsBroughtUpToDate) {
  Library library;
  QORIMaterialFeature_var steel = library.Add("Steel", 7850);
  Put(steel);
  QORICkeParmFactory_var parameters = model.container;
  Feature set = model.Make("ParameterSet");
  part->AddAttribute("UserParameters", tk_component, sp_NEUTRAL)->SetSpecObject(set);
  QORICkeParm_var length = parameters->MakeReal("Length", 1);
  for (const char* name : {"a", "b", "c"}) {
    QORICkeParm_var parameter = parameters->MakeText(name, "Steel");
    parameter->SetKind(QORICkeParm::PartMaterial);
    QORIParmPublisher_var(set)->Append(parameter);
  }
  QORICkeRelation_var reader =
      parameters->MakeFormula("", "", parameters->MakeText("Note", ""), {Parameter()}, "a1", nullptr);
  QORIMigrate_var migration = part;
  for (int run : {1, 2}) {
    migration->UpdateSpec();
    EXPECT_EQ(Kept(), "PositionedMaterial") << run;
    EXPECT_EQ(Parameter()->Name(), "c");
    EXPECT_EQ(reader->Inputs()[1], Parameter());
    EXPECT_FALSE(model.Find("Older"));
    EXPECT_EQ(qor::Take(Lying()->GetMaterial()), steel);
    EXPECT_NEAR(Mass(), 0.471, 1e-9);
  }
}

// A material without an icon cannot be applied, so it stays where it lies.
TEST_F(OlderPlate, LosesNoMaterial) {
  Library library;
  QORIMaterialFeature_var bare = qor::Take(library.Family()->GetMaterial(1));
  Put(bare);
  QORIMigrate_var(part)->UpdateSpec();
  EXPECT_EQ(qor::Take(Lying()->GetMaterial()), bare);
}
