#include "features/tests/DocumentTest.h"

#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <map>
#include <random>

#include "features/QORIDocEvents.h"
#include "features/QORIProjectFlag.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORIStoredProjectFlag.h"
#include "features/QORIStream.h"
#include "features/QORISymbolicLink.h"
#include "features/QORIUserId.h"
#include "features/documents/QORElementAdhesion.h"
#include "features/documents/QORExtensionAdapter.h"
#include "features/documents/files.h"
#include "features/documents/symbolic_links.h"
#include "features/journal/Journal.h"
#include "features/records/Session.h"
#include "features/records/catalogs.h"
#include "system/files.h"

static void MakePlan(const QORIContainer_var& catalog) {
  auto shape = CreateStartUp("Shape", "Shape", "QORISpecObject", catalog, "", nullptr);
  shape->AddAttribute("Size", tk_double, sp_IN)->SetDouble(1.5);
  shape->AddAttribute("Note", tk_string, sp_NEUTRAL);
  shape->AddAttribute("Next", tk_specobject, sp_NEUTRAL);
  shape->AddAttribute("Near", tk_list, tk_specobject, sp_NEUTRAL);
  shape->AddAttribute("Parts", tk_list, tk_component, sp_IN);
  shape->AddAttribute("Steps", tk_list, tk_integer, sp_NEUTRAL);
  shape->AddAttribute("Mark", tk_octet, sp_NEUTRAL);
  shape->AddAttribute("Source", tk_external, sp_NEUTRAL);
  CreateStartUp("Wall", "Wall", "QORISpecObject", catalog, "Shape", shape);
}

static const qor::CatalogBuilder plan("Plan.feat", MakePlan);

void DocumentTest::SetUp() {
  std::string pattern = (std::filesystem::temp_directory_path() / "documents.XXXXXX").string();
  folder = mkdtemp(pattern.data());
}

void DocumentTest::TearDown() {
  for (auto& document : documents) document->Close();
  documents.clear();
  std::filesystem::remove_all(folder);
}

std::string DocumentTest::Bytes(const std::string& path) { return qor::ReadFile(path.c_str()); }

namespace {
struct Flags : qor::Answers<qor::Object, QORIProjectFlag> {
  QOR_CLASS(Flags, QORBaseUnknown)

  QORListValQORUnicodeString* GetFlagOnWriteEvent() override {
    return new QORListValQORUnicodeString{"First", "Übung"};
  }

  QORListValQORUnicodeString* GetFlagOnReadEvent() override { return GetFlagOnWriteEvent(); }
};
QOR_REGISTER(Flags, CodeExtension, "Test", "TestCont")
QOR_ANSWERS(Flags, QORIProjectFlag)

// Everything that must survive, in a document of two containers.
void Fill(QORDocument* document) {
  auto container = DocumentTest::Container(document);
  auto house = DocumentTest::New(container, "Shape", "House"), wall = DocumentTest::New(container, "Wall"),
       door = DocumentTest::New(container, "Wall", "Door"), gone = DocumentTest::New(container, "Wall");
  wall->SetDisplayName("Wand");
  wall->GetAttribute("Size")->SetDouble(0.1);
  wall->GetAttribute("Note")->SetString("größer");
  house->GetAttribute("Parts")->SetSpecObject(wall);
  house->GetAttribute("Steps")->SetInteger(7);
  house->GetAttribute("Mark")->SetOctets({0, 255, 3});
  house->GetAttribute("Near")->SetSpecObject(door);
  house->GetAttribute("Near")->SetSpecObject(gone);
  house->GetAttribute("Near")->SetSpecObject(wall);
  door->GetAttribute("Near")->SetQuality(sp_IN);
  door->GetAttribute("Size")->Refer(wall->GetAttribute("Size"));
  LifeCycleObject_var(gone)->remove(0);

  house->AddAttribute("Own", tk_integer, sp_IN)->SetInteger(42);
  house->AddAttribute("__UpdateError", tk_pointer, sp_NEUTRAL)->SetPointer(&house);
  QORIProperty_var(door)->define_property("Flag", CORBAAny());
  QORIProperty_var(door)->define_property("Look", 0x1234567890ul);

  // A start-up of the document, and its instance in the other container; it pointed to the door before the wall did.
  auto other = DocumentTest::AddContainer(document, "OtherCont");
  QORIUserId_var(other)->SetUserId("Second");
  auto startUp = CreateStartUp("Lamp", "Lamp", "QORISpecObject", container, "Shape",
                               FindStartUp("QORISpecObject", "Shape", "", container));
  startUp->AddAttribute("Watt", tk_integer, sp_IN)->SetInteger(60);
  auto lamp = qor::Take(startUp->Instanciate("", other, 0));
  lamp->GetAttribute("Next")->SetSpecObject(door);
  wall->GetAttribute("Next")->SetSpecObject(door);
  house->Update(nullptr);
}
}  // namespace

