namespace Vrelworks.Orchado;

/// <summary>The component IDs of the entity pool "NewPool", which has no components.</summary>
public static class NewPoolComponentIds
{
    public const int TotalComponents = 0;
    public static readonly string[] componentNames = [];
    public static readonly Type[] componentTypes = [];
}
