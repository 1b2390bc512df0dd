// The elements of a geometrical set: where its construction starts and what it ends in.
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "features/QORIDescendants.h"
#include "features/QORIStructureAnalyse.h"

class QORMfHSXToolManage : public qor::Answers<qor::Object, QORIHSXTool> {
  QOR_CLASS(QORMfHSXToolManage, QORBaseUnknown)

  int ListRootElements(QORListValQORISpecObject_var& elements) override {
    return ListWithout(&QORIStructureAnalyse::AnalyseDirectParents, elements);
  }

  int ListLeafElements(QORListValQORISpecObject_var& elements) override {
    return ListWithout(&QORIStructureAnalyse::AnalyseDirectChildren, elements);
  }

 private:
  using Analysis = void (QORIStructureAnalyse::*)(const char*, QORListValQORBaseUnknown_var&);

  int ListWithout(Analysis relatives, QORListValQORISpecObject_var& elements) {
    for (const QORISpecObject_var& child : qor::ChildrenOf(GetImpl(), QORI3DGeometricalElement::ClassName())) {
      QORListValQORBaseUnknown_var found;
      if (QORIStructureAnalyse_var structure = child) (structure->*relatives)(QORISpecObject::ClassName(), found);
      if (!found.Size()) elements.Append(child);
    }
    return 0;
  }
};
QOR_REGISTER(QORMfHSXToolManage, DataExtension, "RidadudovaZavuzaz", "HSXTool")
QOR_ANSWERS(QORMfHSXToolManage, QORIHSXTool)
