#include "PartDesk/editing/QORMeanDimension.h"

#include <filesystem>
#include <optional>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationFactory.h"
#include "knowledge/QORICkeSheet.h"
#include "knowledge/QORICkeType.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORKweServices.h"
#include "system/environment.h"
#include "system/errors.h"
#include "system/files.h"
#include "system/traces.h"

static constexpr char TableName[] = "QORMeanDimensionTable", FolderVariable[] = "QORTemp";

static QORTrace meanDimensionTrace("QORMeanDimTrace", "", 0, "STDERR");

HRESULT QORMeanDimension::BFTIER(const char* method, int code) {
  std::string text = std::string("(QORMeanDimension::BFTIER) Error in: ") + method + "  Code: " + std::to_string(code);
  meanDimensionTrace.Put(text.c_str());
  return E_FAIL;
}

// ---- part

HRESULT QORMeanDimension::SetPart(const QORISpecObject_var& given) {
  if (!QORGetEnvValue(FolderVariable)) return BFTIER("SetPart", 1);
  if (!given) return BFTIER("SetPart", 2);
  part = given;
  return GetRelationSet(relationSet) == S_OK ? S_OK : BFTIER("SetPart", 3);
}

QORISpecObject_var QORMeanDimension::SearchRelationSet() {
  QORListValQORISpecObject_var children;
  if (QORIParmPublisher_var publisher = part) publisher->GetDirectChildren(QORIParmPublisher::ClassName(), children);
  for (const QORISpecObject_var& child : children)
    if (child->IsSubTypeOf("RelationSet")) return child;
  return {};
}

QORISpecObject_var QORMeanDimension::CreateRelationSet() {
  QORICkeRelationFactory_var factory = part->GetFeatContainer();
  QORIParmPublisher_var publisher = part;
  if (!factory || !publisher) return {};
  QORISpecObject_var set = factory->MakeRelationSet("");
  publisher->Append(set);
  return set;
}

HRESULT QORMeanDimension::GetRelationSet(QORISpecObject_var& set) {
  set = SearchRelationSet();
  if (!set) set = CreateRelationSet();
  return set ? S_OK : BFTIER("GetRelationSet", 1);
}

// ---- which parameters

// The value of a constraint that does not hold anything: one that measures, or is deactivated.
static bool BelongsToANeutralCst(const QORISpecObject_var& parameter) {
  QORICst_var constraint = parameter->GetFather();
  if (!constraint) return false;
  QORIMechanicalProperties_var properties = constraint;
  return constraint->GetCstMode() == QORCstVal_Mode_Measured || (properties && properties->IsInactive() == 1);
}

void QORMeanDimension::CollectObjects(Parameters& free, Parameters& computed) {
  for (const QORBaseUnknown_var& member : part->GetFeatContainer()->ListMembers(QORIParmTolerance::ClassName())) {
    QORICkeParm_var parameter = member;
    if (!parameter || !QORIParmTolerance_var(member)->IsInForce() || BelongsToANeutralCst(member)) continue;
    (parameter->Driver() ? computed : free).Append(parameter);
  }
}

static QORListVal<QORICkeRelation_var> ActiveRelations(const QORICkeParm_var& parameter, int kind) {
  QORListVal<QORICkeRelation_var> active;
  for (QORICkeRelation_var relation : parameter->Relations(kind))
    if (relation && relation->IsActive()) active.Append(relation);
  return active;
}

// The switch of the only relation that computes the parameter, if nothing depends on it; else empty.
static QORICkeParm_var FindSwitch(const QORICkeParm_var& parameter) {
  auto writers = ActiveRelations(parameter, QORICkeParm::Writers);
  QORICkeParm_var activity = writers.Size() == 1 ? writers[1]->Activity() : QORICkeParm_var();
  if (!activity || activity->Driver() || ActiveRelations(activity, QORICkeParm::Readers).Size()) return {};
  return activity;
}

