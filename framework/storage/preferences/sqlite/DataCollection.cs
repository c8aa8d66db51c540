using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.SQLite;
using DataType = Vrelworks.Framework.Services.Persistence.Adapters.SqlitePrefsAdapter.DataType;

namespace Vrelworks.Framework.Services.Persistence.Adapters;

/// <summary>The last known value of a stored key, used to detect that a different value is read from the database.</summary>
internal sealed class DataCollection(string key)
{
    public object? Value { get; set; }

    public Type? ValueType { get; set; }

    public DataType DataType { get; set; }

    public string? SqliteFieldName { get; set; }

    public SqliteFieldType SqliteFieldType { get; set; }

    public object? FilteredValue { get; set; }

    public Type? FilteredValueType { get; set; }

    /// <summary>
    /// Returns a description of a value for the log. It contains only the length, because the value may be a secret token.
    /// </summary>
    public static string DescribeLength(object? value)
    {
        if (value == null)
        {
            return "";
        }

        var text = $"{value}";
        return $"({text.Length} characters)";
    }

    public void Dump(Logger logger)
    {
        if (logger.IsLoggable(LogLevel.Debug))
        {
            logger.Debug($$"""
                [DataStatsCollector] Dump: { 
                	Key = {{key}}, 
                	Value = {{DescribeLength(Value)}}, 
                	ValueType = {{ValueType}}, 
                	DataType = {{DataType}}, 
                	SqliteFieldName = {{SqliteFieldName}}, 
                	SqliteFieldType = {{SqliteFieldType}}, 
                	FilteredValue = {{DescribeLength(FilteredValue)}}, 
                	FilteredValueType = {{FilteredValueType}}, 
                	Revision = 1 
                }

                """);
        }
    }
}
