using System.Globalization;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Stores jobs in the preferences, with one value per batch and one line per job.</summary>
/// <remarks>Space is limited, so new jobs replace the oldest ones. All work is done on the calling thread.</remarks>
public class PreferencesJobStorage<T> : IBatchedJobStorage<T>
    where T : class
{
    private readonly Lock _lock = new();
    private readonly Dictionary<int, List<JobLine>> _batches = [];
    private readonly PreferencesBase _prefs = null!;
    private readonly BatcherSettings _batcherSettings = null!;
    private readonly IJobSerializer<T> _serializer = null!;
    private readonly string _prefsPrefix = "";
    private long _usedStorage;
    private int _currentBatchId;
    private bool _isInitialized;
    private bool _isLoading;

    public PreferencesJobStorage(
        PreferencesBase? prefs, BatcherSettings? batcherSettings, string? prefsPrefix, IJobSerializer<T>? serializer)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(prefs, nameof(prefs));
        checks.NotNull(batcherSettings, nameof(batcherSettings));
        checks.NotNull(prefsPrefix, nameof(prefsPrefix));
        checks.NotNull(serializer, nameof(serializer));
        if (!checks.IsSuccessful)
        {
            IsDisposed = true;
            return;
        }

        _prefs = prefs!;
        _batcherSettings = batcherSettings!;
        _prefsPrefix = prefsPrefix!;
        _serializer = serializer!;
    }

    public event EventHandler<JobEventArgs<T>>? OnJobLoaded;

    /// <summary>Never raised, because new jobs replace old ones if there is no space.</summary>
    public event EventHandler<InsufficientJobStorageEventArgs<T>>? OnInsufficientJobStorage
    {
        add { }
        remove { }
    }

    public bool IsDisposed { get; private set; }

    /// <summary>The maximum number of jobs in a batch. Each batch is stored as a single preference value.</summary>
    public int MaxCallsPerBatch { get; set; } = 100;

    /// <summary>Whether the preferences are saved after each change.</summary>
    public bool SavePreferences { get; set; } = true;

    private string MaxBatchIdKey => _prefsPrefix + "MaxBatchId";

    /// <summary>
    /// Loads the jobs from previous runs and raises <see cref="OnJobLoaded"/> for each of them before returning. The jobs remain in
    /// storage.
    /// </summary>
    public void Init()
    {
        // The & operator evaluates both conditions, so that each violation is logged.
        if (!(Preconditions.True(!_isInitialized && !IsDisposed, "!initialized && !disposed")
            & Preconditions.NotNull(OnJobLoaded, nameof(OnJobLoaded))))
        {
            return;
        }

        _isInitialized = true;
        _isLoading = true;
        foreach (var job in LoadJobs())
        {
            OnJobLoaded.SafeInvoke(Log<PreferencesJobStorageLog>.Instance, this, new JobEventArgs<T>(job));
        }

        _isLoading = false;
        TrySave();
    }

    public void Store(T job)
    {
        // The & operator evaluates both conditions, so that each violation is logged.
        if (!(Preconditions.True(job != null, "!job.Equals(default(TJob))") & IsUsable(nameof(Store))))
        {
            return;
        }

        try
        {
            var line = new JobLine(_serializer.GetOrAssignJobId(job!, out _), _serializer.Serialize(job!)!);
            var storageLimit = _batcherSettings.MaxStorageUsage;
            if (storageLimit > 0 && storageLimit < line.Text.Length)
            {
                Log<PreferencesJobStorageLog>.Error(
                    "The job is larger than MaxStorageUsage:{0} Job.Length:{1}", storageLimit, line.Text.Length);
                return;
            }

            lock (_lock)
            {
                PutLine(line);
            }

            Save();
        }
        catch (Exception e)
        {
            Log<PreferencesJobStorageLog>.Error(e, "Error saving job to preferences: {0}", job);
        }
    }

    public int BeginBatch()
    {
        if (!IsUsable(nameof(BeginBatch)))
        {
            return 0;
        }

        lock (_lock)
        {
            var batchId = _currentBatchId;

            // Jobs stored from now on belong to the next batch.
            _currentBatchId = batchId >= _batcherSettings.MaxConcurrentBatches ? 0 : batchId + 1;
            return batchId;
        }
    }

    public void EndBatch(int batchId)
    {
        if (!IsUsable(nameof(EndBatch)))
        {
            return;
        }

        lock (_lock)
        {
            if (_batches.TryGetValue(batchId, out var lines))
            {
                lines.Clear();

                // An empty batch is deleted from the preferences.
                WriteBatch(batchId);
            }
        }

        TrySave("Error deleting batch ID {0}.", batchId);
    }

    public void EndBatch(int batchId, IReadOnlyCollection<T> done, IReadOnlyCollection<T> left) => Remove(done);

    public void Remove(IReadOnlyCollection<T> jobs)
    {
        if (!IsUsable(nameof(Remove)))
        {
            return;
        }

        var jobIds = jobs.Select(job => _serializer.GetOrAssignJobId(job, out _)).ToHashSet();
        lock (_lock)
        {
            foreach (var (batchId, lines) in _batches)
            {
                if (lines.RemoveAll(line => jobIds.Contains(line.Id)) > 0)
                {
                    WriteBatch(batchId);
                }
            }
        }

        TrySave();
    }

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        if (IsDisposed)
        {
            return;
        }

        IsDisposed = true;
        if (disposing)
        {
            TrySave();
        }
    }

    private bool IsUsable(string operation) =>
        Preconditions.True(_isInitialized && !IsDisposed, "{0}: initialized && !disposed", operation);

    private string GetKey(int batchId) => string.Create(CultureInfo.InvariantCulture, $"{_prefsPrefix}{batchId}");

    private List<T> LoadJobs()
    {
        var jobs = new List<T>();
        var maxBatchId = _prefs.GetInt(MaxBatchIdKey, _batcherSettings.MaxConcurrentBatches);
        for (var batchId = 0; batchId <= maxBatchId; batchId++)
        {
            var lines = new List<JobLine>();
            _batches[batchId] = lines;
            foreach (var text in _prefs.GetString(GetKey(batchId), "").Split('\n', StringSplitOptions.RemoveEmptyEntries))
            {
                var job = ReadJob(text);
                if (job == null)
                {
                    continue;
                }

                // The line of a job without an ID is replaced, so that the job keeps the new ID after the next start.
                var jobId = _serializer.GetOrAssignJobId(job, out var isNew);
                lines.Add(new JobLine(jobId, isNew ? _serializer.Serialize(job)! : text));
                jobs.Add(job);
            }

            WriteBatch(batchId);
        }

        return jobs;
    }

    private T? ReadJob(string text)
    {
        try
        {
            return _serializer.Read(text);
        }
        catch (Exception e)
        {
            Log<PreferencesJobStorageLog>.Error(e, "Error deserializing job from preferences.  String: {0}", text);
            return null;
        }
    }

    /// <summary>
    /// Replaces the earlier line for the same job, or appends the line. Removes the oldest lines if there is not enough space.
    /// </summary>
    private void PutLine(JobLine line)
    {
        foreach (var (batchId, storedLines) in _batches)
        {
            var index = storedLines.FindIndex(storedLine => storedLine.Id == line.Id);
            if (index >= 0)
            {
                storedLines[index] = line;
                WriteBatch(batchId);
                return;
            }
        }

        if (!_batches.TryGetValue(_currentBatchId, out var lines))
        {
            lines = [];
            _batches[_currentBatchId] = lines;
        }

        while (lines.Count > 0 && (lines.Count >= MaxCallsPerBatch || ExceedsStorageLimit(line.Text)))
        {
            var separatorLength = lines.Count > 1 ? 1 : 0;
            _usedStorage -= lines[0].Text.Length + separatorLength;
            lines.RemoveAt(0);
        }

        lines.Add(line);
        WriteBatch(_currentBatchId);
    }

    /// <summary>Returns whether another line and its separator would exceed the storage limit.</summary>
    private bool ExceedsStorageLimit(string text)
    {
        var storageLimit = _batcherSettings.MaxStorageUsage;
        return storageLimit > 0 && _usedStorage + text.Length + 1 > storageLimit;
    }

    /// <summary>Writes the lines of a batch to the preferences, and updates the total size of the stored data.</summary>
    private void WriteBatch(int batchId)
    {
        var linesKey = GetKey(batchId);
        var countKey = linesKey + "-cnt";
        var lines = _batches[batchId];
        if (lines.Count == 0)
        {
            _prefs.DeleteKey(linesKey);
            _prefs.DeleteKey(countKey);
        }
        else
        {
            _prefs.SetString(linesKey, string.Join('\n', lines.Select(static line => line.Text)));
            _prefs.SetInt(countKey, lines.Count);
            _prefs.SetInt(MaxBatchIdKey, Math.Max(batchId, _prefs.GetInt(MaxBatchIdKey, 0)));
        }

        _usedStorage = _batches.Values.Sum(GetStoredLength);

        static long GetStoredLength(List<JobLine> batch)
        {
            var separatorCount = Math.Max(0, batch.Count - 1);
            return batch.Sum(static line => (long)line.Text.Length) + separatorCount;
        }
    }

    private void Save()
    {
        if (SavePreferences && !_isLoading)
        {
            _prefs.Save();
        }
    }

    /// <summary>Saves the preferences. Failures are only logged, because the next save will include this change as well.</summary>
    private void TrySave(string errorFormat = "Error saving the preferences.", object? errorArgument = null)
    {
        try
        {
            Save();
        }
        catch (Exception e)
        {
            Log<PreferencesJobStorageLog>.Error(e, errorFormat, errorArgument);
        }
    }
}
