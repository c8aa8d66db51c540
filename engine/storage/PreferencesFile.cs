using System.Globalization;

namespace Nexo;

/// <summary>The file that stores the preferences.</summary>
/// <remarks>
/// Each save appends its changes without waiting for the disk. When the file is opened or closed, and when it has become much larger than
/// its content, the content is written to a new file, flushed, and then replaces the old file. The old file is kept as the previous file,
/// from which the content is restored if the current file is damaged.
/// </remarks>
internal sealed class PreferencesFile : IDisposable
{
    public const string Name = "preferences";

    private const int LeastGrowth = 64 << 10;
    private const int MostGrowth = 4 << 20;
    private const int LeastReserve = 1 << 20;
    private const int LongestPart = 32 << 20;
    private const int DamagedFilesKept = 3;

    /// <summary>
    /// How long to wait for another program at startup. Windows reports a window that does not respond for longer as hung.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(4);

    private readonly string _path;
    private readonly DiskReserve _reserve;
    private readonly Lock _diskGate = new();
    private readonly Lock _writeGate = new();
    private FileStream _file;
    private long _length;
    private long _contentLength;
    private long _appended;
    private long _flushed;
    private Content? _planned;
    private bool _isClosed;
    private volatile bool _isInDoubt;
    private int _isFlushQueued;

    private PreferencesFile(string path, FileStream file, SecretBox secrets)
    {
        _path = path;
        _file = file;
        _length = file.Length;
        _contentLength = file.Length;
        _reserve = new DiskReserve(path + ".reserve");
        Secrets = secrets;
    }

    public SecretBox Secrets { get; }

    /// <summary>Whether written data may have been lost because flushing failed. In this case, only a new file can be trusted.</summary>
    public bool IsInDoubt => _isInDoubt;

    /// <summary>Whether the file is much larger than its content and must be rewritten.</summary>
    /// <remarks>
    /// A new file reaches this limit early, so that there soon is a previous file whose disk space can be used when the disk is full.
    /// </remarks>
    public bool IsOvergrown
    {
        get
        {
            var allowedGrowth = Math.Clamp(64 * _contentLength, LeastGrowth, MostGrowth);
            return _planned == null && _length > (2 * _contentLength) + allowedGrowth;
        }
    }

    private string Aside => _path + ".new";

    private string Previous => _path + ".previous";

    /// <summary>Reads the stored entries. Returns null and logs an error if the folder cannot be used.</summary>
    /// <exception cref="FileInUseException">
    /// Another program keeps the file open. The game must not start without it, or the farm could be lost.
    /// </exception>
    /// <exception cref="NewerDataException">A later release has stored the entries.</exception>
    public static PreferencesFile? Open(string folder, Dictionary<string, object> entries)
    {
        var path = Path.Combine(folder, Name);
        var keyPath = path + ".key";
        try
        {
            var secrets = new SecretBox(keyPath);
            Demand(keyPath, secrets.Open);
            var isIntact = Read(path, entries, secrets);
            var stream = File.Exists(path) ? Demand(path, () => OwnerFile.Open(path)) : OwnerFile.Create(path);
            var file = new PreferencesFile(path, stream, secrets);
            if (!isIntact)
            {
                file.KeepDamaged([.. entries]);
            }
            else if (file._length > 0)
            {
                file.ShortenSoon([.. entries], forget: entries.Count == 0);
            }
            else
            {
                file._reserve.Hold(LeastReserve);
            }

            return file;
        }
        catch (Exception e) when (IsRefusal(e))
        {
            EngineConsole.LogError($"Cannot open the preferences, so nothing will be saved: {e.Message}");
            return null;
        }
    }

    /// <summary>
    /// Returns whether the exception was caused by the disk or by missing permissions. The last type is thrown if a file cannot grow.
    /// </summary>
    public static bool IsRefusal(Exception exception) =>
        exception is IOException or UnauthorizedAccessException or ArgumentOutOfRangeException;

    /// <summary>Appends a batch. The batch survives a crash of this process immediately.</summary>
    public void Append(ReadOnlySpan<byte> batch)
    {
        lock (_writeGate)
        {
            while (!TryAppend(batch))
            {
                // The reserve has released disk space, so the next attempt may succeed.
            }

            _length += batch.Length;
            _appended += batch.Length;
        }
    }

