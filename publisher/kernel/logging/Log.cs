/*
 * Gives each class T static log methods, so that callers need no logger field of their own. The
 * level methods read Instance and forward their arguments unchanged to the LoggerBase method of
 * the same name, which tests the level before it builds the message. Instance returns the cached
 * logger, or on first use asks LoggerFactory for one through GetOrCreateLogger. A custom factory
 * must therefore be set before a class logs its first message.
 */
using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>Writes log messages under the name of the class <typeparamref name="T"/>.</summary>
/// <remarks>A static class cannot be a type argument, so it needs an additional class for its log messages.</remarks>
public static class Log<T>
{
    /// <summary>
    /// A static field of a generic class exists once for each type argument, so each T has its own
    /// logger. List&lt;int&gt; and List&lt;string&gt; get two loggers, but the default factory
    /// gives both the same name, because it omits type arguments.
    /// </summary>
    private static LoggerBase? _logger;

    /// <summary>
    /// Runs once for each T, before its first static member is used, so the callback is registered
    /// before a logger can be cached. The callback only drops the reference. The next use of
    /// Instance then asks the current factory again.
    /// </summary>
    static Log() => StaticState.OnReset(static () => _logger = null);

    /// <summary>The logger. It is created on first use and stays the same even if the logger factory is replaced later.</summary>
    public static LoggerBase Instance => _logger ?? GetOrCreateLogger();

    /// <summary>
    /// Calls Log directly, without the IsEnabled test that the level methods make first. Logger.Log
    /// tests the level itself.
    /// </summary>
    public static void LogLevel(LogLevel level, Exception? e, string? message, object?[]? substitutions) =>
        Instance.Log(level, e, message, substitutions);

    /// <summary>
    /// Passes no exception, but one among the substitutions can still become the message's
    /// exception if the template has no placeholder for it.
    /// </summary>
    public static void LogLevel(LogLevel level, string? message, object?[]? substitutions) => Instance.Log(level, message, substitutions);

    public static void Trace(string? message) => Instance.Trace(message);

    /// <summary>
    /// The argument stays generic until LoggerBase has tested the level, so a value type such as
    /// int is boxed only if the message is enabled.
    /// </summary>
    public static void Trace<A>(string? message, A a) => Instance.Trace(message, a);

    public static void Trace<A, B>(string? message, A a, B b) => Instance.Trace(message, a, b);

    public static void Trace<A, B, C>(string? message, A a, B b, C c) => Instance.Trace(message, a, b, c);

    /// <summary>
    /// The separate name matters for arrays: Trace would take an array as the single value for {0},
    /// while here its elements fill {0}, {1} and so on.
    /// </summary>
    public static void TraceParams(string? message, object?[]? substitutions) => Instance.TraceParams(message, substitutions);

    /// <summary>
    /// The message must contain text. For a null or empty one, Logger.Log returns early and writes
    /// nothing, not even the exception.
    /// </summary>
    public static void Trace(Exception? e, string? message) => Instance.Trace(e, message);

    public static void Trace<A>(Exception? e, string? message, A a) => Instance.Trace(e, message, a);

    public static void Trace<A, B>(Exception? e, string? message, A a, B b) => Instance.Trace(e, message, a, b);

    public static void Trace<A, B, C>(Exception? e, string? message, A a, B b, C c) => Instance.Trace(e, message, a, b, c);

    public static void TraceParams(Exception? e, string? message, object?[]? substitutions) =>
        Instance.TraceParams(e, message, substitutions);

    public static void Debug(string? message) => Instance.Debug(message);

    /// <summary>
    /// A Func&lt;string&gt; argument is called inside Logger.Log, so messages that it logs on the
    /// same thread are dropped by the _isLogging guard.
    /// </summary>
    public static void Debug<A>(string? message, A a) => Instance.Debug(message, a);

    public static void Debug<A, B>(string? message, A a, B b) => Instance.Debug(message, a, b);

    public static void Debug<A, B, C>(string? message, A a, B b, C c) => Instance.Debug(message, a, b, c);

    public static void DebugParams(string? message, object?[]? substitutions) => Instance.DebugParams(message, substitutions);

    public static void Debug(Exception? e, string? message) => Instance.Debug(e, message);

    public static void Debug<A>(Exception? e, string? message, A a) => Instance.Debug(e, message, a);

