using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

/// <summary>Compares the examples of a README with the test that compiles them.</summary>
internal static partial class ReadmeExamples
{
    /// <summary>The examples that the calling file lacks, and a word for a README without any.</summary>
    public static IEnumerable<string> Missing(string readme, [CallerFilePath] string test = "")
    {
        var source = Squeeze(File.ReadAllText(test));
        var examples = CodeBlock().Matches(File.ReadAllText(Path.Combine(Path.GetDirectoryName(test)!, readme))).Select(static block => block.Groups[1].Value);
        return examples.DefaultIfEmpty("no example").Where(example => !source.Contains(Squeeze(example), StringComparison.Ordinal));
    }

    private static string Squeeze(string code) => Spaces().Replace(code, " ").Trim();

    [GeneratedRegex(@"```csharp\n(.*?)```", RegexOptions.Singleline)]
    private static partial Regex CodeBlock();

    [GeneratedRegex(@"\s+")]
    private static partial Regex Spaces();
}
