using Vrelworks.Framework.Logging;
using DataType = Vrelworks.Framework.Services.Persistence.Adapters.SqlitePrefsAdapter.DataType;

namespace Vrelworks.Framework.Services.Persistence.Adapters;

/// <summary>Stores the values that were written in this run, and logs an error if a different value is read.</summary>
internal sealed class DataStatsCollector(SqlitePrefsAdapter adapter)
{
    private readonly Dictionary<string, DataCollection> _storage = new(StringComparer.Ordinal);
    private readonly Logger _logger = Logger.Factory.Create("DataStatsCollector");

    public DataCollection? GetDataCollection(string key) => _storage.GetValueOrDefault(key);

    /// <summary>Stores a value that was written or read, for the comparison in <see cref="GetValue"/>.</summary>
    /// <param name="forGetRequest">Whether the value was read instead of written. If so, no write is logged.</param>
    public void SetValue<T>(string key, T valueToSet, DataType dataType, bool forGetRequest)
    {
        var isKnownKey = _storage.TryGetValue(key, out var entry);
        if (entry == null)
        {
            entry = new DataCollection(key);
            _storage.Add(key, entry);
        }

        if (!forGetRequest)
        {
            _logger.Debug((isKnownKey ? "Setting value for Key: " : "Setting value for Key (FIRST TIME): ") + key);
        }

        object? columnValue = valueToSet;
        try
        {
            columnValue = SqlitePrefsAdapter.GetSqliteBoxedValue(valueToSet, dataType);
        }
        catch (Exception e)
        {
            _logger.Error("error during _adapter.GetSqliteBoxedValue({0}, {1})", DataCollection.DescribeLength(valueToSet), dataType, e);
        }

        entry.Value = valueToSet;
        entry.ValueType = typeof(T);
        entry.DataType = dataType;
        entry.FilteredValue = columnValue;
        entry.FilteredValueType = columnValue?.GetType();
        entry.SqliteFieldName = adapter.GetFieldName(dataType);
        entry.SqliteFieldType = adapter.ConvertDataTypeToSqliteFieldType(dataType);
        entry.Dump(_logger);
    }

    /// <summary>Compares a value that was read with the value that was last written, and logs an error if they differ.</summary>
    /// <remarks>After a read with the stored type, later reads are not compared until the value is written again.</remarks>
    /// <param name="dataType">The requested type.</param>
    /// <param name="finalValue">The value that the game receives.</param>
    /// <param name="rawValue">The value in the database.</param>
    /// <param name="value">The value from the database after its conversion to the stored type.</param>
    /// <param name="currentType">The .NET type from which the value was converted, or null if no conversion was necessary.</param>
    /// <param name="storedType">The type that is stored next to the value.</param>
    public void GetValue(
        string key,
        DataType dataType,
        object? finalValue,
        object? rawValue,
        object? value,
        Type? currentType,
        DataType storedType,
        string? sqlFieldName)
    {
        var entry = GetDataCollection(key);
        if (entry == null)
        {
            return;
        }

        var isSameType = dataType == entry.DataType;
        var isComparable = typeof(IComparable).IsAssignableFrom(entry.FilteredValueType);
        var expectedValue = entry.DataType == DataType.Bool ? entry.FilteredValue is 1 : entry.FilteredValue;

        entry.FilteredValue = value;
        entry.FilteredValueType = currentType;
        entry.Value = rawValue;
        entry.ValueType = rawValue?.GetType();
        entry.DataType = storedType;
        entry.SqliteFieldName = sqlFieldName;
        if (!isSameType)
        {
            _logger.Error("Value Data Type is not matching with the database value for Key: {0} Requested DataType: {1}", key, dataType);
            entry.Dump(_logger);
        }
        else if (isComparable && !Equals(expectedValue, finalValue))
        {
            _logger.Error(
                "Value is not matching with the database value for Key: {0} FinalValue: {1} FinalValueType: {2} -> CompareValue: {3}",
                key,
                DataCollection.DescribeLength(finalValue),
                finalValue?.GetType(),
                DataCollection.DescribeLength(expectedValue));
            entry.Dump(_logger);
        }
    }
}
