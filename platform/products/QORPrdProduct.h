#pragma once
// Products. Texts, content, shapes and contexts are those of the reference, whichever of its instances is asked.
#include "features/records/Names.h"
#include "products/QORIPrdProperties.h"
#include "products/QORIProduct.h"
#include "products/QORIProductInSession.h"

namespace features {
class Feature;
}

class QORPrdProduct : public qor::Answers<qor::Object, QORIProduct, QORIProductInSession, QORIPrdProperties> {
  QOR_CLASS(QORPrdProduct, QORBaseUnknown)
  QORIProduct_var ReferenceOf() override;
  QORIProduct_var FatherOf() override;
  QORIProduct_var ComponentIn(const QORIProduct_var& reference) override;
  QORIProduct_var InstanceUnder(const QORIProduct_var& root) override;

  QORUnicodeString GetIdentifierText() override;
  void SetIdentifierText(const QORUnicodeString& text) override;
  QORUnicodeString GetRevision() override;
  void SetRevision(const QORUnicodeString& text) override;
  QORUnicodeString GetDefinition() override;
  void SetDefinition(const QORUnicodeString& text) override;
  QORUnicodeString GetNomenclature() override;
  void SetNomenclature(const QORUnicodeString& text) override;
  QORUnicodeString GetReferenceDescription() override;
  void SetReferenceDescription(const QORUnicodeString& text) override;
  QORUnicodeString GetInstanceName() override;
  void SetInstanceName(const QORUnicodeString& name) override;

  int AddShape(const QORUnicodeString& type, const QORUnicodeString& path, const QORUnicodeString& text,
               int flag) override;
  QORListValQORUnicodeString ListShapes() override;
  int AttachContent(const QORILinkableObject_var& content, const QORUnicodeString& name, QORBaseUnknown_var& out,
                    int flag) override;
  QORIConnector_var MakeConnector(const QORILinkableObject_var& target, const QORIConnector_var& existing) override;
  QORILinkableObject_var ContentOf(int flag) override;

  int CurrentContext() override;
  int AddContext(const QORIProduct_var& instance) override;
  int ContextCount() override;
  QORIProduct_var ContextInstance(int number) override;
  int AddContextInput(const QORIPrdContextInput_var& input, int number) override;
  int RemoveContextInput(const QORIPrdContextInput_var& input, int number) override;
  QORListValQORBaseUnknown_var ListContextInputs(int number) override;
  int DropContext(int number) override;
  int IsBeingDragged() override;

  int SetContentInSession(int attached, int loaded, int flag) override;
  QORIParmPublisher_var GetParameterSet() override;

 private:
  features::Feature& Record() const;
  features::Feature& Reference() const;
  features::Feature* Context(int number) const;  // null: there is none
  QORUnicodeString Text(features::Name) const;
  void SetText(features::Name, const QORUnicodeString&);
};
