namespace Vrelworks.Framework.Logging;

/// <summary>Options for the format of log lines.</summary>
[Flags]
public enum FormatOptions
{
    None = 0,

    /// <summary>Leaves the exception out of the line, because the appender writes the exception separately.</summary>
    PrintExceptionDetails = 1,
    HideCategoryNames = 2,
    HideTime = 4,
    UseColor = 8,
    HideLogLevel = 16,
    ShortLogLevel = 32,

    /// <summary>Omits the prefix "[VX]", shortens the time, and shows only the last part of the category.</summary>
    Compact = 64,
    Default = Compact | ShortLogLevel | UseColor | PrintExceptionDetails,
}
