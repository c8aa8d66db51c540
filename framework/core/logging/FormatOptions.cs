namespace Vrelworks.Framework.Logging;

/// <summary>What a log line consists of.</summary>
[Flags]
public enum FormatOptions
{
    None = 0,

    /// <summary>The appender writes the exception separately, so the line leaves it out.</summary>
    PrintExceptionDetails = 1,
    HideCategoryNames = 2,
    HideTime = 4,
    UseColor = 8,
    HideLogLevel = 16,
    ShortLogLevel = 32,

    /// <summary>No prefix, short time, and only the last part of the category.</summary>
    Compact = 64,
    Default = Compact | ShortLogLevel | UseColor | PrintExceptionDetails,
}
