using System.Globalization;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Manages the files in which jobs are stored. Must not be used by several threads at the same time.</summary>
/// <remarks>
/// A line is kept until its job is done or has been written to a newer file, so no job is lost if the program is killed. After a restart, a
/// job can be found in two files. It is loaded only once, unless its lines contain no ID.
/// </remarks>
internal sealed partial class JobFiles(IFileSystem fileSystem, string folder, string fileNamePrefix)
{
    /// <summary>The value used if a file name contains no number.</summary>
    public const int NoNumber = -1;

    // The position of the latest line for each job that is still needed.
    private readonly Dictionary<JobId, (JobFile File, int Line)> _locations = [];

    // The files with lines that are no longer needed.
    private readonly HashSet<JobFile> _outdatedFiles = [];
    private int _nextNumber;

    /// <summary>The number of stored jobs that have not been completed.</summary>
    public int Count => _locations.Count;

    /// <summary>The total size of all files in bytes.</summary>
    public long Size { get; private set; }

    public bool Contains(JobId jobId) => _locations.ContainsKey(jobId);

    /// <summary>Marks the lines of completed jobs as no longer needed.</summary>
    public void Remove(IEnumerable<JobId> jobIds)
    {
        foreach (var jobId in jobIds)
        {
            if (_locations.Remove(jobId, out var location))
            {
                location.File.NeededLineCount--;
                _outdatedFiles.Add(location.File);
            }
        }
    }

    /// <summary>Marks all lines in a range of files as no longer needed.</summary>
    /// <param name="first">The number of the first file.</param>
    /// <param name="end">The number of the last file plus 1.</param>
    public void Remove(int first, int end)
    {
        var files = _locations.Values.Select(static location => location.File).Distinct().Where(IsInRange).ToHashSet();
        Remove([.. _locations.Where(entry => files.Contains(entry.Value.File)).Select(static entry => entry.Key)]);

        bool IsInRange(JobFile file)
        {
            var number = GetNumber(file.Path);
            return number >= first && number < end;
        }
    }

    /// <summary>Deletes the files that contain completed jobs. Lines that are still needed are moved to new files first.</summary>
    public void DeleteOutdatedFiles()
    {
        var isFlushed = false;
        foreach (var file in _outdatedFiles.ToArray())
        {
            try
            {
                if (file.NeededLineCount > 0 && !_hasWriteFailed)
                {
                    MoveNeededLines(file);
                }

                if (file.NeededLineCount == 0)
                {
                    if (!isFlushed)
                    {
                        // The current file can contain newer lines for the same jobs, which must be safe from a power failure first.
                        Flush();
                        isFlushed = true;
                    }

                    Delete(file);
                }
            }
            catch (Exception e)
            {
                _outdatedFiles.Remove(file);
                var message = string.Create(CultureInfo.InvariantCulture, $"Could not delete batchId {GetNumber(file.Path)}: {file.Path}");
                LogException(e, message);
            }
        }
    }

    public void DeleteEmptyFolder()
    {
        if (fileSystem.Directory.Exists(folder) && fileSystem.Directory.GetFiles(folder).Length == 0)
        {
            fileSystem.Directory.Delete(folder);
        }
    }

    /// <summary>Logs an exception as an error, or only as information if a folder is missing or inaccessible.</summary>
    public static void LogException(Exception e, string message, string? accessDeniedMessage = null)
    {
        if (e is DirectoryNotFoundException or UnauthorizedAccessException)
        {
            Log<FileJobStorageLog>.Info(e, accessDeniedMessage ?? message);
        }
        else
        {
            Log<FileJobStorageLog>.Error(e, message);
        }
    }

    /// <summary>Registers a line that has been added to a file, and marks any earlier line for the same job as no longer needed.</summary>
    private void AddJob(JobId jobId, JobFile file)
    {
        if (_locations.TryGetValue(jobId, out var oldLocation))
        {
            oldLocation.File.NeededLineCount--;

            // A line without an ID must be deleted soon, because the job would be loaded twice after a restart.
            if (oldLocation.File.NeededLineCount == 0 || jobId.IsTemporary)
            {
                _outdatedFiles.Add(oldLocation.File);
            }
        }

        _locations[jobId] = (file, file.JobIds.Count);
        file.JobIds.Add(jobId);
        file.NeededLineCount++;
    }

    /// <summary>Copies the lines that are still needed to a separate new file, so that the given file can be deleted.</summary>
    /// <remarks>
    /// The jobs in these lines are the oldest ones, so they are usually sent together in the next batch. The new file can then be deleted
    /// without moving lines again.
    /// </remarks>
    private void MoveNeededLines(JobFile file)
    {
        if (file == _currentFile)
        {
            CloseStream();
        }

        JobLine[] neededLines = [.. file.JobIds
            .Zip(ReadLines(file.Path), static (jobId, text) => new JobLine(jobId, text))
            .Where((line, index) => IsNeeded(line.Id, file, index))];
        WriteToSeparateFile(neededLines);
    }

    /// <summary>Writes lines to a new file. The current file remains open for the lines that are written next.</summary>
    private void WriteToSeparateFile(JobLine[] lines)
    {
        var currentFile = _currentFile;
        var currentStream = _currentStream;
        _currentFile = null;
        _currentStream = null;
        try
        {
            // Write creates a file, because there is no current one.
            Write(lines);
            Flush();
            CloseStream();
        }
        finally
        {
            _currentFile = currentFile;
            _currentStream = currentStream;
        }
    }

    /// <summary>Returns whether a line is the latest one for a job that is still needed.</summary>
    private bool IsNeeded(JobId jobId, JobFile file, int lineIndex) =>
        _locations.TryGetValue(jobId, out var location) && location == (file, lineIndex);

    private void Delete(JobFile file)
    {
        if (file == _currentFile)
        {
            CloseStream();
        }

        Log<FileJobStorageLog>.Trace("Deleting file {0}", file.Path);
        if (fileSystem.File.Exists(file.Path))
        {
            fileSystem.File.SetAttributes(file.Path, FileAttributes.Normal);
            fileSystem.File.Delete(file.Path);
        }

        AddToSize(file, -file.Size);
        _outdatedFiles.Remove(file);
    }

    private void AddToSize(JobFile file, long bytes)
    {
        file.Size += bytes;
        Size += bytes;
    }
}
