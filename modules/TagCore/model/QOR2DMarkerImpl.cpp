// The values of a marker over a view. Not derived from the modeler's extension, whose removal would hide that of
// markers.
#include "TagCore/interfaces/QORI2DMarker.h"
#include "TagCore/model/attributes.h"
#include "scene/QORICamera.h"

class QOR2DMarkerImpl : public qor::Answers<qor::Object, QORI2DMarker> {
  QOR_CLASS(QOR2DMarkerImpl, QORBaseUnknown)
  using Keys = markers::Keys;

  QORICamera* GetCamera() override {
    return markers::Give<QORICamera>(Values().ReadFeature(Keys::GetKeyQOR2DMarkerMarkerFather));
  }

  QOR2DMarkerType GetMarkerType() override {
    int type = Values().ReadInteger(Keys::GetKeyQOR2DMarkerMarkerType, QOR2DMarkerText);
    return type < QOR2DMarkerLine || type > QOR2DMarkerText ? QOR2DMarkerText : QOR2DMarkerType(type);
  }

  QORRawColldouble* GetPositions() override { return Values().ReadNumbers(Keys::GetKeyQOR2DMarkerMarkerPosition); }

  int GetNbPoints() override { return Values().ReadInteger(Keys::GetKeyQOR2DMarkerMarkerPoint, 1); }

  QORUnicodeString GetText() override { return Values().ReadText(Keys::GetKeyQOR2DMarkerMarkerText); }

  QORUnicodeString GetCameraName() override { return Values().ReadText(Keys::GetKeyQOR2DMarkerMarkerCamera); }

  QORBaseUnknown* GetRoot() override { return markers::Give(Values().ReadLink(Keys::GetKeyQOR2DMarkerMarkerRoot)); }

  HRESULT SetCamera(QORBaseUnknown* camera) override {
    return Values().WriteFeature(Keys::GetKeyQOR2DMarkerMarkerFather, camera);
  }

  HRESULT SetMarkerType(int type) override { return Values().Write(Keys::GetKeyQOR2DMarkerMarkerType, type); }

  HRESULT SetPositions(const QORRawColldouble& positions) override {
    return Values().Write(Keys::GetKeyQOR2DMarkerMarkerPosition, positions);
  }

  HRESULT SetNbPoints(const int& count) override { return Values().Write(Keys::GetKeyQOR2DMarkerMarkerPoint, count); }

  HRESULT SetText(const QORUnicodeString& text) override {
    return Values().Write(Keys::GetKeyQOR2DMarkerMarkerText, text);
  }

  HRESULT SetCameraName(const QORUnicodeString& name) override {
    return Values().Write(Keys::GetKeyQOR2DMarkerMarkerCamera, name);
  }

  HRESULT SetRoot(QORILinkableObject_var root) override {
    return Values().WriteLink(Keys::GetKeyQOR2DMarkerMarkerRoot, root);
  }

 private:
  markers::Attributes Values() const { return markers::Attributes(GetImpl()); }
};
QOR_REGISTER(QOR2DMarkerImpl, DataExtension, "Marker", "QOR2DMarker")
QOR_ANSWERS(QOR2DMarkerImpl, QORI2DMarker)
