namespace Nexo;

/// <summary>The kinds of console messages.</summary>
public enum MessageKind
{
    Error = 0,
    Assertion = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}

/// <summary>
/// The engine's log. Every method may be called from any thread, and none fails, whatever the listeners do; messages keep their order.
/// </summary>
public static class EngineConsole
{
    private static readonly Lock Gate = new();

    static EngineConsole() => ProcessState.OnReset(() => (MessageLogged, IsPrinted) = (null, null));

    /// <summary>Raised on the logging thread with the text, the stack trace (may be empty) and the kind.</summary>
    public static event Action<string, string, MessageKind>? MessageLogged;

    /// <summary>Chooses by text and kind what is printed too; everything when unset. Listeners get each message in any case.</summary>
    public static Func<string, MessageKind, bool>? IsPrinted { get; set; }

    public static void Log(string message) => Write(message, "", MessageKind.Log);

    public static void LogWarning(string message) => Write(message, "", MessageKind.Warning);

    public static void LogError(string message) => Write(message, "", MessageKind.Error);

    public static void LogException(Exception exception) =>
        Write(
            $"{exception.GetType().Name}: {exception.Message}",
            exception.InnerException == null ? exception.StackTrace ?? "" : exception.ToString(),
            MessageKind.Exception);

    private static void Write(string message, string stackTrace, MessageKind kind)
    {
        if (IsPrinted?.Invoke(message, kind) != false)
        {
            Print(message, stackTrace, kind);
        }

        foreach (var listener in Delegate.EnumerateInvocationList(MessageLogged))
        {
            try
            {
                listener(message, stackTrace, kind);
            }
            catch (Exception e)
            {
                Print($"A listener of the log failed: {e.Message}", e.StackTrace ?? "", MessageKind.Exception);
            }
        }
    }

    private static void Print(string message, string stackTrace, MessageKind kind)
    {
        lock (Gate)
        {
            try
            {
                var output = kind is MessageKind.Log or MessageKind.Warning ? Console.Out : Console.Error;
                output.WriteLine(stackTrace.Length == 0 ? message : $"{message}\n{stackTrace}");
            }
            catch (Exception)
            {
                // The output may go to a disk that is full, or belong to somebody who takes no more; nobody who logs can help it.
            }
        }
    }
}
