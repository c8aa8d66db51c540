/*
 * Holds values as text in memory, which the typed getters and setters convert to and from numbers
 * and booleans. Awake fills the dictionary from the signed file or, failing that, from the
 * preferences, so it has to run before values are read. Setters go through PutData, which calls
 * the listeners and saves on request, while Remove, Flush and Destroy save through Persist. One
 * lock guards the dictionary and the listener lists, but callbacks run outside it.
 */
using System.Globalization;
using System.Text;
using Nexo;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.File;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Prototype.Util;

/// <summary>
/// Provides the data of an earlier version of the game from a signed, encrypted file. If the file is missing or damaged, provides a backup
/// from the preferences.
/// </summary>
/// <remarks>
/// Changes are only written to the backup. Can be called from any thread. Listeners are called on the thread that changes the value.
/// </remarks>
public sealed class FilePersistence : DB
{
    private const string BACKUP_KEYSTORAGE = "keys-Persistence";
    private const string USING_BACKUP_KEY = "usingBackup-Persistence";
    /// <summary>
    /// Joins the key names into one preference, so a key must not contain it: "a||b" would be read
    /// back as the two keys "a" and "b".
    /// </summary>
    private const string KeySeparator = "||";
    private const string OldDataMigratedKey = "is_old_data_migrated";

    private readonly Lock _lock = new();
    private readonly Dictionary<string, List<Action>> _listeners = [];
    private Dictionary<string, string> _dataDict = [];

    private static string filePath => Application.DataFolder + "/persist";

    private static string signaturePath => Application.DataFolder + "/persign";

    public void Awake()
    {
        lock (_lock)
        {
            var storedData = ReadFile();
            if (storedData != null)
            {
                _dataDict = storedData;
                EngineConsole.Log($"[PERSISTENCE] Successfully restored. ({filePath})");
                return;
            }

            _dataDict = [];
            // These preferences are even older than the data file, and have yet to be migrated.
            if (Preferences.Has("bestScore") || Preferences.Has("saved.game"))
            {
                _dataDict[OldDataMigratedKey] = "false";
                return;
            }

            // Set before the backup is read, so that a value saved there replaces it: a stored
            // "false" survives the restart.
            _dataDict[OldDataMigratedKey] = "true";
            ReadBackup();
        }
    }

    public void Start()
    {
    }

    public void Destroy() => Persist();

    /// <summary>
    /// A stored null counts as absent, here as in the getters.
    /// </summary>
    public bool HasKey(string key) => FindValue(key) != null;

    public void SetFloat(string key, float value, bool flush) => PutData(key, value.ToString(CultureInfo.InvariantCulture), flush);

    /// <summary>
    /// The default covers only an absent key; text that is not a number makes Parse throw. The
    /// invariant culture writes 1.5 as "1.5" under any language setting, so it can be read under
    /// another.
    /// </summary>
    public float GetFloat(string key, float def) => FindValue(key) is { } text ? float.Parse(text, CultureInfo.InvariantCulture) : def;

    public void SetLong(string key, long value, bool flush) => PutData(key, value.ToString(CultureInfo.InvariantCulture), flush);

    public long GetLong(string key, long def) => FindValue(key) is { } text ? long.Parse(text, CultureInfo.InvariantCulture) : def;

    public void SetInt(string key, int value, bool flush) => PutData(key, value.ToString(CultureInfo.InvariantCulture), flush);

    public int GetInt(string key, int def) => FindValue(key) is { } text ? int.Parse(text, CultureInfo.InvariantCulture) : def;

    public void SetString(string key, string value, bool flush) => PutData(key, value, flush);

    public string GetString(string key, string def) => FindValue(key) ?? def;

    public void SetBool(string key, bool value, bool flush) => PutData(key, value.ToString(), flush);

    /// <summary>
    /// Parse ignores case, so it accepts both the "True" that SetBool writes and the lower-case
    /// "true" that Awake stores.
    /// </summary>
    public bool GetBool(string key, bool def) => FindValue(key) is { } text ? bool.Parse(text) : def;

    public void Remove(string key)
    {
        lock (_lock)
        {
            _dataDict.Remove(key);
        }

        // Rewrites the stored key list without this key, so ReadBackup no longer loads it.
        Persist();
    }

    public void Flush() => Persist();

