namespace Nexo;

/// <summary>Manages files that are named after their creation time. Only the latest files are kept.</summary>
public static class DatedFiles
{
    /// <summary>Returns the files that must be deleted to keep only the latest <paramref name="maxCount"/> files.</summary>
    /// <remarks>Files dated in the future were created while the clock was wrong. They are deleted first.</remarks>
    /// <param name="currentName">The name that a file created now would have.</param>
    /// <param name="maxCount">The number of files to keep.</param>
    public static string[] FindFilesToDelete(string[] files, string currentName, int maxCount)
    {
        var sortedFiles = files.Order(StringComparer.Ordinal).ToArray();
        var pastCount = sortedFiles.Count(file => string.CompareOrdinal(file, currentName) <= 0);
        var pastFiles = sortedFiles[..pastCount];
        var futureFiles = sortedFiles[pastCount..];
        return [.. futureFiles.Concat(pastFiles).SkipLast(maxCount)];
    }
}
