// Stands for the application next door that makes explicit elements: the reference planes of parts.
#include "NumKit/QORMathPlane.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "features/startups.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORIHSXFactory.h"

class TestElements : public qor::Answers<qor::Object, QORIHSXFactory> {
  QOR_CLASS(TestElements, QORBaseUnknown)

  QORISpecObject_var CreatePlane(const QORMathPlane& plane, const QORUnicodeString& name) override {
    QORISpecObject_var made =
        qor::Take(FindStartUp("QORISpecObject", "", "Plane", GetImpl())->Instanciate(name, GetImpl(), 0));
    QORGeoFactory_var factory = QORIPrtContainer_var(GetImpl())->GetGeometryContainer();
    QORListValQORBaseUnknown_var geometry{factory->createPlane(plane)};
    QORIMfScopeAccess_var(made)->CreateScopeAndNodes(&geometry);
    made->SetUpToDate(1);
    return made;
  }

  QORISpecObject_var CreatePoint(const QORMathPoint&, const QORUnicodeString&) override { return nullptr; }

  QORISpecObject_var CreateLine(const QORMathPoint&, const QORMathPoint&, const QORUnicodeString&) override {
    return nullptr;
  }

  QORISpecObject_var CreateElement(int) override { return nullptr; }

  QORISpecObject_var CreatePointFrom(const QORBaseUnknown_var&) override { return nullptr; }

  QORISpecObject_var CreateLineFrom(const QORBaseUnknown_var&) override { return nullptr; }

  QORISpecObject_var CreatePlaneFrom(const QORBaseUnknown_var&) override { return nullptr; }

  QORISpecObject_var CreateElementFrom(int, const QORBaseUnknown_var&) override { return nullptr; }
};
QOR_REGISTER(TestElements, DataExtension, "Test", "QORPrtCont")
QOR_ANSWERS(TestElements, QORIHSXFactory)
