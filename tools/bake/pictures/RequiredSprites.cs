using System.Globalization;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Bake;

/// <summary>Checks that a sprite exists for every name that the game builds from an ID and a level.</summary>
/// <remarks>
/// The names are listed in "needed.txt", one pattern per line, such as "crops/{tomato wheat}-{1..11}". Inside braces, "standard/crop.json"
/// stands for all IDs in that data file, and "-standard/crop.json" removes them again.
/// </remarks>
internal static partial class RequiredSprites
{
    private const string ListFile = "needed.txt";

    /// <summary>Returns an error message for each required sprite that has not been drawn.</summary>
    public static IEnumerable<string> FindMissing(string artFolder, IReadOnlyCollection<string> existingNames)
    {
        var listPath = Path.Combine(artFolder, ListFile);
        if (!File.Exists(listPath))
        {
            yield break;
        }

        var dataFolder = Path.GetFullPath(Path.Combine(artFolder, "..", "data"));
        var lines = File.ReadAllLines(listPath);
        for (var i = 0; i < lines.Length; i++)
        {
            if (lines[i].Length == 0 || lines[i][0] == '#')
            {
                continue;
            }

            var missingNames = ExpandPattern(lines[i].Trim(), dataFolder).Where(name => !existingNames.Contains(name));
            foreach (var name in missingNames)
            {
                var error = new AssetException(listPath, $"the picture '{name}' is missing; draw it in '{name}.svg'", line: i + 1);
                yield return error.Message;
            }
        }
    }

    /// <summary>Returns all names that match a pattern, by replacing each choice in braces with all of its values.</summary>
    private static IEnumerable<string> ExpandPattern(string pattern, string dataFolder)
    {
        var choice = ChoicePattern().Match(pattern);
        if (!choice.Success)
        {
            return [pattern];
        }

        var start = pattern[..choice.Index];
        var end = pattern[(choice.Index + choice.Length)..];
        return GetChoiceValues(choice, dataFolder).SelectMany(value => ExpandPattern(start + value + end, dataFolder));
    }

    private static IEnumerable<string> GetChoiceValues(Match choice, string dataFolder)
    {
        if (choice.Groups["first"].Success)
        {
            var first = int.Parse(choice.Groups["first"].Value, CultureInfo.InvariantCulture);
            var last = int.Parse(choice.Groups["last"].Value, CultureInfo.InvariantCulture);
            return Enumerable.Range(first, last - first + 1).Select(static number => number.ToString(CultureInfo.InvariantCulture));
        }

        var values = Enumerable.Empty<string>();
        foreach (var word in choice.Groups["words"].Value.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (!word.EndsWith(".json", StringComparison.Ordinal))
            {
                values = values.Append(word);
            }
            else if (word[0] == '-')
            {
                // For example, "-standard/crop.json" removes the IDs in that file.
                values = values.Except(ReadIds(Path.Combine(dataFolder, word[1..])));
            }
            else
            {
                values = values.Concat(ReadIds(Path.Combine(dataFolder, word)));
            }
        }

        return values;
    }

    /// <summary>Reads the IDs in a data file, which contains either an array of IDs or an object with an entry for each ID.</summary>
    private static string[] ReadIds(string path)
    {
        using var json = JsonFile.Read(path);
        var root = json.RootElement;
        return root.ValueKind switch
        {
            JsonValueKind.Object => [.. root.EnumerateObject().Select(static entry => entry.Name)],
            JsonValueKind.Array when root.EnumerateArray().All(static id => id.ValueKind == JsonValueKind.String) =>
                [.. root.EnumerateArray().Select(static id => id.GetString()!)],
            _ => throw new AssetException(path, "must contain a list of IDs in quotation marks, or an object with an entry for each ID"),
        };
    }

    [GeneratedRegex(@"\{((?<first>\d+)\.\.(?<last>\d+)|(?<words>[^}]*))\}")]
    private static partial Regex ChoicePattern();
}
