using System.Globalization;

namespace Nexo;

/// <summary>The file that stores the preferences.</summary>
/// <remarks>
/// Each save appends its changes without waiting for the disk. When the file is opened or closed, and when it has become much larger than
/// its content, a new file is written and flushed, and then replaces the old one. The old file is kept as the previous file, from which the
/// content is restored if the current file is damaged.
/// </remarks>
internal sealed class PreferencesFile : IDisposable
{
    public const string Name = "preferences";

    private const int MinGrowth = 64 << 10;
    private const int MaxGrowth = 4 << 20;
    private const int MinReserve = 1 << 20;

    /// <summary>The reserved disk space as a multiple of the content. Must suffice for saves and for rewriting the file.</summary>
    private const int ReserveFactor = 8;
    private const int MaxPartLength = 32 << 20;
    private const int MaxDamagedFiles = 3;

    /// <summary>
    /// How long to wait at startup while another program is using the file. After a longer wait, Windows would report that the game is
    /// not responding.
    /// </summary>
    private static readonly TimeSpan StartTimeout = TimeSpan.FromSeconds(4);

    private readonly string _path;
    private readonly DiskReserve _reserve;
    private readonly Lock _diskGate = new();
    private readonly Lock _writeGate = new();
    private FileStream _file;
    private long _fileLength;
    private long _contentLength;

    /// <summary>The number of bytes appended since the file was opened. Replacing the file does not reset this number.</summary>
    private long _totalAppendedLength;
    private long _flushedLength;
    private Content? _pendingContent;
    private bool _hasDeletionFailed;
    private bool _isClosed;
    private volatile bool _mayHaveLostData;
    private int _isFlushQueued;

    private PreferencesFile(string path, FileStream file, SecretBox secrets)
    {
        _path = path;
        _file = file;
        _fileLength = file.Length;
        _contentLength = file.Length;
        _reserve = new DiskReserve(path + ".reserve");
        Secrets = secrets;
    }

    public SecretBox Secrets { get; }

    /// <summary>Whether written data may have been lost because flushing failed. In this case, only a new file can be trusted.</summary>
    public bool MayHaveLostData => _mayHaveLostData;

    /// <summary>Whether the file is much larger than its content and must be rewritten.</summary>
    /// <remarks>
    /// The limit is low for small files, so that a new file is soon replaced. The old file then becomes the previous file, which can be
    /// deleted when the disk is full.
    /// </remarks>
    public bool MustBeRewritten
    {
        get
        {
            var allowedGrowth = Math.Clamp(64 * _contentLength, MinGrowth, MaxGrowth);
            return _pendingContent == null && _fileLength > (2 * _contentLength) + allowedGrowth;
        }
    }

    private string NewFilePath => _path + ".new";

    private string PreviousFilePath => _path + ".previous";

    /// <summary>
    /// Opens the file and reads its content into <paramref name="entries"/>. Returns null and logs an error if the folder cannot be used.
    /// </summary>
    /// <exception cref="FileInUseException">
    /// Another program keeps the file open, or the user may not access it. The game must not start without it, or the farm could be lost.
    /// </exception>
    /// <exception cref="NewerDataException">A later release has stored the entries.</exception>
    public static PreferencesFile? Open(string folder, Dictionary<string, object> entries)
    {
        var path = Path.Combine(folder, Name);
        var keyPath = path + ".key";
        try
        {
            var secrets = new SecretBox(keyPath);
            RunWithRetries(keyPath, secrets.Open);
            var isIntact = ReadEntries(path, entries, secrets);
            var stream = File.Exists(path) ? RunWithRetries(path, () => PrivateFile.Open(path)) : PrivateFile.Create(path);
            var file = new PreferencesFile(path, stream, secrets);
            if (!isIntact)
            {
                file.ReplaceDamagedFile([.. entries]);
            }
            else if (file._fileLength > 0)
            {
                // Combines all appended changes in a new file. If all entries were deleted, no older data may remain in other files.
                file.RewriteSoon([.. entries], deletesOldData: entries.Count == 0);
            }
            else
            {
                file._reserve.Reserve(MinReserve);
            }

            return file;
        }
        catch (Exception e) when (IsDiskError(e))
        {
            EngineConsole.LogError($"Cannot open the preferences, so nothing will be saved: {e.Message}");
            return null;
        }
    }

    /// <summary>Returns whether an exception was caused by the disk or by missing permissions.</summary>
    /// <remarks>An <see cref="ArgumentOutOfRangeException"/> is included, because it is thrown if a file cannot grow.</remarks>
    public static bool IsDiskError(Exception exception) =>
        exception is IOException or UnauthorizedAccessException or ArgumentOutOfRangeException;

