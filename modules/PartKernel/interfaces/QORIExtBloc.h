#pragma once
// Ordering, solve marks and movable ancestries of a bloc.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORICst)
QOR_DECLARE(QORIExtBloc)
QOR_DECLARE(QORISketch)
QOR_DECLARE(QORISpecObject)

class QORIExtBloc : public QORBaseUnknown {
  QOR_INTERFACE(QORIExtBloc, QORBaseUnknown, "8100907c-7ef6-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual void SetLoaded(int loaded) = 0;
  virtual int GetLoaded() = 0;
  virtual int GetSolved() = 0;
  virtual void SetSolved(int solved) = 0;

  virtual QORIExtBloc_var GetOrderedBloc() = 0;
  virtual int TestOrderCsts(QORListValQORBaseUnknown_var elements, QORRawCollint groupSizes) = 0;
  virtual QORICst_var GetSketchAxisCst(QORISpecObject_var sketch) = 0;
  virtual void AddSolveCst(const QORICst_var& constraint) = 0;
  virtual void ReleaseSolveCsts(QORICst_var constraint) = 0;  // empty: all
  virtual QORListValQORICst_var ListSolveCsts(int position) = 0;
  virtual void OrderCsts(const QORListValQORICst_var& constraints, QORListValQORICst_var& ordered,
                         QORRawCollint& levelSizes, QORListValQORBaseUnknown_var& blocs) = 0;

  virtual void StoreIsolatedSketch(QORISketch_var sketch, QORISpecObject_var support) = 0;
  virtual int IsIsolatedSketch(const QORISketch_var& sketch) = 0;
  virtual int IsInIsolatedSketches(const QORISpecObject_var& object) = 0;
  virtual int IsIsolatedElement(const QORBaseUnknown_var& object) = 0;
  virtual void StoreIsolatedElement(const QORBaseUnknown_var& object) = 0;

  virtual QORListValQORBaseUnknown_var ListSketchAncestries(QORBaseUnknown_var sketch, int keepSupport) = 0;
  virtual QORListValQORBaseUnknown_var ListMovableAncestries() = 0;
  virtual int StoreMovableAncestries(const QORBaseUnknown_var& element, int mode, int fixAsAncestry,
                                     int keepSupport) = 0;
  virtual QORListValQORBaseUnknown_var ListAncestriesToMove() = 0;
  virtual QORListValQORBaseUnknown_var ListMovedFeatures() = 0;  // always empty
  virtual void CleanMoveData() = 0;

  virtual void UpdateAfterAscend() = 0;
  virtual void SetFixAsAncestry(int fixed) = 0;
  virtual int IsFixedAsAncestry() = 0;
  virtual int HasNoExternalLinks(QORBaseUnknown_var& ancestry) = 0;
  virtual int ListPlaneAncestries(int plane, QORListValQORBaseUnknown_var& sketches) = 0;
  virtual int CleanPlaneAncestries(int plane) = 0;
};
QOR_HANDLE(QORIExtBloc)
