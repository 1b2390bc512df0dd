#pragma once
// Look of a feature in the parents/children graph.
#include "system/component.h"

class QORUnicodeString;

class QORIVisuGraph : public QORBaseUnknown {
  QOR_INTERFACE(QORIVisuGraph, QORBaseUnknown, "889bc8dd-e499-0000-0280-020c94000000", "MechanicalCommands")
  virtual HRESULT GetIconName(QORUnicodeString& iconName) = 0;
  virtual HRESULT GetMaskName(QORUnicodeString& maskName) = 0;
  virtual HRESULT IsUpToDate(int& flag) = 0;
  virtual HRESULT IsCurrentFeature(int& flag) = 0;  // may answer 1: test the sign, not S_OK
  virtual HRESULT GetGraphProperty(const QORUnicodeString& property, QORUnicodeString& value) = 0;
  virtual HRESULT SetGraphProperty(const QORUnicodeString& property, const QORUnicodeString& value) = 0;
};
QOR_HANDLE(QORIVisuGraph)
