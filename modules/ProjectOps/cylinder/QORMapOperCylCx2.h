#pragma once
// The work is done by a transformation manager, which bends everything in the body. It is given images of its own for
// what has a simpler one: faces that unfold into planes, see unfolding.cpp, and surfaces that an earlier mapping bent
// and this one straightens again.
#include <memory>
#include <optional>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "ProjectOps/cylinder/QORMapOperCyl.h"
#include "geometry/QORMathNonLinearTransformation.h"
#include "geometry/QORPlane.h"
#include "geometry/QORTransfoManager.h"

class QORMapOperCylCx2 : public QORMapOperCyl {
 public:
  QORMapOperCylCx2(const QORGeoFactory_var& factory, const QORBody_var& body, int mode, const QORMathAxis& cylinder,
                   const QORMathAxis& plane, double angle, double length, QORZRKJournalList* journal,
                   QORListPtrQORFace* facesIn, QORListPtrQORFace* facesOut, QORListPtrQORFace* laidFaces,
                   QORListPtrQORSurface* laidOn);
  QORMapOperCylCx2(const QORMapOperCylCx2&) = delete;
  ~QORMapOperCylCx2() override;

  void Run() override;
  QORBody* GetResult() override;

 private:
  void requireRoom() const;
  void removeSomePoints();
  void createTransformation();
  void replaceNonLinearTransfoSurface();
  void updateJournal();
  void disownGeometry();

  // The affine map that turns parameters of the source into those of its image on the target; false when a point of it
  // has none there. Gap is how far the image lies off the target.
  bool CalculateTransfo2D(const QORSurface_var& source, const QORSurface_var& target, const QORSurLimits& limits,
                          const QORMathNonLinearTransformation& transformation, QORMathTransformation2D& parameters,
                          double* gap = nullptr) const;

  // In unfolding.cpp:
  void computeCanonicAxies();
  void ComputeTransfoCurvesForAccelerating();
  void createAndMapNewSurface(QORFace_var face, const QORSurface_var& representation);
  void unfoldPlane(QORFace_var face, const QORPlane_var& plane);
  void unfoldCylinder(QORFace_var face, const QORSurface_var& representation);
  void createTargetPlane(const QORMathPlane& source, QORPlane_var& target) const;
  void MigrateFaceContour(const QORFace_var& face, QORMathVector z, QORSurface_var target, QORMathPoint origin,
                          int isLateral);
  HRESULT transformPointParam(const QORPCurve_var& curve, double parameter, const QORSurface_var& target,
                              QORSurParam& image) const;
  int computeVector(const QORPCurve_var& curve, double start, double end, QORMathVector& vector) const;

  QORSurface_var laidSurface(const QORSurface_var& representation, QORFace_var& face) const;
  bool isCoaxial(const QORSurface_var& surface) const;
  bool standsOnAxis(const QORMathPlane& plane, const QORMathVector& direction) const;
  bool reaches(const QORMathPoint& image, const QORSurface_var& target, int which, QORSurParam& at) const;
  void associate(const QORPCurve_var& source, const QORPCurve_var& image, double start, double end);

  QORGeoFactory_var m_Factory;
  int m_Mode;
  QORBody_var m_QORBodyIn;
  QORListPtrQORFace *m_FaceFaceIn, *m_FaceFaceOut, *m_FaceSurfIn;  // the caller's
  QORListPtrQORSurface* m_FaceSurfOut;
  QORMathAxis m_DefinitionViewAxis, m_PassiveViewAxis;                              // of the body and of the result
  QORMathTransformation m_DefinitionViewToOIJKTransfo, m_PassiveViewToOIJKTransfo;  // from coordinates in the view
  double m_Angle, m_SecondReal;
  std::optional<QORMathNonLinearTransformation> m_NonLinearTransfo;
  std::unique_ptr<QORTransfoManager> m_TransfoManager;  // only while it runs
  QORBody_var m_QORBodyOut;
  QORZRKJournalList* m_Journal;
  double m_resolution;
  static constexpr double m_AngularBound = QORMathNonLinearTransformation::HighestAngle;

  QORListPtrQORGeometry m_SourceSurfaces, m_TargetSurfaces;  // surfaces that have an image already, and these images
  QORMathPoint m_DefinitionViewOriginInOIJK, m_DefinitionViewAuxiliaryPointInOIJK;
  QORMathVector m_DefinitionViewVectorXInOIJK, m_DefinitionViewRotatedVectorXInOIJK, m_DefinitionViewVectorZInOIJK;
  QORMathPlane m_StartPlane, m_EndPlane;  // that bound the sector
  std::vector<QORGeometry_var> m_Made;    // images for the manager, of which the result keeps what it needs
};
