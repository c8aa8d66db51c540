using System.Diagnostics.CodeAnalysis;

namespace Nexo;

/// <summary>Stores small values by key for the whole program. Can be called from any thread.</summary>
/// <remarks>
/// Each value is an integer, a floating-point number or a text. Writing a value replaces an existing one of any type. Reading a value as a
/// different type returns the fallback.
/// </remarks>
public static class Preferences
{
    private static readonly Lock Gate = new();
    private static readonly Dictionary<string, object> Entries = new(StringComparer.Ordinal);
    private static readonly HashSet<string> Changed = new(StringComparer.Ordinal);
    private static readonly PreferencesWriter Writer = new();
    private static bool _cleared;
    private static PreferencesFile? _file;
    private static volatile bool _isRefused;
    private static volatile bool _isForgetful;
    private static int _isSavePlanned;

    static Preferences() => ProcessState.OnReset(Reset);

    /// <summary>Whether the last save succeeded. After the engine has quit, whether all changes were saved.</summary>
    public static bool AreSafe => !_isRefused && _file is not { IsInDoubt: true };

    public static int GetInt(string key, int fallback = 0) => Get(key, fallback);

    public static float GetFloat(string key, float fallback = 0) => Get(key, fallback);

    [return: NotNullIfNotNull(nameof(fallback))]
    public static string? GetText(string key, string? fallback = "")
    {
        lock (Gate)
        {
            return Entries.GetValueOrDefault(key) switch
            {
                string text => text,
                Secret secret => secret.Text,
                _ => fallback,
            };
        }
    }

    public static void SetInt(string key, int value) => Set(key, value);

    public static void SetFloat(string key, float value) => Set(key, value);

    public static void SetText(string key, string? value) => Set(key, value ?? "");

    /// <summary>Stores a text that is encrypted on the disk. <see cref="GetText"/> returns the decrypted text.</summary>
    public static void SetSecret(string key, string? value) => Set(key, new Secret(value ?? ""));

    public static bool Has(string key)
    {
        lock (Gate)
        {
            return Entries.ContainsKey(key);
        }
    }

    public static void Delete(string key)
    {
        lock (Gate)
        {
            if (Entries.Remove(key))
            {
                Changed.Add(key);
            }
        }
    }

    public static void DeleteAll()
    {
        lock (Gate)
        {
            _cleared = true;
            Entries.Clear();
            Changed.Clear();
        }
    }

    /// <summary>Saves all changes and waits until they are on the disk, so that they survive a power failure.</summary>
    /// <returns>False if the disk reported an error. The error is logged, and the next save tries again.</returns>
    public static bool Save()
    {
        if (_isForgetful)
        {
            return true;
        }

        var file = Write(LockedFile.Moment);
        return file != null && file.Flush();
    }

    /// <summary>Saves all changes without waiting for the disk, so that this method can be called within a frame.</summary>
    /// <remarks>
    /// The changes survive a crash of this process immediately, and a power failure soon afterwards, when another thread has flushed the
    /// file. If another program is using the file, the changes are saved a little later.
    /// </remarks>
    public static bool SaveSoon()
    {
        if (_isForgetful)
        {
            return true;
        }

        var file = Write(TimeSpan.Zero);
        if (file == null)
        {
            return false;
        }

        file.FlushSoon();
        return true;
    }

    /// <summary>Reads the stored values. Before this call and after <see cref="Close"/>, values are only kept in memory.</summary>
    internal static void Open(string folder)
    {
        lock (Gate)
        {
            Reset();
            _file = PreferencesFile.Open(folder, Entries);
            _isRefused = _file == null;
        }
    }

    /// <summary>Deletes all stored values from all files. Afterwards, values are only kept in memory.</summary>
    internal static void Forget()
    {
        DeleteAll();
        Close();
        _isForgetful = true;
    }

    /// <summary>Saves all changes and closes the file.</summary>
    internal static void Close()
    {
        _isRefused = !Save();
        lock (Gate)
        {
            _file?.Close([.. Entries]);
            _file = null;
        }
    }

    private static void Reset()
    {
        lock (Gate)
        {
            _file?.Dispose();
            _file = null;
            _cleared = false;
            _isRefused = false;
            _isForgetful = false;
            Entries.Clear();
            Changed.Clear();
        }
    }

    private static T Get<T>(string key, T fallback)
        where T : struct
    {
        lock (Gate)
        {
            return Entries.TryGetValue(key, out var value) && value is T typed ? typed : fallback;
        }
    }

    private static void Set(string key, object value)
    {
        lock (Gate)
        {
            if (!Entries.TryGetValue(key, out var current) || !current.Equals(value))
            {
                Entries[key] = value;
                Changed.Add(key);
            }
        }
    }

    /// <summary>Writes the changes to the file. Returns null if there is no file or writing failed.</summary>
    /// <param name="patience">How long to wait if another program uses the file.</param>
    private static PreferencesFile? Write(TimeSpan patience)
    {
        lock (Gate)
        {
            var hasChanges = _cleared || Changed.Count > 0 || !AreSafe;
            if (_file == null || !hasChanges)
            {
                return _file;
            }

            try
            {
                LockedFile.RetryWhileLocked(() => AppendOrCondense(_file), patience);
                _isRefused = false;
            }
            catch (Exception e) when (PreferencesFile.IsRefusal(e))
            {
                _isRefused = true;
                EngineConsole.LogError($"Cannot save the preferences: {e.Message}");
                if (LockedFile.IsInUse(e))
                {
                    SaveLater();
                }

                return null;
            }

            if (_cleared || _file.IsOvergrown)
            {
                _file.ShortenSoon([.. Entries], forget: _cleared);
            }

            _cleared = false;
            Changed.Clear();

            return _file;
        }
    }

    private static void SaveLater()
    {
        var isPlanned = Interlocked.Exchange(ref _isSavePlanned, 1) != 0;
        if (isPlanned)
        {
            return;
        }

        _ = Task.Delay(LockedFile.Moment).ContinueWith(
            static _ =>
            {
                _isSavePlanned = 0;
                SaveSoon();
            },
            TaskScheduler.Default);
    }

    private static void AppendOrCondense(PreferencesFile file)
    {
        if (file.IsInDoubt)
        {
            file.Condense([.. Entries], intoOldRoom: false);
            return;
        }

        try
        {
            file.Append(Writer.Changes(_cleared, Changed, Entries, file.Secrets));
        }
        catch (Exception e) when (PreferencesFile.IsRefusal(e) && !LockedFile.IsInUse(e))
        {
            file.Condense([.. Entries], intoOldRoom: true);
        }
    }
}

/// <summary>A text that is always stored encrypted.</summary>
internal sealed record Secret(string Text)
{
    public override string ToString() => "(secret)";
}

/// <summary>
/// An encrypted text that cannot be decrypted because the key file is not accessible. The text is written back unchanged.
/// </summary>
internal sealed record ClosedSecret(byte[] Hidden);
