namespace Vrelworks.Orchado;

/// <summary>The second pool has no kinds.</summary>
public static class NewPoolComponentIds
{
    public const int TotalComponents = 0;
    public static readonly string[] componentNames = [];
    public static readonly Type[] componentTypes = [];
}
