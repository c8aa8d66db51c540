namespace Vrelworks.Framework.Logging;

/// <summary>The levels of log records. Higher values are more detailed.</summary>
public enum LogLevel
{
    Off = 0,
    Fatal = 10,
    Error = 20,
    Warn = 30,
    Info = 40,
    Debug = 50,
    Trace = 60,
    Custom = 70,
    All = 100,
}

public static class LogLevelExtensions
{
    public static bool IsHigherThan(this LogLevel level, LogLevel other) => level >= other;
}
