#pragma once

#include <stdexcept>
#include <string>

namespace morvo {

// Errors that the player, a file or the network can cause. Errors in our own code are
// std::logic_error.
class MorvoException : public std::runtime_error {
  public:
    explicit MorvoException(const std::string& message) : MorvoException(message, message) {}
    MorvoException(const std::string& message, std::string displayMessage)
        : std::runtime_error(message), displayMessage_(std::move(displayMessage)) {}

    // The text for the player, with "<br>" between the lines. Call it on the UI thread.
    virtual std::string DisplayMessage() const { return displayMessage_; }

  private:
    std::string displayMessage_;
};

class FormatException : public MorvoException {  // a text that cannot be read
    using MorvoException::MorvoException;
};
class EOFException : public MorvoException {  // the data ends too early
    using MorvoException::MorvoException;
};
class IllegalFileException : public MorvoException {  // damaged, or from another program
    using MorvoException::MorvoException;
};

// The system does not allow something, but the player can change that.
class NotPermitException : public MorvoException {
  public:
    enum class PermissionType { Storage };

    NotPermitException(PermissionType type, const std::string& message)
        : MorvoException(message), type_(type) {}
    PermissionType Type() const { return type_; }
    std::string DisplayMessage() const override;

  private:
    PermissionType type_;
};

}  // namespace morvo
