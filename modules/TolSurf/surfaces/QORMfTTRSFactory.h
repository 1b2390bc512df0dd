#pragma once
// Makes tolerancing surfaces in the container of a part. The same components give the same one.
#include "PartFacets/interfaces/QORIRGE.h"
#include "PartFacets/interfaces/QORITTRS.h"
#include "PartKernel/interfaces/QORITTRSFactory.h"

class QORMfTTRSFactory : public qor::Answers<qor::Object, QORITTRSFactory> {
  QOR_CLASS(QORMfTTRSFactory, QORBaseUnknown)
  HRESULT CreateTTRS(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs, int* existed) override;
  HRESULT CreateLightTTRS(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs, int* existed) override;

 private:
  virtual HRESULT CreateTTRS(QORIRGE_var& mrge, QORITTRS_var& ttrs);
  HRESULT Make(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs, int* existed);
  int light = 0;  // 1: what is being made gets no class
};
