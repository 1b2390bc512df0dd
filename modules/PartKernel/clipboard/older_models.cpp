// Elements of models of the older generation, pasted into a part: converters make features of them.
#include <chrono>
#include <memory>

#include "PartKernel/clipboard/ImplementationCCP_Mech.h"
#include "PartKernel/clipboard/associations_dump.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "features/QORIContainer.h"
#include "features/QORILinkableObject.h"
#include "features/QORIProperty.h"
#include "features/QORISpecObject.h"
#include "features/conversion/QORIConversionTransaction.h"
#include "features/conversion/QORImplementationZALVO.h"
#include "features/conversion/QORReportServices.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORSession.h"
#include "system/environment.h"
#include "system/files.h"

QOR_CCP_TRACE(conversionTrace);

namespace {
using Objects = QORListValQORBaseUnknown_var;

// Converters fill it in while they run; it is written at the end.
std::unique_ptr<QORReportServices> BeginReport(const Objects& objects, const QORBaseUnknown_var& container) {
  if (!QORGetEnvValue("CreateMigrationReport")) return nullptr;
  auto report = std::make_unique<QORReportServices>();
  report->InitStatusTable({"Unknown", "Correctly migrated", "Not migrated", "Partialy migrated"});
  auto* first = objects.Size() ? dynamic_cast<QORImplementationZALVO*>(objects[1]->GetImpl()) : nullptr;
  QORString directory, file;
  QORUnicodeString path = first && first->GetModel() ? first->GetModel()->GetPathName() : QORUnicodeString();
  QORSplitPath(path.ToUtf8().c_str(), directory, file);
  std::string name = file.CastToCharPtr();
  const std::string suffix = ".model";
  if (size_t at = name.find(suffix); at != name.npos) name.erase(at, suffix.size());
  QORDocument_var document = QORILinkableObject_var(container)->GetDocument();
  report->InitializeRpt(name, path, document ? document->GetStorageName() : QORUnicodeString());
  report->InfoRpt("Kind of Copy/Paste", "Gen7 SPACE elements to Gen8 QORPart");
  return report;
}

Objects ConvertEach(const Objects& objects, QORFormat* format, const QORIContainer_var& container) {
  Objects converted;
  QORListPtrQORFormat formats{format};
  for (const QORIConvertEntity_var entity : objects) {
    if (!entity) continue;
    Objects made;
    entity->Convert(made, formats, container);
    converted.Append(made);
  }
  return converted;
}

Objects ConvertTogether(const Objects& objects, QORFormat* format, const QORIContainer_var& container) {
  Objects entities, converted;
  QORIConversionTransactionFactory_var factory = qor::Unknown(QORSession::GetPtrSession());
  QORIConversionTransaction_var all = factory ? qor::Take(factory->CreateTransaction(container)) : nullptr;
  if (!all) return converted;
  for (const QORIConvertEntity_var entity : objects)
    if (entity) entities.Append(entity);
  all->SetEntities(format, entities);
  all->Run();
  all->ListCreated(converted);
  return converted;
}

void Mark(const QORBaseUnknown_var& feature, const char* property) {
  if (QORIProperty_var properties = feature) properties->define_property(property, short(1));
}
}  // namespace

QORListValQORBaseUnknown_var ImplementationCCP_Mech::PasteFromModelToQORPart(
    const QORListValQORBaseUnknown_var& objects, QORListValQORBaseUnknown_var*, QORFormat* format) {
  static const bool isTimed = QORGetEnvValue("Gen7Gen8Perfo");
  const auto start = std::chrono::steady_clock::now();
  // An error in a converter leaves the report set for whoever tells of it, so it lives until the next one begins.
  static std::unique_ptr<QORReportServices> latest;
  std::unique_ptr<QORReportServices> begun = BeginReport(objects, GetImpl());
  QORReportServices* report = begun.get();
  if (report) {
    SetStaticSpaceReport(report);
    latest = std::move(begun);
  }
  auto* convert = QORGetEnvValue("NewPasteFromModel") ? &ConvertTogether : &ConvertEach;
  Objects converted = convert(objects, format, GetImpl()), touched;
  if (report) {
    report->WriteRpt();
    CleanStaticSpaceReport();
  }
  if (isTimed) {
    std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    conversionTrace("PasteFromModelToQORPart: ", int(time.count()), " ms");
  }

  converted.RemoveDuplicates();
  auto touch = [&](const QORBaseUnknown_var& owner) {
    if (!owner || touched.Locate(owner)) return;
    Mark(owner, "FromGen7ToJW_todelete");
    touched.Append(owner);
  };
  for (const QORISpecObject_var feature : converted) {
    if (!feature) continue;
    if (QORIMechanicalTool_var(feature)) {
      touch(feature);
      continue;
    }
    Mark(feature, "FromGen7ToJW");
    int modified = NodeEvent::Modified;
    if (QORIMMNotifier_var notifier = feature) notifier->SendEvent(&modified);
    touch(feature->GetFather());
  }
  return touched;
}
