using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

/// <summary>Compares the C# examples of a README with the test file that compiles them.</summary>
internal static partial class ReadmeExamples
{
    /// <summary>Returns the examples that the calling test file does not contain, or "no example" if the README has none.</summary>
    /// <param name="readmePath">The path of the README, relative to the calling file.</param>
    /// <param name="testFile">The path of the calling file. The compiler fills it in.</param>
    public static IEnumerable<string> FindMissing(string readmePath, [CallerFilePath] string testFile = "")
    {
        var testCode = NormalizeSpaces(File.ReadAllText(testFile));
        var readme = File.ReadAllText(Path.Combine(Path.GetDirectoryName(testFile)!, readmePath));
        var examples = CodeBlock().Matches(readme).Select(static block => block.Groups[1].Value);
        return examples
            .DefaultIfEmpty("no example")
            .Where(example => !testCode.Contains(NormalizeSpaces(example), StringComparison.Ordinal));
    }

    /// <summary>Replaces each line break and indentation by a single space.</summary>
    private static string NormalizeSpaces(string code) => Spaces().Replace(code, " ").Trim();

    [GeneratedRegex(@"```csharp\n(.*?)```", RegexOptions.Singleline)]
    private static partial Regex CodeBlock();

    [GeneratedRegex(@"\s+")]
    private static partial Regex Spaces();
}
