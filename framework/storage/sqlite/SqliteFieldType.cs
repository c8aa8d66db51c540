namespace Vrelworks.Framework.Services.SQLite;

/// <summary>The type of the values in a column.</summary>
public enum SqliteFieldType
{
    Undefined,
    Int,
    Float,
    String,
}

public enum SqliteOrderType
{
    Ascending,
    Descending,
}
