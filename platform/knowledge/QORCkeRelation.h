#pragma once
// What formulas and design tables share: the extension of features below the type "Relation".
#include "features/records/QORSpecObjectExt.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/literals.h"

class QORCkeRelation : public qor::Answers<QORSpecObjectExt, QORICkeRelation> {
  QOR_CLASS(QORCkeRelation, QORSpecObjectExt)
  static QORCkeRelation* Of(const QORICkeRelation_var& relation);  // null for relations of other kinds

  int IsActive() override;

  void Activate() override { Switch(QORCke::True); }

  void Deactivate() override { Switch(QORCke::False); }

  QORICkeParm_var Activity() override;

  QORListValQORBaseUnknown_var Inputs() override { return Living(Places("Inputs")); }

  QORListValQORBaseUnknown_var Outputs() override { return Living(Places("Outputs")); }

  void ReplaceInput(const QORICkeParm_var& input, const QORICkeParm_var& by) override;
  void ReleaseOutput(const QORICkeParm_var& output) override;
  int UserAccess() override;
  void SetUserAccess(int level) override;

  // A relation is a feature, too: it computes its outputs when it is built.
  int IsInactive() const override;
  int Build() override;
  void remove(int closing) override;

  void ActivityChanged(const QORICkeParm_var& parameter);  // when it is the activity of this relation

  void SetInputs(const QORListValQORBaseUnknown_var& inputs) { SetList("Inputs", inputs); }

  void AddOutput(const QORICkeParm_var& output);

  void ClearOutputs() { SetList("Outputs", {}); }

  // Once outside of an update, so that a driven parameter has a sound value at once. An error shows at the next update.
  void Evaluate();

 protected:
  virtual void Compute() = 0;
  // The list as it is kept: what was deleted or released leaves an empty place, since formulas count their inputs and
  // tables their columns.
  QORListValQORBaseUnknown_var Places(const char* attribute);
  // Writes into an output, unless another relation computes it.
  void Put(const QORICkeParm_var& output, const cke::Value& value);

 private:
  void Switch(QORCke::Boolean active);
  static QORListValQORBaseUnknown_var Living(const QORListValQORBaseUnknown_var& places);
  void SetList(const char* attribute, const QORListValQORBaseUnknown_var& values);
};
