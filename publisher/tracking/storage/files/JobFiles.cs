using System.Globalization;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>
/// The files of a job storage. A line stays until its job is done or stands in a newer file, so a program that is killed at any moment loses
/// none; at worst a job is found twice, and then counts once. Used by one thread at a time.
/// </summary>
internal sealed partial class JobFiles(IFileSystem fileSystem, string folder, string stem)
{
    /// <summary>Stands for the number of a file whose name has none.</summary>
    public const int NoNumber = -1;

    private readonly Dictionary<JobStamp, (JobFile File, int Line)> _places = [];
    private readonly HashSet<JobFile> _untidy = [];
    private int _nextNumber;

    /// <summary>Jobs that are still needed.</summary>
    public int Count => _places.Count;

    /// <summary>Bytes of all files.</summary>
    public long Size { get; private set; }

    public bool Contains(JobStamp stamp) => _places.ContainsKey(stamp);

    /// <summary>Gives up the lines of jobs that are done.</summary>
    public void Remove(IEnumerable<JobStamp> stamps)
    {
        foreach (var stamp in stamps)
        {
            if (_places.Remove(stamp, out var place))
            {
                place.File.Needed--;
                _untidy.Add(place.File);
            }
        }
    }

    /// <summary>Gives up all lines of the files with these numbers.</summary>
    public void Remove(int first, int end)
    {
        var files = _places.Values.Select(static place => place.File).Distinct()
            .Where(file => NumberOf(file.Path) is var number && number >= first && number < end)
            .ToHashSet();
        Remove([.. _places.Where(place => files.Contains(place.Value.File)).Select(static place => place.Key)]);
    }

    /// <summary>Deletes the files in which something is done; what is still needed of them moves to files of its own.</summary>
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
                        // What replaces the lines of all that go must not be lost with the power.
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

    /// <summary>Logs a failure. That a folder is missing or closed to the game is no error.</summary>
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
        if (_places.TryGetValue(stamp, out var old) && (--old.File.Needed == 0 || stamp.IsPassing))
        {
            _untidy.Add(old.File);
        }

        _places[stamp] = (file, file.Lines.Count);
        file.Lines.Add(stamp);
        file.Needed++;
    }

    /// <summary>
    /// Nothing new comes to what has moved on: it is the oldest there is, so the next batch takes it as a whole, and it need not move again.
    /// </summary>
    private void MoveOn(JobFile file)
    {
        if (file == _current)
        {
            Release();
        }

        JobLine[] needed = [.. file.Lines
            .Zip(ReadLines(file.Path), static (stamp, text) => new JobLine(stamp, text))
            .Where((line, number) => _places.TryGetValue(line.Stamp, out var place) && place == (file, number))];
        var (current, stream) = (_current, _stream);
        (_current, _stream) = (null, null);
        Write(needed);
        Flush();
        Release();
        (_current, _stream) = (current, stream);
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
