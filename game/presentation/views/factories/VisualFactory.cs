using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Base class of the sprite tables. Each table has a single instance, which is created from the game's sprites on first use.
/// </summary>
public abstract class VisualFactory<TFactory>
    where TFactory : VisualFactory<TFactory>, new()
{
    private static TFactory? _instance;

    static VisualFactory() => StaticState.OnReset(static () => _instance = null);

    public static TFactory Instance => _instance ??= new TFactory();
}

/// <summary>An entry of a sprite table, such as the sprites of one kind of crop.</summary>
public interface IVisualData
{
    string id { get; }
}

internal static class VisualDataExtensions
{
    /// <summary>Returns the entry with this ID, or the first entry if the ID is unknown.</summary>
    public static T GetOrFirst<T>(this T[] entries, string id)
        where T : class, IVisualData => entries.Find(id) ?? entries[0];

    public static T? Find<T>(this T[] entries, string id)
        where T : class, IVisualData
    {
        foreach (var entry in entries)
        {
            if (entry.id == id)
            {
                return entry;
            }
        }

        return null;
    }
}
