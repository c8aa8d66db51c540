using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

/// <summary>Compares the C# examples of a README with the test file that compiles them.</summary>
internal static partial class ReadmeExamples
{
    /// <summary>Returns the examples that the calling test file does not contain, or "no example" if the README has none.</summary>
    /// <param name="readme">The path of the README, relative to the calling file.</param>
    /// <param name="test">The path of the calling file. The compiler fills it in.</param>
    public static IEnumerable<string> FindMissing(string readme, [CallerFilePath] string test = "")
    {
        var testCode = NormalizeSpaces(File.ReadAllText(test));
        var readmePath = Path.Combine(Path.GetDirectoryName(test)!, readme);
        var examples = CodeBlock().Matches(File.ReadAllText(readmePath)).Select(static block => block.Groups[1].Value);
        return examples
            .DefaultIfEmpty("no example")
            .Where(example => !testCode.Contains(NormalizeSpaces(example), StringComparison.Ordinal));
    }

    private static string NormalizeSpaces(string code) => Spaces().Replace(code, " ").Trim();

    [GeneratedRegex(@"```csharp\n(.*?)```", RegexOptions.Singleline)]
    private static partial Regex CodeBlock();

    [GeneratedRegex(@"\s+")]
    private static partial Regex Spaces();
}
