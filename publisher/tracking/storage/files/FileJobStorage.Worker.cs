using System.Diagnostics;
using System.Globalization;
using System.Text;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <content>The work that is done on the worker thread.</content>
public partial class FileJobStorage<T>
{
    private const int LoggedLength = 10_240;

    // Leaves most of each frame to the game, even if three storages are loading at the same time.
    private static readonly TimeSpan LoadingTimePerFrame = TimeSpan.FromMilliseconds(1.5);

    // For each batch, the numbers of its first file and of the first file after it. The next batch begins with _firstFile.
    private readonly Dictionary<int, (int First, int End)> _batches = [];
    private int _firstFile = JobFiles.NoNumber;

    private static bool IsDiskFull(Exception e) => e is IOException && (e.HResult & 0xffff) is 28 or 39 or 112;

    private void LoadJobs()
    {
        Log<FileJobStorageLog>.Trace("Loading track calls from file storage.");
        var jobs = new OrderedDictionary<JobStamp, T>();
        var unstamped = new List<JobLine>();
        _files.Load((line, path) =>
        {
            if (Read(line, path) is not { } job)
            {
                return null;
            }

            var stamp = _serializer.GetStamp(job, out var isNew);
            if (isNew)
            {
                unstamped.Add(new JobLine(stamp, _serializer.Serialize(job)!));
            }

            jobs[stamp] = job;
            return stamp;
        });
        _files.Write(unstamped);
        _files.Tidy();
        OpenFile(0);
        _stored = _files.Count;
        if (jobs.Count > 0)
        {
            T[] loaded = [.. jobs.Values];
            _mainThreadDispatcher.Invoke(() => Announce(loaded));
        }
    }

    private T? Read(string line, string path)
    {
        if (JobLines.FindFault(line) is { } fault)
        {
            Log<FileJobStorageLog>.Info(
                "Corrupted data while validate saved call from line: {0} in file {1}. Reason: {2} -- skipping file.", line, path, fault);
            return null;
        }

        try
        {
            return _serializer.Read(line);
        }
        catch (Exception e)
        {
            Log<FileJobStorageLog>.Error(
                e, "Error while deserializing saved call from line: {0} in file {1} -- skipping line.", line, path);
            return null;
        }
    }

    /// <summary>Raises <see cref="OnJobLoaded"/> for a few jobs in each frame.</summary>
    /// <remarks>
    /// After the storage is disposed, the event is raised for all remaining jobs at once, so that subscribers can report jobs that they
    /// reject.
    /// </remarks>
    private void Announce(ReadOnlyMemory<T> jobs)
    {
        for (var start = Stopwatch.GetTimestamp(); _isDisposed || Stopwatch.GetElapsedTime(start) < LoadingTimePerFrame; jobs = jobs[1..])
        {
            if (jobs.IsEmpty)
            {
                return;
            }

            OnJobLoaded.SafeInvoke(Log<FileJobStorageLog>.Instance, this, new JobEventArgs<T>(jobs.Span[0]));
        }

        // Posted by the worker thread, because an action that the main thread posts here would still run in this frame.
        _fileIODispatcher.TryInvoke(() => _mainThreadDispatcher.TryInvoke(() => Announce(jobs)));
    }

    private void OpenFile(int batchId)
    {
        if (_files.Prepare() is { } failure)
        {
            Report(failure, string.Create(CultureInfo.InvariantCulture, $"Error while opening stream for new batch: {batchId}"), null);
        }
    }

    private void SwitchBatch(int batchId, int next)
    {
        _files.Unblock();
        _files.Flush($"Error closing current stream while switching to new batch: {next}");
        var end = _files.BeginNext();
        _batches[batchId] = (_firstFile, end);
        _firstFile = end;
        OpenFile(next);
    }

    private void RemoveBatch(int batchId)
    {
        if (_batches.Remove(batchId, out var files))
        {
            _files.Remove(files.First, files.End);
            _files.Tidy();
            _stored = _files.Count;
        }
    }

    private void Apply(Changes changes)
    {
        List<T> toStore, toRemove, toKeep;
        lock (_gate)
        {
            (toStore, toRemove, toKeep) = (changes.ToStore, changes.ToRemove, changes.ToKeep);
            (changes.ToStore, changes.ToRemove, changes.ToKeep) = ([], [], []);
        }

        try
        {
            Write([.. toKeep.Where(job => !_files.Contains(_serializer.GetStamp(job, out _))), .. toStore]);
            _files.Remove(toRemove.Select(job => _serializer.GetStamp(job, out _)));
            _files.Tidy();
        }
        finally
        {
            _stored = _files.Count;
            Interlocked.Add(ref _queued, -toStore.Count);
        }
    }

    private void Write(List<T> jobs)
    {
        var lines = new List<JobLine>(jobs.Count);
        var stored = new List<T>(jobs.Count);
        var size = _files.Size;
        foreach (var job in jobs)
        {
            if (CreateLine(job) is { } line && HasRoom(line, ref size))
            {
                lines.Add(line);
                stored.Add(job);
            }
        }

        var (written, failure) = _files.Write(lines);
        if (failure != null)
        {
            // If only the last bytes could not be written, all lines may be on disk.
            Report(
                failure,
                "Could not write job to a file for backup, disabling future writes for the remainder of the batch.",
                stored[Math.Min(written, stored.Count - 1)]);
        }
    }

    private JobLine? CreateLine(T job)
    {
        try
        {
            var text = _serializer.Serialize(job);
            if (JobLines.FindFault(text) is not { } fault)
            {
                return new JobLine(_serializer.GetStamp(job, out _), text!);
            }

            Log<FileJobStorageLog>.Error(
                "Validation error while serialize job call from line: {0} for batch {1}. Reason: {2}", text, _currentBatchId, fault);
        }
        catch (Exception e)
        {
            Log<FileJobStorageLog>.Error(e, "Could not serialize job call {0}", job);
        }

        return null;
    }

    /// <summary>
    /// Adds the line's size to the total, unless this would exceed the limit. Lines that replace an earlier one are always accepted.
    /// </summary>
    private bool HasRoom(JobLine line, ref long size)
    {
        var limit = _batcherSettings.MaxStorageUsage;
        var newSize = size + Encoding.UTF8.GetByteCount(line.Text) + 1;
        if (limit > 0 && newSize > limit && !_files.Contains(line.Stamp))
        {
            Log<FileJobStorageLog>.Error(
                "Storage size limit is reached and couldn't write the job to the storage. MaxStorageUsage:{0} UsedStorage:{1} Job:{2}",
                limit,
                size,
                line.Text[..Math.Min(line.Text.Length, LoggedLength)]);
            return false;
        }

        size = newSize;
        return true;
    }

    /// <param name="job">The first job that could not be stored, or null if no job was affected.</param>
    private void Report(Exception e, string message, T? job)
    {
        if (!IsDiskFull(e))
        {
            JobFiles.Report(e, message, "Access denied. " + message);
            return;
        }

        Log<FileJobStorageLog>.Info(e, "Disk is full. {0}", message);
        _mainThreadDispatcher.Invoke(() => OnInsufficientJobStorage.SafeInvoke(
            Log<FileJobStorageLog>.Instance, this, new InsufficientJobStorageEventArgs<T>(job)));
    }

    private void Close()
    {
        Apply(_changes);
        _files.Close();
        _files.DeleteEmptyFolder();
    }
}