TEST_F(DocumentTest, SavingLoadingAndSavingGivesTheSameBytes) {
  auto* document = NewDocument("a.TestPlan");
  Fill(document);
  auto first = [](QORDocument* in) {  // the first attribute that points to the door
    std::unique_ptr<QORListValQORISpecAttribute_var> pointing(
        Find(Container(in), "Door")->InverseAttrLink("QORISpecObject", "Next"));
    return (*pointing)[1]->GetOwner()->GetName();
  };
  EXPECT_EQ(first(document), "Lamp.1");
  QORIPersistent_var(document)->Save();
  EXPECT_FALSE(QORIPersistent_var(document)->Dirty());

  auto* loaded = NewDocument();
  QORIPersistent_var(loaded)->Load(Path("a.TestPlan").c_str(), 0);
  EXPECT_FALSE(QORIPersistent_var(loaded)->Dirty());
  QORIPersistent_var(loaded)->SaveAs(Path("b.TestPlan").c_str(), 0);
  EXPECT_EQ(Bytes(Path("a.TestPlan")), Bytes(Path("b.TestPlan")));

  auto container = Container(loaded);
  auto house = Find(container, "House"), wall = Find(container, "Wall.1"), door = Find(container, "Door");
  EXPECT_EQ(first(loaded), "Lamp.1");
  EXPECT_EQ(wall->GetFather(), house);
  EXPECT_EQ(wall->GetDisplayName(), "Wand");
  EXPECT_TRUE(wall->IsSubTypeOf("Shape"));
  EXPECT_EQ(wall->GetAttribute("Note")->GetString(), "größer");
  EXPECT_EQ(door->GetAttribute("Size")->GetDouble(), 0.1);
  EXPECT_EQ(door->GetAttribute("Near")->GetQuality(), sp_IN);
  EXPECT_EQ(house->GetAttribute("Size")->GetDouble(), 1.5);
  EXPECT_EQ(house->GetAttribute("Near")->Size(), 3);
  EXPECT_FALSE(house->GetAttribute("Near")->GetSpecObject(2));
  EXPECT_EQ(house->GetAttribute("Near")->GetSpecObject(3), wall);
  EXPECT_EQ(house->GetAttribute("Mark")->GetOctets(), (_SEQUENCE_octet{0, 255, 3}));
  EXPECT_EQ(house->GetAttribute("Own")->GetInteger(), 42);
  EXPECT_FALSE(house->GetAttribute("__UpdateError"));
  EXPECT_TRUE(house->IsUpToDate(nullptr));
  EXPECT_EQ(QORIProperty_var(door)->get_property_value("Look").GetULong(), 0x1234567890ul);
  EXPECT_EQ(QORIStoredProjectFlag_var(container)->GetStoredFlags()[2], "Übung");
  auto second = Container(loaded, "Second");
  EXPECT_STREQ(second->GetImpl()->IsA(), "OtherCont");
  EXPECT_EQ(Find(second, "Lamp.1")->GetAttribute("Watt")->GetInteger(), 60);

  // Numbers are never used again: neither that of a deleted feature, nor one that somebody got after the save, who may
  // be thrown away with the document.
  auto number = [](const QORISpecObject_var& feature) { return features::FeatureOf(feature)->number; };
  EXPECT_GT(number(New(container, "Wall")), number(New(Container(document), "Wall")));
}

// Ten thousand features in chains of a hundred, each built from the one before.
TEST_F(DocumentTest, LargeOnesComeBackWhole) {
  auto* document = NewDocument("a.TestPlan");
  QORISpecObject_var last = New(Container(document), "Wall");
  for (int i = 1; i < 10000; ++i) {
    QORISpecObject_var next = New(Container(document), "Wall");
    next->GetAttribute("Next")->SetQuality(sp_IN);
    if (i % 100) next->GetAttribute("Next")->SetSpecObject(last);
    last = next;
  }
  for (const QORISpecObject_var feature : Container(document)->ListMembers("QORISpecObject")) feature->Update(nullptr);
  QORIPersistent_var(document)->Save();

  auto* loaded = NewDocument();
  QORIPersistent_var(loaded)->Load(Path("a.TestPlan").c_str(), 0);
  QORIPersistent_var(loaded)->SaveAs(Path("b.TestPlan").c_str(), 0);
  EXPECT_TRUE(Bytes(Path("a.TestPlan")) == Bytes(Path("b.TestPlan")));
  last = Find(Container(loaded), "Wall.10000");
  EXPECT_TRUE(last->IsUpToDate(nullptr));
  Find(Container(loaded), "Wall.9901")->GetAttribute("Size")->SetDouble(7);
  EXPECT_FALSE(last->IsUpToDate(nullptr));
  EXPECT_EQ(last->Update(nullptr), 0);
  EXPECT_TRUE(last->IsUpToDate(nullptr));
}

