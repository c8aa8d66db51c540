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

    /// <summary>
    /// The characters that stand for the "Reltime" constants in <see cref="formatRelativeTime"/>. The position of a character is the bit
    /// number of its constant.
    /// </summary>
    private const string FlagCharacters = "-+.smhdwMy$#%";
    private const int AllUnitFlags = ReltimeSec | ReltimeMin | ReltimeHrs | ReltimeDay | ReltimeWks | ReltimeMth | ReltimeYrs;
    private const int DefaultMaxUnitCount = 2;

    /// <summary>All units of time, from largest to smallest.</summary>
    private static readonly (int Flag, int Seconds, string Code)[] AllUnits =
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

    /// <summary>Formats a duration, such as "2 days ago".</summary>
    /// <param name="duration">The duration in seconds.</param>
    /// <param name="flags">A combination of this class's "Reltime" constants, such as <see cref="ReltimeAgo"/>.</param>
    public string formatRelativeTimeRaw(int duration, int flags)
    {
        // If the caller specifies no unit, all units except weeks are used.
        const int DefaultUnitFlags = ReltimeDefault | (AllUnitFlags & ~ReltimeWks);
        var hasUnit = (flags & AllUnitFlags) != 0;
        var flagsWithUnits = hasUnit ? flags : flags | DefaultUnitFlags;

        var direction = GetDirection(flags);
        var template = GetRequiredFormat($"RELTIME_{direction}");
        var unitStyle = GetUnitStyle(flags, direction);
        var language = localeSelector.CurrentLocale.Code[..2];
        var units = SplitIntoUnits(duration, flagsWithUnits)
            .Select(unit => FormatUnit(unit.Value, $"RELTIME_{unitStyle}_{unit.Code}", language));
        return template.Replace("{time}", string.Join(GetUnitSeparator(language), units), StringComparison.Ordinal);
    }

    /// <summary>
    /// Parses the templates for each plural form, such as "singular:{n} day|plural:{n} days". The keys are the plural forms.
    /// </summary>
    public Dictionary<string, string> parseReltimeDefinition(string definition)
    {
        var templates = new Dictionary<string, string>();
        foreach (var part in definition.Split('|'))
        {
            var nameAndTemplate = part.Split(':');
            templates[nameAndTemplate[0]] = nameAndTemplate[1];
        }

        return templates;
    }

    private static string GetDirection(int flags) => (flags & (ReltimeAgo | ReltimeIn)) switch
    {
        ReltimeIn => "IN",
        ReltimeAgo => "AGO",
        _ => "BLANK",
    };

    private static string GetUnitStyle(int flags, string direction)
    {
        if ((flags & ReltimeMedium) != 0)
        {
            return "MEDIUM";
        }

        return (flags & ReltimeShort) != 0 ? "SHORT" : direction;
    }

    private static string GetUnitSeparator(string language) => language switch
    {
        "he" => " ו-",
        "ja" or "ko" or "zh" => "",
        _ => " ",
    };

    private static int ParseFlag(char flag)
    {
        var bitNumber = FlagCharacters.IndexOf(flag, StringComparison.Ordinal);
        if (bitNumber < 0)
        {
            throw new ArgumentException($"Relative times have no flag '{flag}'.");
        }

        return 1 << bitNumber;
    }

    /// <summary>
    /// Splits a duration into units, from largest to smallest. Depending on the flags, the rest is dropped, or added to the smallest unit,
    /// which is then rounded to an integer or to one decimal.
    /// </summary>
    private static List<(string Code, double Value)> SplitIntoUnits(int duration, int flags)
    {
        var units = new List<(string Code, double Value)>();
        var remainingSeconds = duration;
        var smallestUnitSeconds = 1;
        foreach (var (flag, unitSeconds, code) in AllUnits)
        {
            if ((flags & flag) == 0 || unitSeconds > remainingSeconds)
            {
                continue;
            }

            AddUnit(unitSeconds, code);
            if ((flags & ReltimeDefault) != 0 && units.Count == DefaultMaxUnitCount)
            {
                break;
            }
        }

        // The duration is shorter than every unit that the caller specified, so a smaller unit is used.
        if (units.Count == 0)
        {
            var largestFittingUnit = AllUnits.FirstOrDefault(unit => unit.Seconds <= remainingSeconds, AllUnits[^1]);
            AddUnit(largestFittingUnit.Seconds, largestFittingUnit.Code);
        }

        if (remainingSeconds > 0 && (flags & (ReltimeDecimal | ReltimeDefault)) != 0)
        {
            var (code, value) = units[^1];
            var decimals = (flags & ReltimeDecimal) != 0 ? 1 : 0;
            units[^1] = (code, Math.Round(value + ((double)remainingSeconds / smallestUnitSeconds), decimals));
        }

        return units;

        void AddUnit(int unitSeconds, string code)
        {
            units.Add((code, remainingSeconds / unitSeconds));
            remainingSeconds %= unitSeconds;
            smallestUnitSeconds = unitSeconds;
        }
    }

    /// <summary>Formats the value of one unit, such as "2 days".</summary>
    /// <param name="formatName">The name of the format that contains the unit's plural forms.</param>
    private string FormatUnit(double value, string formatName, string language)
    {
        // The formats of Hebrew and Arabic contain forms that the plural rules of these languages do not return.
        var pluralForm = (language, value) switch
        {
            ("he", 2) => "two",
            ("ar", 1) => "one",
            _ => LocaleEnums.StringValue(localeSelector.CurrentLocale.Pluralizer.ForDecimal((decimal)value)),
        };
        if (!parseReltimeDefinition(GetRequiredFormat(formatName)).TryGetValue(pluralForm, out var template))
        {
            throw new KeyNotFoundException(
                $"The format '{formatName}' has no plural form '{pluralForm}' in {localeSelector.CurrentLocale.Code}.");
        }

        return InsertNumber(template, formatNumber(value));
    }
}
