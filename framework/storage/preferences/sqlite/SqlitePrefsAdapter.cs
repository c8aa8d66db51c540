using System.Globalization;
using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.SQLite;

namespace Vrelworks.Framework.Services.Persistence.Adapters;

/// <summary>Stores values in a SQLite table, with one row for each key. Must be used on the main thread.</summary>
/// <remarks>
/// Each row contains the type of the value and the time of its last write. The row of a secret has no value; its text is stored encrypted
/// in the engine's preferences.
/// </remarks>
public sealed partial class SqlitePrefsAdapter : IDataStoreAdapter, IDataStoreAdapterMigration, IDisposable
{
    public const string DbName = "_PlayerPrefs";
    public const string TableName = "KeyValuePair";
    public const int Revision = 1;

    private readonly Logger _logger = Logger.Factory.Create<SqlitePrefsAdapter>();
    private readonly DataStatsCollector _dataStatsCollector;
    private readonly string? _prefix;
    private readonly SqliteDatabase? _sqliteDatabase;

    /// <param name="prefix">Separates the keys of this store from those of other stores in the same table.</param>
    public SqlitePrefsAdapter(string? prefix = null)
    {
        _prefix = prefix;
        _sqliteDatabase = InitDatabase();
        _dataStatsCollector = new DataStatsCollector(this);
    }

    public void SetFloat(string key, float valueToSet, bool flush) => SetValue(key, valueToSet, DataType.Float);

    public void SetLong(string key, long valueToSet, bool flush) => SetValue(key, valueToSet, DataType.Long);

    public void SetInt(string key, int valueToSet, bool flush) => SetValue(key, valueToSet, DataType.Int);

    public void SetString(string key, string? valueToSet, bool flush) => SetValue(key, valueToSet, DataType.String);

    public void SetBool(string key, bool valueToSet, bool flush) => SetValue(key, valueToSet, DataType.Bool);

    public void SetSecret(string key, string? valueToSet, bool flush)
    {
        // The table contains only the key. The secret itself is stored encrypted in the preferences.
        SetValue<string?>(key, valueToSet: null, DataType.String);
        if (valueToSet != null && _sqliteDatabase != null)
        {
            Preferences.SetSecret(GetPreferencesKey(GetKey(key)), valueToSet);
            if (flush)
            {
                Preferences.SaveSoon();
            }
        }
    }

    public float GetFloat(string key, float def) => GetValue(key, def, DataType.Float);

    public long GetLong(string key, long def) => GetValue(key, def, DataType.Long);

    public int GetInt(string key, int def) => GetValue(key, def, DataType.Int);

    public string? GetString(string key, string? def) => GetValue(key, def, DataType.String);

    public bool GetBool(string key, bool def) => GetValue(key, def, DataType.Bool);

    public bool HasKey(string key) => IsSafeToUseAPI() && QueryKeys(Select("key").Where().Expr("key").Equals(GetKey(key)).End()).Count > 0;

    public void Remove(string key)
    {
        if (IsSafeToUseAPI())
        {
            RunAndLogErrors("Removing value from SQLite is failed with following error.", () =>
            {
                _sqliteDatabase!.DeleteRowInTable(TableName, new SqliteField("key", SqliteFieldType.String, GetKey(key)));
                Preferences.Delete(GetPreferencesKey(GetKey(key)));
            });
        }
    }

    /// <summary>Deletes all rows in the table, even if they belong to a data store with another key prefix.</summary>
    public void DeleteAll()
    {
        if (IsSafeToUseAPI())
        {
            QueryKeys(Select("key")).ForEach(static key => Preferences.Delete(GetPreferencesKey(key)));
            RunAndLogErrors(
                "Deleting all data from SQLite is failed with following error.",
                () => _sqliteDatabase!.Query("DELETE FROM " + TableName));
        }
    }

    /// <summary>
    /// Returns all keys in the table, without the key prefix of this data store. Keys of other data stores keep their prefix.
    /// </summary>
    public object[] GetKeys() => IsSafeToUseAPI() ? [.. QueryKeys(Select("key")).Select(RemovePrefix)] : [];

    /// <summary>Saves the encrypted strings, which are stored in the engine's preferences. All other values are already on disk.</summary>
    public void PersistData() => Preferences.Save();

    public void Dump() => _logger.Error("No-op.");

    public void MigrateFrom(IDataStoreAdapter dataStoreAdapter, bool force) => throw new NotImplementedException();

    public void Dispose() => _sqliteDatabase?.Dispose();

    private static string GetPreferencesKey(string key) => $"{DbName}.{key}";

    private static ISelect Select(params string[] fields) => new SqliteQueryBuilder().Select(TableName).Fields(fields);

    private static object? GetSqliteFieldValue(SqliteQueryResultRow row, string fieldName) =>
        row.fields.FirstOrDefault(field => field.Key.name == fieldName).Value;

