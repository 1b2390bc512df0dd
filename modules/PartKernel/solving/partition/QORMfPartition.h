#pragma once
// How a part is split for solving. Its own geometry is one bloc, and so is all that it imports from the same source:
// each moves as a whole. Derived classes say when the blocs are made.
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIPartition.h"

QOR_DECLARE(QORIPrtPart)

class QORMfPartition : public qor::Answers<qor::Object, QORIPartition> {
  QOR_CLASS(QORMfPartition, QORBaseUnknown)
  using Objects = QORListValQORBaseUnknown_var;

  HRESULT GetPartitionOfElement(QORBaseUnknown_var element, QORIBloc_var& bloc) override;
  HRESULT ResetPartition() override;
  int IsAPartition(QORIBloc_var& sourceBloc, QORBaseUnknown_var& element) override;
  Objects GetSubAncestry(QORIBloc_var& bloc) override;  // the imports that the bloc stands for
  void AddImport(QORBaseUnknown_var& source) override;

  virtual int AlreadyDone(QORListValQORIBloc_var& blocs);
  virtual void EmptyPartition(const Objects& newElements);  // done, without any bloc

 protected:
  // Makes a bloc for the part and one for each source. Without elements those of the part's ancestry are taken.
  QORListValQORIBloc_var Create(const QORBaseUnknown_var& element, const Objects& wanted);

 private:
  // What was asked for is not worked out again.
  struct Analysed {
    QORBaseUnknown_var object;
    QORIBloc_var bloc;
    bool isImported;  // it hangs on an import
  };

  const Analysed* FindAnalysed(const QORBaseUnknown_var& object) const;
  Objects ListCarriers(const QORBaseUnknown_var& element) const;
  QORIBloc_var FindImportedBloc(const QORBaseUnknown_var& carrier) const;

  bool done = false;
  QORListValQORIBloc_var blocs;  // the part's own one, then that of each element
  Objects elements;              // relays of the imports
  Objects imports;               // their sources, in the same order
  std::vector<Analysed> analysed;
};
