// Moved copies of bodies, and copies in other documents.
#include "features/QORICompoundContainer.h"
#include "features/QORIContainer.h"
#include "features/documents/QORDocument.h"
#include "geometry/QORBodyTransformation.h"
#include "geometry/QORINewDuplicate.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/QORTransfoManager.h"
#include "geometry/operators/origins.h"

using namespace qor::kernel;

// Also the borders, which a manager reports one by one.
static void ReportCopy(const QORCloneManager& manager, const QORBody_var& body, QORZRKJournalList* journal, int type) {
  if (!journal) return;
  manager.WriteReport(journal, type);
  if (!body) return;
  for (int dimension : {1, 0})
    for (auto& cell : QORTopBodyTools::GetDomainBoundingCells(body, dimension))
      manager.WriteReport(journal, cell, type);
}

void QORBodyTransformation::perform() {
  QORTransfoManager manager(transformation, factory);
  manager.Add(body);
  manager.Run();
  result = manager.ReadImage(body);
  ReportCopy(manager, body, JournalOr(journal), JournalModification);
}

QORBodyTransformation* QORDynCreateTransformation(const QORGeoFactory_var& factory, const QORBody_var& body,
                                                  QORZRKJournalList* journal) {
  return factory && body ? new QORBodyTransformation(factory, body, journal) : nullptr;
}

class QORZRKDuplicate : public qor::Answers<qor::Object, QORINewDuplicate> {
  QOR_CLASS(QORZRKDuplicate, QORBaseUnknown)

  QORListValQORBaseUnknown_var* Duplicate(const QORBaseUnknown_var& container,
                                          QORListValQORBaseUnknown_var* copies) override {
    QORGeometry_var source(GetImpl());
    QORCloneManager manager(GeometryOf(container));
    manager.Add(source);
    manager.Run();
    ReportCopy(manager, source, QORZRKJournalList::currentJournal(), JournalCreation);
    auto* made = new QORListValQORBaseUnknown_var{manager.ReadImage(source)};
    if (copies) copies->Append(*made);
    return made;
  }

 private:
  // The geometry container itself, or that of the document of any other container.
  static QORGeoFactory_var GeometryOf(const QORBaseUnknown_var& container) {
    if (QORGeoFactory_var factory = container) return factory;
    auto* document = QORDocument::Of(container);
    if (!document) return {};
    QORICompoundContainer_var all = document->GetCompoundContainer();
    return all->GetContainer("ZRKGeom");
  }
};
QOR_REGISTER(QORZRKDuplicate, DataExtension, "QORGeometricObjects", "QORZRKObject")
QOR_ANSWERS(QORZRKDuplicate, QORINewDuplicate)