// Truncated at every length and with every byte changed, and the same content under a checksum that fits.
TEST_F(DocumentTest, DamagedFilesAreRefusedAndChangeNothing) {
  auto* document = NewDocument("whole.TestPlan");
  Fill(document);
  QORIPersistent_var(document)->Save();
  const std::string whole = Bytes(Path("whole.TestPlan")), bad = Path("bad.TestPlan");
  auto* other = NewDocument();
  auto kept = New(Container(other), "Wall", "Kept");
  auto load = [&] { return TextOfError([&] { QORIPersistent_var(other)->Load(bad.c_str(), 0); }); };
  auto write = [&](const std::string& bytes) {
    std::filesystem::remove(bad);  // a truncated file would go to the disk each time
    std::ofstream(bad, std::ios::binary) << bytes;
  };

  for (size_t length = 0; length < whole.size(); ++length) {
    write(whole.substr(0, length));
    ASSERT_EQ(load(), length < 8 ? "NotADocument" : "Truncated") << length;
  }
  for (size_t at = 0; at < whole.size(); ++at) {
    std::string changed = whole;
    changed[at] ^= char(1 << at % 8);
    write(changed);
    ASSERT_NE(load(), "no error") << at;
  }
  EXPECT_EQ(Find(Container(other), "Kept"), kept);

  const std::string content = features::ReadDocumentFile(Path("whole.TestPlan"));
  std::mt19937 random(1);
  for (int i = 0; i < 3000; ++i) {
    std::string changed = content;
    for (int changes = 1 + i % 3; changes--;) changed[random() % changed.size()] = char(random());
    if (i % 5 == 0) changed.resize(random() % changed.size());
    write(features::PackDocument(changed));
    if (std::string error = load(); error == "no error")
      QORIPersistent_var(other)->Load(Path("whole.TestPlan").c_str(), 0);
    else
      ASSERT_TRUE(Container(other)) << error;
  }

  write("Anything else");
  QORError* error = qor::Guard([&] { QORIPersistent_var(other)->Load(bad.c_str(), 0); });
  EXPECT_EQ(error->GetNLSMessage().ToUtf8(), "\"" + bad + "\" is not a document of this system.");
  Flush(error);
  mkfifo(Path("pipe").c_str(), 0600);  // into which nobody writes
  for (const char* name : {"none", "pipe"})
    EXPECT_EQ(TextOfError([&] { QORIPersistent_var(other)->Load(Path(name).c_str(), 0); }), "CannotRead") << name;
  EXPECT_EQ(TextOfError([&] { QORIPersistent_var(other)->SaveAs(Path("no/such/folder").c_str(), 0); }), "CannotWrite");
  auto* part = QORDocument::Create("", "TestOther");
  documents.push_back(part);
  EXPECT_EQ(TextOfError([&] { QORIPersistent_var(part)->Load(Path("whole.TestPlan").c_str(), 0); }), "WrongType");
}

TEST_F(DocumentTest, AProgramKilledWhileSavingLeavesAWholeFile) {
  auto* document = NewDocument("a.TestPlan");
  for (int i = 0; i < 300; ++i) New(Container(document), "Wall")->GetAttribute("Note")->SetString("Some text");
  QORIPersistent_var(document)->Save();
  for (int i = 0; i < 20; ++i) {
    pid_t child = fork();
    if (child == 0)
      for (;;) QORIPersistent_var(document)->Save();
    usleep(1000 + 700 * i);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    auto* loaded = NewDocument();
    QORIPersistent_var(loaded)->Load(Path("a.TestPlan").c_str(), 0);
    ASSERT_EQ(Container(loaded)->ListMembers("QORISpecObject").Size(), 300);
  }
  QORIPersistent_var(document)->Save();  // takes away what the others have left
  for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(Path("a.TestPlan")).parent_path()))
    EXPECT_EQ(file.path().filename(), "a.TestPlan");
}

