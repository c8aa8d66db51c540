namespace Quenza.Core.QLogger;

/// <summary>
/// Writes messages of one source. Templates are composite formats; arguments become text only when somebody takes the level.
/// A parameterless function that returns text counts as an argument that is computed on demand. Any thread may log.
/// </summary>
public abstract partial class LoggerBase : IDisposable
{
    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract bool IsEnabled(LogLevel logLevel);

    /// <summary>Writes one message. The arguments in <paramref name="substitutions"/> are replaced by their texts.</summary>
    public abstract void Log(LogLevel level, Exception? e, string? message, object?[]? substitutions);

    public void Log(LogLevel level, string? message, object?[]? substitutions) => Log(level, null, message, substitutions);

    protected virtual void Dispose(bool disposing)
    {
    }

    private void Write(LogLevel level, Exception? e, string? message)
    {
        if (IsEnabled(level))
        {
            Log(level, e, message, []);
        }
    }

    private void Write<A>(LogLevel level, Exception? e, string? message, A a)
    {
        if (IsEnabled(level))
        {
            Log(level, e, message, [a]);
        }
    }

    private void Write<A, B>(LogLevel level, Exception? e, string? message, A a, B b)
    {
        if (IsEnabled(level))
        {
            Log(level, e, message, [a, b]);
        }
    }

    private void Write<A, B, C>(LogLevel level, Exception? e, string? message, A a, B b, C c)
    {
        if (IsEnabled(level))
        {
            Log(level, e, message, [a, b, c]);
        }
    }

    private void WriteParams(LogLevel level, Exception? e, string? message, object?[]? substitutions)
    {
        if (IsEnabled(level))
        {
            Log(level, e, message, substitutions);
        }
    }
}
