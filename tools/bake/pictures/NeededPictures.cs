using System.Globalization;
using System.Text.RegularExpressions;

namespace Bake;

/// <summary>
/// The names that the game looks up by id and level, from the file "needed.txt": one a line, with choices such as "crops/{tomato wheat}-{1..11}".
/// </summary>
internal static partial class NeededPictures
{
    public const string File = "needed.txt";

    /// <summary>A fault for each needed picture that nobody has drawn.</summary>
    public static IEnumerable<string> Faults(string source, IReadOnlyCollection<string> drawn)
    {
        var file = Path.Combine(source, File);
        var lines = System.IO.File.Exists(file) ? System.IO.File.ReadAllLines(file) : [];
        for (var i = 0; i < lines.Length; i++)
        {
            if (lines[i].Length > 0 && lines[i][0] != '#')
            {
                foreach (var name in Names(lines[i].Trim()).Where(n => !drawn.Contains(n)))
                {
                    yield return new AssetException(file, $"the picture '{name}' is missing", i + 1).Faults[0];
                }
            }
        }
    }

    private static IEnumerable<string> Names(string line)
    {
        if (Choice().Match(line) is not { Success: true } choice)
        {
            return [line];
        }

        return Values(choice).SelectMany(value => Names(line[..choice.Index] + value + line[(choice.Index + choice.Length)..]));
    }

    private static IEnumerable<string> Values(Match choice)
    {
        if (!choice.Groups["first"].Success)
        {
            return choice.Groups["words"].Value.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        }

        var first = int.Parse(choice.Groups["first"].Value, CultureInfo.InvariantCulture);
        var last = int.Parse(choice.Groups["last"].Value, CultureInfo.InvariantCulture);
        return Enumerable.Range(first, last - first + 1).Select(n => n.ToString(CultureInfo.InvariantCulture));
    }

    [GeneratedRegex(@"\{((?<first>\d+)\.\.(?<last>\d+)|(?<words>[^}]*))\}")]
    private static partial Regex Choice();
}
