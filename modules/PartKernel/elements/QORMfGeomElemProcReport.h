#pragma once
// The procedural report: how a feature tells where the faces of its new result come from.
//   CreateProcReport; the operation, with the journal of GetCurrentJournalList; StoreProcReport
// Each report has a bloc of its own. A feature that computes one result inside of another asks for room for several;
// without room for a further one, the newest bloc starts anew.
#include <memory>
#include <vector>

#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfProcReport.h"

class QORNotification;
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
  class Operands {
   public:
    ~Operands();
    void Add(std::unique_ptr<QORReportAppliElt> operand);

    QORReportAppliElt** Data() { return pointers.data(); }

    int Size() const { return int(pointers.size()); }

   private:
    std::vector<QORReportAppliElt*> pointers;
  };
  struct Bloc;

  Bloc& OpenBloc();
  void CloseBloc();
  void OnRemoveContainer(const char*, void*, QORNotification*, void*, long);
  Bloc& Current() const;
  void DumpBlocs(const char* title) const;
  void TraceStorage(int boolOper, const QORISpecObject_var& feature, const QORBaseUnknown_var& result) const;

  std::unique_ptr<QORReportAppliElt> MakeOperand(const QORBaseUnknown_var& object, const QORUnicodeString& key,
                                                 const QORBaseUnknown_var& body, const QORISpecObject_var& feature);
  QORISpecObject_var ReportFeature(int boolOper, const QORISpecObject_var& feature) const;
  void CheckJournal(const QORISpecObject_var& feature, QORProcReport& report, QORReportAppliElt& result,
                    Operands& copied, Operands& kept);
  // Lets the report name the result for the feature, then closes the bloc.
  template <class Naming>
  void Store(const QORBaseUnknown_var& result, const QORISpecObject_var& feature, Naming&& name);

  std::vector<std::unique_ptr<Bloc>> blocs;
  int capacity = 1;
};