// --- Order of loading ---

namespace {
std::vector<std::string> loaded;  // containers with a content of their own, and what they found
HRESULT writing = S_OK, reading = S_OK;

struct OwnContent : qor::Answers<QORElementAdhesion, QORIStream> {
  QOR_CLASS(OwnContent, QORElementAdhesion)

  HRESULT Stream(QORStreamArea*& area) override {
    area = new QORStreamArea("graph", 5);
    return writing;
  }

  HRESULT UnStream(QORStreamArea* area) override {
    auto container = DocumentTest::Container(QORDocument::Of(GetImpl()));
    auto wall = container ? DocumentTest::Find(container, "Wall.1") : nullptr;
    loaded.push_back(std::string(GetImpl()->IsA()) + " " + std::string(area->GetBlock(), area->GetLength()) + " " +
                     (wall ? wall->GetAttribute("Note")->GetString().ToUtf8() : "nothing"));
    return reading;
  }
};
QOR_REGISTER(OwnContent, DataExtension, "Test", "ZRKGeom", "QORMFBRP")
QOR_ANSWERS(OwnContent, QORIStream)
}  // namespace

TEST_F(DocumentTest, ContainersAreAllThereBeforeAnyReadsAndNamesComeLast) {
  auto* document = QORDocument::Create(Path("a.TestPlan"));
  documents.push_back(document);
  for (const char* type : {"QORMFBRP", "ZRKGeom", "TestCont"}) AddContainer(document, type);
  New(Container(document), "Wall")->GetAttribute("Note")->SetString("ready");
  QORIPersistent_var(document)->Save();
  document->Close();

  loaded.clear();
  document = QORDocument::Create(Path("a.TestPlan"));
  documents.push_back(document);
  QORIPersistent_var(document)->Load(Path("a.TestPlan").c_str(), 0);
  EXPECT_EQ(loaded, (std::vector<std::string>{"ZRKGeom graph ready", "QORMFBRP graph ready"}));
  QORIContainer_var compound = document->GetCompoundContainer();
  EXPECT_EQ(compound->ListMembers("QORIContainer").Size(), 3);
  // Nobody opened the catalog this time.
  EXPECT_TRUE(FindStartUp("QORISpecObject", "Shape", "", Container(document)));

  // A container that cannot be saved, or read again, is no reason to lose the file.
  std::string saved = Bytes(Path("a.TestPlan"));
  New(Container(document), "Wall");
  const std::size_t open = features::Session::Get().documents.size();
  for (auto [status, error] : {std::pair(&writing, "NotSaved"), {&reading, "Unreadable"}}) {
    *status = E_FAIL;
    EXPECT_EQ(TextOfError([&] { QORIPersistent_var(document)->Save(); }), error);
    EXPECT_EQ(TextOfError([&] { QORIPersistent_var(document)->SaveAs(Path("b.TestPlan").c_str(), 0); }), error);
    *status = S_OK;
    EXPECT_EQ(Bytes(Path("a.TestPlan")), saved);
    EXPECT_FALSE(std::filesystem::exists(Path("b.TestPlan")));
    EXPECT_TRUE(QORIPersistent_var(document)->Dirty());
  }
  EXPECT_EQ(features::Session::Get().documents.size(), open);
}

// --- Links between documents ---

