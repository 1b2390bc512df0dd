#pragma once
// The procedural report: how a feature tells where the faces of its new result come from.
//   CreateProcReport, the operation with the journal of GetCurrentJournalList, StoreProcReport
// Each report has a bloc of its own. Features that compute one result inside of another need several at a time; without
// room for a further one, the newest bloc starts anew.
#include <memory>
#include <vector>

#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfProcReport.h"

class QORReportAppliElt;

class QORMfGeomElemProcReport : public qor::Answers<QORMfGeometricalElement, QORIMfProcReport> {
  QOR_CLASS(QORMfGeomElemProcReport, QORMfGeometricalElement)
  QORMfGeomElemProcReport();
  ~QORMfGeomElemProcReport() override;

  void CreateProcReport() override;
  void CreateProcReport(const QORListValQORBaseUnknown_var& objects, const QORListValQORUnicodeString& keys,
                        int boolOper, const QORISpecObject_var& feature) override;
  void StoreProcReport(const QORBaseUnknown_var& result) override;
  void StoreProcReport(const QORBaseUnknown_var& result, const QORListValQORBaseUnknown_var& noCopyObjects,
                       const QORListValQORUnicodeString& noCopyKeys, int boolOper,
                       const QORISpecObject_var& feature) override;
  void StoreProcReport(const QORBaseUnknown_var& result, int copyMode, int boolOper,
                       const QORISpecObject_var& feature) override;
  void StoreProcReport(const QORBaseUnknown_var& result, int copyMode, int boolOper) override;
  void CreateReport(QORISpecObject_var startPoint) override;
  void StoreReportInCopy(QORBody_var body, QORMfStoreProcReportNamingType naming) override;

  QORProcReport* GetCurrentProcReport() override;
  int DiscardProcReport() override;
  QORZRKJournalList* GetCurrentJournalList() override;
  void AppendJournal(QORZRKJournalList* journal) override;
  void SetNbProcReportBloc(int count) override;

 private:
  using Operands = std::vector<std::unique_ptr<QORReportAppliElt>>;
  struct Bloc;

  int OpenBloc();
  int CloseBloc();
  Bloc& Current() const;
  void DumpBlocs(const char* title) const;

  std::unique_ptr<QORReportAppliElt> MakeOperand(const QORBaseUnknown_var& object, const QORUnicodeString& key,
                                                 const QORBaseUnknown_var& body, const QORISpecObject_var& feature);
  Operands MakeOperands(const QORListValQORBaseUnknown_var& objects, const QORListValQORUnicodeString& keys,
                        const QORBaseUnknown_var& body, const QORISpecObject_var& feature);
  QORISpecObject_var ReportFeature(int boolOper, const QORISpecObject_var& feature) const;
  template <class Work>
  void Record(const QORISpecObject_var& feature, Work&& store);
  void Store(const QORBaseUnknown_var& result, const QORISpecObject_var& feature, const Operands& operands);

  std::vector<std::unique_ptr<Bloc>> blocs;
  int capacity = 1;
};
