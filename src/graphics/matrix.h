/*
 * Holds a transformation as nine floats, row after row, with the translation in elements 6 and 7.
 * The operations that return a reference change this matrix and can be chained, while the static
 * ones return a new matrix.
 */
#pragma once

#include <array>

namespace morvo {

// A 3 × 3 affine transformation for row vectors. "Post" functions are applied after it, "pre"
// functions before it.
class Matrix {
  public:
    using Values = std::array<float, 9>;

    static Matrix Rotate(float angle, float px, float py);
    static Matrix Scale(float x, float y, float px, float py);
    static Matrix Translate(float x, float y);
    static Matrix RotateTemporary(float angle, float px, float py) { return Rotate(angle, px, py); }
    static Matrix ScaleTemporary(float x, float y, float px, float py) {
        return Scale(x, y, px, py);
    }
    static Matrix TranslateTemporary(float x, float y) { return Translate(x, y); }

    void Reset() { *this = Matrix(); }
    void Set(const Matrix& other) { *this = other; }
    // The third column must be 0, 0, 1, since MapPoints does not read it.
    void SetValues(const Values& values) { mtx_ = values; }
    const Values& GetValues() const { return mtx_; }
    // Compares exactly, so a rounding error left by rotating forth and back makes it false.
    bool IsIdentity() const { return mtx_ == Matrix().mtx_; }

    Matrix& SetConcat(const Matrix& first, const Matrix& then);
    Matrix& PostConcat(const Matrix& then);
    Matrix& PreConcat(const Matrix& first);

    // Angles are in degrees. The point (px, py) does not move.
    Matrix& SetRotate(float angle, float px, float py);
    Matrix& PostRotate(float angle, float px, float py);
    Matrix& PreRotate(float angle, float px, float py);
    Matrix& SetScale(float x, float y, float px, float py);
    Matrix& PostScale(float x, float y, float px, float py);
    Matrix& PreScale(float x, float y, float px, float py);
    Matrix& SetTranslate(float x, float y);
    // After Scale(2, 2, 0, 0), PostTranslate(10, 0) maps x = 3 to 16, while PreTranslate(10, 0)
    // maps it to 26.
    Matrix& PostTranslate(float x, float y);
    Matrix& PreTranslate(float x, float y);

    void MapPoints(float& x, float& y) const;
    void MapPoints(float* xy, int count) const;

  private:
    Values mtx_{1, 0, 0, 0, 1, 0, 0, 0, 1};
};

}  // namespace morvo
