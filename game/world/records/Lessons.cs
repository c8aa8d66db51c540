namespace Vrelworks.Orchado;

/// <summary>The lessons that open features of the game, by their names in the tutorial file.</summary>
public static class Lessons
{
    public const string Harvest = "Harvest1";
    public const string Merge = "Merge1";
    public const string Order = "Order1";
    public const string Delivery = "Order2";
    public const string Seed = "Plant1";
    public const string Goodbye = "Goodbye1";
    public const string Bakery = "BuildingButton1";

    /// <summary>In the order in which a new player has them.</summary>
    public static readonly string[] All = [Harvest, Merge, Order, Delivery, Seed, Bakery];

    /// <summary>Whether the player has had a lesson. Who asks each frame costs nothing.</summary>
    public static bool IsDone(string id)
    {
        var lessons = ConfigUtils.config.tutorials ?? [];
        foreach (var lesson in lessons)
        {
            if (lesson.id == id)
            {
                return lesson.isCompleted;
            }
        }

        // A file that names them otherwise has them in the same places.
        var place = Array.IndexOf(All, id);
        return place >= 0 && place < lessons.Length && lessons[place].isCompleted;
    }
}
