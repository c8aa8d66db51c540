/*
 * Binds each level name to its LogLevel value and passes the call to the private Write or
 * WriteParams methods. These ask IsEnabled first, and only then put the arguments into an array
 * and call the abstract Log, where a subclass such as Logger formats and writes the message. All
 * five levels have the same ten overloads, and Log<T> mirrors them, so a new overload has to be
 * added for each level in both classes.
 */
namespace Quenza.Core.QLogger;

/// <content>Shorthand methods for each level. If the level is disabled, the arguments are neither converted nor copied.</content>
public abstract partial class LoggerBase
{
    /// <summary>
    /// Write passes an empty array, so Logger skips string.Format and writes text such as "{0}" or
    /// "{{" exactly as it stands.
    /// </summary>
    public void Trace(string? message) => Write(LogLevel.Trace, null, message);

    /// <summary>
    /// Write creates a new array for the argument, so the caller's data is untouched when Logger
    /// replaces the element with its text. A null argument still gives an array of length 1, so the
    /// message is formatted.
    /// </summary>
    public void Trace<A>(string? message, A a) => Write(LogLevel.Trace, null, message, a);

    public void Trace<A, B>(string? message, A a, B b) => Write(LogLevel.Trace, null, message, a, b);

    /// <summary>
    /// Takes the largest number of separate arguments. Use TraceParams for more than three.
    /// </summary>
    public void Trace<A, B, C>(string? message, A a, B b, C c) => Write(LogLevel.Trace, null, message, a, b, c);

    /// <summary>
    /// Hands on the caller's array itself. Logger overwrites the elements of an object[], but first
    /// copies an array of another type, such as string[].
    /// </summary>
    public void TraceParams(string? message, object?[]? substitutions) => WriteParams(LogLevel.Trace, null, message, substitutions);

    /// <summary>
    /// The exception is kept apart from the arguments, so no placeholder can refer to it.
    /// </summary>
    public void Trace(Exception? e, string? message) => Write(LogLevel.Trace, e, message);

    public void Trace<A>(Exception? e, string? message, A a) => Write(LogLevel.Trace, e, message, a);

    public void Trace<A, B>(Exception? e, string? message, A a, B b) => Write(LogLevel.Trace, e, message, a, b);

    public void Trace<A, B, C>(Exception? e, string? message, A a, B b, C c) => Write(LogLevel.Trace, e, message, a, b, c);

    public void TraceParams(Exception? e, string? message, object?[]? substitutions) =>
        WriteParams(LogLevel.Trace, e, message, substitutions);

    public void Debug(string? message) => Write(LogLevel.Debug, null, message);

    public void Debug<A>(string? message, A a) => Write(LogLevel.Debug, null, message, a);

    public void Debug<A, B>(string? message, A a, B b) => Write(LogLevel.Debug, null, message, a, b);

    public void Debug<A, B, C>(string? message, A a, B b, C c) => Write(LogLevel.Debug, null, message, a, b, c);

    /// <summary>
    /// The array can be null or empty. Logger then writes the message without formatting it.
    /// </summary>
    public void DebugParams(string? message, object?[]? substitutions) => WriteParams(LogLevel.Debug, null, message, substitutions);

    public void Debug(Exception? e, string? message) => Write(LogLevel.Debug, e, message);

    public void Debug<A>(Exception? e, string? message, A a) => Write(LogLevel.Debug, e, message, a);

    public void Debug<A, B>(Exception? e, string? message, A a, B b) => Write(LogLevel.Debug, e, message, a, b);

    public void Debug<A, B, C>(Exception? e, string? message, A a, B b, C c) => Write(LogLevel.Debug, e, message, a, b, c);

    public void DebugParams(Exception? e, string? message, object?[]? substitutions) =>
        WriteParams(LogLevel.Debug, e, message, substitutions);

    public void Info(string? message) => Write(LogLevel.Info, null, message);

    /// <summary>
    /// With too few arguments, as in Info("{0} of {1}", 3), string.Format throws a FormatException.
    /// Logger catches it and writes the template "{0} of {1}" unchanged.
    /// </summary>
    public void Info<A>(string? message, A a) => Write(LogLevel.Info, null, message, a);

