#include "PartKernel/elements/QORMfGeomElemJournaling.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfHiddenGeomElt.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/members.h"
#include "naming/QORIJournalingNames.h"

QOR_REGISTER(QORMfGeomElemJournaling, DataExtension, "RidadudovaZavuzaz", "GeometricalElement")
QOR_ANSWERS(QORMfGeomElemJournaling, QORIJournalingSpec)

// The feature that the name begins with: the master of a slave, the support of a selection, else the feature itself.
static QORISpecObject_var MasterOf(const QORISpecObject_var& feature) {
  QORISlaveGeometry_var slave = feature;
  QORISpecObject_var master = slave                     ? (slave->IsSlave() ? slave->IsSlaveTo() : nullptr)
                              : QORIMfBRep_var(feature) ? QORISpecObject_var(QORMfBRepUtils::GetSupportElement(feature))
                                                        : nullptr;
  return master ? master : feature;
}

static QORUnicodeString NameBelow(const QORISpecObject_var& feature, const QORISpecObject_var& master) {
  if (master == feature) return feature->GetName();
  bool isResult = QORISlaveGeometry_var(feature) && QORMfBRepUtils::GetResultFeature(master) == feature;
  return master->GetName() + "_" + (isResult ? "ResultOUT" : feature->GetName());
}

HRESULT QORMfGeomElemJournaling::GetJournalingName(QORUnicodeString& name) {
  QORError* error = qor::Guard([&] {
    QORISpecObject_var master = MasterOf(GetImpl());
    QORUnicodeString found = NameBelow(GetImpl(), master);
    if (QORIMfHiddenGeomElt_var hidden = master) {
      QORISpecObject_var visible;
      hidden->GetVisibleElement(visible);
      if (!visible) qor::Raise(new QORMfErrInternalError("final master feature not found"));
      found = visible->GetName() + "_" + found;
    }
    name = found;
  });
  if (error) QORMfTrace::trace << comError << " Invalid JournalingName (#" << QORMfGetDiezele(GetImpl()) << ")" << endl;
  Flush(error);
  return error ? E_FAIL : S_OK;
}

// The whole name, and what stands behind each stroke in it. Names may have strokes themselves, so each of them can be
// the one between two names.
static std::vector<std::string> EndsOf(const std::string& name) {
  std::vector<std::string> ends{name};
  for (auto stroke = name.find('_'); stroke != name.npos; stroke = name.find('_', stroke + 1))
    ends.push_back(name.substr(stroke + 1));
  return ends;
}

// A name for scripts ends with that of its feature, or the feature is the result of the one that stands before the end.
class QORMfJournalingNames : public qor::Answers<qor::Object, QORIJournalingNames> {
  QOR_CLASS(QORMfJournalingNames, QORBaseUnknown)

  void ListCandidates(const QORUnicodeString& name, QORListValQORISpecObject_var& features) override {
    constexpr std::string_view Result = "_ResultOUT";
    std::string text = name.ToUtf8();
    for (const std::string& end : EndsOf(text)) features.Append(FindMembers(GetImpl(), end.c_str()));
    if (!text.ends_with(Result)) return;
    for (const std::string& end : EndsOf(text.substr(0, text.size() - Result.size())))
      for (const QORISpecObject_var& master : FindMembers(GetImpl(), end.c_str()))
        for (const QORISpecAttribute_var& output : master->ListAttributes())
          if (output->GetQuality() == sp_OUT && output->GetType() == tk_specobject)
            features.Append(output->GetSpecObject());
  }
};
QOR_REGISTER(QORMfJournalingNames, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfJournalingNames, QORIJournalingNames)
