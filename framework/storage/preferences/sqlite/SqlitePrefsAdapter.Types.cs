using System.Globalization;
using Vrelworks.Framework.Services.SQLite;

namespace Vrelworks.Framework.Services.Persistence.Adapters;

/// <content>The types of values, and their conversion from and to the columns of the table.</content>
public sealed partial class SqlitePrefsAdapter
{
    /// <summary>The type of a stored value. The numbers of the members are stored next to the values, so they must not change.</summary>
    public enum DataType
    {
        Int,
        Float,
        String,
        Bool,
        Long,
        Object,
    }

    /// <summary>Converts a value to the type of the column that stores it.</summary>
    internal static object? GetSqliteBoxedValue(object? value, DataType dataType) => dataType switch
    {
        DataType.Int => Convert.ToInt32(value, CultureInfo.InvariantCulture),
        DataType.Float => (float)value!,
        DataType.Bool => ParseBool($"{value}") ? 1 : 0,
        DataType.Long => (long)value!,
        _ => value,
    };

    internal SqliteFieldType ConvertDataTypeToSqliteFieldType(DataType dataType)
    {
        switch (dataType)
        {
            case DataType.Int or DataType.Bool or DataType.Long:
                return SqliteFieldType.Int;
            case DataType.Float:
                return SqliteFieldType.Float;
            case DataType.String:
                return SqliteFieldType.String;
            default:
                _logger.Debug("DataType is not known for SqlFieldType: {0}", dataType);
                return SqliteFieldType.String;
        }
    }

    internal string GetFieldName(DataType dataType)
    {
        switch (dataType)
        {
            case DataType.Int or DataType.Long:
                return "intValue";
            case DataType.Float:
                return "floatValue";
            case DataType.String:
                return "stringValue";
            case DataType.Bool:
                return "boolValue";
            default:
                _logger.Warn("DataType is not known for field name: {0}", dataType);
                return "stringValue";
        }
    }

    private static bool ParseBool(string text) =>
        bool.TryParse(text, out var flag) ? flag : int.Parse(text, CultureInfo.InvariantCulture) != 0;

    private static T? ConvertToRequestedType<T>(object? storedValue, T? defaultValue, DataType requestedType)
    {
        if (requestedType == DataType.Bool)
        {
            // Stored as 0 or 1.
            return (T)(object)(storedValue is 1);
        }

        if (storedValue == null)
        {
            // A stored null is a value, so the caller's default value is not used.
            return default;
        }

        return storedValue is T typedValue ? typedValue : defaultValue;
    }

    private static object ParseText(string text, DataType dataType) => dataType switch
    {
        DataType.Int => int.Parse(text, CultureInfo.InvariantCulture),
        DataType.Long => long.Parse(text, CultureInfo.InvariantCulture),
        DataType.Float => float.Parse(text, CultureInfo.InvariantCulture),
        _ => bool.Parse(text),
    };

    private Type GetFieldType(DataType dataType)
    {
        switch (dataType)
        {
            case DataType.Int:
                return typeof(int);
            case DataType.Float:
                return typeof(float);
            case DataType.String:
                return typeof(string);
            case DataType.Bool:
                return typeof(bool);
            case DataType.Long:
                return typeof(long);
            default:
                _logger.Warn("DataType is not known for field type: {0}", dataType);
                return typeof(string);
        }
    }

    private object? GetBoxedValueOrRaw(object? rawValue, DataType storedType)
    {
        try
        {
            return GetSqliteBoxedValue(rawValue, storedType);
        }
        catch (Exception e)
        {
            _logger.Error("error during GetSqliteBoxedValue({0}. {1})", DataCollection.DescribeLength(rawValue), storedType, e);
            return rawValue;
        }
    }

    /// <summary>
    /// Converts a stored string to a number or a boolean. Returns the default value if the stored value is not a string or cannot be
    /// converted.
    /// </summary>
    /// <param name="storedClrType">The .NET type for <paramref name="storedType"/>. Used only in a message.</param>
    private T? ConvertValue<T>(
        string key, object? storedValue, T? defaultValue, DataType storedType, Type storedClrType, DataType requestedType)
    {
        if (storedType != DataType.String)
        {
            _logger.Error("Prefs key '{0}' cannot be converted from {1} to {2}.", key, storedClrType.Name, typeof(T).Name);
            return defaultValue;
        }

        try
        {
            return (T)ParseText((string)storedValue!, requestedType);
        }
        catch (Exception e)
        {
            _logger.Error("Converter failed.", e);
            return defaultValue;
        }
    }
}
