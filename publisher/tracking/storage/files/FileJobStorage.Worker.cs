using System.Diagnostics;
using System.Globalization;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <content>Reads and writes the files on the worker thread.</content>
public partial class FileJobStorage<T>
{
    private const int MaxLoggedLength = 10_240;

    // Low words of IOException.HResult: "no space left on device" on Linux and macOS, and the two Windows errors for a full disk.
    private const int PosixNoSpace = 28;
    private const int WindowsHandleDiskFull = 39;
    private const int WindowsDiskFull = 112;

    // Leaves most of each frame to the game, even if three storages are loading at the same time.
    private static readonly TimeSpan LoadingTimePerFrame = TimeSpan.FromMilliseconds(1.5);

    // The number of each batch's first file, and the number after its last file. The next batch begins with _firstFileNumber.
    private readonly Dictionary<int, (int First, int End)> _batchFiles = [];
    private int _firstFileNumber = JobFiles.NoNumber;

    private static bool IsDiskFull(Exception e)
    {
        var errorCode = e.HResult & 0xffff;
        return e is IOException && errorCode is PosixNoSpace or WindowsHandleDiskFull or WindowsDiskFull;
    }

    /// <summary>Loads the jobs from previous runs, and gives an ID to those that have none.</summary>
    private void LoadJobs()
    {
        Log<FileJobStorageLog>.Trace("Loading track calls from file storage.");
        var jobs = new OrderedDictionary<JobId, T>();
        var newLines = new List<JobLine>();
        _files.Load((line, path) =>
        {
            var job = ReadJob(line, path);
            if (job == null)
            {
                return null;
            }

            var jobId = _serializer.GetOrAssignJobId(job, out var isNew);
            if (isNew)
            {
                // The line contains no ID yet.
                newLines.Add(new JobLine(jobId, _serializer.Serialize(job)!));
            }

            jobs[jobId] = job;
            return jobId;
        });
        _files.Write(newLines);
        _files.DeleteOutdatedFiles();
        OpenFile(batchId: 0);
        _storedCount = _files.Count;

        if (jobs.Count > 0)
        {
            T[] loadedJobs = [.. jobs.Values];
            _mainThreadDispatcher.Invoke(() => RaiseJobsLoaded(loadedJobs));
        }
    }

