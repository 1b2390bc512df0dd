#pragma once
// The document of a part: finds or makes its containers, makes the part of a new document, and follows what undo, cut,
// paste and the edition of links do to it.
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPartDoc.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORInit.h"
#include "products/QORIProduct.h"

QOR_DECLARE(QORDocument)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIPrtPart)
class QORNotification;

class QORPartDoc : public qor::Answers<qor::Object, QORInit, QORIDocRoots, QORIContainerOfDocument, QORIPartDoc> {
  QOR_CLASS(QORPartDoc, QORBaseUnknown)
  QORPartDoc();
  ~QORPartDoc() override;

  void Init(int flag) override;
  QORBaseUnknown* GetRootContainer(const char* interfaceName) override;

  QORListValQORBaseUnknown_var* GiveDocRoots() override;

  void FeedDocRoots(QORListValQORBaseUnknown_var*) override {}

  HRESULT GetProductContainer(QORIContainer*& container) override;
  HRESULT GetSpecContainer(QORIContainer*& container) override;
  HRESULT GetResultContainer(QORIContainer*& container) override;
  HRESULT GetBRepContainer(QORIContainer*& container) override;

  HRESULT GetStoredLevel(int& kind, int& count) override;
  HRESULT IsCreatedNow() override;

  QORIPrtContainer_var GetContainer();

 private:
  // Where the containers of a part are; older levels of the software kept them elsewhere.
  enum Layout {
    Unknown,
    RootContainer,     // the features' container is the root container and holds the others
    FeatureContainer,  // the same, beside others in the document
    Compound,          // the document holds them all
    New                // as above, made just now
  };

  Layout FindContainer();
  void CreateContainers();
  QORDocument* Document() const;
  QORIContainer_var Holder();
  HRESULT GiveMember(const char* type, QORIContainer*& container);

  void Restore();  // gets the features of the part ready
  void MakePart();
  void NameProduct(const QORUnicodeString& name);

  // Reactions to events of the document.
  void _BeforeUndoRedo(const char*, void*, QORNotification* information, void*, long);
  void _AfterUndoRedo(const char*, void*, QORNotification* information, void*, long);
  void _OnCutDelete(const char*, void*, QORNotification* information, void*, long);
  void _OnPaste(const char*, void*, QORNotification* information, void*, long);
  void _OnEditLinks(const char*, void*, QORNotification* information, void*, long);
  void Subscribe();
  QORIPrtPart_var GetPart() const;
  QORIPrtPart_var GetOpenPart() const;

  QORIPrtContainer_var features;
  QORIProduct_var product;
  QORISpecObject_var formerFeature;  // the current one before an undo, until that is over
  Layout layout = Unknown;
  bool waits = false;  // with its features, until somebody asks for them
};