    /// <summary>Appends a batch of changed entries. After this call, the batch survives a crash of this process.</summary>
    public void Append(ReadOnlySpan<byte> batch)
    {
        lock (_writeGate)
        {
            while (!TryAppend(batch))
            {
                // The reserve has released disk space, so the next attempt may succeed. When the reserve is used up, TryAppend throws an
                // exception.
            }

            _fileLength += batch.Length;
            _totalAppendedLength += batch.Length;
        }
    }

    /// <summary>Writes all entries to a new file, and waits until this file has replaced the current one.</summary>
    /// <param name="deletesOldFiles">Whether to delete older files first, because the disk is full.</param>
    public void RewriteNow(KeyValuePair<string, object>[] entries, bool deletesOldFiles)
    {
        lock (_diskGate)
        {
            // A rewrite that has not started yet has older entries, so it must not run. If it was to delete older data, it runs with these
            // entries instead, because the file that is replaced here still contains that data and becomes the previous file.
            var mustDeleteOldData = _pendingContent is { DeletesOldData: true };
            _pendingContent = mustDeleteOldData ? new Content(entries, GetAppendedLength(), DeletesOldData: true) : null;
            if (deletesOldFiles)
            {
                _reserve.Release();

                // If the current file is missing, the previous one may be the only copy of the data.
                DeleteOldFiles(deletesAll: File.Exists(_path));
            }

            ReplaceFile(new Content(entries, GetAppendedLength(), DeletesOldData: false), PreviousFilePath);
        }
    }