TEST_F(DocumentTest, LinksToOtherDocumentsAreFoundAgainOrKeepTheirNames) {
  auto* library = NewDocument("library.TestPlan");
  auto* plan = NewDocument("plan.TestPlan");
  auto oak = New(Container(library), "Shape", "Oak"), wall = New(Container(plan), "Wall", "Wall");
  auto source = [](const QORISpecObject_var& feature) { return QORISpecAttrAccess_var(feature)->GetKey("Source"); };
  EXPECT_FALSE(QORILinkableObject_var(oak)->GetSymbolicLink());
  QORISpecAttrAccess_var(wall)->SetExternal(source(wall), oak);
  EXPECT_EQ(QORILinkableObject_var(oak)->GetSymbolicLink()->GetInverseLinks()[1], wall);
  QORIPersistent_var(library)->Save();
  QORIPersistent_var(plan)->Save();

  // A closed document is opened by reading the link, and the link is live in both directions.
  plan->Close();
  library->Close();
  plan = NewDocument("plan.TestPlan");
  QORIPersistent_var(plan)->Load(Path("plan.TestPlan").c_str(), 0);
  EXPECT_FALSE(GetDocumentFromStorageName(Path("library.TestPlan")));
  wall = Find(Container(plan), "Wall");
  QORISpecAttrAccess_var access = wall;
  oak = access->GetExternal(source(wall));
  ASSERT_TRUE(oak);
  EXPECT_EQ(oak->GetName(), "Oak");
  library = GetDocumentFromStorageName(Path("library.TestPlan"));
  ASSERT_TRUE(library);
  EXPECT_EQ(QORILinkableObject_var(oak)->GetSymbolicLink()->GetInverseLinks().Size(), 1);

  // Loaded once more, the document has other features, and the link leads to them.
  QORIPersistent_var(library)->Load(Path("library.TestPlan").c_str(), 0);
  EXPECT_FALSE(oak);
  oak = Find(Container(library), "Oak");
  EXPECT_EQ(access->GetExternal(source(wall)), oak);

  // Links that are taken back lead to the features of the document that was opened since.
  auto& journal = features::Journal::Get();
  wall->GetAttribute("Next")->SetSpecObject(oak);
  int step = journal.Begin();
  access->Unset(source(wall));
  wall->GetAttribute("Next")->ClearValue();
  journal.Commit();
  QORIPersistent_var(library)->Load(Path("library.TestPlan").c_str(), 0);
  journal.Undo(step, step);
  oak = Find(Container(library), "Oak");
  EXPECT_EQ(wall->GetAttribute("Next")->GetSpecObject(), oak);
  EXPECT_EQ(access->GetExternal(source(wall)), oak);

  // A link stays with the first file when its target is saved under another name, unless only the new one has all.
  QORIPersistent_var(plan)->Save();
  QORIPersistent_var(library)->SaveAs(Path("copy.TestPlan").c_str(), 0);
  EXPECT_FALSE(QORIPersistent_var(plan)->Dirty());
  library->Close();
  oak = access->GetExternal(source(wall));
  ASSERT_TRUE(oak);
  library = QORDocument::Of(oak);
  EXPECT_EQ(library, GetDocumentFromStorageName(Path("library.TestPlan")));
  wall->GetAttribute("Next")->SetSpecObject(New(Container(library), "Shape", "Ash"));
  QORIPersistent_var(plan)->Save();
  QORIPersistent_var(library)->SaveAs(Path("moved.TestPlan").c_str(), 0);
  EXPECT_TRUE(QORIPersistent_var(plan)->Dirty());
  EXPECT_EQ(QORDocument::Of(access->GetExternal(source(wall))), library);

  // A deleted target leaves a broken link: valued, without object, still with its name, also after a load.
  auto name = QORILinkableObject_var(oak)->GetName_B(QORILinkableObject::StoredName);
  LifeCycleObject_var(oak)->remove(0);
  for (int loaded = 0; loaded < 2; ++loaded) {
    EXPECT_EQ(access->TestAttributeValue(source(wall)), 1);
    EXPECT_FALSE(access->GetExternal(source(wall)));
    EXPECT_EQ(access->GetExternalName(source(wall)), name);
    QORIPersistent_var(plan)->Save();
    QORIPersistent_var(plan)->Load(Path("plan.TestPlan").c_str(), 0);
    wall = Find(Container(plan), "Wall");
    access = wall;
  }
  GetDocumentFromStorageName(Path("moved.TestPlan"))->Close();
}

