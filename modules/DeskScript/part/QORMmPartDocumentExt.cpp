// The document of a part in scripts.

#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/interfaces/ZALVOPartDocument.h"
#include "PartScript/answers.h"
#include "PartScript/trace.h"
#include "commands/frame/QORIADocumentImpl.h"
#include "features/QORIDocRoots.h"
#include "features/QORILinkableObject.h"
#include "products/QORIProduct.h"
#include "products/ZALVOProduct.h"

class QORMmPartDocumentExt : public qor::Answers<QORIADocumentImpl, ZALVOPartDocument> {
  QOR_CLASS(QORMmPartDocumentExt, QORIADocumentImpl)

  HRESULT GetItem(BSTR, QORBaseDispatch*& item) override {  // whatever the name, its product
    scripts::Trace("QORMmPartDocumentExt::GetItem");
    QORBaseUnknown_var root = FindRoot();
    return root ? scripts::HandOut<ZALVOProduct>(root, item) : E_FAIL;
  }

  HRESULT get_Part(ZALVOPart*& part) override {
    scripts::Trace("QORMmPartDocumentExt::get_Part");
    QORIProduct_var root = FindRoot();
    QORILinkableObject_var content = root ? root->ContentOf(0) : nullptr;
    return content ? scripts::HandOut<ZALVOPart>(content, part) : E_FAIL;
  }

 private:
  QORBaseUnknown_var FindRoot() const { return qor::RootsOf(GetImpl()).First(); }

  scripts::TracedLife life{ClassName()};
};
QOR_REGISTER(QORMmPartDocumentExt, DataExtension, "RidadudovaZavuzaz", "QORPart")
QOR_ANSWERS(QORMmPartDocumentExt, ZALVOPartDocument)