    /// <summary>Writes all entries to a new file before this method returns.</summary>
    /// <param name="intoOldRoom">Whether to delete older files first, because the disk has no space left.</param>
    public void Condense(KeyValuePair<string, object>[] entries, bool intoOldRoom)
    {
        lock (_diskGate)
        {
            _planned = null;
            if (intoOldRoom)
            {
                _reserve.Release();
                RemoveOldFiles(all: File.Exists(_path));
            }

            Replace(new Content(entries, Appended(), Forget: false), Previous);
        }
    }

    /// <summary>Waits until everything appended so far is on the disk.</summary>
    public bool Flush()
    {
        var requiredPosition = Appended();
        lock (_diskGate)
        {
            var isFlushed = _flushed >= requiredPosition;
            if (isFlushed || _isClosed)
            {
                return isFlushed;
            }

            try
            {
                var flushedPosition = Appended();
                DiskFlush.Demand(_file.SafeFileHandle);
                _flushed = flushedPosition;
                return true;
            }
            catch (Exception e) when (IsRefusal(e))
            {
                _isInDoubt = true;
                EngineConsole.LogError($"Cannot save the preferences: {e.Message}");
                return false;
            }
        }
    }

    public void FlushSoon()
    {
        var isQueued = Interlocked.Exchange(ref _isFlushQueued, 1) != 0;
        if (isQueued)
        {
            return;
        }

        ThreadPool.UnsafeQueueUserWorkItem(
            static file =>
            {
                file._isFlushQueued = 0;
                file.Flush();
            },
            this,
            preferLocal: false);
    }

    /// <summary>Writes the file again on another thread. The entries must be those that the file currently contains.</summary>
    /// <param name="forget">Whether to delete all older data from all files.</param>
    public void ShortenSoon(KeyValuePair<string, object>[] entries, bool forget = false)
    {
        Plan(entries, forget);
        ThreadPool.UnsafeQueueUserWorkItem(static file => file.Shorten(), this, preferLocal: false);
    }

    /// <summary>
    /// Closes the file. If it is longer than necessary, it is written again first, so that it and the previous file have the same content.
    /// </summary>
    public void Close(KeyValuePair<string, object>[] entries)
    {
        if (_planned != null || _length > _contentLength)
        {
            Plan(entries, forget: false);
            Shorten();
        }

        Dispose();
    }

    public void Dispose()
    {
        lock (_diskGate)
        {
            _isClosed = true;
            _file.Dispose();
        }
    }

    /// <summary>Runs an operation on a file that the game needs. Waits if another program is using the file.</summary>
    private static T Demand<T>(string path, Func<T> work)
    {
        try
        {
            return LockedFile.RetryWhileLocked(work, Patience);
        }
        catch (IOException e) when (LockedFile.IsInUse(e))
        {
            throw new FileInUseException(path, e);
        }
    }

    private static void Demand(string path, Action work) => Demand(path, () =>
    {
        work();
        return true;
    });

    private static bool Read(string path, Dictionary<string, object> entries, SecretBox secrets)
    {
        // If the file itself is missing, the last run was interrupted while replacing it. The new file is complete unless it is empty.
        var unfinished = new FileInfo(path + ".new");
        if (!File.Exists(path) && unfinished is { Exists: true, Length: > 0 })
        {
            Demand(unfinished.FullName, () => File.Move(unfinished.FullName, path));
        }

        var previous = path + ".previous";
        var stored = ReadOrSetAside(path, path);
        var canReplay = stored.Length > 0 || !File.Exists(previous);
        if (canReplay && PreferencesBatch.Replay(stored, entries, secrets))
        {
            return true;
        }

        // Restores the previous file first and then applies the valid batches of the damaged file.
        entries.Clear();
        PreferencesBatch.Replay(ReadOrSetAside(previous, path), entries, secrets);
        PreferencesBatch.Replay(stored, entries, secrets);
        return false;
    }

