#pragma once
// Accepts or refuses objects: by themselves, and by the interfaces that they answer.
#include "features/paths/QORPathElement.h"
#include "system/lists.h"

class QORMuiInterfaceFilter {
 public:
  void AddExcludedObject(const QORBaseUnknown_var& object) { excluded.Append(object); }

  void AddRejectedInterface(const GUID& id) { rejected.push_back(id); }

  void AddWantedInterface(const GUID& id) { wanted.push_back(id); }  // once there is one, an object must answer one

  int IsAccepted(const QORBaseUnknown_var& object) const;
  void FilterList(QORListValQORBaseUnknown_var& objects) const;     // keeps those accepted
  QORBaseUnknown_var FindInPath(const QORPathElement& path) const;  // nearest the leaf; empty without one

 private:
  QORListValQORBaseUnknown_var excluded;
  std::vector<GUID> rejected, wanted;
};
