using System.Globalization;
using System.Text;

namespace Vrelworks.Framework.Logging;

/// <summary>Formats a log record as one line.</summary>
public interface IFormatter
{
    FormatOptions Options { get; }

    /// <summary>The composite format string for the time, such as "{0:HH:mm:ss}".</summary>
    string? TimeFormat { get; }

    string? Colorize { get; set; }

    string Build(LogData data);
}

public abstract class Formatter(FormatOptions options, string? timeFormat, string? colorize) : IFormatter
{
    public FormatOptions Options => options;

    public string? TimeFormat { get; protected set; } = timeFormat;

    public string? Colorize { get; set; } = colorize;

    public abstract string Build(LogData data);
}

/// <summary>Formats the level, time, category and message of a log record, as far as the options include them.</summary>
public class DefaultFormatter(FormatOptions options, string? timeFormat, string? colorize) : Formatter(options, timeFormat, colorize)
{
    public const string DefaultTimeFormat = "{0:yyyy-MM-dd HH:mm:ss}";
    public const string ShortTimeFormat = "{0:HH:mm:ss}";

    public override string Build(LogData data)
    {
        var line = new StringBuilder(HasOption(FormatOptions.Compact) ? "" : "[VX] ");
        AppendLevel(line, data.LogLevel);
        AppendTime(line, data.Time);
        AppendCategory(line, data.Category);
        AppendMessage(line, data);
        if (!HasOption(FormatOptions.PrintExceptionDetails) && data.Exception != null)
        {
            line.Append(CultureInfo.InvariantCulture, $" ({data.Exception.GetType().FullName}:{data.Exception.Message})");
        }

        return line.ToString();
    }

    private static void AppendMessage(StringBuilder line, LogData data)
    {
        var message = data.Message?.ToString() ?? "";
        if (data.Args.Length == 0)
        {
            line.Append(message);
            return;
        }

        try
        {
            line.Append(string.Format(CultureInfo.CurrentCulture, message, data.Args));
        }
        catch (FormatException)
        {
            // The placeholders do not match the arguments, so write both as they are.
            line.Append(message).Append(" [").AppendJoin(", ", data.Args).Append(']');
        }
    }

    private bool HasOption(FormatOptions option) => (Options & option) != 0;

    private void AppendLevel(StringBuilder line, LogLevel level)
    {
        if (HasOption(FormatOptions.HideLogLevel))
        {
            return;
        }

        var name = level.ToString().ToUpperInvariant();
        line.Append('[').Append(HasOption(FormatOptions.ShortLogLevel) ? name[..1] : name).Append("] ");
    }

    private void AppendTime(StringBuilder line, DateTime time)
    {
        if (HasOption(FormatOptions.HideTime) || string.IsNullOrEmpty(TimeFormat))
        {
            return;
        }

        if (HasOption(FormatOptions.Compact) && TimeFormat == DefaultTimeFormat)
        {
            // The property must report the format that is actually used.
            TimeFormat = ShortTimeFormat;
        }

        line.Append('[').Append(string.Format(CultureInfo.InvariantCulture, TimeFormat, time)).Append("] ");
    }

    private void AppendCategory(StringBuilder line, string category)
    {
        if (HasOption(FormatOptions.HideCategoryNames))
        {
            return;
        }

        var lastDotIndex = HasOption(FormatOptions.Compact) ? category.LastIndexOf('.') : -1;
        var displayedCategory = lastDotIndex >= 1 ? category[(lastDotIndex + 1)..] : category;
        line.Append('[').Append(displayedCategory).Append("] ");
    }
}

/// <summary>Formats log lines for the engine's console. The colours are not applied.</summary>
public class NexoFormatter(FormatOptions options, string? timeFormat, string? colorize) : DefaultFormatter(options, timeFormat, colorize)
{
    public const string DefaultMockLogColor = "#ff00ffff";
    public const string NoColor = "";
    public const string ColorRed = "#ff0000ff";
    public const string ColorGreen = "#00ff00ff";
    public const string ColorBlue = "#0000ffff";
    public const string ColorYellow = "#ffff00ff";
    public const string ColorPink = "#ff1493ff";
    public const string ColorOrange = "#ff8c00ff";
    public const string ColorCyan = "#00ffffff";
    public const string ColorWhite = "#ffffffff";
    public const string ColorOlive = "#808000ff";
    public const string ColorLime = "#00ff00ff";

    /// <summary>The text colour of each log level in consoles that support colours.</summary>
    public static IReadOnlyDictionary<LogLevel, string> ColorLogLevelMap { get; } = new Dictionary<LogLevel, string>
    {
        [LogLevel.Fatal] = ColorRed,
        [LogLevel.Error] = ColorWhite,
        [LogLevel.Warn] = ColorYellow,
        [LogLevel.Info] = ColorCyan,
        [LogLevel.Debug] = ColorGreen,
        [LogLevel.Trace] = ColorOrange,
        [LogLevel.Custom] = ColorWhite,
    };
}
