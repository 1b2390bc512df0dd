#pragma once
// Base of commands on the features of a part that run as a graph of states. It knows the feature that the command works
// on, and reaches the selections, paths and active objects of the current editor; without an editor it does nothing.
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/dialogs/QORStateCommand.h"
#include "features/QORISpecObject.h"

class QORCSO;
class QORFrmEditor;
class QORHSO;
class QORISO;
class QORPSO;

class QORMMUIStateCommand : public QORStateCommand {
 public:
  QORMMUIStateCommand(const QORString& name, unsigned long long behavior, QORCommandMode mode);

  virtual QORISpecObject_var GiveMyFeature() { return feature; }

  static QORFrmEditor* GetEditor();
  // Null without an editor.
  QORCSO* GetCSO() const;
  QORHSO* GetHSO() const;
  QORPSO* GetPSO() const;
  QORISO* GetISO() const;
  void EmptySO();  // the interactive objects stay

  // Add the path of the object and answer it, with a reference for the caller.
  QORPathElement* AddInCSO(QORBaseUnknown* object);
  QORPathElement* AddInHSO(QORBaseUnknown* object);
  QORPathElement* AddInPSO(QORBaseUnknown* object);
  QORBaseUnknown* AddInISO(QORBaseUnknown* object);  // the object itself
  QORPathElement* GivePathElementFrom(QORBaseUnknown* object);

  QORIPrtPart_var GetPart() const;  // that the user works in
  QORISpecObject_var GetCurrentFeature() const;
  void SetCurrentFeature(QORISpecObject* current);
  void SetActiveObject(QORBaseUnknown* object);  // an object or a path

  void Update3DVisu() {}

  void UpdateIcons();  // headers follow the part

 protected:
  QORISpecObject_var feature;  // set by derived commands

 private:
  QORPathElement* MakePath(QORBaseUnknown* object);
};
