#pragma once
// Finds what a set of selected objects holds: in each path of the set, the object nearest the leaf that answers an
// interface. The static operations search the current selection of the current editor; without one they find nothing.
#include "features/paths/QORPathElement.h"
#include "system/lists.h"

class QORCSO;

class QORMMUICSOAnalyse {
 public:
  explicit QORMMUICSOAnalyse(QORCSO* set) : set(set) {}  // borrowed, may be null

  int Search(QORListValQORBaseUnknown_var& found, const GUID& interfaceId) const;  // appends those of all paths
  QORBaseUnknown_var Search(const GUID& interfaceId) const;                        // in the first element only
  // A new path from the top to the first object found, for the caller; null and E_FAIL without one.
  HRESULT Search(QORPathElement*& path, const GUID& interfaceId) const;
  void Dump() const;

  static int CSOSearch(QORListValQORBaseUnknown_var& found, const GUID& interfaceId);
  static QORBaseUnknown_var CSOSearch(const GUID& interfaceId);
  static HRESULT CSOSearch(QORPathElement*& path, const GUID& interfaceId);
  static void CSODump();

 private:
  QORListValQORPathElement_var Paths() const;
  QORCSO* set;
};
