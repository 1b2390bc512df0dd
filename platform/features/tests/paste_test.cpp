#include "features/QORIStream.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/journal/Journal.h"
#include "features/tests/DocumentTest.h"
#include "system/errors.h"

// Features of the catalog that know about the copy, as those of a real modeler do.
namespace {
std::vector<std::string> updated;
QORISpecObject_var sourcePlane;

// The plane of the source stands for that of the destination.
struct ColumnCopy : ObjectCCP_SPEC {
  QOR_CLASS(ColumnCopy, ObjectCCP_SPEC)

  int Create(QORBaseUnknown_Associations& associations, QORFormat* format) override {
    int done = ObjectCCP_SPEC::Create(associations, format);
    QORIContainer_var to = associations.IsAssociatedTo(1);
    if (!QORSpecIsClipSource(to)) associations.AddAssociation(sourcePlane, DocumentTest::Find(to, "Plane"));
    return done;
  }

  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override {
    QORISpecObject_var self = GetImpl();
    updated.push_back(self->GetName().ToUtf8());
    if (self->GetName() == "Bad" && !QORSpecIsClipSource(self->GetFeatContainer()))
      qor::Raise(new QORInputError("BadPaste", "Test"));
    return ObjectCCP_SPEC::Update(associations, format, targets);
  }
};
QOR_REGISTER(ColumnCopy, DataExtension, "Test", "Column", "Wall")
QOR_ANSWERS(ColumnCopy, QORICutAndPastable)

struct PasteTest : DocumentTest {
  void SetUp() override {
    DocumentTest::SetUp();
    from = Container(NewDocument());
    to = Container(NewDocument());
    // The catalog has no columns: the source made that start-up itself, and a paste brings it along.
    CreateStartUp("Column", "Column", "QORISpecObject", from, "Shape",
                  FindStartUp("QORISpecObject", "Shape", "", from));
    New(from, "Column", "Plane");
    New(to, "Wall", "Plane");
  }

  static std::string Content(const QORIContainer_var& container) {
    QORStreamArea* area = nullptr;
    QORIStream_var(container)->Stream(area);
    std::unique_ptr<QORStreamArea> held(area);
    return {held->GetBlock(), size_t(held->GetLength())};
  }

  static QORISpecObject_var Linked(const QORISpecObject_var& feature, const char* attribute, int position = 0) {
    return feature->GetAttribute(attribute)->GetSpecObject(position);
  }

  QORIContainer_var from, to;
};
}  // namespace

