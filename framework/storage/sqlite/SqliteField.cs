/*
 * Pairs a column name and type with an optional value, and translates between SqliteFieldType and
 * the type names used in SQL. Instances cannot be changed, and equality covers name, type and
 * value, so they can serve as dictionary keys. Query results use keys whose value is null and
 * store the cell value separately.
 */
using System.Globalization;
using Nexo;

namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A column with its type, and optionally a value that is written, read or searched for.</summary>
public sealed class SqliteField(string name, SqliteFieldType type, object? value = null) : IEquatable<SqliteField>
{
    /// <summary>
    /// An unknown type name is logged and gives Undefined instead of an exception.
    /// </summary>
    public SqliteField(string name, string type, object? value)
        : this(name, GetFieldTypeFromNativeType(type), value)
    {
    }

    /// <summary>
    /// Copies the value according to the column type. This throws if an Int column holds anything
    /// but an int, or a Float column anything but a float.
    /// </summary>
    public SqliteField(SqliteField copyField)
        : this(copyField.name, copyField.type, GetTypedValue(copyField))
    {
    }

    public string name { get; } = name;

    public SqliteFieldType type { get; } = type;

    public object? value { get; } = value;

    public string sqliteNativeType => GetNativeTypeFromFieldType(type);

    public static string GetNativeTypeFromFieldType(SqliteFieldType type)
    {
        switch (type)
        {
            case SqliteFieldType.Int:
                return "INTEGER";
            case SqliteFieldType.Float:
                return "REAL";
            case SqliteFieldType.String:
                return "TEXT";
            default:
                EngineConsole.LogError($"[SQLITE] Tried to get undefined SQLite field type={type}");
                return "UNDEFINED";
        }
    }

    /// <summary>
    /// The comparison is case-sensitive, so "INTEGER" gives Int but "integer" gives Undefined.
    /// </summary>
    public static SqliteFieldType GetFieldTypeFromNativeType(string type)
    {
        switch (type)
        {
            case "INTEGER" or "INT64" or "Int64":
                return SqliteFieldType.Int;
            case "REAL":
                return SqliteFieldType.Float;
            case "TEXT" or "STRING" or "String":
                return SqliteFieldType.String;
            default:
                EngineConsole.LogError($"[SQLITE] Tried to get undefined SQLite field type={type}");
                return SqliteFieldType.Undefined;
        }
    }

    /// <summary>
    /// The invariant culture keeps the text independent of system settings: 1.5 is always "1.5",
    /// never "1,5".
    /// </summary>
    public string? GetStringValue() => Convert.ToString(value, CultureInfo.InvariantCulture);

    public int GetIntValue() => CastValue<int>();

    public float GetFloatValue() => CastValue<float>();

    /// <summary>
    /// Boxed values are equal only if their types match, so an int 1 differs from a long 1.
    /// </summary>
    public bool Equals(SqliteField? other) => other != null && name == other.name && type == other.type && Equals(value, other.value);

    public override bool Equals(object? obj) => Equals(obj as SqliteField);

    public override int GetHashCode() => HashCode.Combine(name, type, value);

    private static object? GetTypedValue(SqliteField field)
    {
        // Without this check, null would throw for numbers and become an empty string for text.
        if (field.value == null)
        {
            return null;
        }

        return field.type switch
        {
            SqliteFieldType.Int => field.GetIntValue(),
            SqliteFieldType.Float => field.GetFloatValue(),
            SqliteFieldType.String => field.GetStringValue(),
            _ => field.value,
        };
    }

    /// <summary>
    /// Unboxes without converting, so a long fails as an int even if its number would fit.
    /// </summary>
    private T CastValue<T>()
    {
        if (value is not T typedValue)
        {
            throw new InvalidCastException(
                $"The column '{name}' has a value of type {value?.GetType().Name ?? "null"} instead of {typeof(T).Name}.");
        }

        return typedValue;
    }
}