    private SqliteDatabase? InitDatabase()
    {
        try
        {
            var table = new SqliteTable(TableName, "key", SqliteFieldType.String);
            table.AddField("type", SqliteFieldType.Int);
            table.AddField("stringValue", SqliteFieldType.String, isNullable: true);
            table.AddField("intValue", SqliteFieldType.Int, isNullable: true);
            table.AddField("boolValue", SqliteFieldType.Int, isNullable: true);
            table.AddField("floatValue", SqliteFieldType.Float, isNullable: true);
            table.AddField("updatedAt", SqliteFieldType.Int);
            table.AddField("revision", SqliteFieldType.Int);
            return new SqliteDatabase(new SqliteSchema(DbName, table));
        }
        catch (Exception e)
        {
            _logger.Error("Initializing of SQLite Database is failed with following error", e);
            return null;
        }
    }

    private bool IsSafeToUseAPI()
    {
        if (_sqliteDatabase == null)
        {
            _logger.Error("Cannot use Set, Get nor Delete APIs from SQLitePrefsAdapter because SQLDatabase couldn't initialized.");
        }

        return _sqliteDatabase != null;
    }

    private string GetKey(string key) => _prefix + key;

    private string RemovePrefix(string storedKey)
    {
        var hasPrefix = !string.IsNullOrEmpty(_prefix) && storedKey.StartsWith(_prefix, StringComparison.Ordinal);
        var key = hasPrefix ? storedKey[_prefix!.Length..] : storedKey;
        _logger.Debug("Getting Key Name: {0}", key);
        return key;
    }

    private void SetValue<T>(string key, T valueToSet, DataType dataType)
    {
        if (!IsSafeToUseAPI())
        {
            return;
        }

        RunAndLogErrors("Writing value to SQLite is failed with following error", () =>
        {
            var writtenRows = _sqliteDatabase!.ReplaceRowInTable(TableName,
            [
                new("key", SqliteFieldType.String, GetKey(key)),
                new("type", SqliteFieldType.Int, (int)dataType),
                new(GetFieldName(dataType), ConvertDataTypeToSqliteFieldType(dataType), valueToSet),
                new("updatedAt", SqliteFieldType.Int, new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds()),
                new("revision", SqliteFieldType.Int, Revision),
            ]);
            if (writtenRows > 0)
            {
                // The new value replaces a secret that was stored under this key.
                Preferences.Delete(GetPreferencesKey(GetKey(key)));
            }
        });
        _dataStatsCollector.SetValue(key, valueToSet, dataType, forGetRequest: false);
    }

    private T? GetValue<T>(string key, T? defaultValue, DataType dataType)
    {
        if (!IsSafeToUseAPI())
        {
            return defaultValue;
        }

        SqliteQueryResult? queryResult = null;
        RunAndLogErrors("Getting value from SQLite is failed with following error.", () =>
            queryResult = _sqliteDatabase!.Query(Select().Where().Expr("key").Equals(GetKey(key)).End()));
        if (queryResult is not { rows: [var row, ..] })
        {
            // Without a row, the stored type counts as Int.
            _dataStatsCollector.GetValue(
                key, dataType, defaultValue, rawValue: null, value: null, currentType: null, storedType: DataType.Int, sqlFieldName: null);
            return defaultValue;
        }

        var storedType = (DataType)Convert.ToInt32(GetSqliteFieldValue(row, "type"), CultureInfo.InvariantCulture);
        var column = GetFieldName(storedType);
        var rawValue = GetSqliteFieldValue(row, column);
        if (rawValue == null && storedType == DataType.String)
        {
            // The value may be a secret, which is stored in the preferences instead of the table.
            rawValue = Preferences.GetText(GetPreferencesKey(GetKey(key)), fallback: null);
        }

        // NaN is stored as NULL.
        var columnValue = storedType == DataType.Float ? (float)(rawValue as double? ?? double.NaN) : rawValue;
        var value = GetBoxedValueOrRaw(columnValue, storedType);

        // Null if no conversion is necessary.
        var sourceType = storedType == dataType ? null : GetFieldType(storedType);
        var result = sourceType == null
            ? ConvertToRequestedType(value, defaultValue, dataType)
            : ConvertValue(key, value, defaultValue, storedType, sourceType, dataType);
        _dataStatsCollector.GetValue(key, dataType, result, rawValue, value, sourceType, storedType, column);
        return result;
    }

    private List<string> QueryKeys(ISelect query)
    {
        var keys = new List<string>();
        RunAndLogErrors("Querying data from SQLite is failed with following error.", () =>
            keys.AddRange(_sqliteDatabase!.Query(query)!.rows.Select(static row => $"{row.fields.GetAt(0).Value}")));
        return keys;
    }

    private void RunAndLogErrors(string errorMessage, Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            _logger.Error(errorMessage, e);
        }
    }
}