    /// <summary>Reads a file. If this is not possible, renames the file as damaged and returns an empty array.</summary>
    private static byte[] ReadOrSetAside(string path, string preferences)
    {
        if (!File.Exists(path))
        {
            return [];
        }

        try
        {
            return Demand(path, () => new FileInfo(path).Length <= 2 * LongestPart ? AtomicFile.ReadBytesNow(path) : ReadEnds(path));
        }
        catch (Exception e) when (IsRefusal(e))
        {
            var damagedPath = DamagedName(preferences);
            File.Move(path, damagedPath);
            var newName = Path.GetFileName(damagedPath);
            EngineConsole.LogWarning($"Cannot read '{Path.GetFileName(path)}', which was renamed to '{newName}': {e.Message}");
            return [];
        }
    }

    /// <summary>
    /// Reads only the first and the last part of an extremely large file, because reading all of it would delay the start too much.
    /// </summary>
    private static byte[] ReadEnds(string path)
    {
        var ends = new byte[2 * LongestPart];
        using var file = AtomicFile.OpenNow(path);
        file.ReadExactly(ends, 0, LongestPart);
        file.Seek(-LongestPart, SeekOrigin.End);
        file.ReadExactly(ends, LongestPart, LongestPart);
        return ends;
    }

    /// <summary>
    /// Returns an unused name for a damaged file. Two files can be renamed within the same second, and neither must overwrite the other.
    /// </summary>
    private static string DamagedName(string path)
    {
        var name = string.Create(CultureInfo.InvariantCulture, $"{path}.damaged-{Clock.UtcNow:yyyyMMdd-HHmmss}");
        var unusedName = name;
        for (var number = 2; Path.Exists(unusedName); number++)
        {
            unusedName = $"{name}-{number}";
        }

        return unusedName;
    }

    /// <summary>Appends a batch. Returns false if the disk was full, but the reserve has released space for another attempt.</summary>
    private bool TryAppend(ReadOnlySpan<byte> batch)
    {
        try
        {
            RandomAccess.Write(_file.SafeFileHandle, batch, _length);
            return true;
        }
        catch (Exception e) when (IsRefusal(e) && !LockedFile.IsInUse(e))
        {
            // Removes the incomplete batch, which would waste disk space.
            RandomAccess.SetLength(_file.SafeFileHandle, _length);

            // The rest of the reserve is needed for writing the whole file again.
            var remainingReserve = 2 * (_contentLength + batch.Length);
            if (!_reserve.Release(batch.Length, remainingReserve))
            {
                throw;
            }

            return false;
        }
    }

    /// <summary>Writes the restored entries to a new file and keeps the damaged file under another name.</summary>
    private void KeepDamaged(KeyValuePair<string, object>[] entries)
    {
        var damagedPath = DamagedName(_path);
        EngineConsole.LogWarning(
            $"The preferences were damaged. Restored the last valid state. The damaged file is now '{Path.GetFileName(damagedPath)}'.");
        Rewrite(new Content(entries, Appended: 0, Forget: false), damagedPath);
    }

    /// <summary>Stores the entries for the next call of <see cref="Shorten"/>.</summary>
    private void Plan(KeyValuePair<string, object>[] entries, bool forget)
    {
        // Older data must also be deleted if the replaced plan has required this.
        var replacedPlan = Interlocked.Exchange(ref _planned, null);
        var mustForget = forget || replacedPlan is { Forget: true };
        _planned = new Content(entries, Appended(), mustForget);
    }

    private void Shorten()
    {
        lock (_diskGate)
        {
            if (_isClosed)
            {
                return;
            }

            var content = Interlocked.Exchange(ref _planned, null);
            if (content != null)
            {
                Rewrite(content, Previous);
            }
        }
    }

    private void Rewrite(Content content, string keptAs)
    {
        try
        {
            if (content.Forget)
            {
                // Data that must be deleted anyway is deleted first, because the new file may not fit on a full disk otherwise.
                _reserve.Release();
                RemoveOldFiles(all: true);
            }

            Replace(content, keptAs);
            RemoveOldFiles(content.Forget);
        }
        catch (Exception e) when (IsRefusal(e))
        {
            EngineConsole.LogWarning($"Cannot rewrite the preferences file, which will continue to grow: {e.Message}");
        }
    }

