#pragma once
// Display children and fathers.
// The caller deletes the iterators.
#include "system/component.h"

class QORVisuIterator;

class QORIVisuHierarchy : public QORBaseUnknown {
  QOR_INTERFACE(QORIVisuHierarchy, QORBaseUnknown, "6db83a02-c6fd-11d2-bdb6-0004ac961c60", "MecModInterfaces")
  virtual HRESULT GetChildren(QORVisuIterator*& children) = 0;
  virtual HRESULT GetParent(QORVisuIterator*& fathers) = 0;
};
QOR_HANDLE(QORIVisuHierarchy)