// Relations that can be deactivated give their parameters free, and are deactivated once all do.
HRESULT QORMeanDimension::ReleaseParameters(Parameters& free, Parameters& computed) {
  Parameters switches;
  for (int i = computed.Size(); i > 0; --i) {
    QORICkeParm_var parameter = computed[i], activity = FindSwitch(parameter);
    if (!activity) continue;
    if (!switches.Locate(activity)) {  // a relation may compute several
      switches.Append(activity);
      free.AppendOnce(activity);
    }
    free.Append(parameter);
    computed.RemovePosition(i);
  }
  if (computed.Size()) return S_OK;
  for (auto& activity : switches) activity->PutBoolean(QORCke::False);
  for (auto& parameter : free)
    if (parameter->Driver()) return BFTIER("ReleaseParameters", 1);
  return S_OK;
}

// ---- there

static bool IsSwitch(const QORICkeParm_var& parameter) { return parameter->Type()->Name() == "Boolean"; }

static double InModelUnits(const QORICkeInst_var& value, const QORICkeParm_var& parameter) {
  return QORKweServices::MKSToModel(value->AsReal(), parameter->Magnitude());
}

static void PutInModelUnits(const QORICkeParm_var& parameter, double value) {
  parameter->PutReal(QORKweServices::ModelToMKS(value, parameter->Magnitude()));
}

// The limits stay where they are, whatever the value: they are kept relative to it.
static void MoveInTolerance(const QORICkeParm_var& parameter, double value) {
  QORIParmTolerance_var tolerance = parameter;
  double shift = value - InModelUnits(parameter->Value(), parameter);
  double minimum = tolerance->Minimum() - shift, maximum = tolerance->Maximum() - shift;
  PutInModelUnits(parameter, value);
  tolerance->SetMinimum(minimum);
  tolerance->SetMaximum(maximum);
}

static double GetMeanValue(const QORICkeParm_var& parameter, double ratio) {
  QORIParmTolerance_var tolerance = parameter;
  double low = tolerance->Minimum(), high = tolerance->Maximum();
  return InModelUnits(parameter->Value(), parameter) + low + (high - low) * ratio;
}

// Every part keeps its nominal values in a file of its own.
static QORUnicodeString FindFreeFile() {
  QORString folder;
  QORGetEnvValue(FolderVariable, &folder);
  auto path = [&](const std::string& number) {
    return std::filesystem::path(folder.Characters()) / ("QORMeanDimension" + number + ".txt");
  };
  auto file = path("");
  for (int number = 2; std::filesystem::exists(file); ++number) file = path(std::to_string(number));
  return file.string().c_str();
}

HRESULT QORMeanDimension::ResizeAtMean(int& count, Parameters& blocking, double given) {
  ratio = given;
  count = 0;
  Parameters free;
  blocking.RemoveAll();
  CollectObjects(free, blocking);
  if (ReleaseParameters(free, blocking) != S_OK) return BFTIER("ResizeAtMean", 1);
  count = free.Size();
  if (blocking.Size()) return S_OK;
  return BuildValuesTable(free) == S_OK ? S_OK : BFTIER("ResizeAtMean", 2);
}

HRESULT QORMeanDimension::MakeColumns(const QORICkeDesignTable_var& table, const QORICkeSheet_var& sheet,
                                      const Parameters& free) {
  for (int i = 1; i <= free.Size(); ++i) sheet->SetCell(1, i, free[i]->RelativeName(part));
  table->ResetColumns();
  for (int i = 1; i <= free.Size(); ++i)
    if (table->Associate(sheet->Cell(1, i), free[i]) != S_OK) return BFTIER("MakeColumns", 1);
  return sheet->Save() == S_OK ? S_OK : BFTIER("MakeColumns", 2);
}