    /// <summary>Adds a listener for changes to a value. Also calls the listener immediately.</summary>
    public void AddKeyListener(string key, Action onChange)
    {
        lock (_lock)
        {
            if (!_listeners.TryGetValue(key, out var listeners))
            {
                listeners = [];
                _listeners[key] = listeners;
            }

            listeners.Add(onChange);
        }

        // Runs after the lock is released, so a slow listener does not block other threads.
        onChange();
    }

    public void RemoveKeyListener(string key, Action onChange)
    {
        lock (_lock)
        {
            _listeners.GetValueOrDefault(key)?.Remove(onChange);
        }
    }

    /// <summary>Deletes the backup of the data from the preferences.</summary>
    public void clearBackup()
    {
        lock (_lock)
        {
            // Goes by the keys in memory and leaves the dictionary itself as it is, so the next
            // Persist creates the backup again.
            foreach (var key in _dataDict.Keys)
            {
                Preferences.Delete(key);
            }

            Preferences.SetInt(USING_BACKUP_KEY, 0);
            Preferences.Delete(BACKUP_KEYSTORAGE);
        }
    }

    /// <summary>
    /// Returns the data from the last line of the encrypted file, or null if the file is unreadable or its signature is wrong.
    /// </summary>
    private static Dictionary<string, string>? ReadFile()
    {
        var key = Secrets.Get("old-save-key");
        var iv = Convert.FromHexString(Secrets.Get("old-save-iv"));
        var salt = Secrets.Get("old-save-salt");
        try
        {
            using var dataReader = new EncryptedLocalReader(filePath, key, iv);
            using var signatureReader = new EncryptedLocalReader(signaturePath, key, iv);
            // The signature covers the salt, all lines without their line breaks, and the salt
            // again: lines "a" and "b" give salt + "ab" + salt.
            var signedText = new StringBuilder(salt);
            Dictionary<string, string>? data = null;
            while (dataReader.ReadLine() is { } line)
            {
                // Each line replaces the previous result, but all of them count for the signature.
                // A file without lines leaves null, which Awake treats as unreadable.
                data = Json.Deserialize<Dictionary<string, string>>(line);
                signedText.Append(line);
            }

            signedText.Append(salt);
            var isSignatureValid = signedText.ToString().ToMD5() == signatureReader.ReadLine();
            return isSignatureValid ? data : null;
        }
        catch (Exception e)
        {
            EngineConsole.LogWarning($"The old data file cannot be read: {e.Message}");
            return null;
        }
    }

    private void ReadBackup()
    {
        if (Preferences.GetInt(USING_BACKUP_KEY) != 1)
        {
            return;
        }

        EngineConsole.Log("[PERSISTENCE] Previous backup detected for Persistence DB, loading...");
        // Dropping empty entries makes an empty key list give no keys instead of one empty key.
        var keys = Preferences.GetText(BACKUP_KEYSTORAGE).Split(KeySeparator, StringSplitOptions.RemoveEmptyEntries);
        foreach (var key in keys)
        {
            var value = Preferences.GetText(key, null);
            if (value != null)
            {
                _dataDict[key] = value;
            }
        }
    }

    private string? FindValue(string key)
    {
        lock (_lock)
        {
            return _dataDict.GetValueOrDefault(key);
        }
    }

    private void PutData(string key, string value, bool flush)
    {
        Action[] listeners;
        lock (_lock)
        {
            _dataDict[key] = value;
            // The copy lets listeners add or remove listeners while the loop runs. The new value
            // is already stored, so they can read it.
            listeners = [.. _listeners.GetValueOrDefault(key) ?? []];
        }

        Array.ForEach(listeners, static listener => listener());
        if (flush)
        {
            Persist();
        }
    }

    private void Persist()
    {
        lock (_lock)
        {
            // Each value is stored under its own key, and the key list written afterwards tells
            // ReadBackup which ones to load. Holding the lock throughout keeps both in step when
            // another thread changes a value.
            foreach (var (key, value) in _dataDict)
            {
                Preferences.SetText(key, value);
            }

            Preferences.SetText(BACKUP_KEYSTORAGE, string.Join(KeySeparator, _dataDict.Keys));
            Preferences.SetInt(USING_BACKUP_KEY, 1);
            Preferences.Save();
        }
    }
}
