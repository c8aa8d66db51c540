namespace Vrelworks.Orchado;

/// <summary>The IDs of the lessons that unlock game features.</summary>
public static class Lessons
{
    public const string Harvest = "Harvest1";
    public const string Merge = "Merge1";
    public const string Order = "Order1";
    public const string Delivery = "Order2";
    public const string Seed = "Plant1";
    public const string Goodbye = "Goodbye1";
    public const string Bakery = "BuildingButton1";

    /// <summary>The first six lessons of the tutorial file, in the same order.</summary>
    public static readonly string[] All = [Harvest, Merge, Order, Delivery, Seed, Bakery];

    /// <summary>Returns whether the player has completed a lesson. Does not allocate, so it can be called in every frame.</summary>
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

        // A tutorial file with other IDs has the same lessons in the same order.
        var index = Array.IndexOf(All, id);
        return index >= 0 && index < lessons.Length && lessons[index].isCompleted;
    }
}
