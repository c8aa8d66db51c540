namespace Vrelworks.Framework.Logging;

/// <summary>One log record.</summary>
public readonly struct LogData(LogLevel logLevel, object? message, object?[] args, DateTime time, string category, Exception? exception)
{
    public LogLevel LogLevel => logLevel;

    public object? Message => message;

    public object?[] Args => args;

    public DateTime Time => time;

    public string Category => category;

    public Exception? Exception => exception;

    /// <summary>Writes the values of the record to standard output. Always returns true.</summary>
    public bool Dump()
    {
        Console.WriteLine(
            $"LogData(Level={LogLevel}, Message={Message}, Args={string.Join(", ", Args)}, Time={Time}, Category={Category}, "
            + $"Exception={Exception})");
        return true;
    }
}
