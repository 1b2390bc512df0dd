#pragma once
// Which dimensions are shown.
#include "system/component.h"

QOR_DECLARE(QORIDimCst)

class QORIDimFilter : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimFilter, QORBaseUnknown, "81df1993-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual void SetRoot(const QORBaseUnknown_var& root) = 0;
  virtual QORBaseUnknown_var GetRoot() = 0;
  virtual void Reserved(int first, int second) = 0;
  virtual bool Reserved1(int argument) = 0;
  virtual void SetFilterMode(int mode) = 0;
  virtual int GetFilterMode() = 0;
  virtual void SetStatusFilter(int status) = 0;
  virtual int GetStatusFilter() = 0;
  virtual bool IsShown(const QORIDimCst_var& dimension) = 0;
  virtual void Refresh() = 0;
};
QOR_HANDLE(QORIDimFilter)
