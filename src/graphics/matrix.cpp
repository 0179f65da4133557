/*
 * Transforms 2D points, which are row vectors multiplied by nine floats stored row after row. The
 * pre and post operations change the matrix in place, and the static functions and SetRotate,
 * SetScale and SetTranslate run the post version on an identity matrix. Rotating and scaling about
 * a point use the translations, which move that point to the origin and back.
 */
#include "graphics/matrix.h"

#include <cmath>
#include <stdexcept>

#include "graphics/graph.h"

namespace morvo {

namespace {

void CheckNumbers(float a, float b = 0) {
    if (std::isnan(a) || std::isnan(b)) throw std::invalid_argument("matrix: not a number");
}

// The point (1, 0) becomes (c, s), which is about (0, 1) at 90 degrees.
Matrix::Values Rotation(float angle) {
    CheckNumbers(angle);
    float s = FastMath::Sin(angle), c = FastMath::Cos(angle);
    return {c, s, 0, -s, c, 0, 0, 0, 1};
}

Matrix::Values Multiply(const Matrix::Values& a, const Matrix::Values& b) {
    Matrix::Values m;
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
            m[3 * row + column] = a[3 * row] * b[column] + a[3 * row + 1] * b[3 + column] +
                                  a[3 * row + 2] * b[6 + column];
    return m;
}

}  // namespace

Matrix Matrix::Rotate(float angle, float px, float py) {
    return Matrix().PostRotate(angle, px, py);
}
Matrix Matrix::Scale(float x, float y, float px, float py) {
    return Matrix().PostScale(x, y, px, py);
}
Matrix Matrix::Translate(float x, float y) { return Matrix().PostTranslate(x, y); }

// Multiply returns a new array, so this matrix can also be an operand, as in PostConcat and
// PreConcat.
Matrix& Matrix::SetConcat(const Matrix& first, const Matrix& then) {
    mtx_ = Multiply(first.mtx_, then.mtx_);
    return *this;
}
Matrix& Matrix::PostConcat(const Matrix& then) { return SetConcat(*this, then); }
Matrix& Matrix::PreConcat(const Matrix& first) { return SetConcat(first, *this); }

Matrix& Matrix::SetRotate(float angle, float px, float py) { return *this = Rotate(angle, px, py); }

Matrix& Matrix::PostRotate(float angle, float px, float py) {
    // Calculated first, so that a NaN angle throws before the translation changes the matrix.
    auto rotation = Rotation(angle);
    PostTranslate(-px, -py);
    mtx_ = Multiply(mtx_, rotation);
    return PostTranslate(px, py);
}

Matrix& Matrix::PreRotate(float angle, float px, float py) {
    auto rotation = Rotation(angle);
    PreTranslate(px, py);
    mtx_ = Multiply(rotation, mtx_);
    return PreTranslate(-px, -py);
}

Matrix& Matrix::SetScale(float x, float y, float px, float py) {
    return *this = Scale(x, y, px, py);
}

// With x = 2 and px = 10, the position 15 becomes 5, then 10 and at last 20.
Matrix& Matrix::PostScale(float x, float y, float px, float py) {
    CheckNumbers(x, y);
    PostTranslate(-px, -py);
    for (int row = 0; row < 3; row++) mtx_[3 * row] *= x, mtx_[3 * row + 1] *= y;
    return PostTranslate(px, py);
}

Matrix& Matrix::PreScale(float x, float y, float px, float py) {
    CheckNumbers(x, y);
    PreTranslate(px, py);
    for (int column = 0; column < 3; column++) mtx_[column] *= x, mtx_[3 + column] *= y;
    return PreTranslate(-px, -py);
}

Matrix& Matrix::SetTranslate(float x, float y) { return *this = Translate(x, y); }

Matrix& Matrix::PostTranslate(float x, float y) {
    CheckNumbers(x, y);
    // Column 2 is 0, 0, 1 in an affine matrix, so just the last row changes.
    for (int row = 0; row < 3; row++) {
        mtx_[3 * row] += mtx_[3 * row + 2] * x;
        mtx_[3 * row + 1] += mtx_[3 * row + 2] * y;
    }
    return *this;
}

Matrix& Matrix::PreTranslate(float x, float y) {
    CheckNumbers(x, y);
    for (int column = 0; column < 3; column++)
        mtx_[6 + column] += mtx_[column] * x + mtx_[3 + column] * y;
    return *this;
}

void Matrix::MapPoints(float& x, float& y) const {
    // y still needs the old x, so the new one waits in a local variable.
    float mappedX = x * mtx_[0] + y * mtx_[3] + mtx_[6];
    y = x * mtx_[1] + y * mtx_[4] + mtx_[7];
    x = mappedX;
}

// count is the number of points, so xy holds 2 * count floats.
void Matrix::MapPoints(float* xy, int count) const {
    for (int i = 0; i < count; i++) MapPoints(xy[2 * i], xy[2 * i + 1]);
}

}  // namespace morvo
