namespace Quenza.Core.QLogger;

/// <summary>Writes log messages for one source. Can be used from any thread.</summary>
/// <remarks>
/// Messages are composite format strings. Their arguments are converted to text only if an appender receives messages of this level. An
/// argument of type <see cref="Func{String}"/> is called to get its text.
/// </remarks>
public abstract partial class LoggerBase : IDisposable
{
    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract bool IsEnabled(LogLevel logLevel);

    /// <summary>
    /// Inserts the substitutions into a message and writes it. Modifies the array: replaces each substitution with its text.
    /// </summary>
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
