#pragma once
// Points objects out to the user: in a set of the current editor, or by their nodes in the specification tree. It
// remembers what it lit, and puts that out again at the latest when it goes.
#include "commands/selection/QORISO.h"
#include "features/paths/QORPathElement.h"
#include "tree/QORINavigContainer.h"
#include "tree/QORNavigController.h"

class QORMMUIForHL {
 public:
  enum SOType { CurrentSelection, Highlighted, Interactive, FurtiveInteractive, TreeNodes };

  explicit QORMMUIForHL(SOType type = Highlighted) { SetType(type); }

  ~QORMMUIForHL() { Unlight(); }

  QORMMUIForHL(const QORMMUIForHL&) = delete;

  void SetType(SOType given);
  HRESULT Highlight(const QORListValQORBaseUnknown_var& objects, QORPathElement* context);
  HRESULT Highlight(QORPathElement* path);
  HRESULT Highlight(const QORBaseUnknown_var& object);  // among the interactive objects
  HRESULT Unlight();

 private:
  HRESULT HighlightNodes(const QORListValQORBaseUnknown_var& objects);
  void Add(QORPathElement* path);

  QORListValQORBaseUnknown_var paths, nodes, envelopes;
  SOType type = Highlighted;
};

// Shows what made the element of a body fail, while this object lives or until it hides it.
class QORMuiDisplayer {
 public:
  enum DisplayMode { Body };

  explicit QORMuiDisplayer(DisplayMode) : highlighter(QORMMUIForHL::Interactive) {}

  HRESULT Show(const QORBaseUnknown_var& object);

  HRESULT Hide() { return highlighter.Unlight(); }

 private:
  QORMMUIForHL highlighter;
};
