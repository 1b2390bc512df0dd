// Inserts files as components, and what scenarios say and read of places.
#include <filesystem>
#include <memory>
#include <sstream>

#include "NumKit/QORMathTransformation.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/boxes.h"
#include "commands/frame/documents.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "commands/workshops/factory.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "neighbours/commands/shapes.h"
#include "products/QORIAProduct.h"
#include "products/QORIProductFileSelection.h"
#include "products/QORPrdDragNotification.h"
#include "products/services.h"
#include "system/dictionary.h"
#include "system/files.h"
#include "system/numbers.h"

namespace neighbours {
// Twelve numbers are the columns of a rotation and a translation, three a translation alone, none the origin.
static QORMathTransformation PlaceFrom(const std::vector<double>& numbers) {
  double all[12] = {1, 0, 0, 0, 1, 0, 0, 0, 1};
  if (numbers.size() == 12) std::ranges::copy(numbers, all);
  if (numbers.size() == 3) std::ranges::copy(numbers, all + 9);
  QORMathTransformation place(all, 12);
  if ((numbers.size() != 12 && numbers.size() != 3 && !numbers.empty()) || !PrdIsRigid(place))
    RefuseInput("A place has three numbers, or twelve with a rotation.");
  return place;
}

// "part.prt.3" is a version of a "prt" file.
static QORUnicodeString SuffixOf(const QORUnicodeString& file) {
  std::filesystem::path path = file.ToUtf8();
  std::string suffix = path.extension().string();
  bool isNumber = suffix.size() > 1 && suffix.find_first_not_of("0123456789", 1) == std::string::npos;
  if (isNumber) suffix = path.stem().extension().string() + "*";
  return suffix.empty() ? suffix : suffix.substr(1);
}

// As it is written where such files are known, or empty.
static QORUnicodeString KnownSuffix(const QORUnicodeString& file, const QORListValQORUnicodeString& known) {
  const std::string own = SuffixOf(file).ToUtf8();
  for (const QORUnicodeString& suffix : known)
    if (qor::IsSameSuffix(suffix.ToUtf8(), own)) return suffix;
  return {};
}

// Whoever knows files of that kind makes a product of it.
static QORIProduct_var MakeOfForeignFile(const QORUnicodeString& file, const QORIProduct_var& father) {
  std::error_code nameless;  // it is told where the file is loaded
  QORUnicodeString whole = std::filesystem::absolute(file.ToUtf8(), nameless).string();
  for (const std::string& type : qor::FindExtendedTypes(QORIProductFileSelection::ClassId())) {
    QORIProductFileSelection_var selection = qor::Take(qor::CreateByName(type.c_str()));
    QORUnicodeString suffix = selection ? KnownSuffix(file, selection->GetRecognizedPathExtensions()) : "";
    if (suffix.IsEmpty()) continue;
    auto *files = new QORListValQORUnicodeString{whole}, *suffixes = new QORListValQORUnicodeString{suffix};
    selection->KeepRecognizedFiles(files, suffixes);
    QORListValQORBaseUnknown_var* made = nullptr;
    selection->ExtractProducts(QORISpecObject_var(father)->GetFeatContainer(), father, made);
    std::unique_ptr<QORListValQORBaseUnknown_var> products(made);
    if (!products) RefuseInput("\"" + file.ToUtf8() + "\" could not be converted.");
    return (*products)[1];
  }
  return nullptr;
}

static QORIProduct_var LoadProduct(const QORUnicodeString& file) {
  QORIProduct_var product = VMKGiveDocRootProduct(QORBaseUnknown_var(qor::LoadDocument(file)));
  if (!product) RefuseInput("\"" + file.ToUtf8() + "\" holds no product. It can only be opened.");
  return product->ReferenceOf();
}

static QORIProduct_var Insert(const QORUnicodeString& file, const QORMathTransformation& place) {
  QORIProduct_var father = PrdFindAssemblyFor(nullptr, QORAsmGetUIActivePrd());
  if (!father) RefuseInput("No assembly is being edited.");
  QORIProduct_var made = MakeOfForeignFile(file, father);
  if (!made) {
    made = LoadProduct(file);
    father = PrdFindAssemblyFor(made, father);
  }
  if (!father) RefuseInput("A product cannot hold itself.");
  QORIProduct_var inserted = made->FatherOf() ? made : QORIAProduct_var(father)->AddComponent(made);
  QORIMovable_var reference = father->ReferenceOf();
  int status = 0;
  QORIMovable_var movable = inserted;
  movable->PutAt(place * movable->PlaceIn(reference, status, 1), reference, 1);
  qor::TellMissingFiles(*QORDocument::Of(inserted->ReferenceOf()));
  return inserted;
}

// With a text such as "Block.QORPart 0 0 50" it asks nothing.
class QORInsertComponentCommand : public QORCommand {
 public:
  explicit QORInsertComponentCommand(QORString* text) : QORCommand(nullptr, "InsertComponent") {
    RequestDelayedDestruction();
    text ? InsertFrom(text->Characters()) : AskAndInsert();
  }

