using System.Text.RegularExpressions;
using Nexo;
using Quenza.Core.Util.Storage.Profiling;

namespace Quenza.Core.Util;

/// <summary>Reads and writes files on disk, and finds all files in a folder.</summary>
public static class FileUtil
{
    /// <summary>Calls an action with the path of each file in a folder and its subfolders. The paths use "/" as the separator.</summary>
    /// <param name="pattern">
    /// A regular expression that the paths must match, or null for all files. On Windows, the matched paths still contain backslashes.
    /// </param>
    public static Result<string> RecurseFiles(string folderPath, string? pattern, Action<string> action)
    {
        try
        {
            VisitFiles(folderPath, pattern == null ? null : new Regex(pattern), action);
            return Result<string>.Success();
        }
        catch (Exception e)
        {
            return Result<string>.Error("Could not recurse files.", exception: e);
        }
    }

    public static byte[] ReadAllBytes(string path)
    {
        var bytes = AtomicFile.ReadBytes(path);
        StorageProfiler.RegisterStorageInputTransfer(path, (ulong)bytes.Length);
        return bytes;
    }

    public static void WriteAllBytes(string path, byte[] bytes)
    {
        LockedFile.RetryWhileLocked(() => File.WriteAllBytes(path, bytes));
        StorageProfiler.RegisterStorageOutputTransfer(path, (ulong)bytes.Length);
    }

    private static void VisitFiles(string folderPath, Regex? pattern, Action<string> action)
    {
        var files = Directory.GetFiles(folderPath);
        var folders = Directory.GetDirectories(folderPath);
        foreach (var file in files.Where(file => pattern?.IsMatch(file) != false))
        {
            action(file.Replace('\\', '/'));
        }

        foreach (var folder in folders)
        {
            VisitFiles(folder, pattern, action);
        }
    }
}
