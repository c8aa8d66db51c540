using System.Globalization;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Manages the files of a job storage. Must not be used by several threads at the same time.</summary>
/// <remarks>
/// A line is kept until its job is done or written to a newer file, so no job is lost if the program is killed. At worst, a job is found in
/// two files after a restart, and loaded only once.
/// </remarks>
internal sealed partial class JobFiles(IFileSystem fileSystem, string folder, string stem)
{
    /// <summary>The number of files whose names contain no number.</summary>
    public const int NoNumber = -1;

    private readonly Dictionary<JobStamp, (JobFile File, int Line)> _places = [];
    private readonly HashSet<JobFile> _untidy = [];
    private int _nextNumber;

    /// <summary>The number of jobs that are still needed.</summary>
    public int Count => _places.Count;

    /// <summary>The total size of all files in bytes.</summary>
    public long Size { get; private set; }

    public bool Contains(JobStamp stamp) => _places.ContainsKey(stamp);

    /// <summary>Marks the lines of jobs that are done as no longer needed.</summary>
    public void Remove(IEnumerable<JobStamp> stamps)
    {
        foreach (var stamp in stamps)
        {
            if (_places.Remove(stamp, out var location))
            {
                location.File.Needed--;
                _untidy.Add(location.File);
            }
        }
    }

    /// <summary>Marks all lines in a range of files as no longer needed.</summary>
    /// <param name="first">The number of the first file.</param>
    /// <param name="end">The number after that of the last file.</param>
    public void Remove(int first, int end)
    {
        var files = _places.Values.Select(static location => location.File).Distinct().Where(IsInRange).ToHashSet();
        Remove([.. _places.Where(entry => files.Contains(entry.Value.File)).Select(static entry => entry.Key)]);

        bool IsInRange(JobFile file)
        {
            var number = NumberOf(file.Path);
            return number >= first && number < end;
        }
    }

    /// <summary>Deletes the files that contain jobs that are done. Lines that are still needed are moved to new files first.</summary>
    public void Tidy()
    {
        var isFlushed = false;
        foreach (var file in _untidy.ToArray())
        {
            try
            {
                if (file.Needed > 0 && !_isBlocked)
                {
                    MoveOn(file);
                }

                if (file.Needed == 0)
                {
                    if (!isFlushed)
                    {
                        // The new copies of moved lines must be safe from a power failure before the old ones are deleted.
                        Flush();
                        isFlushed = true;
                    }

                    Delete(file);
                }
            }
            catch (Exception e)
            {
                _untidy.Remove(file);
                Report(e, string.Create(CultureInfo.InvariantCulture, $"Could not delete batchId {NumberOf(file.Path)}: {file.Path}"));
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

    /// <summary>Logs an exception. Missing and inaccessible folders do not count as errors.</summary>
    public static void Report(Exception e, string message, string? accessMessage = null)
    {
        if (e is DirectoryNotFoundException or UnauthorizedAccessException)
        {
            Log<FileJobStorageLog>.Info(e, accessMessage ?? message);
        }
        else
        {
            Log<FileJobStorageLog>.Error(e, message);
        }
    }

    private void Place(JobStamp stamp, JobFile file)
    {
        if (_places.TryGetValue(stamp, out var oldLocation))
        {
            oldLocation.File.Needed--;
            if (oldLocation.File.Needed == 0 || stamp.IsPassing)
            {
                _untidy.Add(oldLocation.File);
            }
        }

        _places[stamp] = (file, file.Lines.Count);
        file.Lines.Add(stamp);
        file.Needed++;
    }

    /// <summary>Moves the lines that are still needed to a new file, to which nothing else is written.</summary>
    /// <remarks>These jobs are the oldest, so the next batch contains all of them, and their lines do not have to be moved again.</remarks>
    private void MoveOn(JobFile file)
    {
        if (file == _current)
        {
            Release();
        }

        JobLine[] neededLines = [.. file.Lines
            .Zip(ReadLines(file.Path), static (stamp, text) => new JobLine(stamp, text))
            .Where((line, index) => _places.TryGetValue(line.Stamp, out var location) && location == (file, index))];

        // Writes to a new file, and continues with the current one afterwards.
        var currentFile = _current;
        var currentStream = _stream;
        _current = null;
        _stream = null;
        Write(neededLines);
        Flush();
        Release();
        _current = currentFile;
        _stream = currentStream;
    }

    private void Delete(JobFile file)
    {
        if (file == _current)
        {
            Release();
        }

        Log<FileJobStorageLog>.Trace("Deleting file {0}", file.Path);
        if (fileSystem.File.Exists(file.Path))
        {
            fileSystem.File.SetAttributes(file.Path, FileAttributes.Normal);
            fileSystem.File.Delete(file.Path);
        }

        Grow(file, -file.Size);
        _untidy.Remove(file);
    }

    private void Grow(JobFile file, long bytes)
    {
        file.Size += bytes;
        Size += bytes;
    }
}
