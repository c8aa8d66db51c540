namespace Quenza.Core.QLogger;

/// <summary>How severe a message is; a higher value is more severe.</summary>
public enum LogLevel
{
    Trace = 0,
    Debug = 1,
    Info = 2,
    Warn = 3,
    Error = 4,
}
