#pragma once
// A camera as a record of a view.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "scene/QORI3DCamera.h"
#include "scene/QORIReframeCamera.h"

class QORFrm3DCamera : public qor::Answers<qor::Object, QORI3DCamera, QORIReframeCamera> {
  QOR_CLASS(QORFrm3DCamera, QORBaseUnknown)
  QORFrm3DCamera() = default;

  QORFrm3DCamera(const QORUnicodeString& name, const QORMathPoint& target, const QORMathDirection& sight,
                 const QORMathDirection& up)
      : name(name), target(target), sight(sight), up(up) {}

  QORUnicodeString GetCameraName() override { return name; }

  void SetCameraName(const QORUnicodeString& given) override { name = given; }

  int GetCameraType() override { return type; }

  void SetCameraType(int given) override { type = given; }

  void ApplyTo(QORViewer* viewer) override;
  void TakeFrom(QORViewer* viewer) override;

  QORMathPoint GetOrigin() override { return origin; }

  QORMathDirection GetSightDirection() override { return sight; }

  QORMathDirection GetUpDirection() override { return up; }

  QORMathPoint GetTarget() override { return target; }

  void SetOrigin(const QORMathPoint& given) override { origin = given; }

  void SetSightDirection(const QORMathDirection& given) override { sight = given; }

  void SetUpDirection(const QORMathDirection& given) override { up = given; }

  void SetTarget(const QORMathPoint& given) override { target = given; }

  double GetZoom() override { return zoom; }

  void SetZoom(double given) override { zoom = given; }

  double GetViewAngle() override { return angle; }

  void SetViewAngle(double given) override { angle = given; }

  void ReframeCamera(int on) override { reframing = on; }

 private:
  QORUnicodeString name;
  int type = Perspective, reframing = 0;
  QORMathPoint origin{0, 0, 500}, target;
  QORMathDirection sight{0, 0, -1}, up{0, 1, 0};
  double zoom = 1, angle = 0.5236;
};