TEST_F(DocumentTest, LinksFollowDocumentsThatMoveTogether) {
  namespace fs = std::filesystem;
  auto source = [](const QORISpecObject_var& feature) { return QORISpecAttrAccess_var(feature)->GetKey("Source"); };
  for (const char* below : {"old/house", "old/woods"}) fs::create_directories(folder / below);
  auto* library = NewDocument("old/woods/library.TestPlan");
  auto* plan = NewDocument("old/house/plan.TestPlan");
  auto wall = New(Container(plan), "Wall", "Wall");
  QORISpecAttrAccess_var(wall)->SetExternal(source(wall), New(Container(library), "Shape", "Oak"));
  for (auto* document : {library, plan}) {
    QORIPersistent_var(document)->Save();
    document->Close();
  }
  fs::copy(folder / "old", folder / "copy", fs::copy_options::recursive);
  fs::create_directories(folder / "alone/house");
  fs::copy(folder / "old/house/plan.TestPlan", folder / "alone/house");

  auto linkedFrom = [&](const char* place) -> std::string {
    auto* opened = NewDocument(place);
    QORIPersistent_var(opened)->Load(Path(place).c_str(), 0);
    auto feature = Find(Container(opened), "Wall");
    QORISpecObject_var oak = QORISpecAttrAccess_var(feature)->GetExternal(source(feature));
    QORDocument* found = QORDocument::Of(oak);
    std::string text = found ? fs::path(found->GetPlace()).lexically_relative(fs::canonical(folder)) : "nowhere";
    if (found) found->Close();
    opened->Close();
    return text;
  };
  EXPECT_EQ(linkedFrom("old/house/plan.TestPlan"), "old/woods/library.TestPlan");
  EXPECT_EQ(linkedFrom("copy/house/plan.TestPlan"), "copy/woods/library.TestPlan");
  EXPECT_EQ(linkedFrom("alone/house/plan.TestPlan"), "old/woods/library.TestPlan");
  fs::rename(folder / "old", folder / "new");
  EXPECT_EQ(linkedFrom("new/house/plan.TestPlan"), "new/woods/library.TestPlan");
  EXPECT_EQ(linkedFrom("alone/house/plan.TestPlan"), "nowhere");

  // Saved without the library, which comes back later: to its new place, or to the former one.
  auto* alone = NewDocument("alone/house/plan.TestPlan");
  QORIPersistent_var(alone)->Load(Path("alone/house/plan.TestPlan").c_str(), 0);
  EXPECT_EQ(TextOfError([&] { QORIPersistent_var(alone)->SaveAs(Path("old/woods/library.TestPlan").c_str(), 0); }),
            "LinkedTo");
  QORIPersistent_var(alone)->Save();
  alone->Close();
  fs::create_directories(folder / "old");
  fs::copy(folder / "new/woods", folder / "old/woods", fs::copy_options::recursive);
  EXPECT_EQ(linkedFrom("alone/house/plan.TestPlan"), "old/woods/library.TestPlan");
  fs::rename(folder / "old/woods", folder / "alone/woods");
  EXPECT_EQ(linkedFrom("alone/house/plan.TestPlan"), "alone/woods/library.TestPlan");
}

TEST_F(DocumentTest, FilesOfOthersAreNotReplacedUnseen) {
  auto *document = NewDocument("a.TestPlan"), *other = NewDocument("b.TestPlan");
  New(Container(other), "Wall");
  for (auto* saved : {document, other}) QORIPersistent_var(saved)->Save();
  EXPECT_FALSE(document->IsFileReplaced());
  std::filesystem::copy(Path("b.TestPlan"), Path("a.TestPlan"), std::filesystem::copy_options::overwrite_existing);
  EXPECT_TRUE(document->IsFileReplaced());
  QORIPersistent_var(document)->Save();
  EXPECT_TRUE(document->IsFileReplaced()) << "nothing here is newer";
  New(Container(document), "Wall");
  QORIPersistent_var(document)->Save();
  EXPECT_FALSE(document->IsFileReplaced());

  std::string before = Bytes(Path("a.TestPlan"));
  document->Close();
  EXPECT_EQ(TextOfError([&] { document->Save(Path("a.TestPlan")); }), "Closed") << "it has lost all that was in it";
  EXPECT_EQ(Bytes(Path("a.TestPlan")), before);
}

TEST_F(DocumentTest, ReadOnlyFilesStayAsTheyAre) {
  auto* document = NewDocument("a.TestPlan");
  QORIPersistent_var(document)->Save();
  std::string saved = Bytes(Path("a.TestPlan"));
  std::filesystem::permissions(Path("a.TestPlan"), std::filesystem::perms(0444));
  EXPECT_TRUE(document->IsReadOnly());
  QORIPersistent_var(document)->Save();
  New(Container(document), "Wall");
  EXPECT_EQ(TextOfError([&] { QORIPersistent_var(document)->Save(); }), "ReadOnly");
  EXPECT_TRUE(QORIPersistent_var(document)->Dirty());
  EXPECT_EQ(Bytes(Path("a.TestPlan")), saved);
}

namespace {
// As assemblies show their parts, which only products know.
struct Shown {
  Shown() {
    QORDocument::EnterContents([](QORDocument& document) { return of[&document]; });
  }

  ~Shown() {
    QORDocument::EnterContents(nullptr);
    of.clear();
  }

  inline static std::map<QORDocument*, QORDocument::Documents> of;
};
}  // namespace