    /// <summary>
    /// Creates a new file with the given content and everything appended since, and replaces the current file, which is renamed.
    /// </summary>
    private void Replace(Content content, string keptAs)
    {
        var newFile = LockedFile.RetryWhileLocked(() => OwnerFile.Create(Aside));
        try
        {
            var batch = new PreferencesWriter().Everything(content.Entries, Secrets);
            var length = batch.Length;
            newFile.Write(batch);

            // Everything that a save has promised to be on the disk must be flushed before the new file is used.
            var copied = CopySince(content.Appended, newFile);
            DiskFlush.Demand(newFile.SafeFileHandle);
            LockedFile.RetryWhileLocked(() =>
            {
                lock (_writeGate)
                {
                    // Other threads that save have to wait for this block, so the disk is not flushed here. Hardly anything can have been
                    // appended since.
                    copied = CopySince(copied, newFile);
                    TakePlace(keptAs);
                    (_file, newFile) = (newFile, _file);
                    _length = _file.Length;
                    _contentLength = length;
                }
            });
        }
        catch
        {
            GiveUp(newFile);
            throw;
        }

        // The renaming is only on the disk after this flush. Later saves must not depend on the old file.
        var oldFile = newFile;
        oldFile.Dispose();
        DiskFlush.Demand(_file.SafeFileHandle);
        _isInDoubt = false;
        _reserve.Hold(Math.Max(LeastReserve, 8 * _contentLength));
    }

    /// <summary>Discards the new file and continues with the old one.</summary>
    /// <remarks>The new file is emptied first, so that the next start ignores it even if another program prevents its deletion.</remarks>
    private void GiveUp(FileStream newFile)
    {
        try
        {
            using (newFile)
            {
                newFile.SetLength(0);
            }

            File.Delete(Aside);
        }
        catch (Exception e) when (IsRefusal(e))
        {
            EngineConsole.LogWarning($"Cannot delete '{Path.GetFileName(Aside)}': {e.Message}");
        }
    }

    /// <summary>Copies everything that was appended after a position. Returns the new position.</summary>
    private long CopySince(long position, FileStream newFile)
    {
        byte[] batches;
        long start;
        lock (_writeGate)
        {
            batches = new byte[_appended - position];
            start = _length - batches.Length;
        }

        var totalCount = 0;
        while (totalCount < batches.Length)
        {
            var count = RandomAccess.Read(_file.SafeFileHandle, batches.AsSpan(totalCount), start + totalCount);
            if (count == 0)
            {
                throw new EndOfStreamException("Another program has truncated the preferences file.");
            }

            totalCount += count;
        }

        newFile.Write(batches);
        return position + batches.Length;
    }

    /// <summary>Renames the current file, and gives its name to the new one.</summary>
    private void TakePlace(string keptAs)
    {
        var hasCurrentFile = File.Exists(_path);
        if (hasCurrentFile)
        {
            File.Move(_path, keptAs, overwrite: true);
        }

        try
        {
            File.Move(Aside, _path);
        }
        catch (Exception e) when (IsRefusal(e) && hasCurrentFile)
        {
            // The old file remains in use, so it gets back the name that the next start looks for.
            File.Move(keptAs, _path);
            throw;
        }
    }

    private void RemoveOldFiles(bool all)
    {
        var folder = Path.GetDirectoryName(_path)!;
        var damagedFiles = Directory.GetFiles(folder, Path.GetFileName(_path) + ".damaged-*");
        foreach (var damagedFile in DatedFiles.Surplus(damagedFiles, DamagedName(_path), all ? 0 : DamagedFilesKept))
        {
            LockedFile.RetryWhileLocked(() => File.Delete(damagedFile));
        }

        if (all)
        {
            LockedFile.RetryWhileLocked(() => File.Delete(Previous));
        }
    }

    private long Appended()
    {
        lock (_writeGate)
        {
            return _appended;
        }
    }

    /// <summary>The content of the file at the time when the given number of bytes had been appended.</summary>
    private sealed record Content(KeyValuePair<string, object>[] Entries, long Appended, bool Forget);
}
