using System.Globalization;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Bake;

/// <summary>
/// Checks that all sprites exist whose names the game builds from an ID and a level. They are listed in "needed.txt", one pattern per line,
/// such as "crops/{tomato wheat}-{1..11}".
/// </summary>
/// <remarks>
/// Inside braces, "standard/crop.json" stands for all IDs in that data file, and "-standard/crop.json" removes them again.
/// </remarks>
internal static partial class NeededPictures
{
    private const string File = "needed.txt";

    /// <summary>Returns an error message for each required sprite that has not been drawn.</summary>
    public static IEnumerable<string> Faults(string source, IReadOnlyCollection<string> drawn)
    {
        var file = Path.Combine(source, File);
        var data = Path.Combine(source, "..", "data");
        var lines = System.IO.File.Exists(file) ? System.IO.File.ReadAllLines(file) : [];
        for (var i = 0; i < lines.Length; i++)
        {
            if (lines[i].Length > 0 && lines[i][0] != '#')
            {
                foreach (var name in Names(lines[i].Trim(), data).Where(n => !drawn.Contains(n)))
                {
                    yield return new AssetException(file, $"the picture '{name}' is missing; draw it in '{name}.svg'", i + 1).Faults[0];
                }
            }
        }
    }

    private static IEnumerable<string> Names(string line, string data)
    {
        if (Choice().Match(line) is not { Success: true } choice)
        {
            return [line];
        }

        return Values(choice, data).SelectMany(value => Names(line[..choice.Index] + value + line[(choice.Index + choice.Length)..], data));
    }

    private static IEnumerable<string> Values(Match choice, string data)
    {
        if (choice.Groups["first"].Success)
        {
            var first = int.Parse(choice.Groups["first"].Value, CultureInfo.InvariantCulture);
            var last = int.Parse(choice.Groups["last"].Value, CultureInfo.InvariantCulture);
            return Enumerable.Range(first, last - first + 1).Select(n => n.ToString(CultureInfo.InvariantCulture));
        }

        return choice.Groups["words"].Value.Split(' ', StringSplitOptions.RemoveEmptyEntries).Aggregate(
            Enumerable.Empty<string>(),
            (values, word) => !word.EndsWith(".json", StringComparison.Ordinal) ? values.Append(word)
                : word[0] == '-' ? values.Except(Ids(Path.Combine(data, word[1..])))
                : values.Concat(Ids(Path.Combine(data, word))));
    }

    private static string[] Ids(string file)
    {
        try
        {
            using var json = JsonDocument.Parse(System.IO.File.ReadAllBytes(file));
            return json.RootElement.ValueKind == JsonValueKind.Array
                ? [.. json.RootElement.EnumerateArray().Select(static id => id.GetString()!)]
                : [.. json.RootElement.EnumerateObject().Select(static entry => entry.Name)];
        }
        catch (JsonException e)
        {
            throw new AssetException(file, e.Message, (int)(e.LineNumber ?? 0) + 1);
        }
    }

    [GeneratedRegex(@"\{((?<first>\d+)\.\.(?<last>\d+)|(?<words>[^}]*))\}")]
    private static partial Regex Choice();
}
