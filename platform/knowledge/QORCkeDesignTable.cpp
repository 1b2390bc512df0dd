#include "knowledge/QORCkeDesignTable.h"

#include <filesystem>

#include "features/QORISpecAttrAccess.h"
#include "features/documents/QORDocument.h"
#include "knowledge/QORCkeError.h"
#include "knowledge/QORCkeInst.h"
#include "knowledge/QORCkeSheet.h"
#include "knowledge/literals.h"
#include "system/files.h"

QOR_REGISTER(QORCkeDesignTable, DataExtension, "KnowledgeItf", "DesignTable")
QOR_ANSWERS(QORCkeDesignTable, QORISpecObject)
QOR_ANSWERS(QORCkeDesignTable, LifeCycleObject)
QOR_ANSWERS(QORCkeDesignTable, QORICkeRelation)
QOR_ANSWERS(QORCkeDesignTable, QORICkeDesignTable)

static QORCkeSheet* CellsOf(const QORICkeSheet_var& sheet) { return dynamic_cast<QORCkeSheet*>(sheet.Get()); }

void QORCkeDesignTable::Show(const QORICkeSheet_var& next) {
  if (QORCkeSheet* cells = CellsOf(sheet)) cells->renamed = nullptr;
  sheet = next;
  if (QORCkeSheet* cells = CellsOf(sheet)) cells->renamed = [this] { KeepFile(); };
}

void QORCkeDesignTable::KeepFile() {
  QORISpecAttrAccess_var access = GetImpl();
  shown = sheet->File();
  access->SetString(access->GetKey("SheetFile"), shown);
}

void QORCkeDesignTable::SetSheet(const QORICkeSheet_var& given) {
  Show(given);
  KeepFile();
}

// A path counts from the folder of the part, wherever the program was started.
std::string QORCkeDesignTable::FindFile(const QORUnicodeString& stored) {
  const QORDocument* document = QORDocument::Of(GetImpl());
  const std::filesystem::path beside =
      std::filesystem::path(document ? document->GetFolder() : "") / qor::NativePath(stored);
  std::error_code none;
  return std::filesystem::is_regular_file(beside, none) ? beside.string() : stored.ToUtf8();
}

QORICkeSheet_var QORCkeDesignTable::Sheet() {
  QORISpecAttrAccess_var access = GetImpl();
  QORUnicodeString file = access->GetString(access->GetKey("SheetFile"));
  if (sheet && shown == file) return sheet;
  QORICkeSheet_var stored = qor::Take((new QORCkeSheet)->As<QORICkeSheet>());
  stored->SetFile(FindFile(file).c_str());
  Show(stored->Load() == S_OK ? stored : nullptr);
  shown = file;
  return sheet;
}

// --- Columns. Attribute "Columns" names the column of each output. ---

void QORCkeDesignTable::ResetColumns() {
  QORISpecAttrAccess_var access = GetImpl();
  QORISpecAttrKey_var columns = access->GetKey("Columns");
  while (access->Size(columns)) access->RemovePosition(columns, access->Size(columns));
  ClearOutputs();
}

HRESULT QORCkeDesignTable::Associate(const QORUnicodeString& column, const QORICkeParm_var& parameter) {
  QORICkeSheet_var cells = Sheet();
  for (int i = 1; !!cells && !!parameter && i <= cells->ColumnCount(); ++i) {
    if (cells->Cell(1, i) != column) continue;
    QORISpecAttrAccess_var access = GetImpl();
    access->SetString(access->GetKey("Columns"), column);
    AddOutput(parameter);
    return S_OK;
  }
  return E_INVALIDARG;
}

int QORCkeDesignTable::ColumnOf(const QORBaseUnknown_var& parameter) {
  QORISpecAttrAccess_var access = GetImpl();
  QORICkeSheet_var cells = Sheet();
  int place = Places("Outputs").Locate(parameter);
  if (!place || !cells) return 0;
  QORUnicodeString name = access->GetString(access->GetKey("Columns"), place);
  for (int i = 1; i <= cells->ColumnCount(); ++i)
    if (cells->Cell(1, i) == name) return i;
  return 0;
}

// --- Configurations: rows from the second on ---

int QORCkeDesignTable::ConfigurationCount() {
  QORICkeSheet_var cells = Sheet();
  return !cells ? 0 : std::max(0, cells->RowCount() - 1);
}

int QORCkeDesignTable::AddConfiguration() {
  QORICkeSheet_var cells = Sheet();
  if (!cells) return 0;
  int row = cells->RowCount() + 1;
  for (QORICkeParm_var parameter : Outputs()) cells->SetCell(row, ColumnOf(parameter), cke::Written(parameter));
  return cells->File().IsEmpty() || cells->Save() == S_OK ? row - 1 : 0;
}

int QORCkeDesignTable::Current() {
  QORISpecAttrAccess_var access = GetImpl();
  return access->GetInteger(access->GetKey("Current"));
}

HRESULT QORCkeDesignTable::SetCurrent(int configuration) {
  if (configuration < 1 || configuration > ConfigurationCount()) return E_INVALIDARG;
  QORISpecAttrAccess_var access = GetImpl();
  access->SetInteger(access->GetKey("Current"), configuration);
  Evaluate();
  return S_OK;
}

QORICkeInst_var QORCkeDesignTable::Value(const QORICkeParm_var& parameter, int configuration) {
  int column = ColumnOf(parameter);
  if (!column || configuration < 1 || configuration > ConfigurationCount()) return nullptr;
  cke::Value value = cke::Read(Sheet()->Cell(configuration + 1, column), parameter);
  return qor::Take((new QORCkeInst(value))->As<QORICkeInst>());
}

void QORCkeDesignTable::Compute() {
  int configuration = Current();
  if (!configuration) return;
  if (configuration > ConfigurationCount())
    QORCkeError::Refuse("row " + std::to_string(configuration + 1) + " of the design table is missing");
  for (QORICkeParm_var parameter : Outputs()) {
    const int column = ColumnOf(parameter);
    if (!column) QORCkeError::Refuse("the column of " + parameter->Name().ToUtf8() + " in the design table is missing");
    Put(parameter, cke::Read(Sheet()->Cell(configuration + 1, column), parameter));
  }
}
