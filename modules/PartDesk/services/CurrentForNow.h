#pragma once
// A feature at which people are for a while only, such as a sketch until they leave it, or the shape at which they pick
// another edge. As long as this lives, it is the part's current feature, and shown. But that belongs to no step, to no
// file and to no other window: whoever looks at the part there, undoes or saves finds it as it is without that.
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/frame/QORFrmEditor.h"
#include "system/events.h"

class CurrentForNow : public QOREventSubscriber {
 public:
  CurrentForNow(const QORISpecObject_var& current, const QORISpecObject_var& shown);  // either may be empty
  ~CurrentForNow() override;

  const QORISpecObject_var& GetFormer() const { return savedCurrent; }  // what is current without this

  const QORISpecObject_var& GetFeature() const { return feature; }

  bool IsOver() const { return !part; }  // the feature was deleted, or undone

  bool IsHere() const;  // in the window where people are

  bool IsLeft() const;  // people have gone elsewhere in its window, or close that

 private:
  using Method = void (CurrentForNow::*)();

  void PutInFront();
  void PutCurrentBack();
  void PutBack();
  void StepAside();
  void Return();
  void Forget();

  const QORFrmEditor_var editor;
  const QORISpecObject_var feature, shown;
  QORIPrtPart_var part;
  QORISpecObject_var savedCurrent;  // what is current without this
  int aside = 0;                    // how many reasons there are for the part to be as it is without this
  bool wasInFront = false;          // before that: nobody had made another feature current
};
