// Sketches as scripts see them, and the sketches of a body or set.
#include "PartFacets/interfaces/ZALVOConstraints.h"
#include "PartFacets/interfaces/ZALVOSketches.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/ZALVOSketch.h"
#include "knowledge/outside/ZALVOSketchBasedShape.h"
#include "scripting/QORBaseObject.h"
#include "scripting/ZALVOGeometricElement.h"
#include "scripting/dispatch.h"

QOR_OPERATIONS(ZALVOSketch, &I::get_Constraints)
QOR_OPERATIONS(ZALVOSketchBasedShape)

class QORSktScriptObject : public qor::Answers<QORBaseObject, ZALVOSketch> {
  QOR_CLASS(QORSktScriptObject, QORBaseObject)

  HRESULT get_Constraints(ZALVOConstraints*& constraints) override {
    ZALVOConstraints_var own = GetImpl();
    if (own) own->AddRef();
    constraints = own;
    return own ? S_OK : E_FAIL;
  }
};
QOR_REGISTER(QORSktScriptObject, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktScriptObject, ZALVOSketch)

// What is drawn, and the axis system.
class QORSktElementScript : public qor::Answers<QORBaseObject, ZALVOGeometricElement> {
  QOR_CLASS(QORSktElementScript, QORBaseObject)
};
QOR_REGISTER(QORSktElementScript, DataExtension, "SketcherInterfaces", "Geometrical2DWireFrame")
QOR_ANSWERS(QORSktElementScript, ZALVOGeometricElement)

class QORSktSketches : public qor::Answers<QORBaseCollection, ZALVOSketches> {
  QOR_CLASS(QORSktSketches, QORBaseCollection)

  HRESULT get_Count(long& count) override {
    count = Sketches().Size();
    return S_OK;
  }

  HRESULT GetItem(BSTR name, QORBaseDispatch*& item) override;
  HRESULT get__NewEnum(IEnumVARIANT*& enumerator) override;

 private:
  QORListValQORBaseUnknown_var Sketches() const;
};
QOR_REGISTER(QORSktSketches, DataExtension, "SketcherInterfaces", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORSktSketches, ZALVOSketches)

QORListValQORBaseUnknown_var QORSktSketches::Sketches() const {
  QORListValQORISpecObject_var found = qor::DescendantsOf(GetImpl(), QORISketch::ClassName());
  QORListValQORBaseUnknown_var sketches;
  for (const QORISpecObject_var& sketch : found) sketches.Append(sketch);
  return sketches;
}

HRESULT QORSktSketches::GetItem(BSTR name, QORBaseDispatch*& item) {
  item = nullptr;
  for (const QORISpecObject_var sketch : Sketches()) {
    if (!(sketch->GetName() == TextOf(name))) continue;
    ZALVOSketch_var found = sketch;
    found->AddRef();
    item = static_cast<ZALVOSketch*>(found);
    return S_OK;
  }
  return E_FAIL;
}

HRESULT QORSktSketches::get__NewEnum(IEnumVARIANT*& enumerator) {
  std::vector<QORBaseUnknown*> sketches;
  QORListValQORBaseUnknown_var all = Sketches();
  for (const QORBaseUnknown_var& sketch : all) sketches.push_back(sketch);
  enumerator = new QOREnumDisp(sketches.data(), ZALVOSketch::ClassId(), all.Size(), 0);
  return S_OK;
}
