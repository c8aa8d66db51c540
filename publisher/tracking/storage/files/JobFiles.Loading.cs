using System.Globalization;
using Quenza.Core.QLogger;

namespace Quenza.Qdk.Services.Common;

/// <content>Loads the files of previous runs.</content>
internal sealed partial class JobFiles
{
    /// <summary>Reads all files, oldest first.</summary>
    /// <param name="recognise">Accepts a line and the file's path. Returns the ID of the job, or null if the line is useless.</param>
    public void Load(Func<string, string, JobStamp?> recognise)
    {
        foreach (var path in FindFiles().OrderBy(NumberOf))
        {
            Log<FileJobStorageLog>.Info("Loading jobs from file {0}.", path);
            var number = NumberOf(path);
            _nextNumber = Math.Max(_nextNumber, number + 1);
            var file = new JobFile(path);
            Grow(file, fileSystem.File.Size(path));
            try
            {
                foreach (var line in ReadLines(path))
                {
                    var stamp = recognise(line, path);
                    if (stamp == null)
                    {
                        file.Lines.Add(default);
                    }
                    else
                    {
                        Place(stamp.Value, file);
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

    /// <summary>Ignores a file that could not be read to its end, because this may succeed after the next start.</summary>
    private void LeaveAlone(JobFile file)
    {
        _untidy.Remove(file);
        foreach (var stamp in file.Lines)
        {
            if (_places.TryGetValue(stamp, out var location) && location.File == file)
            {
                _places.Remove(stamp);
            }
        }
    }

    private string[] FindFiles()
    {
        try
        {
            if (!fileSystem.Directory.Exists(folder))
            {
                return [];
            }

            var paths = fileSystem.Directory.GetFiles(folder);
            return Array.FindAll(paths, path => Path.GetFileName(path).StartsWith(stem, StringComparison.Ordinal));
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

    /// <summary>Returns the number in a file's name, or <see cref="NoNumber"/>.</summary>
    private int NumberOf(string path)
    {
        var number = Path.GetFileNameWithoutExtension(path)[stem.Length..];
        return int.TryParse(number, CultureInfo.InvariantCulture, out var result) ? result : NoNumber;
    }

    /// <summary>Reads a file without locking it, so that other programs can still use it.</summary>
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
