using Nexo;
using Quenza.Core.QLogger;

namespace Quenza.Core.NexoUtil;

/// <summary>Forwards the engine's own log messages to a logger.</summary>
/// <remarks>The owner must subscribe <see cref="Handler"/> to <see cref="EngineConsole.MessageLogged"/>.</remarks>
/// <param name="preventRecursion">Whether to ignore messages that loggers wrote to the engine's console.</param>
public sealed class LogCallbackForwarder(LoggerBase? logger, bool preventRecursion) : IDisposable
{
    public const string Format = "{0}\n{1}";

    private static readonly string[] LoggerClassNames = ["ConsoleAppender", "QLogger", "LogCallbackForwarder"];

    public LogCallbackForwarder(string logName, bool preventRecursion)
        : this(LoggerFactory.Instance.ForName(logName), preventRecursion)
    {
    }

    public LogCallbackForwarder()
        : this(typeof(LogCallbackForwarder).FullName!, true)
    {
    }

    /// <summary>Writes a message from the engine's console to the logger.</summary>
    /// <param name="condition">The text of the message.</param>
    public void Handler(string condition, string stackTrace, MessageKind kind)
    {
        if (logger == null || (preventRecursion && ContainsRecursion(stackTrace)))
        {
            return;
        }

        switch (kind)
        {
            case MessageKind.Error or MessageKind.Assertion or MessageKind.Exception:
                logger.Error(Format, condition, stackTrace);
                break;
            case MessageKind.Warning:
                logger.Warn(Format, condition, stackTrace);
                break;
            case MessageKind.Log:
                logger.Info(Format, condition, stackTrace);
                break;
        }
    }

    public void Dispose() => logger?.Dispose();

    private static bool ContainsRecursion(string stackTrace) =>
        QLoggerDispatcherScript.IsWriting || LoggerClassNames.Any(className => stackTrace.Contains(className, StringComparison.Ordinal));
}
