using System.Globalization;
using Quenza.Core.QLogger;

namespace Quenza.Qdk.Services.Common;

/// <summary>What earlier runs have left.</summary>
internal sealed partial class JobFiles
{
    /// <summary>Reads all files, oldest first.</summary>
    /// <param name="recognise">Gives the stamp of the job in a line of a file; none when the line is worth nothing.</param>
    public void Load(Func<string, string, JobStamp?> recognise)
    {
        foreach (var path in FindFiles().OrderBy(NumberOf))
        {
            Log<FileJobStorageLog>.Info("Loading jobs from file {0}.", path);
            _nextNumber = Math.Max(_nextNumber, NumberOf(path) + 1);
            var file = new JobFile(path);
            Grow(file, fileSystem.File.Size(path));
            try
            {
                foreach (var line in ReadLines(path))
                {
                    if (recognise(line, path) is { } stamp)
                    {
                        Place(stamp, file);
                    }
                    else
                    {
                        file.Lines.Add(default);
                    }
                }

                Log<FileJobStorageLog>.Info("Loaded {0} calls from {1}.", file.Needed, path);
                if (file.Needed == 0)
                {
                    _untidy.Add(file);
                }
            }
            catch (Exception e)
            {
                Report(
                    e,
                    string.Create(
                        CultureInfo.InvariantCulture,
                        $"Error while loading track calls from file: {path} -- skipping remainder of file after line #{file.Lines.Count}"),
                    "Access denied while loading track calls from file: " + path);
                LeaveAlone(file);
            }
        }
    }

    /// <summary>Forgets a file whose end could not be read: it may be readable next time.</summary>
    private void LeaveAlone(JobFile file)
    {
        _untidy.Remove(file);
        foreach (var stamp in file.Lines)
        {
            if (_places.TryGetValue(stamp, out var place) && place.File == file)
            {
                _places.Remove(stamp);
            }
        }
    }

    private string[] FindFiles()
    {
        try
        {
            return fileSystem.Directory.Exists(folder)
                ? Array.FindAll(
                    fileSystem.Directory.GetFiles(folder), path => Path.GetFileName(path).StartsWith(stem, StringComparison.Ordinal))
                : [];
        }
        catch (Exception e)
        {
            Report(
                e,
                "Error while getting a file list from the directory " + folder,
                "Directory " + folder + " is inaccessible to get a file list");
            return [];
        }
    }

    /// <summary>The number in a file's name.</summary>
    private int NumberOf(string path) =>
        int.TryParse(Path.GetFileNameWithoutExtension(path)[stem.Length..], CultureInfo.InvariantCulture, out var number) ? number : NoNumber;

    /// <summary>Shares the file with all others, so that a mere reader is no hindrance.</summary>
    private IEnumerable<string> ReadLines(string path)
    {
        using var file = fileSystem.FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        using var reader = new StreamReader(file.Stream);
        while (reader.ReadLine() is { } line)
        {
            yield return line;
        }
    }
}