    private T? ReadJob(string line, string path)
    {
        var error = JobLines.FindError(line);
        if (error != null)
        {
            Log<FileJobStorageLog>.Info(
                "Corrupted data while validate saved call from line: {0} in file {1}. Reason: {2} -- skipping file.", line, path, error);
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

    /// <summary>Raises <see cref="OnJobLoaded"/> for a few jobs per frame.</summary>
    /// <remarks>
    /// After the storage has been disposed, the event is raised for all remaining jobs at once, so that subscribers can report that these
    /// jobs are no longer processed.
    /// </remarks>
    private void RaiseJobsLoaded(ReadOnlyMemory<T> jobs)
    {
        var remainingJobs = jobs;
        var startTimestamp = Stopwatch.GetTimestamp();
        while (_isDisposed || Stopwatch.GetElapsedTime(startTimestamp) < LoadingTimePerFrame)
        {
            if (remainingJobs.IsEmpty)
            {
                return;
            }

            OnJobLoaded.SafeInvoke(Log<FileJobStorageLog>.Instance, this, new JobEventArgs<T>(remainingJobs.Span[0]));
            remainingJobs = remainingJobs[1..];
        }

        // Post the action from the worker thread, because an action posted here on the main thread would still run in this frame.
        _fileIODispatcher.TryInvoke(() => _mainThreadDispatcher.TryInvoke(() => RaiseJobsLoaded(remainingJobs)));
    }

    private void OpenFile(int batchId)
    {
        var exception = _files.EnsureFileIsOpen();
        if (exception != null)
        {
            var message = string.Create(CultureInfo.InvariantCulture, $"Error while opening stream for new batch: {batchId}");
            ReportWriteError(exception, message, job: null);
        }
    }

    /// <summary>Starts a new file for the next batch, so that the files of each batch can be deleted separately.</summary>
    private void SwitchBatch(int batchId, int nextBatchId)
    {
        _files.ResetWriteFailure();
        _files.Flush($"Error closing current stream while switching to new batch: {nextBatchId}");
        var nextFileNumber = _files.StartNextFile();
        _batchFiles[batchId] = (_firstFileNumber, nextFileNumber);
        _firstFileNumber = nextFileNumber;
        OpenFile(nextBatchId);
    }

    /// <summary>
    /// Removes the jobs of a batch, which are those stored between the beginning of the previous batch and the beginning of this one.
    /// </summary>
    private void RemoveBatch(int batchId)
    {
        if (_batchFiles.Remove(batchId, out var fileNumbers))
        {
            _files.Remove(fileNumbers.First, fileNumbers.End);
            _files.DeleteOutdatedFiles();
            _storedCount = _files.Count;
        }
    }

    private void ApplyChanges(PendingChanges changes)
    {
        List<T> jobsToStore;
        List<T> jobsToRemove;
        List<T> jobsToStoreIfMissing;
        lock (_lock)
        {
            jobsToStore = changes.JobsToStore;
            jobsToRemove = changes.JobsToRemove;
            jobsToStoreIfMissing = changes.JobsToStoreIfMissing;
            changes.JobsToStore = [];
            changes.JobsToRemove = [];
            changes.JobsToStoreIfMissing = [];
        }

        try
        {
            // A job can be missing if the disk was full when it was stored.
            var missingJobs = jobsToStoreIfMissing.Where(job => !_files.Contains(_serializer.GetOrAssignJobId(job, out _)));
            Write([.. missingJobs, .. jobsToStore]);
            _files.Remove(jobsToRemove.Select(job => _serializer.GetOrAssignJobId(job, out _)));
            _files.DeleteOutdatedFiles();
        }
        finally
        {
            _storedCount = _files.Count;
            Interlocked.Add(ref _queuedCount, -jobsToStore.Count);
        }
    }

    private void Write(List<T> jobs)
    {
        var linesToWrite = new List<JobLine>(jobs.Count);
        var jobsToWrite = new List<T>(jobs.Count);
        var totalSize = _files.Size;
        foreach (var job in jobs)
        {
            var line = CreateLine(job);
            if (line != null && TryReserveSpace(line.Value, ref totalSize))
            {
                linesToWrite.Add(line.Value);
                jobsToWrite.Add(job);
            }
        }

        var (writtenCount, exception) = _files.Write(linesToWrite);
        if (exception != null)
        {
            // If writing failed only at the very end, writtenCount can include all lines. In that case, the last job is reported.
            var firstLostJob = jobsToWrite[Math.Min(writtenCount, jobsToWrite.Count - 1)];
            ReportWriteError(
                exception,
                "Could not write job to a file for backup, disabling future writes for the remainder of the batch.",
                firstLostJob);
        }
    }

    private JobLine? CreateLine(T job)
    {
        try
        {
            var text = _serializer.Serialize(job);
            var error = JobLines.FindError(text);
            if (error == null)
            {
                return new JobLine(_serializer.GetOrAssignJobId(job, out _), text!);
            }

            Log<FileJobStorageLog>.Error(
                "Validation error while serialize job call from line: {0} for batch {1}. Reason: {2}", text, _currentBatchId, error);
        }
        catch (Exception e)
        {
            Log<FileJobStorageLog>.Error(e, "Could not serialize job call {0}", job);
        }

        return null;
    }

    /// <summary>
    /// Adds the line's size to the total size. Returns false if the line belongs to a new job and would exceed the storage limit.
    /// </summary>
    /// <remarks>
    /// An earlier line for the same job still counts towards the total size, because it stays on disk until its file is deleted.
    /// </remarks>
    private bool TryReserveSpace(JobLine line, ref long size)
    {
        var storageLimit = _batcherSettings.MaxStorageUsage;
        var newSize = size + line.GetStoredByteCount();
        var exceedsLimit = storageLimit > 0 && newSize > storageLimit;
        if (exceedsLimit && !_files.Contains(line.Id))
        {
            Log<FileJobStorageLog>.Error(
                "Storage size limit is reached and couldn't write the job to the storage. MaxStorageUsage:{0} UsedStorage:{1} Job:{2}",
                storageLimit,
                size,
                line.Text[..Math.Min(line.Text.Length, MaxLoggedLength)]);
            return false;
        }

        size = newSize;
        return true;
    }

    /// <param name="job">The first job that could not be stored, or null if no job was affected.</param>
    private void ReportWriteError(Exception e, string message, T? job)
    {
        if (!IsDiskFull(e))
        {
            JobFiles.LogException(e, message, accessDeniedMessage: "Access denied. " + message);
            return;
        }

        Log<FileJobStorageLog>.Info(e, "Disk is full. {0}", message);
        _mainThreadDispatcher.Invoke(() => OnInsufficientJobStorage.SafeInvoke(
            Log<FileJobStorageLog>.Instance, this, new InsufficientJobStorageEventArgs<T>(job)));
    }

    private void Close()
    {
        ApplyChanges(_pendingChanges);
        _files.Close();
        _files.DeleteEmptyFolder();
    }
}
