namespace Nexo;

/// <summary>Files that are named by the time at which they were written, and of which only the last few are kept.</summary>
public static class DatedFiles
{
    /// <summary>Those to remove. Names later than the present one are from a clock that was ahead, and go first.</summary>
    /// <param name="present">The name that a file written now has.</param>
    public static string[] Surplus(string[] files, string present, int kept)
    {
        Array.Sort(files, StringComparer.Ordinal);
        var next = files.Count(file => string.CompareOrdinal(file, present) <= 0);
        return [.. files[next..].Concat(files[..next]).SkipLast(kept)];
    }
}
