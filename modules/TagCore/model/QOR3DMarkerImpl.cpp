// The values of a text in space. Not derived from the modeler's extension, whose removal would hide that of markers.
#include "TagCore/interfaces/QORI3DMarkable.h"
#include "TagCore/interfaces/QORI3DMarker.h"
#include "TagCore/model/attributes.h"

class QOR3DMarkerImpl : public qor::Answers<qor::Object, QORI3DMarker> {
  QOR_CLASS(QOR3DMarkerImpl, QORBaseUnknown)
  using Keys = markers::Keys;

  int GetMarkerType() override {
    int type = Values().ReadInteger(Keys::GetKeyQOR3DMarkerMarkerType, Text);
    return type == 1 || type == 2 ? type : int(Text);
  }

  QORRawColldouble* GetPosition() override { return Values().ReadNumbers(Keys::GetKeyQOR3DMarkerMarkerPosition); }

  QORUnicodeString GetText() override { return Values().ReadText(Keys::GetKeyQOR3DMarkerMarkerText); }

  double GetBSphere() override { return Values().ReadDouble(Keys::GetKeyQOR3DMarkerMarkerBSphere, 1); }

  QORBaseUnknown* GetRoot() override { return markers::Give(Values().ReadLink(Keys::GetKeyQOR3DMarkerMarkerRoot)); }

  HRESULT SetMarkerType(int type) override { return Values().Write(Keys::GetKeyQOR3DMarkerMarkerType, type); }

  HRESULT SetPosition(const QORRawColldouble& position) override {
    return Values().Write(Keys::GetKeyQOR3DMarkerMarkerPosition, position);
  }

  HRESULT SetText(const QORUnicodeString& text) override {
    return Values().Write(Keys::GetKeyQOR3DMarkerMarkerText, text);
  }

  HRESULT SetBSphere(const double& size) override { return Values().Write(Keys::GetKeyQOR3DMarkerMarkerBSphere, size); }

  HRESULT SetRoot(QORILinkableObject_var root) override {
    return Values().WriteLink(Keys::GetKeyQOR3DMarkerMarkerRoot, root);
  }

 private:
  markers::Attributes Values() const { return markers::Attributes(GetImpl()); }
};
QOR_REGISTER(QOR3DMarkerImpl, DataExtension, "Marker", "QOR3DMarker")
QOR_ANSWERS(QOR3DMarkerImpl, QORI3DMarker)

class QORMarker3DExt : public qor::Answers<qor::Object, QORI3DMarkable> {
  QOR_CLASS(QORMarker3DExt, QORBaseUnknown)
};
QOR_REGISTER(QORMarker3DExt, CodeExtension, "Marker", "QORSpecObject", "QORElement")
QOR_ANSWERS(QORMarker3DExt, QORI3DMarkable)
