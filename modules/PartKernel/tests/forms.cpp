#include "PartKernel/tests/forms.h"

#include "NumKit/QORMathAxis.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIMfProcReport.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/shapes/QORMfContextualFeatureExt.h"
#include "PartKernel/shapes/QORMfFormFeatureExt.h"
#include "PartKernel/shapes/result_solid.h"
#include "features/QORICatalogManager.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPrimitives.h"

static const qor::CatalogBuilder forms("TestForms.feat", [](const QORIContainer_var& catalog) {
  QORIContainer_var mechMod = QORICatalogManager_var(catalog)->OpenCatalog("MechMod.feat", "QORIContainer");
  auto above = FindStartUp("QORISpecObject", "MechanicalFormFeature", "", mechMod);
  auto form = CreateStartUp("TestForm", "TestForm", "QORISpecObject", catalog, "MechanicalFormFeature", above);
  form->AddAttribute("Form", tk_list, tk_double, sp_IN);
  form->AddAttribute("Polarity", tk_string, sp_IN);
  // Kinds of shapes that the modeler knows by name.
  for (const char* type : {"Prism", "Revol", "Shell", "Fillet", "Chamfer", "Mirror", "Split", "Draft"})
    CreateStartUp(type, type, "QORISpecObject", catalog, "TestForm", form);
  CreateStartUp("TestDress", "TestDress", "QORISpecObject", catalog, "MechanicalContextualFeature",
                FindStartUp("QORISpecObject", "MechanicalContextualFeature", "", mechMod));
});

// Changes what is there, and leaves all other answers as they come.
class TestDressExt : public QORMfContextualFeatureExt {
  QOR_CLASS(TestDressExt, QORMfContextualFeatureExt)

  int Build() override { return 0; }
};
QOR_REGISTER(TestDressExt, DataExtension, "Test", "TestDress")

class TestFormExt : public QORMfFormFeatureExt {
  QOR_CLASS(TestFormExt, QORMfFormFeatureExt)

  QORUnicodeString GetPolarity() const override { return GetAttribute("Polarity")->GetString(); }

  int Build() override;

 private:
  QORBody_var MakeForm(const QORGeoFactory_var& factory, QORZRKJournalList* journal) const;
  QORBody_var Change(const QORGeoFactory_var& factory, const QORBody_var& before, const QORBody_var& form,
                     QORZRKJournalList* journal) const;
};
QOR_REGISTER(TestFormExt, DataExtension, "Test", "TestForm")

// What goes wrong is stored on the feature and ends the update.
template <class Store, class Work>
static void Try(const char* failure, Store&& store, Work&& work) {
  QORError* cause = qor::Guard(work);
  if (!cause) return;
  Flush(cause);
  auto* error = new QORMfErrUpdate;
  error->SetDiagnostic(1, failure);
  store(error);
  qor::Raise(error);
}

// The form is named for the feature itself, what becomes of the body for the result. Without a body the form is both. A
// chamfer has no form.
int TestFormExt::Build() {
  enum { Combined = 0, OfResult = 1, FormAlone = 3 };

  UnsetUpdateError();
  UnsetFormUpdateError();
  BeginBuild(GetImpl());
  QORIMfProcReport_var report = GetImpl();
  QORIShapeInOutAccess_var plugs = GetImpl();
  QORGeoFactory_var factory = QORIPrtContainer_var(GetFeatContainer())->GetGeometryContainer();
  QORBaseUnknown_var result;
  QORBody_var before, form;
  plugs->GetResultOUTFeature(result);
  plugs->GetBodyIN(before);
  ClearResult(result);

  bool isChamfer = GetAttribute("Form")->Size() == 2;
  if (!isChamfer)
    Try(
        "no form", [this](QORMfErrUpdate* error) { SetFormUpdateError(error); },
        [&] {
          report->CreateProcReport({}, {}, FormAlone, nullptr);
          form = MakeForm(factory, report->GetCurrentJournalList());
          report->StoreProcReport(form, 1, FormAlone);
        });
  if (!before) return 0;
  Try(
      "nothing left", [this](QORMfErrUpdate* error) { SetUpdateError(error); },
      [&] {
        if (isChamfer)
          report->CreateProcReport();
        else
          report->CreateProcReport({GetImpl()}, {MfKeyNone}, Combined, nullptr);
        report->StoreProcReport(Change(factory, before, form, report->GetCurrentJournalList()), 1, OfResult);
      });
  return 0;
}

QORBody_var TestFormExt::MakeForm(const QORGeoFactory_var& factory, QORZRKJournalList* journal) const {
  QORISpecAttribute_var form = GetAttribute("Form");
  auto at = [&](int i) { return form->GetDouble(i); };
  QORMathPoint foot(at(1), at(2), at(3));
  QORMathAxis upright(foot, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
  if (form->Size() == 4) return qor::CreateSphere(factory, upright, at(4), journal);
  if (form->Size() == 6) return qor::CreateBox(factory, foot, {at(4), at(5), at(6)}, journal);
  return qor::CreateCylinder(factory, upright, at(4), at(5), journal);
}

QORBody_var TestFormExt::Change(const QORGeoFactory_var& factory, const QORBody_var& before, const QORBody_var& form,
                                QORZRKJournalList* journal) const {
  if (form)
    return qor::CombineBodies(factory, GetPolarity() == PrtAdd ? qor::Combination::Add : qor::Combination::Remove,
                              before, form, journal);
  QORISpecAttribute_var chamfer = GetAttribute("Form");
  QORCellTable edges = before->cells(1);
  auto dress = IsSubTypeOf("Fillet") ? qor::FilletEdges : qor::ChamferEdges;
  return dress(factory, before, {edges.begin()[int(chamfer->GetDouble(1)) - 1]}, chamfer->GetDouble(2), journal, {});
}

// --- Models ---

BodyModel::BodyModel() : part(Make("MechanicalPart", "Part")), body(Make("MechanicalTool", "Body")) {
  Append(part, body);
  QORIPrtManagement_var management = part;
  management->SetMainTool(body);
  management->SetCurrentFeature(body);
}

QORISpecObject_var BodyModel::Make(const char* name, const std::vector<double>& form, const char* polarity,
                                   const QORISpecObject_var& destination) {
  auto shape = Make("TestForm", name);
  SetForm(shape, form);
  shape->GetAttribute("Polarity")->SetString(polarity);
  QORIPrtProceduralView_var(shape)->InsertInProceduralView(destination);
  return shape;
}

void SetForm(const QORISpecObject_var& shape, const std::vector<double>& form) {
  for (int i = 0; i < int(form.size()); ++i) shape->GetAttribute("Form")->SetDouble(form[i], i + 1);
}

double VolumeOf(const QORISpecObject_var& feature) {
  QORIGeometricalElement_var element = feature;
  QORBody_var body = element ? element->GetBodyResult() : nullptr;
  return body ? QORMassProperties3D(body).volume() : 0;
}
