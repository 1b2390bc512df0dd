#include "TolSurf/surfaces/QORMfTTRSFactory.h"

#include "PartKernel/interfaces/QORIRGEFactory.h"
#include "TolSurf/association/QORTTRSServices.h"
#include "TolSurf/surfaces/QORMfTTRS.h"
#include "features/QORIDescendants.h"
#include "features/records/catalogs.h"

QOR_REGISTER(QORMfTTRSFactory, DataExtension, "TolSurf", "QORPrtCont")
QOR_ANSWERS(QORMfTTRSFactory, QORITTRSFactory)

static void TraceFactory(const char* text) { QORTTRSTraces::TraceTTRS(text, 0); }

HRESULT QORMfTTRSFactory::CreateTTRS(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs, int* existed) {
  struct Cleared {
    int& flag;

    ~Cleared() { flag = 0; }
  } cleared{light};

  return Make(components, ttrs, existed);
}

HRESULT QORMfTTRSFactory::CreateLightTTRS(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs, int* existed) {
  light = 1;
  return CreateTTRS(components, ttrs, existed);
}

HRESULT QORMfTTRSFactory::CreateTTRS(QORIRGE_var& mrge, QORITTRS_var& ttrs) {
  TraceFactory("QORMfTTRSFactory::CreateTTRS(QORIRGE_var&)");
  ttrs = nullptr;
  QORMmrTTRSClass type = QORMmrTTRSClass_None;
  if (mrge) mrge->GetTTRSClass(type);
  if (type == QORMmrTTRSClass_None) return E_FAIL;
  QORMfTTRS* made = NewTTRS(type, features::ContainerOf(GetImpl()));
  ttrs = qor::Take<QORITTRS>(made);
  QORISpecObject_var element = mrge;
  QORTTRSTraces::TraceTTRS(" Valuation de l'attribut MRGE par ", element->GetName(), 0);
  made->SelectAttribute("MRGE");
  return made->SetSpecObject(element, 1);
}

// What the MRGE is made from: the components, or the references of those that are groups.
static HRESULT GatherReferences(const QORListValQORBaseUnknown_var& components, bool isNode,
                                QORListValQORBaseUnknown_var& references, int& light) {
  for (const QORBaseUnknown_var& component : components) {
    QORIRGE_var rge = component;
    if (isNode) {
      QORITTRS_var group = component;
      if (!group) return E_FAIL;
      QORMmrTTRSClass type = QORMmrTTRSClass_None;
      group->GetTTRSClass(type);
      if (type == QORMmrTTRSClass_None) light = 1;
      group->GetMRGE(rge);
    } else if (!rge) {
      return E_FAIL;
    }
    if (rge) references.Append(rge);
  }
  return S_OK;
}

HRESULT QORMfTTRSFactory::Make(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs, int* existed) {
  TraceFactory("QORMfTTRSFactory::CreateTTRS(QORLISTV(QORBaseUnknown_var)& iComponents , QORITTRS_var& oTtrs )");
  components.RemoveDuplicates();
  if (!components.Size()) return E_FAIL;
  TraceFactory("QORMfTTRSFactory::CreateTTRS : le ttrs existe-t-il deja ?");
  QORITTRS_var found;
  if (QORTTRSServices::RetrieveTTRS(components, found) == S_OK) {
    ttrs = found;
    if (existed) *existed = 1;
    return S_OK;
  }

  TraceFactory("QORMfTTRSFactory::CreateTTRS : veut on cree un QORMmrSupportTTRS ou un QORMmrNodeTTRS");
  bool isNode = !QORIRGE_var(components[1]);
  QORListValQORBaseUnknown_var references;
  if (GatherReferences(components, isNode, references, light) != S_OK) return E_FAIL;
  TraceFactory("QORMfTTRSFactory::CreateTTRS : on veut creer un TTRS QORMmrSupportTTRS");

  QORIRGE_var mrge;
  QORITTRS_var made;
  if (light) {
    made = qor::Take<QORITTRS>(NewTTRS(QORMmrTTRSClass_None, features::ContainerOf(GetImpl())));
  } else {
    TraceFactory("QORMfTTRSFactory::CreateTTRS : creation du MRGE par reclassement des composants");
    if (QORIRGEFactory_var factory = GetImpl()) factory->CreateRGE(references, mrge);
    TraceFactory("QORMfTTRSFactory::CreateTTRS : creation du TTRS a partir de son MRGE");
    if (CreateTTRS(mrge, made) != S_OK) return E_FAIL;
  }
  auto& feature = *static_cast<QORMfTTRS*>(features::FeatureOf(made));
  TraceFactory("QORMfTTRSFactory::CreateTTRS : valuation de l'attribut Nature");
  feature.SelectAttribute("Nature");
  feature.SetInteger(isNode ? QORMmrNodeTTRS : QORMmrSupportTTRS, 1);
  feature.SetInteger(0, 2);
  TraceFactory("QORMfTTRSFactory::CreateTTRS : valuation de l'attribut Components");
  feature.SelectAttribute("Components");
  for (int i = 1; i <= components.Size(); ++i) feature.SetSpecObject(components[i], i);

  QORBaseUnknown_var father;
  if (feature.GetBestCCPFather(father) == S_OK)
    if (QORIDescendants_var children = father) {
      TraceFactory("QORMfTTRSFactory::CreateTTRS : agregation du TTRS");
      children->AppendChild(made);
      if (mrge && components.Size() > 1) {
        TraceFactory("QORMfTTRSFactory::CreateTTRS : agregation du MRGE au meme endroit");
        children->AppendChild(mrge);
      }
    }
  ttrs = made;
  return S_OK;
}