TEST_F(PasteTest, InnerLinksFollowTheCopiesAndOutsideLinksStay) {
  auto outside = New(from, "Wall"), house = New(from, "Column", "House"), left = New(from, "Wall"),
       right = New(from, "Wall", "Right"), neighbour = New(from, "Column", "Neighbour");
  house->GetAttribute("Parts")->SetSpecObject(left);
  house->GetAttribute("Parts")->SetSpecObject(right);
  left->GetAttribute("Next")->SetSpecObject(right);
  house->GetAttribute("Next")->SetSpecObject(outside);
  for (auto& near : {neighbour, Find(from, "Plane")}) house->GetAttribute("Near")->SetSpecObject(near);
  house->GetAttribute("Size")->SetDouble(8);

  // Through the clipboard: out of one document, into the other.
  QORICutAndPastable_var source = from, destination = to;
  QORListValQORBaseUnknown_var boundary, selected{house, neighbour};
  EXPECT_EQ(source->BoundaryExtract(boundary, &selected, nullptr), 2);
  QORIContainer_var clipboard = source->Extract(boundary, nullptr);
  EXPECT_TRUE(QORSpecIsClipSource(clipboard));
  EXPECT_STREQ(clipboard->GetImpl()->IsA(), "TestCont");
  sourcePlane = Find(from, "Plane");
  updated.clear();
  QORListValQORBaseUnknown_var clips;
  for (QORISpecObject_var member : clipboard->ListMembers("QORISpecObject"))
    if (!member->GetFather()) clips.Append(member);
  auto pasted = destination->Paste(clips, nullptr, nullptr);
  ASSERT_EQ(pasted.Size(), 2);

  QORISpecObject_var copy = pasted[1];
  EXPECT_EQ(copy->GetName(), "House");
  EXPECT_EQ(copy->GetAttribute("Size")->GetDouble(), 8);
  EXPECT_FALSE(copy->GetFather());
  EXPECT_EQ(copy->GetReference(), FindStartUp("QORISpecObject", "Column", "Column", to));
  EXPECT_EQ(copy->ListComponents().Size(), 2);
  EXPECT_EQ(Linked(Linked(copy, "Parts", 1), "Next"), Linked(copy, "Parts", 2));
  EXPECT_EQ(Linked(copy, "Parts", 2)->GetName(), "Right");
  EXPECT_EQ(Linked(copy, "Next"), outside);
  EXPECT_EQ(Linked(copy, "Near", 1), pasted[2]);
  EXPECT_EQ(Linked(copy, "Near", 2), Find(to, "Plane"));
  EXPECT_TRUE(std::count(updated.begin(), updated.end(), "Plane"));  // which was there before

  QORListValQORBaseUnknown_var removed;
  EXPECT_EQ(destination->BoundaryRemove(removed, &pasted, nullptr), 2);
  destination->Remove(removed, nullptr);
  EXPECT_EQ(to->ListMembers("QORISpecObject").Size(), 2);  // the start-up and the plane
  sourcePlane = nullptr;

  // A clipboard that nobody holds goes with the next copy.
  auto& clipboards = QORDocument::Of(clipboard)->compound->containers;
  clips.RemoveAll();
  for (int i = 0; i < 3; ++i) clipboard = source->Extract(boundary, nullptr);
  EXPECT_EQ(clipboards.size(), 2);
}

TEST_F(PasteTest, APasteThatFailsHalfWayCanBeUndone) {
  auto& journal = features::Journal::Get();
  QORListValQORBaseUnknown_var sources, first{New(from, "Column", "First")};
  int step = journal.Begin();
  QORICutAndPastable_var(to)->Paste(first, nullptr, nullptr);
  journal.Undo(step, step);
  EXPECT_TRUE(FindStartUp("QORISpecObject", "Column", "Column", to));  // others may use it by now

  for (const char* name : {"Good", "Bad", "Late"}) sources.Append(New(from, "Column", name));
  const std::string before = Content(to);
  step = journal.Begin();
  EXPECT_EQ(TextOfError([&] { QORICutAndPastable_var(to)->Paste(sources, nullptr, nullptr); }), "BadPaste");
  for (const char* name : {"Good", "Bad", "Late"}) LifeCycleObject_var(Find(to, name))->remove(0);
  journal.Commit();
  EXPECT_FALSE(journal.IsEmpty(step));
  journal.Undo(step, step);
  EXPECT_EQ(Content(to), before);
  journal.Redo(step, step);
  journal.Undo(step, step);
  EXPECT_EQ(Content(to), before);
}

TEST(Formats, KeepTheirFirstUserName) {
  EXPECT_EQ(QORFormat::OpenSession(), 1);
  EXPECT_FALSE(QORFormat::GetRegisteredFormat("TestFormat"));
  auto* format = ZALVOBindNativeFormat("TestFormat");
  EXPECT_EQ(SpecBindNativeFormat("TestFormat", "As specified"), format);
  EXPECT_EQ(SpecBindNativeFormat("TestFormat", "Otherwise"), format);
  EXPECT_EQ(QORFormat::GetRegisteredFormat("TestFormat"), format);
  EXPECT_EQ(format->GetUserName(), "As specified");
  EXPECT_TRUE(ZALVOBindNativeFormat("TestOther")->IsNamed("TestOther"));
}
