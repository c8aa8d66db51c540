using System.Globalization;
using Quenza.Core.QLogger;

namespace Quenza.Qdk.Services.Common;

/// <content>Loads the files from previous runs.</content>
internal sealed partial class JobFiles
{
    /// <summary>Reads all files, oldest first.</summary>
    /// <param name="getJobId">Receives a line and the file's path. Returns the job's ID, or null if the line can be discarded.</param>
    public void Load(Func<string, string, JobId?> getJobId)
    {
        foreach (var path in FindFiles().OrderBy(GetNumber))
        {
            Log<FileJobStorageLog>.Info("Loading jobs from file {0}.", path);
            var number = GetNumber(path);
            _nextNumber = Math.Max(_nextNumber, number + 1);
            var file = new JobFile(path);
            AddToSize(file, fileSystem.File.Size(path));
            try
            {
                foreach (var line in ReadLines(path))
                {
                    var jobId = getJobId(line, path);
                    if (jobId == null)
                    {
                        // An empty ID keeps the place of the line, because the list contains one ID per line.
                        file.JobIds.Add(default);
                    }
                    else
                    {
                        AddJob(jobId.Value, file);
                    }
                }

                Log<FileJobStorageLog>.Info("Loaded {0} calls from {1}.", file.NeededLineCount, path);
                if (file.NeededLineCount == 0)
                {
                    _outdatedFiles.Add(file);
                }
            }
            catch (Exception e)
            {
                LogException(
                    e,
                    string.Create(
                        CultureInfo.InvariantCulture,
                        $"Error while loading track calls from file: {path} -- skipping remainder of file after line #{file.JobIds.Count}"),
                    accessDeniedMessage: "Access denied while loading track calls from file: " + path);
                IgnoreFile(file);
            }
        }
    }

    /// <summary>
    /// Prevents a file that could not be read completely from being deleted, because reading it may succeed after a restart.
    /// </summary>
    private void IgnoreFile(JobFile file)
    {
        _outdatedFiles.Remove(file);
        foreach (var jobId in file.JobIds)
        {
            if (_locations.TryGetValue(jobId, out var location) && location.File == file)
            {
                _locations.Remove(jobId);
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
            return Array.FindAll(paths, path => Path.GetFileName(path).StartsWith(fileNamePrefix, StringComparison.Ordinal));
        }
        catch (Exception e)
        {
            LogException(
                e,
                "Error while getting a file list from the directory " + folder,
                accessDeniedMessage: "Directory " + folder + " is inaccessible to get a file list");
            return [];
        }
    }

    /// <summary>Returns the number in a file's name, or <see cref="NoNumber"/>.</summary>
    private int GetNumber(string path)
    {
        var number = Path.GetFileNameWithoutExtension(path)[fileNamePrefix.Length..];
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
