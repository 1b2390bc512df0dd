// Inserts files as components, and what scenarios say and read of places.
#include <sstream>

#include "NumKit/QORMathTransformation.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "commands/workshops/factory.h"
#include "features/QORIPersistent.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "neighbours/commands/shapes.h"
#include "panels/DialogCommand.h"
#include "panels/QORDlgFile.h"
#include "products/QORIAProduct.h"
#include "products/services.h"
#include "system/errors.h"

namespace neighbours {
// Twelve numbers are the columns of a rotation and a translation, three a translation alone, none the origin.
static QORMathTransformation PlaceFrom(const std::vector<double>& numbers) {
  double all[12] = {1, 0, 0, 0, 1, 0, 0, 0, 1};
  if (numbers.size() == 12) std::ranges::copy(numbers, all);
  if (numbers.size() == 3) std::ranges::copy(numbers, all + 9);
  if (numbers.size() != 12 && numbers.size() != 3 && !numbers.empty())
    RefuseInput("a place has three numbers, or twelve with a rotation");
  return QORMathTransformation(all, 12);
}

// Others may have it open already.
static QORIProduct_var LoadProduct(const QORUnicodeString& file) {
  QORDocument* document = GetDocumentFromStorageName(file);
  if (!document) {
    document = QORDocument::Create(file);
    QORError* error = qor::Guard([&] {
      QORIPersistent_var stored = QORBaseUnknown_var(document);
      if (!stored) RefuseInput("\"" + file.ToUtf8() + "\" is no file that can be inserted");
      stored->Load(file.ConvertToChar(), 1);
      if (QORInit_var init = QORBaseUnknown_var(document)) init->Init(0);
    });
    if (error) {
      document->Close();
      qor::Raise(error);
    }
  }
  QORIProduct_var product = VMKGiveDocRootProduct(QORBaseUnknown_var(document));
  if (!product) RefuseInput("\"" + file.ToUtf8() + "\" holds no product");
  return product->ReferenceOf();
}

static void Insert(const QORUnicodeString& file, const QORMathTransformation& place) {
  QORIAProduct_var father = QORAsmGetUIActivePrd();
  if (!father) RefuseInput("no product is being edited");
  QORIProduct_var inserted = father->AddComponent(LoadProduct(file));
  if (!inserted) RefuseInput("a product cannot hold itself");
  QORIMovable_var(inserted)->PutAt(place, QORIMovable_var(QORIProduct_var(father)->ReferenceOf()), 1);
}

class InsertDialog : public qor::DialogCommand {
 public:
  InsertDialog() : DialogCommand("InsertComponent") {}

 protected:
  QORDlgDialog* Build() override {
    auto* file = new QORDlgFile(qor::MainWindow(), "InsertComponent");
    file->AddResourcePath("ShapePanel", "");
    return file;
  }

  bool Commit() override {
    Insert(static_cast<QORDlgFile*>(GetDialog())->GetSelection(), QORMathTransformation());
    return true;
  }
};

struct InsertText : QORCommand {
  explicit InsertText(const QORString& text) : QORCommand(nullptr, "InsertComponent") {
    RequestDelayedDestruction();
    std::istringstream words(text.Characters());
    std::string file;
    words >> file;
    std::vector<double> numbers;
    for (double number; words >> number;) numbers.push_back(number);
    Insert(file, PlaceFrom(numbers));
  }
};

extern "C" QORCommand* fctCreateQORInsertComponentCommand(void* text) {
  if (text) return new InsertText(*static_cast<QORString*>(text));
  return new InsertDialog;
}

static const QORFillDictionary insertCommand("QORInsertComponentCommand", fctCreateQORInsertComponentCommand);
static const qor::ArgumentKind insertArgument("QORInsertComponentCommand", true);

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
  qor::Turn::Get().Input([&] { movable->PutAt(place, nullptr, 1); });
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
