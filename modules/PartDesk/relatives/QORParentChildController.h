#pragma once
// Builds the graph around an object: finds the relatives of each object, and keeps one entry for each object, so that
// it stands once in the graph however many ways lead there.
#include "PartDesk/interfaces/QORIParentChildrenController.h"
#include "PartDesk/relatives/QORParentChildNavig.h"
#include "PartFacets/interfaces/QORIParentChildrenList.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"

class QORParentChildController : public qor::Answers<qor::Object, QORIParentChildrenController> {
  QOR_CLASS(QORParentChildController, QORBaseUnknown)
  HRESULT SetRoot(QORBaseUnknown* object) override;
  HRESULT GetRoot(QORBaseUnknown_var& object) override;
  HRESULT SetListInterface(const GUID& id) override;
  HRESULT SetNodeInterface(const GUID& id) override;
  HRESULT SetDocumentCheck(int check) override;
  HRESULT SetContextPath(QORPathElement* path) override;
  HRESULT SetImportSources(int shown) override;

  using Navigs = std::vector<QORParentChildNavig*>;
  // Each is asked of an object once in the life of a graph.
  Navigs ComputeParents(QORParentChildNavig& navig);
  Navigs ComputeChildren(QORParentChildNavig& navig);

  // The model may have changed: when it gives other relatives than those shown, the graph begins anew.
  void Refresh();

  const GUID& GetListInterface() const { return listInterface; }

  // To an object of the graph, as seen from the selected one.
  QORPathElement_var BuildPath(QORParentChildNavig& navig) const;

 private:
  using Fill = void (QORIParentChildrenList::*)(QORListValQORBaseUnknown_var&);

  struct Answer {
    QORParentChildNavig* navig;
    Fill fill;
    QORListPtrQORBaseUnknown relatives;
  };

  void Reset();
  QORListPtrQORBaseUnknown Ask(QORParentChildNavig& navig, Fill fill);
  QORParentChildNavig* FindOrCreateNavig(const QORBaseUnknown_var& object, const QORBaseUnknown_var& context = {});
  void CollectRelatives(const QORBaseUnknown_var& object, Fill fill, QORListPtrQORBaseUnknown& found,
                        QORListValQORBaseUnknown_var& passed);
  void AddImportSource(const QORBaseUnknown_var& object, QORListPtrQORBaseUnknown& parents);

  GUID listInterface{}, nodeInterface{};
  QORBaseUnknown_var root;
  QORListValQORBaseUnknown_var navigs;  // all that were made for this graph
  std::vector<Answer> answers;          // of the model, until now
  bool isRootGone = false;
  int documentCheck = 0, importSources = 0;
  QORPathElement_var contextPath;
  QORDocument_var rootDocument;
};
