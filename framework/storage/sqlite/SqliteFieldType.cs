namespace Vrelworks.Framework.Services.SQLite;

/// <summary>What a column holds.</summary>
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
