#include "PartVerbs/services/QORMcoCCPServices.h"

#include "PartVerbs/services/QORMcoCCPPrivateServices.h"
#include "commands/history/all_or_nothing.h"
#include "features/QORIReplace.h"
#include "system/errors.h"

static QORMcoPointing FindPointing(QORMcoCCPPrivateServices& services) {
  QORMcoPointing pointing;
  services.GetPointingElemForReplace(pointing.names, pointing.elements);
  return pointing;
}

int QORMcoCCPServices::NumberOfReplacePointingElements() {
  QORMcoCCPPrivateServices services(element, interfaceId);
  return FindPointing(services).names.Size();
}

HRESULT QORMcoCCPServices::CanBeReplacedBy(const QORBaseUnknown* candidate, int& ok) {
  QORMcoCCPPrivateServices services(element, interfaceId);
  QORMcoPointing pointing = FindPointing(services);
  QORUnicodeString unwanted;
  return services.CanBeReplaced(candidate, pointing.names, pointing.elements, 0, ok, unwanted);
}

HRESULT QORMcoCCPServices::CanBeReplacedBy(const QORBaseUnknown* candidate, int& ok, QORUnicodeString& message) {
  QORMcoCCPPrivateServices services(element, interfaceId);
  QORMcoPointing pointing = FindPointing(services);
  return services.CanBeReplaced(candidate, pointing.names, pointing.elements, 1, ok, message);
}

HRESULT QORMcoCCPServices::CanBeReplacedBy(const QORPathElement* picked, QORBaseUnknown_var& found) {
  QORMcoCCPPrivateServices services(element, interfaceId);
  QORMcoPointing pointing = FindPointing(services);
  QORUnicodeString unwanted;
  return services.CanBeReplaced(picked, pointing.names, pointing.elements, 0, found, unwanted);
}

HRESULT QORMcoCCPServices::CanBeReplacedBy(const QORPathElement* picked, QORBaseUnknown_var& found,
                                           QORUnicodeString& message) {
  QORMcoCCPPrivateServices services(element, interfaceId);
  QORMcoPointing pointing = FindPointing(services);
  return services.CanBeReplaced(picked, pointing.names, pointing.elements, 1, found, message);
}

HRESULT QORMcoCCPServices::ReplaceBy(const QORBaseUnknown* candidate) {
  int ok = 0;
  CanBeReplacedBy(candidate, ok);
  return ok ? Replace(candidate) : E_FAIL;
}

HRESULT QORMcoCCPServices::ReplaceBy(const QORPathElement* picked, QORBaseUnknown_var& found) {
  CanBeReplacedBy(picked, found);
  return found ? Replace(found) : E_FAIL;
}

// Who accepted the element may still fail to take it. Then those before go back to the old one: it could be deleted
// next, and nobody may be left without.
HRESULT QORMcoCCPServices::Replace(const QORBaseUnknown* candidate) {
  QORMcoCCPPrivateServices services(element, interfaceId);
  QORMcoPointing pointing = FindPointing(services);
  QORError* error = qor::AllOrNothing([&] {
    for (int i = 1; i <= pointing.names.Size(); ++i)
      if (QORIReplace_var user = pointing.elements[i])
        if (user->Replace(pointing.names[i], candidate->GetImpl(), element->GetImpl()) < 0)
          qor::Raise(new QORInputError("PartVerbs.InvalidSelection", "PartVerbs"));
  });
  QORMcoTraceLine(mcoCommandTrace, "<--- QORMcoCCPServices::Replace");
  if (error) qor::Raise(error);
  return S_OK;
}