    /// <summary>Waits until everything appended so far is on disk. Returns false if that is not possible.</summary>
    public bool Flush()
    {
        var requiredPosition = GetAppendedLength();
        lock (_diskGate)
        {
            var isFlushed = _flushedLength >= requiredPosition;
            if (isFlushed || _isClosed)
            {
                return isFlushed;
            }

            try
            {
                // Other threads may have appended more in the meantime.
                var flushedPosition = GetAppendedLength();
                DiskFlush.Flush(_file.SafeFileHandle);
                _flushedLength = flushedPosition;
                return true;
            }
            catch (Exception e) when (IsDiskError(e))
            {
                _mayHaveLostData = true;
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

    /// <summary>Rewrites the file on another thread. The entries must be those that the file currently contains.</summary>
    /// <param name="deletesOldData">Whether to delete all older data from all files.</param>
    public void RewriteSoon(KeyValuePair<string, object>[] entries, bool deletesOldData = false)
    {
        SetPendingContent(entries, deletesOldData);
        ThreadPool.UnsafeQueueUserWorkItem(static file => file.WritePendingContent(), this, preferLocal: false);
    }

    /// <summary>
    /// Closes the file. If data has been appended, first writes the given entries to a new file, and keeps the old file as a backup that
    /// has the same content.
    /// </summary>
    /// <remarks>Tries again to delete older data if an earlier attempt has failed.</remarks>
    public void Close(KeyValuePair<string, object>[] entries)
    {
        lock (_diskGate)
        {
            if (_pendingContent != null || _fileLength > _contentLength || _hasDeletionFailed)
            {
                SetPendingContent(entries, deletesOldData: _hasDeletionFailed);
                WritePendingContent();
            }

            Dispose();
        }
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
    private static T RunWithRetries<T>(string path, Func<T> operation)
    {
        try
        {
            return LockedFile.RetryWhileLocked(operation, StartTimeout);
        }
        catch (Exception e) when (LockedFile.IsInUse(e) || e is UnauthorizedAccessException)
        {
            throw new FileInUseException(path, e);
        }
    }

    private static void RunWithRetries(string path, Action operation) => RunWithRetries(path, () =>
    {
        operation();
        return true;
    });

    private static bool ReadEntries(string path, Dictionary<string, object> entries, SecretBox secrets)
    {
        // If the file itself is missing, the last run was interrupted while replacing it. The new file is complete unless it is empty.
        var newFile = new FileInfo(path + ".new");
        if (!File.Exists(path) && newFile is { Exists: true, Length: > 0 })
        {
            RunWithRetries(newFile.FullName, () => File.Move(newFile.FullName, path));
        }

        var previousPath = path + ".previous";
        var storedBytes = ReadOrRenameDamaged(path, preferencesPath: path);

        // An empty file is only valid if there is no previous file.
        var isValidSoFar = storedBytes.Length > 0 || !File.Exists(previousPath);
        if (isValidSoFar && PreferencesBatch.ApplyAll(storedBytes, entries, secrets))
        {
            return true;
        }

        // Restores the previous file first and then applies the valid batches of the damaged file.
        entries.Clear();
        PreferencesBatch.ApplyAll(ReadOrRenameDamaged(previousPath, preferencesPath: path), entries, secrets);
        PreferencesBatch.ApplyAll(storedBytes, entries, secrets);
        return false;
    }

    /// <summary>Reads a file. If that fails, renames the file to mark it as damaged, and returns an empty array.</summary>
    private static byte[] ReadOrRenameDamaged(string path, string preferencesPath)
    {
        if (!File.Exists(path))
        {
            return [];
        }

        try
        {
            return RunWithRetries(path, () =>
            {
                var isTooLarge = new FileInfo(path).Length > 2 * MaxPartLength;
                return isTooLarge ? ReadStartAndEnd(path) : AtomicFile.ReadBytesWithoutRetry(path);
            });
        }
        catch (Exception e) when (IsDiskError(e))
        {
            var damagedPath = GetUnusedDamagedPath(preferencesPath);
            File.Move(path, damagedPath);
            var newName = Path.GetFileName(damagedPath);
            EngineConsole.LogWarning($"Cannot read '{Path.GetFileName(path)}', which was renamed to '{newName}': {e.Message}");
            return [];
        }
    }

    /// <summary>
    /// Reads only the first and the last part of an extremely large file, because reading all of it would delay startup too much.
    /// </summary>
    private static byte[] ReadStartAndEnd(string path)
    {
        var ends = new byte[2 * MaxPartLength];
        using var file = AtomicFile.OpenWithoutRetry(path);
        file.ReadExactly(ends, 0, MaxPartLength);
        file.Seek(-MaxPartLength, SeekOrigin.End);
        file.ReadExactly(ends, MaxPartLength, MaxPartLength);
        return ends;
    }

    /// <summary>
    /// Returns an unused name for a damaged file. The time in the name is not enough, because two files can be renamed in the same second.
    /// </summary>
    private static string GetUnusedDamagedPath(string path)
    {
        var name = string.Create(CultureInfo.InvariantCulture, $"{path}.damaged-{Clock.UtcNow:yyyyMMdd-HHmmss}");
        var unusedName = name;
        for (var number = 2; Path.Exists(unusedName); number++)
        {
            unusedName = $"{name}-{number}";
        }

        return unusedName;
    }

    /// <summary>
    /// Appends a batch. If the disk is full, releases some of the reserved disk space and returns false, so that the caller can try again.
    /// </summary>
    private bool TryAppend(ReadOnlySpan<byte> batch)
    {
        try
        {
            RandomAccess.Write(_file.SafeFileHandle, batch, _fileLength);
            return true;
        }
        catch (Exception e) when (IsDiskError(e) && !LockedFile.IsInUse(e))
        {
            // Removes the incomplete batch, which would waste disk space.
            RandomAccess.SetLength(_file.SafeFileHandle, _fileLength);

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
    private void ReplaceDamagedFile(KeyValuePair<string, object>[] entries)
    {
        var damagedPath = GetUnusedDamagedPath(_path);
        EngineConsole.LogWarning(
            $"The preferences were damaged. Restored the last valid state. The damaged file is now '{Path.GetFileName(damagedPath)}'.");
        Rewrite(new Content(entries, AppendedLength: 0, DeletesOldData: false), damagedPath);
    }

    /// <summary>Stores the entries for the next call of <see cref="WritePendingContent"/>.</summary>
    private void SetPendingContent(KeyValuePair<string, object>[] entries, bool deletesOldData)
    {
        // Older data must also be deleted if the replaced plan has required this.
        var replacedContent = Interlocked.Exchange(ref _pendingContent, null);
        var mustDeleteOldData = deletesOldData || replacedContent is { DeletesOldData: true };
        _pendingContent = new Content(entries, GetAppendedLength(), mustDeleteOldData);
    }

    private void WritePendingContent()
    {
        lock (_diskGate)
        {
            if (_isClosed)
            {
                return;
            }

            var content = Interlocked.Exchange(ref _pendingContent, null);
            if (content != null)
            {
                Rewrite(content, backupPath: PreviousFilePath);
            }
        }
    }

    private void Rewrite(Content content, string backupPath)
    {
        try
        {
            if (content.DeletesOldData)
            {
                // Data that must be deleted anyway is deleted first, because the new file may not fit on a full disk otherwise.
                _reserve.Release();
                DeleteOldFiles(deletesAll: true);
            }

            ReplaceFile(content, backupPath);
            DeleteOldFiles(deletesAll: content.DeletesOldData);
        }
        catch (Exception e) when (IsDiskError(e))
        {
            _hasDeletionFailed |= content.DeletesOldData;
            EngineConsole.LogWarning($"Cannot rewrite the preferences file, which will continue to grow: {e.Message}");
        }
    }

    /// <summary>Replaces the current file with a new one and renames the old one.</summary>
    /// <remarks>
    /// The new file contains the given content and everything that has been appended since that content was collected.
    /// </remarks>
    private void ReplaceFile(Content content, string backupPath)
    {
        var newFile = LockedFile.RetryWhileLocked(() => PrivateFile.Create(NewFilePath));
        try
        {
            var batch = new PreferencesWriter().WriteAll(content.Entries, Secrets);
            var contentLength = batch.Length;
            newFile.Write(batch);

            // Everything that a save has reported to be on disk must be flushed before the new file is used.
            var copiedPosition = CopyAppendedSince(content.AppendedLength, newFile);
            DiskFlush.Flush(newFile.SafeFileHandle);
            LockedFile.RetryWhileLocked(() =>
            {
                lock (_writeGate)
                {
                    // Other threads that save must wait for this block, so the disk is not flushed here. Hardly anything can have been
                    // appended since.
                    copiedPosition = CopyAppendedSince(copiedPosition, newFile);
                    SwapFiles(backupPath);

                    // From here on, newFile is the old file.
                    (_file, newFile) = (newFile, _file);
                    _fileLength = _file.Length;
                    _contentLength = contentLength;
                }
            });
        }
        catch
        {
            DiscardNewFile(newFile);
            throw;
        }

        // The renaming only reaches the disk with this flush. Later saves must not depend on the old file.
        var oldFile = newFile;
        oldFile.Dispose();
        DiskFlush.Flush(_file.SafeFileHandle);
        _mayHaveLostData = false;
        _reserve.Reserve(Math.Max(MinReserve, ReserveFactor * _contentLength));
    }

    /// <summary>Discards the new file and continues with the old one.</summary>
    /// <remarks>The new file is emptied first, so that the next start ignores it even if another program prevents its deletion.</remarks>
    private void DiscardNewFile(FileStream newFile)
    {
        try
        {
            using (newFile)
            {
                newFile.SetLength(0);
            }

            File.Delete(NewFilePath);
        }
        catch (Exception e) when (IsDiskError(e))
        {
            EngineConsole.LogWarning($"Cannot delete '{Path.GetFileName(NewFilePath)}': {e.Message}");
        }
    }

    /// <summary>Copies all batches that were appended after a position. Returns the position up to which they have been copied.</summary>
    /// <param name="position">The value of <see cref="_totalAppendedLength"/> before the first batch to copy.</param>
    /// <param name="newFile">The file to which the batches are copied.</param>
    private long CopyAppendedSince(long position, FileStream newFile)
    {
        byte[] batches;
        long start;
        lock (_writeGate)
        {
            batches = new byte[_totalAppendedLength - position];
            start = _fileLength - batches.Length;
        }

        var readLength = 0;
        while (readLength < batches.Length)
        {
            var chunkLength = RandomAccess.Read(_file.SafeFileHandle, batches.AsSpan(readLength), start + readLength);
            if (chunkLength == 0)
            {
                throw new EndOfStreamException("Another program has truncated the preferences file.");
            }

            readLength += chunkLength;
        }

        newFile.Write(batches);
        return position + batches.Length;
    }

    /// <summary>Renames the current file to <paramref name="backupPath"/>, and moves the newly written file into its place.</summary>
    private void SwapFiles(string backupPath)
    {
        var hasCurrentFile = File.Exists(_path);
        if (hasCurrentFile)
        {
            File.Move(_path, backupPath, overwrite: true);
        }

        try
        {
            File.Move(NewFilePath, _path);
        }
        catch (Exception e) when (IsDiskError(e) && hasCurrentFile)
        {
            // The old file remains in use, so it gets back the name that the next start looks for.
            File.Move(backupPath, _path);
            throw;
        }
    }

    private void DeleteOldFiles(bool deletesAll)
    {
        var folder = Path.GetDirectoryName(_path)!;
        var damagedFiles = Directory.GetFiles(folder, Path.GetFileName(_path) + ".damaged-*");
        var keptFileCount = deletesAll ? 0 : MaxDamagedFiles;
        var surplusFiles = DatedFiles.FindFilesToDelete(damagedFiles, currentName: GetUnusedDamagedPath(_path), keptFileCount);
        foreach (var damagedFile in surplusFiles)
        {
            LockedFile.RetryWhileLocked(() => File.Delete(damagedFile));
        }

        if (deletesAll)
        {
            LockedFile.RetryWhileLocked(() => File.Delete(PreviousFilePath));
        }
    }

    private long GetAppendedLength()
    {
        lock (_writeGate)
        {
            return _totalAppendedLength;
        }
    }

    /// <summary>A snapshot of the file's entries, taken when <see cref="AppendedLength"/> bytes had been appended.</summary>
    /// <param name="DeletesOldData">Whether to delete all older data from all files when the snapshot is written.</param>
    private sealed record Content(KeyValuePair<string, object>[] Entries, long AppendedLength, bool DeletesOldData);
}
