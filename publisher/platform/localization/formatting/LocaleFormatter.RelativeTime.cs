namespace Quenza.Content.QLocalization;

public partial class LocaleFormatter
{
    public const int ReltimeBlank = 0;
    public const int ReltimeAgo = 1;
    public const int ReltimeIn = 2;
    public const int ReltimeDecimal = 4;
    public const int ReltimeSec = 8;
    public const int ReltimeMin = 16;
    public const int ReltimeHrs = 32;
    public const int ReltimeDay = 64;
    public const int ReltimeWks = 128;
    public const int ReltimeMth = 256;
    public const int ReltimeYrs = 512;
    public const int ReltimeDefault = 1024;
    public const int ReltimeMedium = 2048;
    public const int ReltimeShort = 4096;

    private const string ReltimeFlags = "-+.smhdwMy$#%";
    private const int AllUnits = ReltimeSec | ReltimeMin | ReltimeHrs | ReltimeDay | ReltimeWks | ReltimeMth | ReltimeYrs;
    private const int DefaultMaxUnits = 2;

    private static readonly (int Flag, int Seconds, string Code)[] ReltimeUnits =
    [
        (ReltimeYrs, 31_536_000, "YRS"), (ReltimeMth, 2_592_000, "MTH"), (ReltimeWks, 604_800, "WKS"), (ReltimeDay, 86_400, "DAY"),
        (ReltimeHrs, 3_600, "HRS"), (ReltimeMin, 60, "MIN"), (ReltimeSec, 1, "SEC"),
    ];

    /// <summary>Formats a duration, such as "2 days ago".</summary>
    /// <param name="duration">The duration in seconds.</param>
    /// <param name="flags">
    /// One character per option. "-" means ago, "+" from now. The units are "y", "M", "w", "d", "h", "m" and "s". "." allows one decimal,
    /// "$" limits the text to two units, and "#" and "%" select shorter wordings.
    /// </param>
    public string formatRelativeTime(int duration, string flags) =>
        formatRelativeTimeRaw(duration, flags.Aggregate(ReltimeBlank, static (bits, flag) => bits | ParseFlag(flag)));

    public string formatRelativeTimeRaw(int duration, int flags)
    {
        if ((flags & AllUnits) == 0)
        {
            flags |= ReltimeDefault | (AllUnits & ~ReltimeWks);
        }

        var direction = (flags & (ReltimeAgo | ReltimeIn)) switch
        {
            ReltimeIn => "IN",
            ReltimeAgo => "AGO",
            _ => "BLANK",
        };
        var wording = (flags & ReltimeMedium) != 0 ? "MEDIUM" : (flags & ReltimeShort) != 0 ? "SHORT" : direction;
        var language = localeSelector.CurrentLocale.Code[..2];
        var between = language switch
        {
            "he" => " ו-",
            "ja" or "ko" or "zh" => "",
            _ => " ",
        };
        var pieces = SplitIntoUnits(duration, flags).Select(part => FormatUnit(part.Value, $"RELTIME_{wording}_{part.Code}", language));
        return GetRequiredFormat($"RELTIME_{direction}").Replace("{time}", string.Join(between, pieces), StringComparison.Ordinal);
    }

    /// <summary>
    /// Parses the templates for each plural form, such as "singular:{n} day|plural:{n} days". The keys are the plural forms.
    /// </summary>
    public Dictionary<string, string> parseReltimeDefinition(string definition)
    {
        var templates = new Dictionary<string, string>();
        foreach (var part in definition.Split('|'))
        {
            var fields = part.Split(':');
            templates[fields[0]] = fields[1];
        }

        return templates;
    }

    private static int ParseFlag(char flag) => ReltimeFlags.IndexOf(flag, StringComparison.Ordinal) is >= 0 and var bit
        ? 1 << bit
        : throw new ArgumentException($"A length of time has no flag '{flag}'.");

    /// <summary>
    /// Splits a duration into units, largest first. If the flags allow that, the smallest unit includes a fraction for the rest.
    /// </summary>
    private static List<(string Code, double Value)> SplitIntoUnits(int duration, int flags)
    {
        var parts = new List<(string Code, double Value)>();
        var (rest, last) = (duration, 1);
        foreach (var (flag, seconds, code) in ReltimeUnits)
        {
            if ((flags & flag) != 0 && seconds <= rest)
            {
                Take(seconds, code);
                if ((flags & ReltimeDefault) != 0 && parts.Count == DefaultMaxUnits)
                {
                    break;
                }
            }
        }

        if (parts.Count == 0)
        {
            var fitting = ReltimeUnits.FirstOrDefault(unit => unit.Seconds <= rest, ReltimeUnits[^1]);
            Take(fitting.Seconds, fitting.Code);
        }

        if (rest > 0 && (flags & (ReltimeDecimal | ReltimeDefault)) != 0)
        {
            var (code, value) = parts[^1];
            parts[^1] = (code, Math.Round(value + ((double)rest / last), (flags & ReltimeDecimal) != 0 ? 1 : 0));
        }

        return parts;

        void Take(int seconds, string code)
        {
            parts.Add((code, rest / seconds));
            (rest, last) = (rest % seconds, seconds);
        }
    }

    private string FormatUnit(double value, string key, string language)
    {
        var category = (language, value) switch
        {
            ("he", 2) => "two",
            ("ar", 1) => "one",
            _ => LocaleEnums.StringValue(localeSelector.CurrentLocale.Pluralizer.ForDecimal((decimal)value)),
        };
        return parseReltimeDefinition(GetRequiredFormat(key)).TryGetValue(category, out var template)
            ? InsertNumber(template, formatNumber(value))
            : throw new KeyNotFoundException($"The wording '{key}' has no form '{category}' in {localeSelector.CurrentLocale.Code}.");
    }
}