    public void Info<A, B>(string? message, A a, B b) => Write(LogLevel.Info, null, message, a, b);

    /// <summary>
    /// Surplus arguments are ignored by string.Format, except that Logger still reports an
    /// exception that has no placeholder.
    /// </summary>
    public void Info<A, B, C>(string? message, A a, B b, C c) => Write(LogLevel.Info, null, message, a, b, c);

    public void InfoParams(string? message, object?[]? substitutions) => WriteParams(LogLevel.Info, null, message, substitutions);

    public void Info(Exception? e, string? message) => Write(LogLevel.Info, e, message);

    public void Info<A>(Exception? e, string? message, A a) => Write(LogLevel.Info, e, message, a);

    public void Info<A, B>(Exception? e, string? message, A a, B b) => Write(LogLevel.Info, e, message, a, b);

    public void Info<A, B, C>(Exception? e, string? message, A a, B b, C c) => Write(LogLevel.Info, e, message, a, b, c);

    public void InfoParams(Exception? e, string? message, object?[]? substitutions) =>
        WriteParams(LogLevel.Info, e, message, substitutions);

    public void Warn(string? message) => Write(LogLevel.Warn, null, message);

    /// <summary>
    /// Logger converts arguments to text before it calls string.Format, so a numeric format such as
    /// {0:F2} has no effect. Format the number before passing it.
    /// </summary>
    public void Warn<A>(string? message, A a) => Write(LogLevel.Warn, null, message, a);

    public void Warn<A, B>(string? message, A a, B b) => Write(LogLevel.Warn, null, message, a, b);

    public void Warn<A, B, C>(string? message, A a, B b, C c) => Write(LogLevel.Warn, null, message, a, b, c);

    public void WarnParams(string? message, object?[]? substitutions) => WriteParams(LogLevel.Warn, null, message, substitutions);

    public void Warn(Exception? e, string? message) => Write(LogLevel.Warn, e, message);

    /// <summary>
    /// If the argument is an exception without a placeholder, its text is appended to the message,
    /// because e already fills the place of the message's exception.
    /// </summary>
    public void Warn<A>(Exception? e, string? message, A a) => Write(LogLevel.Warn, e, message, a);

    public void Warn<A, B>(Exception? e, string? message, A a, B b) => Write(LogLevel.Warn, e, message, a, b);

    public void Warn<A, B, C>(Exception? e, string? message, A a, B b, C c) => Write(LogLevel.Warn, e, message, a, b, c);

    public void WarnParams(Exception? e, string? message, object?[]? substitutions) =>
        WriteParams(LogLevel.Warn, e, message, substitutions);

    public void Error(string? message) => Write(LogLevel.Error, null, message);

    public void Error<A>(string? message, A a) => Write(LogLevel.Error, null, message, a);

    public void Error<A, B>(string? message, A a, B b) => Write(LogLevel.Error, null, message, a, b);

    public void Error<A, B, C>(string? message, A a, B b, C c) => Write(LogLevel.Error, null, message, a, b, c);

    /// <summary>
    /// Of several exceptions without placeholders, the first becomes the message's exception, and
    /// the others are appended to the text.
    /// </summary>
    public void ErrorParams(string? message, object?[]? substitutions) => WriteParams(LogLevel.Error, null, message, substitutions);

    public void Error(Exception? e, string? message) => Write(LogLevel.Error, e, message);

    public void Error<A>(Exception? e, string? message, A a) => Write(LogLevel.Error, e, message, a);

    public void Error<A, B>(Exception? e, string? message, A a, B b) => Write(LogLevel.Error, e, message, a, b);

    public void Error<A, B, C>(Exception? e, string? message, A a, B b, C c) => Write(LogLevel.Error, e, message, a, b, c);

    /// <summary>
    /// When e is given, every exception in the array that has no placeholder is appended to the
    /// text.
    /// </summary>
    public void ErrorParams(Exception? e, string? message, object?[]? substitutions) =>
        WriteParams(LogLevel.Error, e, message, substitutions);
}
