namespace Nexo;

/// <summary>The kind of a console message.</summary>
public enum MessageKind
{
    Error = 0,
    Assertion = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}

/// <summary>The engine's log. Can be used from any thread.</summary>
/// <remarks>No method throws, even if an event handler fails. The messages of each thread keep their order.</remarks>
public static class EngineConsole
{
    private static readonly Lock Gate = new();

    static EngineConsole() => StaticState.OnReset(() =>
    {
        MessageLogged = null;
        PrintFilter = null;
    });

    /// <summary>
    /// Raised for each logged message, on the thread that logs it. The arguments are the message, the stack trace (which may be empty) and
    /// the kind of message.
    /// </summary>
    public static event Action<string, string, MessageKind>? MessageLogged;

    /// <summary>
    /// A function that returns whether a message is printed, or null to print all messages. <see cref="MessageLogged"/> is raised in any
    /// case.
    /// </summary>
    public static Func<string, MessageKind, bool>? PrintFilter { get; set; }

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
        var isPrinted = PrintFilter?.Invoke(message, kind) ?? true;
        if (isPrinted)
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
                Print($"An event handler of the log failed: {e.Message}", e.StackTrace ?? "", MessageKind.Exception);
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
                // The output may be redirected to a full disk or a closed pipe, and the caller cannot do anything about it.
            }
        }
    }
}