HRESULT QORMeanDimension::BuildValuesTable(const Parameters& free) {
  if (!free.Size()) return S_OK;
  QORICkeParmFactory_var factory = part->GetFeatContainer();
  QORIParmPublisher_var relations = relationSet;
  if (!factory || !relations) return BFTIER("BuildValuesTable", 1);
  QORICkeSheet_var sheet = factory->MakeSheet();
  sheet->SetFile(FindFreeFile());
  QORICkeDesignTable_var table = factory->MakeDesignTable(
      TableName, "This design table was created by ZALVO to save nominal and mean dimensions.");
  relations->Append(table);
  table->SetSheet(sheet);
  if (MakeColumns(table, sheet, free) != S_OK) return BFTIER("BuildValuesTable", 2);
  if (table->AddConfiguration() != 1) return BFTIER("BuildValuesTable", 3);
  for (auto& parameter : free)
    if (!IsSwitch(parameter)) MoveInTolerance(parameter, GetMeanValue(parameter, ratio));
  if (table->AddConfiguration() != 2) return BFTIER("BuildValuesTable", 4);
  return table->SetCurrent(2) == S_OK ? S_OK : BFTIER("BuildValuesTable", 5);
}

// ---- and back

QORICkeDesignTable_var QORMeanDimension::GetDesignTable() {
  QORListValQORISpecObject_var tables;
  if (QORIParmPublisher_var relations = relationSet)
    relations->GetDirectChildren(QORICkeDesignTable::ClassName(), tables);
  for (const QORISpecObject_var& table : tables)
    if (table->GetName() == TableName) return table;
  return {};
}

HRESULT QORMeanDimension::ExistDesignTable(int& exists) {
  exists = GetDesignTable() ? 1 : 0;
  return relationSet ? S_OK : BFTIER("ExistDesignTable", 1);
}

HRESULT QORMeanDimension::DeleteDesignTable(const QORICkeDesignTable_var& table) {
  QORIParmPublisher_var father = QORISpecObject_var(table)->GetFather();
  if (!father) return BFTIER("DeleteDesignTable", 1);
  father->RemoveChild(table);
  return S_OK;
}

// Empty when the file of the table is gone or damaged.
static std::optional<double> ReadNominal(const QORICkeDesignTable_var& table, const QORICkeParm_var& parameter) {
  constexpr int nominal = 1;
  std::optional<double> value;
  QORError* error = qor::Guard([&] {
    if (QORICkeInst_var kept = table->Value(parameter, nominal)) value = InModelUnits(kept, parameter);
  });
  Flush(error);
  return value;
}

// All nominal values are read before the first parameter changes.
HRESULT QORMeanDimension::ResizeAtNominal() {
  QORICkeDesignTable_var table = GetDesignTable();
  if (!table) return S_OK;
  std::vector<std::pair<QORICkeParm_var, double>> values;
  Parameters switches;
  for (QORICkeParm_var parameter : table->Parameters()) {
    if (IsSwitch(parameter)) {
      switches.Append(parameter);
      continue;
    }
    std::optional<double> nominal = ReadNominal(table, parameter);
    if (!nominal) return BFTIER("ResizeAtNominal", 1);
    values.emplace_back(parameter, *nominal);
  }
  table->Deactivate();  // it no longer holds the parameters
  for (auto& [parameter, nominal] : values) MoveInTolerance(parameter, nominal);
  for (auto& activity : switches) activity->PutBoolean(QORCke::True);
  return DeleteDesignTable(table) == S_OK ? S_OK : BFTIER("ResizeAtNominal", 2);
}

void QORMeanDimension::DumpDesignTable(const QORUnicodeString& text) {
  QORICkeDesignTable_var table = meanDimensionTrace.IsActive() ? GetDesignTable() : QORICkeDesignTable_var();
  if (!table) return;
  meanDimensionTrace.Put(text);
  QORICkeSheet_var sheet = table->Sheet();
  for (int row = 1; sheet && row <= sheet->RowCount(); ++row) {
    std::string line;
    for (int column = 1; column <= sheet->ColumnCount(); ++column)
      line += (column > 1 ? "  " : "") + sheet->Cell(row, column).ToUtf8();
    meanDimensionTrace.Put(line.c_str());
  }
}
