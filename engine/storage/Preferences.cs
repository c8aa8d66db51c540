using System.Diagnostics.CodeAnalysis;

namespace Nexo;

/// <summary>
/// The one store of small values that the whole program shares: one entry for each key, a whole number, a fraction or a text.
/// Writing replaces the entry and its kind; reading another kind gives the default. May be used from any thread.
/// </summary>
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

    /// <summary>False from a save that the disk refused until the next one that it takes. Once the engine has ended, whether all was saved.</summary>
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

    /// <summary>Stores a text that lies encrypted on the disk; <see cref="GetText"/> reads it like any other.</summary>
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

    /// <summary>
    /// Everything written so far is on disk when this returns, whatever happens to the machine. False when the disk refuses;
    /// the reason is logged, and the next save tries again.
    /// </summary>
    public static bool Save() => _isForgetful || Write(LockedFile.Moment) is { } file && file.Flush();

    /// <summary>
    /// Saves without a wait for the disk, for use within a frame: from now on everything written so far outlives this process,
    /// and another thread sees to it that it soon outlives a power cut too. What another program hinders is saved a little later.
    /// </summary>
    public static bool SaveSoon()
    {
        if (_isForgetful)
        {
            return true;
        }

        if (Write(TimeSpan.Zero) is not { } file)
        {
            return false;
        }

        file.FlushSoon();
        return true;
    }

    /// <summary>Reads the stored entries; until then, and after <see cref="Close"/>, the store lives in memory alone.</summary>
    internal static void Open(string folder)
    {
        lock (Gate)
        {
            Reset();
            _file = PreferencesFile.Open(folder, Entries);
            _isRefused = _file == null;
        }
    }

    /// <summary>Leaves nothing of what was stored, in no file. From then on the store lives in memory alone.</summary>
    internal static void Forget()
    {
        DeleteAll();
        Close();
        _isForgetful = true;
    }

    /// <summary>Saves and lets go of the file.</summary>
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
            _cleared = _isRefused = _isForgetful = false;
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
            if (!Entries.TryGetValue(key, out var present) || !present.Equals(value))
            {
                Entries[key] = value;
                Changed.Add(key);
            }
        }
    }

    /// <summary>Hands the changes to the file; none when there is no file or it refuses them.</summary>
    /// <param name="patience">How long to wait for another program that uses the file.</param>
    private static PreferencesFile? Write(TimeSpan patience)
    {
        lock (Gate)
        {
            if (_file == null || (Changed.Count == 0 && !_cleared && AreSafe))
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
                EngineConsole.LogError($"The preferences could not be saved: {e.Message}");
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
        if (Interlocked.Exchange(ref _isSavePlanned, 1) == 0)
        {
            _ = Task.Delay(LockedFile.Moment).ContinueWith(
                static _ =>
                {
                    _isSavePlanned = 0;
                    SaveSoon();
                },
                TaskScheduler.Default);
        }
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

/// <summary>A text that is encrypted wherever it is stored.</summary>
internal sealed record Secret(string Text)
{
    public override string ToString() => "(secret)";
}

/// <summary>A secret whose key is out of reach. It is kept as it lies in the file.</summary>
internal sealed record ClosedSecret(byte[] Hidden);
