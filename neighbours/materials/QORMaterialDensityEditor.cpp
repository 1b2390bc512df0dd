// The property page "Density" of a material.
#include <limits>

#include "features/paths/QORPathElement.h"
#include "knowledge/QORParmDictionary.h"
#include "neighbours/materials/density.h"
#include "panels/QORCkeUnitFrame.h"
#include "panels/QORDlgLabel.h"
#include "panels/QOREditor.h"
#include "panels/QOREditorFactory.h"
#include "system/catalogs.h"

static constexpr char DensityTexts[] = "QORMaterialDensityEditor";

static QORIMaterialFeature_var MaterialAtLeaf(const QORBaseUnknown_var& element) {
  auto* path = dynamic_cast<QORPathElement*>(element->GetImpl());
  return path ? QORBaseUnknown_var(path->GetLeafElement()) : element;
}

class QORMaterialDensityEditor : public QOREditor {
  QOR_CLASS(QORMaterialDensityEditor, QOREditor)

  void ExtractFromSelection(QORListValQORBaseUnknown_var& extracted,
                            const QORListValQORBaseUnknown_var& selection) override {
    for (const QORBaseUnknown_var& element : selection)
      if (MaterialAtLeaf(element)) extracted.Append(element);
  }

  void BuildEditor(QORDialog* page) override {
    auto* frame = new QORDlgFrame(page, "Physical");
    frame->AddResourcePath(DensityTexts, "");
    (new QORDlgLabel(frame, "DensityLabel"))->SetCell({0, 0, 1, 1, QORDlgCell::Left | QORDlgCell::Top});
    density = new QORCkeUnitFrame(frame, "DensityEditor", QORParmDictionary::FindMagnitude("DENSITY"));
    density->GetEditor()->SetRange(0, std::numeric_limits<double>::max());
    density->SetCell({0, 1, 1, 1, QORDlgCell::Left | QORDlgCell::Top});
  }

  void SetPropertyValue(const QORListValQORBaseUnknown_var& extracted, int) override {
    shown = neighbours::DensityOf(MaterialAtLeaf(extracted[1]));
    density->SetValue(shown);
  }

  // Only what the user changed is written, for all that was selected.
  void CommitModification(const QORListValQORBaseUnknown_var& extracted) override {
    double now = density->GetValue();
    if (now == shown) return;
    for (const QORBaseUnknown_var& element : extracted) neighbours::SetDensity(MaterialAtLeaf(element), now);
    shown = now;
  }

  QORUnicodeString GetEditorTitle() override { return QORMsgCatalog::BuildMessage(DensityTexts, "PageTitle"); }

 private:
  QORCkeUnitFrame* density = nullptr;
  double shown = 0;
};
QOR_REGISTER(QORMaterialDensityEditor, Implementation, "Material")
QOR_ANSWERS(QORMaterialDensityEditor, QORIEditProperties)

class QORIMaterialDensityEditorFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIMaterialDensityEditorFactory, QORIGenericFactory, "71098911-c926-4bf9-a838-faa9e87b2f08",
                "Material")
};

class QORMaterialDensityEditorFactory : public qor::Answers<QOREditorFactory, QORIMaterialDensityEditorFactory> {
  QOR_CLASS(QORMaterialDensityEditorFactory, QOREditorFactory)

  QORMaterialDensityEditorFactory() : Answers("QORMaterialDensityEditor") {}
};
QOR_REGISTER(QORMaterialDensityEditorFactory, DataExtension, "Material", "QOREditorManager")
QOR_ANSWERS(QORMaterialDensityEditorFactory, QORIMaterialDensityEditorFactory)
