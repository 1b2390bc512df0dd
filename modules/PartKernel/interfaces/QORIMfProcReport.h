#pragma once
// Names the topology that an update creates.
#include "PartKernel/interfaces/naming_codes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORISpecObject)
class QORProcReport;
class QORZRKJournalList;

// Which feature a report works with, or names topology after: the argument "boolOper".
namespace ReportOf {
inline constexpr int ThisWithInput = 0;  // its input body is an operand
inline constexpr int ItsResult = 1, GivenFeature = 2, ThisAlone = 3;
}  // namespace ReportOf

inline constexpr int ReportWithoutCopies = 1;  // as the copy mode: the operands stay uncopied

class QORIMfProcReport : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfProcReport, QORBaseUnknown, "86e54385-835f-0000-0280-020cd6000000", "RidadudovaZavuzaz")
  virtual void CreateProcReport() = 0;
  virtual void CreateProcReport(const QORListValQORBaseUnknown_var& objects, const QORListValQORUnicodeString& keys,
                                int boolOper, const QORISpecObject_var& feature) = 0;
  virtual void StoreProcReport(const QORBaseUnknown_var& result) = 0;
  virtual void StoreProcReport(const QORBaseUnknown_var& result, const QORListValQORBaseUnknown_var& noCopyObjects,
                               const QORListValQORUnicodeString& noCopyKeys, int boolOper,
                               const QORISpecObject_var& feature) = 0;
  virtual void StoreProcReport(const QORBaseUnknown_var& result, int copyMode, int boolOper,
                               const QORISpecObject_var& feature) = 0;
  virtual void StoreProcReport(const QORBaseUnknown_var& result, int copyMode, int boolOper) = 0;
  virtual QORProcReport* GetCurrentProcReport() = 0;
  virtual int DiscardProcReport() = 0;  // closes two blocs, answers how many stay open
  virtual QORZRKJournalList* GetCurrentJournalList() = 0;
  virtual void AppendJournal(QORZRKJournalList* journal) = 0;
  virtual void SetNbProcReportBloc(int count) = 0;
  virtual void CreateReport(QORISpecObject_var startPoint) = 0;
  virtual void StoreReportInCopy(QORBody_var body, QORMfStoreProcReportNamingType naming) = 0;
};
QOR_HANDLE(QORIMfProcReport)
