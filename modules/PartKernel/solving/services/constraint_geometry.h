#pragma once
// What constraints know of the geometry of their elements: its kind, size and place, and what moves it.
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORIBloc)
QOR_DECLARE(QORICst)
QOR_DECLARE(QORIMechanicalFeature)
QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)
QOR_DECLARE(QORIUpdateError)

// The geometry that stands for an element: of a connector that of the object it leads to, else the element itself.
QORBaseUnknown_var QORFGetPositionedObject(const QORBaseUnknown_var& element);
// The kind is 0 for other geometry. The element's shape is built first unless noBuild is 1; a build that fails is an
// error on the target, or goes through when there is none.
void QORFGetType(const QORBaseUnknown_var& element, QORFeatureType& kind, int noBuild,
                 const QORIUpdateError_var& target);
QORFeatureType KindOfElement(const QORBaseUnknown_var& element);  // as it stands; none without an element
QORFeatureType KnownKind(const QORBaseUnknown_var& element);      // none either when it cannot be read any more
void QORFBuildShape(const QORBaseUnknown_var& feature);           // builds what moves the feature, and the feature

// By the kind that QORFGetType gives: the radius, or the half angle of a cone in degrees; 0 for points, lines, planes.
void QORFGetBlocDim(const QORBaseUnknown_var& element, int kind, double& dimension);
// A point in the first three numbers and a direction in the others, which points and spheres leave alone.
void QORFGetBlocMath(const QORBaseUnknown_var& element, int kind, double* numbers);

// What moves when the element is to move. The mode is the dimension of the constraint: only 3 looks beyond the element.
QORBaseUnknown_var QORFFindMovable(const QORBaseUnknown_var& element, int mode);
// The deepest bloc that holds both, with the blocs below it on either side. When nothing holds both, it is empty and
// those two are the topmost ones; when one holds the other, they are empty.
QORIBloc_var FindRootBloc(const QORIBloc_var& a, const QORIBloc_var& b, QORIBloc_var& belowA, QORIBloc_var& belowB);
QORIMechanicalFeature_var QORFFindRootFather(const QORIMechanicalFeature_var& feature1,
                                             const QORIMechanicalFeature_var& feature2);
// The element, what moves it, and the blocs above that.
QORListValQORBaseUnknown_var QORFFsurListFatherBlocs(const QORBaseUnknown_var& element);
void ReplaceAxesBySketches(QORListValQORBaseUnknown_var& blocs);  // a sketch moves as a whole, at the end of the list
// Not 0 when the element is among the first candidates. Selected faces, edges and vertices are compared by what they
// select; the position of anything else is searched in the whole list.
int QORFLocateFsur(const QORListValQORBaseUnknown_var& candidates, int count, const QORBaseUnknown_var& element);

// The first element is the chamfer, the others are what it joins. Angles are in degrees; 0 or E_FAIL.
long QORFReadChamfer2DCstValues(const QORBaseUnknown_var& chamfer, const QORBaseUnknown_var& line2,
                                const QORBaseUnknown_var& line3, double& angle1, double& distance1, double& angle2,
                                double& distance2);
long QORFReadChamfer3DCstValues(const QORBaseUnknown_var& chamfer, const QORBaseUnknown_var& face2,
                                const QORBaseUnknown_var& face3, double& angle1, double& distance1, double& angle2,
                                double& distance2);

// The attribute takes the feature as its value, and its changes make the owner no older.
void QORFSilentSetSpecObject(const QORISpecAttribute_var& attribute, const QORISpecObject_var& feature);
void QORFSilentSetSpecObject(const QORISpecAttribute_var& attribute, const QORISpecObject_var& feature, int position);

// Angles are stored in degrees and counted as Side and Orientation say; the solver has radians from first to second
// element. Values of other constraints stay as they are.
double QORFCstToSolverValue(const QORICst_var& constraint, double value);
double QORFSolverToCstValue(const QORICst_var& constraint, double value);