TEST_F(DocumentTest, ASaveAlsoWritesWhatIsShownAndWhatLinksNeed) {
  Shown shown;
  auto *holder = NewDocument("holder.TestPlan"), *part = NewDocument("part.TestPlan"), *added = NewDocument(),
       *source = NewDocument(), *other = NewDocument("other.TestPlan");
  auto lead = [](QORDocument* from, QORDocument* to) {
    QORISpecAttrAccess_var access = New(Container(from), "Wall");
    access->SetExternal(access->GetKey("Source"), New(Container(to), "Shape"));
  };
  lead(part, source);
  lead(part, other);
  QORIPersistent_var(other)->Save();
  New(Container(other), "Wall");  // people try something in its own window
  const std::string saved = Bytes(other->GetPlace());
  for (auto* below : {part, added}) shown.of[holder].emplace_back(below);
  added->SetUnchanged();
  source->SetUnchanged();

  std::filesystem::create_directories(Path("holder.TestPlan/folder"));
  EXPECT_EQ(TextOfError([&] { QORIPersistent_var(holder)->Save(); }), "CannotWrite");
  EXPECT_TRUE(added->GetStorageName().IsEmpty()) << "nothing leads to a file of it";
  EXPECT_FALSE(part->IsChanged()) << "the other one keeps it from nothing";
  EXPECT_FALSE(source->GetStorageName().IsEmpty()) << "that file leads to it";
  std::filesystem::remove_all(Path("holder.TestPlan"));

  QORIPersistent_var(holder)->Save();
  for (auto* written : {holder, part, added, source}) {
    EXPECT_TRUE(std::filesystem::exists(written->GetPlace()));
    EXPECT_FALSE(written->IsChanged());
  }
  EXPECT_EQ(Bytes(other->GetPlace()), saved);

  // Under another name it is the only one. What has no changes is not written because somebody deleted its file.
  New(Container(part), "Wall");
  std::filesystem::remove(added->GetPlace());
  QORIPersistent_var(holder)->SaveAs(Path("copy.TestPlan").c_str(), 0);
  EXPECT_TRUE(part->IsChanged());
  QORIPersistent_var(holder)->Save();
  EXPECT_FALSE(part->IsChanged());
  EXPECT_FALSE(std::filesystem::exists(added->GetPlace()));

  // What somebody else wrote below stays, as does what a program forgot to read. Only its own save may replace that.
  auto* forgotten = NewDocument("forgotten.TestPlan");
  shown.of[holder].emplace_back(forgotten);
  New(Container(part), "Wall");
  const std::string written = Bytes(source->GetPlace());
  for (auto* left : {part, forgotten})
    std::filesystem::copy(source->GetPlace(), left->GetPlace(), std::filesystem::copy_options::overwrite_existing);
  EXPECT_EQ(TextOfError([&] { QORIPersistent_var(holder)->Save(); }), "Replaced");
  for (auto* left : {part, forgotten}) {
    EXPECT_EQ(Bytes(left->GetPlace()), written);
    QORIPersistent_var(left)->Save();
    EXPECT_NE(Bytes(left->GetPlace()), written);
  }
}

// --- Events, locks, documents that belong together ---

namespace {
struct Listener : qor::Object {
  void Hear(const char* event, void*, QORNotification* notification, void*, long) {
    std::string line = event;
    for (QORISpecObject_var feature : dynamic_cast<QORSpecNotification*>(notification)->GivePath())
      line += feature ? " " + feature->GetName().ToUtf8() : " -";
    heard.push_back(line);
  }

  std::vector<std::string> heard;
};
}  // namespace

TEST_F(DocumentTest, TellsWhatAnUndoTouches) {
  auto *document = NewDocument(), *other = NewDocument();
  auto wall = New(Container(document), "Wall", "Wall");
  QORIDocEvents_var events = document;
  Listener listener;
  for (const char* event : {events->GetBeforeUndoRedoEvent(), events->GetAfterUndoRedoEvent()})
    for (auto* publisher : {document, other}) AddCallback(&listener, publisher, event, &Listener::Hear);

  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  wall->GetAttribute("Note")->SetString("one");
  wall->GetAttribute("Note")->SetString("two");
  New(Container(document), "Wall", "New");
  journal.Commit();
  EXPECT_TRUE(listener.heard.empty());
  journal.Undo(step, step);
  std::string before = events->GetBeforeUndoRedoEvent(), after = events->GetAfterUndoRedoEvent();
  EXPECT_EQ(listener.heard, (std::vector{before + " Wall New", after + " Wall -"}));
}

