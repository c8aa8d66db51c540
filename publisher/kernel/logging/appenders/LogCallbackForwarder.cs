using Nexo;
using Quenza.Core.QLogger;

namespace Quenza.Core.NexoUtil;

/// <summary>
/// Brings the engine's own messages into a logger. Its owner attaches <see cref="Handler"/> to <see cref="EngineConsole.MessageLogged"/>.
/// </summary>
/// <param name="preventRecursion">Leaves out what loggers wrote to the engine's console themselves.</param>
public sealed class LogCallbackForwarder(LoggerBase? logger, bool preventRecursion) : IDisposable
{
    public const string Format = "{0}\n{1}";

    private static readonly string[] OwnMarks = ["ConsoleAppender", "QLogger", "LogCallbackForwarder"];

    public LogCallbackForwarder(string logName, bool preventRecursion)
        : this(LoggerFactory.Instance.ForName(logName), preventRecursion)
    {
    }

    public LogCallbackForwarder()
        : this(typeof(LogCallbackForwarder).FullName!, true)
    {
    }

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
        QLoggerDispatcherScript.IsWriting || OwnMarks.Any(mark => stackTrace.Contains(mark, StringComparison.Ordinal));
}
