// Lets people replace an element of a constraint by another one.
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartVerbs/interfaces/QORIReplacable.h"
#include "features/QORIReplace.h"
#include "features/QORISpecObject.h"
#include "system/errors.h"

class QORMfCstReplace : public qor::Answers<qor::Object, QORIReplacable, QORIReplace> {
  QOR_CLASS(QORMfCstReplace, QORBaseUnknown)

  HRESULT AllowReplace(const QORUnicodeString& attribute, const QORBaseUnknown_var&, int& allowed) override {
    TracedCall call("AllowReplace", attribute);
    allowed = attribute == "elts";
    return allowed ? S_OK : E_FAIL;
  }

  HRESULT IsElementValidForReplace(const QORUnicodeString& attribute, const QORBaseUnknown_var& newElement,
                                   QORUnicodeString&, int& valid, const QORBaseUnknown_var& oldElement) override {
    TracedCall call("IsElementValidForReplace", attribute);
    valid = PositionOf(oldElement) && QORISpecObject_var(newElement);
    return valid ? S_OK : E_FAIL;
  }

  HRESULT Replace(const QORUnicodeString& attribute, const QORBaseUnknown_var& newElement,
                  const QORBaseUnknown_var& oldElement) override {
    TracedCall call("Replace", newElement, oldElement);
    if (attribute != "elts") return E_FAIL;
    QORError* error = qor::Guard([&] { QORICst_var(GetImpl())->SetElement(PositionOf(oldElement), newElement); });
    if (!error) return S_OK;
    QORMfStatic::TraceCst("Replace ERROR 1", 0);
    Flush(error);
    return E_FAIL;
  }

 private:
  int PositionOf(const QORBaseUnknown_var& element) const {
    return element ? QORICst_var(GetImpl())->GetElements().Locate(element) : 0;
  }
};
QOR_REGISTER(QORMfCstReplace, DataExtension, "RidadudovaZavuzaz", "ConstraintPRT")
QOR_ANSWERS(QORMfCstReplace, QORIReplacable)
QOR_ANSWERS(QORMfCstReplace, QORIReplace)
