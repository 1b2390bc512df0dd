#pragma once
// A small catalog and documents to try them in.
#include <gtest/gtest.h>

#include <filesystem>

#include "features/LifeCycleObject.h"
#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIPersistent.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"
#include "system/testing/errors.h"

// Start-ups of "Plan.feat": a "Shape" has a size (in), a note, links to others and components; a "Wall" is a shape.
struct DocumentTest : testing::Test {
  // A document with one container of features that has opened the catalog.
  QORDocument* NewDocument(const char* name = "") {
    auto* document = QORDocument::Create(Path(name), "TestPlan");
    AddContainer(document, "TestCont");
    documents.push_back(document);
    return document;
  }

  static QORIContainer_var AddContainer(QORDocument* document, const char* type) {
    QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
    QORIContainer_var container = factory->CreateContainer(type, "QORIContainer", "QORFeatCont");
    QORICatalogManager_var(container)->OpenCatalog("Plan.feat", "QORIContainer");
    return container;
  }

  static QORIContainer_var Container(QORDocument* document, const char* name = "TestCont") {
    return QORICompoundContainer_var(document->GetCompoundContainer())->GetContainer(name);
  }

  static QORISpecObject_var New(const QORIContainer_var& container, const char* type, const char* name = "") {
    return qor::Take(FindStartUp("QORISpecObject", type, type, container)->Instanciate(name, container, 0));
  }

  static QORISpecObject_var Find(const QORIContainer_var& container, const char* name) {
    for (QORISpecObject_var member : container->ListMembers("QORISpecObject"))
      if (member->GetName() == name) return member;
    return nullptr;
  }

  std::string Path(const std::string& name) const { return name.empty() ? name : (folder / name).string(); }

  static std::string Bytes(const std::string& path);

  void SetUp() override;
  void TearDown() override;
  std::filesystem::path folder;
  std::vector<QORDocument_var> documents;  // closed at the end
};