TEST_F(DocumentTest, LockedDocumentsStay) {
  auto* document = NewDocument("a.TestPlan");
  EXPECT_EQ(GetDocumentFromStorageName(Path("x/../a.TestPlan")), document);
  QORLockDocument(document);
  LifeCycleObject_var(document)->remove(0);
  EXPECT_TRUE(Container(document));
  EXPECT_EQ(QORUnLockDocument(document), 0);
  EXPECT_TRUE(document->IsNull());
  EXPECT_FALSE(GetDocumentFromStorageName(Path("a.TestPlan")));
}

TEST_F(DocumentTest, FilesOfOtherKindsAreDocumentsThatCannotBeLoaded) {
  for (const char* name : {"name", "name.Wall", "name.TestJig", "name.QORIAlias", "name.txt"}) {
    std::ofstream(Path(name)) << "text";
    auto* document = QORDocument::Create(Path(name));
    documents.push_back(document);
    EXPECT_EQ(TextOfError([&] { QORIPersistent_var(document)->Load(Path(name).c_str(), 0); }), "NotADocument") << name;
  }
  auto jig = CreateStartUp("Jig", "TestJig", "QORISpecObject", Container(NewDocument()), "", nullptr);
  EXPECT_TRUE(jig->IsAKindOf("QORSpecObject")) << "whatever was called so before";
}

// ---- links to what is no feature

namespace {
struct Signpost : qor::Answers<qor::Object, QORILocate> {
  QOR_CLASS(Signpost, QORBaseUnknown)

  QORUnicodeString Description() override { return "Signpost"; }

  QORBaseUnknown* Seek(const _SEQUENCE_octet& name, const _SEQUENCE_octet&, const _SEQUENCE_octet&,
                       const _SEQUENCE_octet&, const QORBaseUnknown_var&, const GUID& interfaceId) override {
    QORBaseUnknown_var found = qor::Take<QORISymbolicLink>(new QORSymbolicLink({name}));
    void* answer = nullptr;
    found->QueryInterface(interfaceId, &answer);
    return static_cast<QORBaseUnknown*>(answer);
  }

  _SEQUENCE_octet GetAdditionalInformations() override { return {}; }

  HRESULT IsSameObject(const _SEQUENCE_octet&, const _SEQUENCE_octet&, const _SEQUENCE_octet&, const _SEQUENCE_octet&,
                       const _SEQUENCE_octet&, const _SEQUENCE_octet&, const QORBaseUnknown_var&, int&) override {
    return E_FAIL;
  }
};
QOR_REGISTER(Signpost, DataExtension, "Test", "TestPlace")
QOR_ANSWERS(Signpost, QORILocate)
}  // namespace

TEST_F(DocumentTest, LinksMayHoldOnlyAName) {
  QORDocument* document = NewDocument("a.plan");
  QORISpecObject_var shape = New(Container(document), "Shape", "Hut");
  shape->AddAttribute("Places", tk_list, tk_external, sp_NEUTRAL);
  QORISpecAttrAccess_var access = shape;
  QORISpecAttrKey_var places = access->GetKey("Places"), source = access->GetKey("Source");
  ASSERT_EQ(access->Append(places, GetDocumentLinkableName("../ü 1.txt", "TestPlace")), S_OK);
  ASSERT_EQ(access->Append(places, GetDocumentLinkableName("a.plan", "Nobody")), S_OK);
  ASSERT_EQ(access->SetExternal(source, GetDocumentLinkableName("b", "TestPlace"), 0), S_OK);
  EXPECT_EQ(access->SetSpecObject(access->GetKey("Next"), GetDocumentLinkableName("b", ""), 0), E_FAIL);

  QORIPersistent_var(document)->SaveAs(Path("a.plan").c_str(), 0);
  document->Close();
  document = NewDocument();
  QORIPersistent_var(document)->Load(Path("a.plan").c_str(), 0);
  access = Find(Container(document), "Hut");
  ASSERT_EQ(access->Size(places), 2);
  EXPECT_EQ(GetFileFromName_B(access->GetExternalName(places, 1)), "../ü 1.txt");
  EXPECT_EQ(GetFileFromName_B(access->GetExternalName(places, 2)), "a.plan");
  QORISymbolicLink_var found = access->GetExternal(places, 1);
  ASSERT_TRUE(found);
  EXPECT_EQ(QORILinkableObject_var(found)->GetName(1), "../ü 1.txt");
  EXPECT_FALSE(access->GetExternal(places, 2)) << "nothing is opened for it";
  EXPECT_EQ(access->RemovePosition(places, 1), S_OK);
  EXPECT_EQ(access->Size(places), 1);
}
