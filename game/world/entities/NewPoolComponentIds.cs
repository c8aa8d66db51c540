namespace Vrelworks.Orchado;

/// <summary>The component IDs of the second pool, which has no components.</summary>
public static class NewPoolComponentIds
{
    public const int TotalComponents = 0;
    public static readonly string[] componentNames = [];
    public static readonly Type[] componentTypes = [];
}
