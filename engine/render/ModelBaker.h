#pragma once

#include "engine/render/ModelData.h"

// The triangles of a model at a grade. Takes its time for the shade in the creases.
ModelMesh BakeMesh(const ModelText& model, int grade);
