#pragma once
// A part's elements split into blocs.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORIBloc)

class QORIPartition : public QORBaseUnknown {
  QOR_INTERFACE(QORIPartition, QORBaseUnknown, "8b79209b-7c01-0000-0280-020bc5000000", "RidadudovaZavuzaz")
  virtual HRESULT GetPartition(QORBaseUnknown_var element, QORListValQORIBloc_var& blocs) = 0;
  virtual HRESULT GetPartitionOfElement(QORBaseUnknown_var element, QORIBloc_var& bloc) = 0;
  virtual HRESULT ResetPartition() = 0;
  virtual int IsAPartition(QORIBloc_var& sourceBloc, QORBaseUnknown_var& element) = 0;
  virtual QORListValQORBaseUnknown_var GetSubAncestry(QORIBloc_var& bloc) = 0;
  virtual void AddImport(QORBaseUnknown_var& source) = 0;
};
QOR_HANDLE(QORIPartition)
