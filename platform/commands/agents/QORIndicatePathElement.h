#pragma once
// Takes a point shown with the mouse, on a plane or on the plane of the view.
#include "NumKit/QORMathPoint.h"
#include "commands/agents/QORPathElementAgent.h"

class QORMathPlane;

class QORIndicatePathElement : public QORPathElementAgent {
  QOR_CLASS(QORIndicatePathElement, QORPathElementAgent)
  explicit QORIndicatePathElement(const QORString& name = "", unsigned long long behavior = 0);
  ~QORIndicatePathElement() override;

  void SetMathPlane(const QORMathPlane&);
  void GetCoordinates(double (&coordinates)[3]) const;
  QORMathPoint GetMathPoint() const;
  int DecodeNotification(QORCommand* from, QORNotification*) override;

 private:
  std::unique_ptr<QORMathPlane> plane;
};
