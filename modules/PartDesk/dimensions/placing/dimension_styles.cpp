// How far off its elements a dimension stands, kept below it in the part. Gaps and overruns are not kept: they are
// those of the settings.
#include "PartDesk/dimensions/placing/QORDimLineStyle.h"
#include "PartDesk/interfaces/QORIMMUIRestore.h"
#include "PartFacets/interfaces/QORIDimCst.h"
#include "PartFacets/interfaces/QORIDimDimensionStyle.h"
#include "PartFacets/interfaces/QORIDimTextStyle.h"
#include "PartFacets/interfaces/QORIDimWDimension.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "features/notices/notices.h"

QOR_REGISTER(QORDimStyle, DataExtension, "RidadudovaZavuzazUI", "style3d")
QOR_ANSWERS(QORDimStyle, QORIDimStyle)

class QORDimDimensionStyleBase : public qor::Answers<QORDimStyle, QORIDimDimensionStyle, QORIDimWDimension> {
 public:
  QORIDimLineStyle_var GetLineStyle() override { return nullptr; }

  QORIDimLineStyle_var GetSecondLineStyle() override { return nullptr; }

  QORIDimLineStyle_var GetThirdLineStyle() override { return nullptr; }

  QORIDimTextStyle_var GetTextStyle() override { return GetImpl(); }

  QORIDimTextStyle_var GetSecondTextStyle() override { return nullptr; }

  QORIDimCst_var GetDimCst() override { return QORISpecObject_var(GetImpl())->GetFather(); }

  double GetVerticalOffset() override { return 0; }

  void AttachTo(const QORISpecObject_var& feature) override { QORIDescendants_var(feature)->AppendChild(GetImpl()); }

  void SetVerticalOffset(double) override {}

  void SetTextOffsets(double, double) override {}

  void ReservedStyleOperation() override {}
};

class QORDimDimensionStyle2 : public qor::Answers<QORDimDimensionStyleBase, QORIDimTextStyle, QORIMMUIRestore> {
  QOR_CLASS(QORDimDimensionStyle2, QORDimStyle)
  using Keys = QORKeySetMechMod;

  // After an undo the dimension stands elsewhere.
  int Restore() override {
    QORIModelEvents_var events = GetDimCst();
    if (!events) return 0;
    QORModify change(QORBaseUnknown_var(events)->GetImpl(), QORModify::ClassId());
    return events->Dispatch(change);
  }

  double GetVerticalOffset() override { return Read(Keys::GetKeydimension3dvertical_offset); }

  void SetVerticalOffset(double offset) override { Write(Keys::GetKeydimension3dvertical_offset, offset); }

  void SetTextOffsets(double center, double verticalCallout) override {
    Write(Keys::GetKeydimension3dvertical_callout_offset, verticalCallout);
    Write(Keys::GetKeydimension3dcenter_offset, center);
  }

  void GetTextOffsets(double& center, double& verticalCallout) override {
    center = Read(Keys::GetKeydimension3dcenter_offset);
    verticalCallout = Read(Keys::GetKeydimension3dvertical_callout_offset);
  }

 private:
  using FindKey = QORISpecAttrKey* (*)(QORISpecAttrAccess*);

  double Read(FindKey key) const {
    QORISpecAttrAccess_var attributes = GetImpl();
    return attributes->GetDouble(key(attributes));
  }

  void Write(FindKey key, double value) {
    QORISpecAttrAccess_var attributes = GetImpl();
    attributes->SetDouble(key(attributes), value);
  }
};
QOR_REGISTER(QORDimDimensionStyle2, CodeExtension, "RidadudovaZavuzazUI", "dimension3d")
QOR_ANSWERS(QORDimDimensionStyle2, QORIDimDimensionStyle)
QOR_ANSWERS(QORDimDimensionStyle2, QORIDimWDimension)
QOR_ANSWERS(QORDimDimensionStyle2, QORIDimTextStyle)
QOR_ANSWERS(QORDimDimensionStyle2, QORIMMUIRestore)

class QORIconicDimensionStyle : public QORDimDimensionStyleBase {
  QOR_CLASS(QORIconicDimensionStyle, QORDimStyle)
};
QOR_REGISTER(QORIconicDimensionStyle, CodeExtension, "RidadudovaZavuzazUI", "iconicDimension3d")
QOR_ANSWERS(QORIconicDimensionStyle, QORIDimDimensionStyle)
QOR_ANSWERS(QORIconicDimensionStyle, QORIDimWDimension)

QOR_REGISTER(QORDimLineStyle, CodeExtension, "RidadudovaZavuzazUI", "lineStyle3d")
QOR_ANSWERS(QORDimLineStyle, QORIDimLineStyle)

double QORDimLineStyle::GetOverrun() { return QORVisuCstSettings::GetVisuCstSettings()->GetOverRun(); }

double QORDimLineStyle::GetGap() { return QORVisuCstSettings::GetVisuCstSettings()->GetGap(); }
