// Errors that rules raise. The engine catches them at each of its callbacks, logs them and goes on with the next.
#pragma once

#include <stdexcept>
#include <string>

// Gives rules one family of errors to throw, all caught as GameError or as std::exception. The
// argument errors also keep the parameter's name apart from the message they build from it.
struct GameError : std::runtime_error { using std::runtime_error::runtime_error; };

struct InvalidOperation : GameError { using GameError::GameError; };
struct MissingReference : GameError { using GameError::GameError; };
struct NotSupported : GameError { using GameError::GameError; };
struct FormatError : GameError { using GameError::GameError; };
struct OverflowError : GameError { using GameError::GameError; };
struct TimeoutError : GameError { using GameError::GameError; };

// `parameter` stays empty when only a message is given.
struct ArgumentError : GameError {
    std::string parameter;
    explicit ArgumentError(const std::string& message, std::string parameter = {}) : GameError(message), parameter(std::move(parameter)) {}
};
struct ArgumentMissing : ArgumentError {
    explicit ArgumentMissing(const std::string& parameter) : ArgumentError(parameter + " is missing", parameter) {}
};
struct ArgumentOutOfRange : ArgumentError {
    explicit ArgumentOutOfRange(const std::string& parameter) : ArgumentError(parameter + " is out of range", parameter) {}
    // Puts the reason first: "count" with "must be positive" reads "must be positive (count)".
    ArgumentOutOfRange(const std::string& parameter, const std::string& why) : ArgumentError(why + " (" + parameter + ")", parameter) {}
};
