using System.Text;
using Newtonsoft.Json;
using Vrelworks.Framework.Logging;
using Consts = Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage.VBufferStorageSqliteConsts;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>Reads and writes named values in the event database.</summary>
public sealed class VBufferMeta(VBufferStorageSqlite bufferStorage)
{
    private readonly Dictionary<string, object?> _cache = [];
    private readonly Logger _logger = Logger.Factory.Create<VBufferMeta>();

    /// <summary>
    /// Stores a value as JSON, and returns whether this succeeded. The cache contains the new value even after a failure.
    /// </summary>
    public bool SetValue<T>(string name, T data)
    {
        var json = JsonConvert.SerializeObject(data);
        var changedRowCount = bufferStorage.QueryWrite(Consts.QueryInsertOrUpdateMeta_CName_CValue_CDatelineUtc, parameters =>
        {
            parameters.AddWithValue("@name", name);
            parameters.AddWithValue("@value", json);
            parameters.AddWithValue("@dateline_utc", AnalyticsUtils.GetTime());
        });
        if (changedRowCount < 1)
        {
            _logger.Error("Setting meta data '{0}' query seems failed. Affected rows={1}, Value={2}", name, changedRowCount, json);
        }

        _cache[name] = data;
        return changedRowCount > 0;
    }

    /// <summary>
    /// Reads a value from the database, or from the cache if <paramref name="cached"/> is set. Returns false if the value is missing or
    /// invalid.
    /// </summary>
    /// <param name="value">The value, or the default of its type if the method returns false.</param>
    /// <param name="cached">Whether a cached value may be returned.</param>
    public bool TryGetValue<T>(string name, out T? value, bool cached)
    {
        if (cached && _cache.TryGetValue(name, out var cachedValue))
        {
            value = (T?)cachedValue;
            return true;
        }

        value = default;
        if (ReadUtf8Json(name) is not { } utf8Json)
        {
            return false;
        }

        try
        {
            value = JsonConvert.DeserializeObject<T>(Encoding.UTF8.GetString(utf8Json));
            _cache[name] = value;
            return true;
        }
        catch (JsonException e)
        {
            var bytes = string.Join(", ", utf8Json);
            _logger.Error($"An exception occurred while deserializing the data for Meta Key '{name}'. Value={bytes}: {e.Message}");
            return false;
        }
    }

    public T? GetValue<T>(string name, T? defaultValue) => TryGetValue<T>(name, out var value, cached: true) ? value : defaultValue;

    public int GetRevision() => GetValue(Consts.MetaKeyIntRevision, 0);

    public bool SetRevision(int revision) => SetValue(Consts.MetaKeyIntRevision, revision);

    public long GetMigrationDatelineUtc() => GetValue(Consts.MetaKeyLongMigrationDatelineUtc, 0L);

    public bool SetMigrationDatelineUtc(long datelineUtc) => SetValue(Consts.MetaKeyLongMigrationDatelineUtc, datelineUtc);

    public int GetMigratedEventCount() => GetValue(Consts.MetaKeyIntMigratedEventCount, 0);

    public bool SetMigratedEventCount(int count) => SetValue(Consts.MetaKeyIntMigratedEventCount, count);

    public bool IsMigrationSuccess() => GetValue(Consts.MetaKeyBoolMigrationSuccess, false);

    public bool SetMigrationSuccess(bool isSuccess) => SetValue(Consts.MetaKeyBoolMigrationSuccess, isSuccess);

    /// <summary>Returns the stored JSON of a value in UTF-8, or null if there is none.</summary>
    private byte[]? ReadUtf8Json(string name)
    {
        byte[]? utf8Json = null;
        bufferStorage.QueryRead(
            Consts.QuerySelectMeta_CName,
            parameters => parameters.AddWithValue("@name", name),
            reader =>
            {
                var column = reader.GetOrdinal("value");
                if (reader.IsDBNull(column))
                {
                    _logger.Error("Meta '{0}' is not returned a valid data: {1}", name, DBNull.Value);
                }
                else
                {
                    utf8Json = reader.GetFieldValue<byte[]>(column);
                }
            });
        return utf8Json;
    }
}
