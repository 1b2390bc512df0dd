#include "PartVerbs/services/QORMcoCCPPrivateServices.h"

#include "PartVerbs/interfaces/QORIReplacable.h"
#include "PartVerbs/interfaces/QORIReplaceInverse.h"
#include "PartVerbs/interfaces/QORIReplaceUI.h"
#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"
#include "features/QORIAlias.h"
#include "features/QORIReplace.h"
#include "features/QORISpecObject.h"

// ---- who points at the element

static bool Allows(const QORBaseUnknown_var& owner, const QORUnicodeString& attribute, QORBaseUnknown* element) {
  QORIReplacable_var opinion = owner;
  int allowed = 1;
  if (opinion) opinion->AllowReplace(attribute, element->GetImpl(), allowed);
  return allowed;
}

// Why the attribute cannot take another element; null when it can.
static const char* FindObstacle(const QORISpecAttribute_var& attribute, QORBaseUnknown* element) {
  TCKind kind = attribute->GetType() == tk_list ? attribute->GetElementType() : attribute->GetType();
  if (kind == tk_component) return "agrege l'element part l'attribut /p ->pas de replace";
  if (attribute->GetQuality() == sp_OUT) return "point par l'attribute /p qui est out ->pas de replace";
  if (!Allows(attribute->GetOwner(), attribute->GetName(), element)) return "interdit le replace sur l'attribut /p";
  return QORIReplace_var(attribute->GetOwner()) ? nullptr : "ne sait pas faire de remplacement";
}

// An operation points at the body that it takes in by what that gives out.
static QORListValQORISpecAttribute_var LinksToAllOf(const QORISpecObject_var& feature) {
  QORListValQORISpecAttribute_var pointing = qor::LinksTo(feature, QORISpecObject::ClassName());
  pointing.Append(qor::LinksTo(feature->GetAttribute("ResultOUT"), QORISpecObject::ClassName()));
  return pointing;
}

HRESULT QORMcoCCPPrivateServices::GetPointingElemForReplace(QORListValQORUnicodeString& names,
                                                            QORListValQORBaseUnknown_var& elements) {
  names.RemoveAll();
  elements.RemoveAll();
  QORMcoTraceLine(mcoCommandTrace, "---> QORMcoCCPPrivateServices::GetPointingElemForReplace");
  if (!element) return E_FAIL;
  if (interfaceId) {
    void* answer = nullptr;
    if (element->QueryInterface(*interfaceId, &answer) != S_OK) return E_FAIL;
    QORBaseUnknown_var asked = qor::Take(static_cast<QORBaseUnknown*>(answer));
    auto* inverse = dynamic_cast<QORIReplaceInverse*>((QORBaseUnknown*)asked);
    return inverse ? inverse->GetPointingElements(names, elements) : E_FAIL;
  }

  QORISpecObject_var feature = QORBaseUnknown_var(element);
  if (!feature) return E_FAIL;
  QORListValQORISpecAttribute_var pointing = LinksToAllOf(feature);
  std::string name = QORMcoNameOf(feature);
  QORMcoTraceLine(mcoCommandTrace, pointing.Size(), " elements pointant sur ", name);
  for (const QORISpecAttribute_var& attribute : pointing) {
    QORISpecObject_var owner = attribute->GetOwner();
    if (!owner) continue;
    const char* obstacle = FindObstacle(attribute, element);
    QORUnicodeString told = obstacle ? obstacle : "replace possible pour l'attribut /p";
    told.ReplaceSubString("/p", attribute->GetName());
    QORMcoTraceLine(mcoCommandTrace, QORMcoNameOf(owner), " ", told.ToUtf8());
    if (obstacle) continue;
    names.Append(attribute->GetName());
    elements.Append(owner);
  }
  QORMcoTraceLine(mcoCommandTrace, names.Size(), " elements pointant peuvent faire le replace de ", name);
  return S_OK;
}

// ---- do they accept another one

static QORUnicodeString DefaultRefusal(const QORBaseUnknown_var& element) {
  QORBaseUnknown_var representative;
  QORMcoRelationsAnalyse(element).FindRepresentative(representative);
  QORIAlias_var named = representative;
  return named ? named->GetAlias() + " does not accept this element for replace" : QORUnicodeString();
}

HRESULT QORMcoCCPPrivateServices::CanBeReplaced(const QORBaseUnknown* candidate,
                                                const QORListValQORUnicodeString& names,
                                                const QORListValQORBaseUnknown_var& elements, int withMessage, int& ok,
                                                QORUnicodeString& message) {
  ok = names.Size() && candidate;
  for (int i = 1; ok && i <= names.Size(); ++i) {
    QORIReplace_var replace = elements[i];
    if (!replace) continue;
    QORUnicodeString reason;
    replace->IsElementValidForReplace(names[i], candidate->GetImpl(), reason, ok, element->GetImpl());
    if (mcoCommandTrace.IsActive())
      QORMcoTraceLine(mcoCommandTrace, "Replace de ", QORMcoNameOf(element), " par ",
                      QORMcoNameOf(candidate->GetImpl()), " : ", QORMcoNameOf(elements[i]),
                      ok ? " l'accepte pour son attribut " : " le refuse pour son attribut ", names[i].ToUtf8());
    if (!ok && withMessage) message = reason.IsEmpty() ? DefaultRefusal(elements[i]) : reason;
  }
  return S_OK;
}

// Elements that choose themselves from the path must choose the same object, and all others accept it. Without such a
// choice the object nearest the leaf is found that all accept.
HRESULT QORMcoCCPPrivateServices::CanBeReplaced(const QORPathElement* picked, const QORListValQORUnicodeString& names,
                                                const QORListValQORBaseUnknown_var& elements, int withMessage,
                                                QORBaseUnknown_var& found, QORUnicodeString& message) {
  found = nullptr;
  if (!names.Size() || !picked) return S_OK;
  QORBaseUnknown_var chosen;
  QORMcoPointing others;
  for (int i = 1; i <= names.Size(); ++i) {
    QORIReplaceUI_var choosing = elements[i];
    if (!choosing) {
      others.names.Append(names[i]);
      others.elements.Append(elements[i]);
      continue;
    }
    QORBaseUnknown* choice = nullptr;
    choosing->FindReplacingElement(names[i], picked, element->GetImpl(), choice);
    QORBaseUnknown_var own = qor::Take(choice);
    if (!own || (chosen && !chosen->IsEqual(own))) {
      if (withMessage) message = DefaultRefusal(elements[i]);
      return S_OK;
    }
    chosen = own;
  }

  // The first candidate is what the user points at: why that is refused tells him most.
  auto accepted = [&](const QORBaseUnknown* candidate) {
    int ok = 0;
    QORUnicodeString reason;
    CanBeReplaced(candidate, others.names, others.elements, withMessage, ok, reason);
    if (message.IsEmpty()) message = reason;
    return ok != 0;
  };
  if (chosen) {
    if (!others.names.Size() || accepted(chosen)) found = chosen;
    return S_OK;
  }
  QORPathElement path(picked);
  path.InitToLeafElement();
  while (QORBaseUnknown* candidate = path.NextFatherElement())
    if (accepted(candidate)) {
      found = candidate;
      message = "";
      return S_OK;
    }
  return S_OK;
}
