#pragma once

// While this object exists, errors that are caught and logged do not fail the test.
class ExpectedErrors {
  public:
    ExpectedErrors();
    ~ExpectedErrors();
    ExpectedErrors(const ExpectedErrors&) = delete;

    int Count() const;  // number of these errors

  private:
    int before_;
};