 private:
  // The numbers at the end are the place: names of files may have blanks.
  static void InsertFrom(std::string file) {
    constexpr char Blanks[] = " \t";
    std::vector<double> numbers;
    for (double number;; numbers.insert(numbers.begin(), number)) {
      file.erase(file.find_last_not_of(Blanks) + 1);
      size_t before = file.find_last_of(Blanks);
      if (before == file.npos) break;
      qor::EnglishStream<std::istringstream> last(file.substr(before));
      if (!(last >> number) || !last.eof()) break;
      file.erase(before);
    }
    Insert(file, PlaceFrom(numbers));
  }

  // The new component is selected then: it may lie within another one, where nobody sees it.
  static void AskAndInsert() {
    qor::BoxChoice choice{{"*.QORPart", "*.QORProduct", "*"}, 0, qor::BoxChoice::FileToOpen};
    QORUnicodeString title = QORCommandHeader::GetHeaderFromList("InsertComponent")->GetTitle();
    if (qor::AskUser(nullptr, "", title, &choice) != 1 || choice.file.empty()) return;
    QORPathElement_var path = qor::PathOf(Insert(choice.file, QORMathTransformation()));
    qor::Turn::Get().AtEnd([selection = QORCSO_var(QORFrmEditor::GetCurrentEditor()->GetCSO()), path] {
      selection->Empty(0);
      selection->AddElement(path);
    });
  }
};
QOR_COMMAND(QORInsertComponentCommand, QORString*)

// ---- places

static QORIMovable_var ReadMovable(qor::Driver& driver, const std::string& path) {
  QORIMovable_var movable = qor::Take(driver.ReadPath(path)->SearchObject(QORIMovable::ClassName()));
  if (!movable) throw qor::ScriptError("this has no place");
  return movable;
}

static void Place(qor::Driver& driver, const qor::Driver::Words& words) {
  QORIMovable_var movable = ReadMovable(driver, words[0]);
  std::vector<double> numbers;
  for (size_t i = 1; i < words.size(); ++i) numbers.push_back(qor::Driver::ReadNumber(words[i]));
  QORMathTransformation place = PlaceFrom(numbers);
  qor::Turn::Get().Input([&] {
    qor::TellDrag<QORPrdBeginDragNotification>(movable);
    const int status = movable->PutAt(place, nullptr, 1);
    qor::TellDrag<QORPrdEndDragNotification>(movable);
    if (status) RefuseInput("What holds all others has no place.");
  });
}

static std::string PlaceOf(qor::Driver& driver, const qor::Driver::Words& words) {
  double numbers[12];
  ReadMovable(driver, words[0])->WorldPlace().GetCoef(numbers, 12);
  bool turned = numbers[0] + numbers[4] + numbers[8] < 3 - 1e-9;  // the trace of a rotation
  std::string text;
  for (int i = turned ? 0 : 9; i < 12; ++i) text += (text.empty() ? "" : " ") + qor::Driver::Write(numbers[i]);
  return text;
}
QOR_WORD(place, "component x y z …: puts it there in space, or by the columns of a rotation and a translation", Place)
QOR_READING(place, "component: x y z of its origin in space; when it is turned, the columns of the rotation first",
            PlaceOf)
}  // namespace neighbours
