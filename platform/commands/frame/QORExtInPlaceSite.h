#pragma once
// Base of extensions that let objects be edited in place: agrees to everything.
#include "commands/frame/QORInPlace3DSite.h"
#include "commands/frame/QORInPlaceSite.h"

class QORExtInPlaceSite : public qor::Answers<qor::Object, QORInPlaceSite> {
  QOR_CLASS(QORExtInPlaceSite, QORBaseUnknown)

  int CanInPlaceActivate() override { return 1; }

  int OnInPlaceActivate() override { return 1; }

  int OnUIActivate() override { return 1; }

  int OnInPlaceDeactivate() override { return 1; }

  int OnUIDeactivate() override { return 1; }
};

class QORExtInPlace3DSite : public qor::Answers<qor::Object, QORInPlace3DSite> {
  QOR_CLASS(QORExtInPlace3DSite, QORBaseUnknown)
  HRESULT GetTransformation(QORMathTransformation& position) override;  // identity
};
