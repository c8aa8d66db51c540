namespace Vrelworks.Framework.Services.Persistence.Adapters;

/// <summary>What a stored value is; the number stands beside it.</summary>
public enum DataType
{
    Int,
    Float,
    String,
    Bool,
    Long,
    Object,
}
