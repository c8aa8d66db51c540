using System.Diagnostics.CodeAnalysis;

namespace Nexo;

/// <summary>Stores small values by key for the whole program. Can be called from any thread.</summary>
/// <remarks>
/// Each value is an integer, a floating-point number or a string. Writing a value replaces an existing one of any type. Reading a value as
/// a different type returns the fallback.
/// </remarks>
public static class Preferences
{
    private static readonly Lock Gate = new();
    private static readonly Dictionary<string, object> Entries = new(StringComparer.Ordinal);
    private static readonly HashSet<string> ChangedKeys = new(StringComparer.Ordinal);
    private static readonly PreferencesWriter Writer = new();

    /// <summary>How long to wait before saving again if another program was using the file.</summary>
    private static readonly TimeSpan SaveRetryDelay = TimeSpan.FromSeconds(1);
    private static bool _isCleared;
    private static PreferencesFile? _file;
    private static volatile bool _hasSaveFailed;
    private static volatile bool _isDisabled;
    private static int _isSavePlanned;

    static Preferences() => StaticState.OnReset(Reset);

    /// <summary>Whether the last save succeeded. If this is true after the engine has quit, all changes have been saved.</summary>
    public static bool LastSaveSucceeded => !_hasSaveFailed && _file is not { MayHaveLostData: true };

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

    /// <summary>Stores a string that is encrypted on disk. <see cref="GetText"/> returns the decrypted string.</summary>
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
                ChangedKeys.Add(key);
            }
        }
    }

    public static void DeleteAll()
    {
        lock (Gate)
        {
            _isCleared = true;
            Entries.Clear();
            ChangedKeys.Clear();
        }
    }

    /// <summary>
    /// Saves all changes and waits until they are on disk, so that they survive a power failure. Returns false if the disk reports an
    /// error.
    /// </summary>
    /// <remarks>Errors are logged, and the next save tries again.</remarks>
    public static bool Save()
    {
        if (_isDisabled)
        {
            return true;
        }

        var file = TryWriteChanges(LockedFile.DefaultTimeout);
        return file != null && file.Flush();
    }

    /// <summary>
    /// Saves all changes without waiting for the disk, so that this method can be called within a frame. Returns false if writing fails.
    /// </summary>
    /// <remarks>
    /// The changes survive a crash of this process immediately, and a power failure soon afterwards, when another thread has flushed the
    /// file. If another program is using the file, the changes are saved a little later.
    /// </remarks>
    public static bool SaveSoon()
    {
        if (_isDisabled)
        {
            return true;
        }

        var file = TryWriteChanges(timeout: TimeSpan.Zero);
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
            _hasSaveFailed = _file == null;
        }
    }

    /// <summary>Deletes all stored values from all files. Afterwards, values are only kept in memory.</summary>
    internal static void DeletePermanently()
    {
        DeleteAll();
        Close();
        _isDisabled = true;
    }

    /// <summary>Saves all changes and closes the file.</summary>
    internal static void Close()
    {
        _hasSaveFailed = !Save();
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
            _isCleared = false;
            _hasSaveFailed = false;
            _isDisabled = false;
            Entries.Clear();
            ChangedKeys.Clear();
        }
    }

    private static T Get<T>(string key, T fallback)
        where T : struct
    {
        lock (Gate)
        {
            return Entries.TryGetValue(key, out var value) && value is T typedValue ? typedValue : fallback;
        }
    }

    private static void Set(string key, object value)
    {
        lock (Gate)
        {
            if (!Entries.TryGetValue(key, out var current) || !current.Equals(value))
            {
                Entries[key] = value;
                ChangedKeys.Add(key);
            }
        }
    }

    /// <summary>Writes the changes to the file. Returns null if there is no file or writing failed.</summary>
    /// <param name="timeout">How long to wait if another program uses the file.</param>
    private static PreferencesFile? TryWriteChanges(TimeSpan timeout)
    {
        lock (Gate)
        {
            var hasChanges = _isCleared || ChangedKeys.Count > 0 || !LastSaveSucceeded;
            if (_file == null || !hasChanges)
            {
                return _file;
            }

            try
            {
                LockedFile.RetryWhileLocked(() => AppendOrRewrite(_file), timeout);
                _hasSaveFailed = false;
            }
            catch (Exception e) when (PreferencesFile.IsDiskError(e))
            {
                _hasSaveFailed = true;
                EngineConsole.LogError($"Cannot save the preferences: {e.Message}");
                if (LockedFile.IsInUse(e))
                {
                    SaveLater();
                }

                return null;
            }

            if (_isCleared || _file.MustBeRewritten)
            {
                _file.RewriteSoon([.. Entries], deletesOldData: _isCleared);
            }

            _isCleared = false;
            ChangedKeys.Clear();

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

        _ = Task.Delay(SaveRetryDelay).ContinueWith(
            static _ =>
            {
                _isSavePlanned = 0;
                SaveSoon();
            },
            TaskScheduler.Default);
    }

    private static void AppendOrRewrite(PreferencesFile file)
    {
        if (file.MayHaveLostData)
        {
            // The current file may be damaged on disk, so the older files are kept.
            file.RewriteNow([.. Entries], deletesOldFiles: false);
            return;
        }

        try
        {
            file.Append(Writer.WriteChanges(_isCleared, ChangedKeys, Entries, file.Secrets));
        }
        catch (Exception e) when (PreferencesFile.IsDiskError(e) && !LockedFile.IsInUse(e))
        {
            // The disk is probably full. Deleting older files makes space for the new one.
            file.RewriteNow([.. Entries], deletesOldFiles: true);
        }
    }
}

/// <summary>A string that is always stored encrypted.</summary>
internal sealed record Secret(string Text)
{
    public override string ToString() => "(secret)";
}

/// <summary>
/// An encrypted string that cannot be decrypted because the key file is not accessible. The string is written back unchanged.
/// </summary>
internal sealed record InaccessibleSecret(byte[] Encrypted);
