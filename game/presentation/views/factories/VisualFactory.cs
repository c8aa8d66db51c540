using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What all tables of pictures share: they are made from the pictures that come with the game, when they are first needed.</summary>
public abstract class VisualFactory<TFactory>
    where TFactory : VisualFactory<TFactory>, new()
{
    private static TFactory? _instance;

    static VisualFactory() => ProcessState.OnReset(static () => _instance = null);

    public static TFactory Instance => _instance ??= new TFactory();
}

/// <summary>An entry of such a table.</summary>
public interface IVisualData
{
    string id { get; }
}

internal static class VisualEntries
{
    /// <summary>The entry of that id; an unknown one is shown as the first.</summary>
    public static T Of<T>(this T[] entries, string id)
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
