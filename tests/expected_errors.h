#pragma once

// As long as it lives, errors that are caught and logged do not fail the test.
class ExpectedErrors {
  public:
    ExpectedErrors();
    ~ExpectedErrors();
    ExpectedErrors(const ExpectedErrors&) = delete;

    int Count() const;  // how many there were

  private:
    int before_;
};
