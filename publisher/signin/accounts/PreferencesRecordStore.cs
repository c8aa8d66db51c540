using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;

namespace Quenza.Authentication.Impl;

/// <summary>Stores records with IDs as a JSON array under a single preference key. Every change rewrites the whole array.</summary>
/// <remarks>If the stored JSON is malformed, reading throws an exception and the stored data remains unchanged.</remarks>
internal sealed class PreferencesRecordStore<T, TId>
    where T : class
{
    private readonly PreferencesBase _preferences;
    private readonly string _key;
    private readonly Func<JsonReader, T?> _parseRecord;
    private readonly Func<T, JsonFragment> _writeRecord;
    private readonly Func<T, TId> _getRecordId;

    private PreferencesRecordStore(
        PreferencesBase preferences,
        string key,
        Func<JsonReader, T?> parseRecord,
        Func<T, JsonFragment> writeRecord,
        Func<T, TId> getRecordId)
    {
        _preferences = preferences;
        _key = key;
        _parseRecord = parseRecord;
        _writeRecord = writeRecord;
        _getRecordId = getRecordId;
    }

    /// <summary>Creates a store that saves its records in the preferences. If an argument is missing, logs this and returns null.</summary>
    public static PreferencesRecordStore<T, TId>? Create(
        PreferencesBase? preferences,
        string? appId,
        string? preferencesKey,
        Func<JsonReader, T?> parseRecord,
        Func<T, JsonFragment> writeRecord,
        Func<T, TId> getRecordId)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(preferences, "preferences");
        checks.NotNullOrEmpty(appId, "appId");
        checks.NotNullOrEmpty(preferencesKey, "preferencesKey");
        if (!checks.IsSuccessful)
        {
            return null;
        }

        var key = PreferencesKey.ForApp(preferencesKey!, appId!);
        return new PreferencesRecordStore<T, TId>(preferences!, key, parseRecord, writeRecord, getRecordId);
    }

    public List<T> Read()
    {
        var json = _preferences.GetString(_key);
        if (json.Length == 0)
        {
            return [];
        }

        var records = JsonReaderUtils.ParseList(new JsonReader(json), _parseRecord) ?? [];
        return [.. records.OfType<T>()];
    }

    /// <summary>Replaces all records with the same ID, or appends the record if there are none.</summary>
    public void Save(T record)
    {
        var id = _getRecordId(record);
        var records = Read();
        var isReplaced = false;
        for (var i = 0; i < records.Count; i++)
        {
            if (EqualityComparer<TId>.Default.Equals(_getRecordId(records[i]), id))
            {
                records[i] = record;
                isReplaced = true;
            }
        }

        if (!isReplaced)
        {
            records.Add(record);
        }

        Write(records);
    }

    public void Delete(TId id) => Write(Read().FindAll(record => !EqualityComparer<TId>.Default.Equals(_getRecordId(record), id)));

    public void DeleteAll()
    {
        _preferences.DeleteKey(_key);
        _preferences.Save();
    }

    /// <summary>Moves the stored JSON unchanged to a backup key.</summary>
    public void MoveToBackupKey()
    {
        _preferences.SetString(_key + "_damaged", _preferences.GetString(_key));
        DeleteAll();
    }

    private void Write(List<T> records)
    {
        var json = new JsonFragment();
        json.ArrayBegin();
        foreach (var record in records)
        {
            json.Write(_writeRecord(record));
        }

        json.ArrayEnd();

        _preferences.SetString(_key, json.ToString());
        _preferences.Save();
    }
}
