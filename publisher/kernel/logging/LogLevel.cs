namespace Quenza.Core.QLogger;

/// <summary>The severity of a log message. The levels are in ascending order.</summary>
public enum LogLevel
{
    Trace = 0,
    Debug = 1,
    Info = 2,
    Warn = 3,
    Error = 4,
}