    public static void Debug<A, B>(Exception? e, string? message, A a, B b) => Instance.Debug(e, message, a, b);

    public static void Debug<A, B, C>(Exception? e, string? message, A a, B b, C c) => Instance.Debug(e, message, a, b, c);

    public static void DebugParams(Exception? e, string? message, object?[]? substitutions) =>
        Instance.DebugParams(e, message, substitutions);

    public static void Info(string? message) => Instance.Info(message);

    public static void Info<A>(string? message, A a) => Instance.Info(message, a);

    public static void Info<A, B>(string? message, A a, B b) => Instance.Info(message, a, b);

    public static void Info<A, B, C>(string? message, A a, B b, C c) => Instance.Info(message, a, b, c);

    public static void InfoParams(string? message, object?[]? substitutions) => Instance.InfoParams(message, substitutions);

    public static void Info(Exception? e, string? message) => Instance.Info(e, message);

    public static void Info<A>(Exception? e, string? message, A a) => Instance.Info(e, message, a);

    public static void Info<A, B>(Exception? e, string? message, A a, B b) => Instance.Info(e, message, a, b);

    public static void Info<A, B, C>(Exception? e, string? message, A a, B b, C c) => Instance.Info(e, message, a, b, c);

    public static void InfoParams(Exception? e, string? message, object?[]? substitutions) =>
        Instance.InfoParams(e, message, substitutions);

    public static void Warn(string? message) => Instance.Warn(message);

    public static void Warn<A>(string? message, A a) => Instance.Warn(message, a);

    public static void Warn<A, B>(string? message, A a, B b) => Instance.Warn(message, a, b);

    public static void Warn<A, B, C>(string? message, A a, B b, C c) => Instance.Warn(message, a, b, c);

    public static void WarnParams(string? message, object?[]? substitutions) => Instance.WarnParams(message, substitutions);

    public static void Warn(Exception? e, string? message) => Instance.Warn(e, message);

    public static void Warn<A>(Exception? e, string? message, A a) => Instance.Warn(e, message, a);

    public static void Warn<A, B>(Exception? e, string? message, A a, B b) => Instance.Warn(e, message, a, b);

    public static void Warn<A, B, C>(Exception? e, string? message, A a, B b, C c) => Instance.Warn(e, message, a, b, c);

    public static void WarnParams(Exception? e, string? message, object?[]? substitutions) =>
        Instance.WarnParams(e, message, substitutions);

    public static void Error(string? message) => Instance.Error(message);

    /// <summary>
    /// Also accepts an exception as the argument. Error("Load failed", ex) has no {0}, so Logger
    /// keeps the text and records ex as the message's exception. With "Load failed: {0}", ex
    /// becomes part of the text instead.
    /// </summary>
    public static void Error<A>(string? message, A a) => Instance.Error(message, a);

    public static void Error<A, B>(string? message, A a, B b) => Instance.Error(message, a, b);

    public static void Error<A, B, C>(string? message, A a, B b, C c) => Instance.Error(message, a, b, c);

    public static void ErrorParams(string? message, object?[]? substitutions) => Instance.ErrorParams(message, substitutions);

    public static void Error(Exception? e, string? message) => Instance.Error(e, message);

    public static void Error<A>(Exception? e, string? message, A a) => Instance.Error(e, message, a);

    public static void Error<A, B>(Exception? e, string? message, A a, B b) => Instance.Error(e, message, a, b);

    public static void Error<A, B, C>(Exception? e, string? message, A a, B b, C c) => Instance.Error(e, message, a, b, c);

    public static void ErrorParams(Exception? e, string? message, object?[]? substitutions) =>
        Instance.ErrorParams(e, message, substitutions);

    /// <summary>
    /// Several threads can get here at once for the same T. Each creates a logger, but only the
    /// first is stored, so they all return the same one. The surplus logger must be disposed: the
    /// Logger constructor subscribes to Config.OnConfigChanged, and that event would keep it alive.
    /// </summary>
    private static LoggerBase GetOrCreateLogger()
    {
        var newLogger = LoggerFactory.Instance.ForType<T>();
        // Returns the previous value of the field, so null means that this thread's logger was
        // stored.
        var existingLogger = Interlocked.CompareExchange(ref _logger, newLogger, null);
        if (existingLogger == null)
        {
            return newLogger;
        }

        // Another thread has created the logger in the meantime.
        newLogger.Dispose();
        return existingLogger;
    }
}
