using System.Globalization;

namespace Nexo;

/// <summary>
/// The file behind the preferences. Each save appends its changes, which never waits for the disk. At every start and end,
/// and when history outgrows the content, the whole is written aside, flushed, and takes the old file's place; the old one
/// stays as the previous file, from which the content comes back should the present one ever be unreadable.
/// </summary>
internal sealed class PreferencesFile : IDisposable
{
    public const string Name = "preferences";

    private const int LeastGrowth = 64 << 10;
    private const int MostGrowth = 4 << 20;
    private const int LeastReserve = 1 << 20;
    private const int LongestPart = 32 << 20;
    private const int DamagedFilesKept = 3;

    /// <summary>How long a start waits for another program. Windows takes a window that does nothing for longer for a hung one.</summary>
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
        _length = _contentLength = file.Length;
        _reserve = new DiskReserve(path + ".reserve");
        Secrets = secrets;
    }

    public SecretBox Secrets { get; }

    /// <summary>Whether the disk may have lost what it had taken. Then only a new file is worth anything.</summary>
    public bool IsInDoubt => _isInDoubt;

    /// <summary>True early for a new file, so that there soon is a previous one whose room can be used when the disk is full.</summary>
    public bool IsOvergrown =>
        _planned == null && _length > (2 * _contentLength) + Math.Clamp(64 * _contentLength, LeastGrowth, MostGrowth);

    private string Aside => _path + ".new";

    private string Previous => _path + ".previous";

    /// <summary>Reads what is stored into the entries; none when the folder cannot be used, which is logged.</summary>
    /// <exception cref="FileInUseException">Another program keeps a file to itself. To play on without it could cost the farm.</exception>
    /// <exception cref="NewerDataException">A later release has stored them.</exception>
    public static PreferencesFile? Open(string folder, Dictionary<string, object> entries)
    {
        var path = Path.Combine(folder, Name);
        try
        {
            var secrets = new SecretBox(path + ".key");
            Demand(path + ".key", secrets.Open);
            var isIntact = Read(path, entries, secrets);
            var file = File.Exists(path) ? Demand(path, () => OwnerFile.Open(path)) : OwnerFile.Create(path);
            var opened = new PreferencesFile(path, file, secrets);
            if (!isIntact)
            {
                opened.KeepDamaged([.. entries]);
            }
            else if (opened._length > 0)
            {
                opened.ShortenSoon([.. entries], forget: entries.Count == 0);
            }
            else
            {
                opened._reserve.Hold(LeastReserve);
            }

            return opened;
        }
        catch (Exception e) when (IsRefusal(e))
        {
            EngineConsole.LogError($"Nothing will be saved, because the preferences cannot be opened: {e.Message}");
            return null;
        }
    }

    /// <summary>Whether an exception says that the disk or its rights do not allow something; the last kind is a file that may not grow.</summary>
    public static bool IsRefusal(Exception exception) => exception is IOException or UnauthorizedAccessException or ArgumentOutOfRangeException;

    /// <summary>Adds a batch; it outlives the process from now on.</summary>
    public void Append(ReadOnlySpan<byte> batch)
    {
        lock (_writeGate)
        {
            while (!TryAppend(batch))
            {
            }

            _length += batch.Length;
            _appended += batch.Length;
        }
    }

    /// <summary>Writes the whole anew before this returns.</summary>
    /// <param name="intoOldRoom">Gives up the older files for it, for a disk that has no room left for a batch.</param>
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

            Replace(new Content(entries, Appended(), false), Previous);
        }
    }

    /// <summary>Waits until the disk has everything appended so far.</summary>
    public bool Flush()
    {
        var wanted = Appended();
        lock (_diskGate)
        {
            if (_flushed >= wanted || _isClosed)
            {
                return _flushed >= wanted;
            }

            try
            {
                var reached = Appended();
                DiskFlush.Demand(_file.SafeFileHandle);
                _flushed = reached;
                return true;
            }
            catch (Exception e) when (IsRefusal(e))
            {
                _isInDoubt = true;
                EngineConsole.LogError($"The preferences could not be saved: {e.Message}");
                return false;
            }
        }
    }

    public void FlushSoon()
    {
        if (Interlocked.Exchange(ref _isFlushQueued, 1) == 0)
        {
            ThreadPool.UnsafeQueueUserWorkItem(
                static file =>
                {
                    file._isFlushQueued = 0;
                    file.Flush();
                },
                this,
                preferLocal: false);
        }
    }

    /// <summary>Writes the file anew on another thread. The entries are those that the file holds now.</summary>
    /// <param name="forget">Leaves nothing of what was stored before, in no file.</param>
    public void ShortenSoon(KeyValuePair<string, object>[] entries, bool forget = false)
    {
        Plan(entries, forget);
        ThreadPool.UnsafeQueueUserWorkItem(static file => file.Shorten(), this, preferLocal: false);
    }

    /// <summary>Leaves a short file beside the previous one, which then hold the same, and lets go of them.</summary>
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

    /// <summary>Does what needs a file of which another program may let go soon.</summary>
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
        // A replacement that was cut off between its two steps is complete and only lacks its name. One that was given up is empty.
        var unfinished = new FileInfo(path + ".new");
        if (!File.Exists(path) && unfinished is { Exists: true, Length: > 0 })
        {
            Demand(unfinished.FullName, () => File.Move(unfinished.FullName, path));
        }

        var previous = path + ".previous";
        var stored = ReadOrSetAside(path, path);
        if ((stored.Length > 0 || !File.Exists(previous)) && PreferencesBatch.Replay(stored, entries, secrets))
        {
            return true;
        }

        // The intact saves of the damaged file go on top of the previous one.
        entries.Clear();
        PreferencesBatch.Replay(ReadOrSetAside(previous, path), entries, secrets);
        PreferencesBatch.Replay(stored, entries, secrets);
        return false;
    }

    private static byte[] ReadOrSetAside(string path, string preferences)
    {
        try
        {
            return !File.Exists(path) ? [] : Demand(path, () => new FileInfo(path).Length <= 2 * LongestPart ? AtomicFile.ReadBytesNow(path) : ReadEnds(path));
        }
        catch (Exception e) when (IsRefusal(e))
        {
            var kept = DamagedName(preferences);
            File.Move(path, kept);
            EngineConsole.LogWarning($"'{Path.GetFileName(path)}' could not be read and stays as '{Path.GetFileName(kept)}': {e.Message}");
            return [];
        }
    }

    /// <summary>The first and the last saves of a file that has swollen beyond all measure; the start would have to wait for the whole.</summary>
    private static byte[] ReadEnds(string path)
    {
        var ends = new byte[2 * LongestPart];
        using var file = AtomicFile.OpenNow(path);
        file.ReadExactly(ends, 0, LongestPart);
        file.Seek(-LongestPart, SeekOrigin.End);
        file.ReadExactly(ends, LongestPart, LongestPart);
        return ends;
    }

    /// <summary>A name that no file has: two may be put aside within one second, and neither may cost the other.</summary>
    private static string DamagedName(string path)
    {
        var name = string.Create(CultureInfo.InvariantCulture, $"{path}.damaged-{Clock.UtcNow:yyyyMMdd-HHmmss}");
        var free = name;
        for (var i = 2; Path.Exists(free); i++)
        {
            free = $"{name}-{i}";
        }

        return free;
    }

    /// <summary>False when the disk has no room for the batch, but the reserve has just given some back.</summary>
    private bool TryAppend(ReadOnlySpan<byte> batch)
    {
        try
        {
            RandomAccess.Write(_file.SafeFileHandle, batch, _length);
            return true;
        }
        catch (Exception e) when (IsRefusal(e) && !LockedFile.IsInUse(e))
        {
            // What did fit is no batch, and takes the room that others may need.
            RandomAccess.SetLength(_file.SafeFileHandle, _length);

            // The last of the reserve is for writing the whole anew.
            if (!_reserve.Release(batch.Length, rest: 2 * (_contentLength + batch.Length)))
            {
                throw;
            }

            return false;
        }
    }

    private void KeepDamaged(KeyValuePair<string, object>[] entries)
    {
        var kept = DamagedName(_path);
        EngineConsole.LogWarning($"The preferences were damaged. The last good state is used; the damaged file stays as '{Path.GetFileName(kept)}'.");
        Rewrite(new Content(entries, 0, false), kept);
    }

    private void Plan(KeyValuePair<string, object>[] entries, bool forget)
    {
        var planned = Interlocked.Exchange(ref _planned, null);
        _planned = new Content(entries, Appended(), forget || planned is { Forget: true });
    }

    private void Shorten()
    {
        lock (_diskGate)
        {
            if (!_isClosed && Interlocked.Exchange(ref _planned, null) is { } content)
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
                // What has to go in any case makes room on a full disk, where it would stay otherwise.
                _reserve.Release();
                RemoveOldFiles(all: true);
            }

            Replace(content, keptAs);
            RemoveOldFiles(content.Forget);
        }
        catch (Exception e) when (IsRefusal(e))
        {
            EngineConsole.LogWarning($"The preferences could not be written anew and go on growing: {e.Message}");
        }
    }

    /// <summary>Puts a file with this content, and what was appended since, in place of the present one, which gets another name.</summary>
    private void Replace(Content content, string keptAs)
    {
        var fresh = LockedFile.RetryWhileLocked(() => OwnerFile.Create(Aside));
        try
        {
            var batch = new PreferencesWriter().Everything(content.Entries, Secrets);
            var length = batch.Length;
            fresh.Write(batch);

            // Whatever a save has promised to be on disk is there in the new file too before it counts.
            var copied = CopySince(content.Appended, fresh);
            DiskFlush.Demand(fresh.SafeFileHandle);
            LockedFile.RetryWhileLocked(() =>
            {
                lock (_writeGate)
                {
                    // Who saves now waits for this, so the disk has no part in it: hardly anything can have come since.
                    copied = CopySince(copied, fresh);
                    TakePlace(keptAs);
                    (_file, fresh) = (fresh, _file);
                    _length = _file.Length;
                    _contentLength = length;
                }
            });
        }
        catch
        {
            GiveUp(fresh);
            throw;
        }

        // The new name is on disk only now; a save that follows must not rest on the old one.
        fresh.Dispose();
        DiskFlush.Demand(_file.SafeFileHandle);
        _isInDoubt = false;
        _reserve.Hold(Math.Max(LeastReserve, 8 * _contentLength));
    }

    /// <summary>The old file stays in use. The next start must not prefer this one, also where another program keeps it from being removed.</summary>
    private void GiveUp(FileStream fresh)
    {
        try
        {
            using (fresh)
            {
                fresh.SetLength(0);
            }

            File.Delete(Aside);
        }
        catch (Exception e) when (IsRefusal(e))
        {
            EngineConsole.LogWarning($"'{Path.GetFileName(Aside)}' could not be removed: {e.Message}");
        }
    }

    /// <summary>Copies what was appended after a moment, and returns the present one.</summary>
    private long CopySince(long moment, FileStream fresh)
    {
        byte[] batches;
        long start;
        lock (_writeGate)
        {
            batches = new byte[_appended - moment];
            start = _length - batches.Length;
        }

        for (int read = 0, count; read < batches.Length; read += count)
        {
            count = RandomAccess.Read(_file.SafeFileHandle, batches.AsSpan(read), start + read);
            if (count == 0)
            {
                throw new EndOfStreamException("The preferences were cut short by another program.");
            }
        }

        fresh.Write(batches);
        return moment + batches.Length;
    }

    private void TakePlace(string keptAs)
    {
        var replaces = File.Exists(_path);
        if (replaces)
        {
            File.Move(_path, keptAs, true);
        }

        try
        {
            File.Move(Aside, _path);
        }
        catch (Exception e) when (IsRefusal(e) && replaces)
        {
            // What goes on being used keeps the name under which the next start looks for it.
            File.Move(keptAs, _path);
            throw;
        }
    }

    private void RemoveOldFiles(bool all)
    {
        var damaged = Directory.GetFiles(Path.GetDirectoryName(_path)!, Path.GetFileName(_path) + ".damaged-*");
        foreach (var old in DatedFiles.Surplus(damaged, DamagedName(_path), all ? 0 : DamagedFilesKept))
        {
            LockedFile.RetryWhileLocked(() => File.Delete(old));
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

    /// <summary>What the file held when so much had been appended.</summary>
    private sealed record Content(KeyValuePair<string, object>[] Entries, long Appended, bool Forget);
}
