namespace Vrelworks.Orchado;

internal static class LessonCheck
{
    private const float SmallestHole = 24;

    // The places of these lessons open features of the game.
    private static readonly string[] Gates = ["Harvest1", "Merge1", "Order1", "Order2", "Plant1", "BuildingButton1"];

    private static readonly string[] Endings = ["harvest", "merge", "tap_highlight", "tap_anywhere", "button_click", "finger_down"];

    public static void Run(TutorialData[] lessons, FaultList faults)
    {
        var first = lessons.Take(Gates.Length).Select(static lesson => lesson.type == "game" ? lesson.id : "");
        faults.Demand(first.SequenceEqual(Gates), "tutorial", $"it must begin with the lessons {string.Join(", ", Gates)} of type 'game'");
        foreach (var lesson in lessons)
        {
            Check($"tutorial '{lesson.id}'", lesson, faults);
        }

        var flags = RestCheck.ReadPlayer(faults)?.tutorialData ?? [];
        foreach (var lesson in lessons)
        {
            faults.Demand(flags.TryGetValue(lesson.id, out var isDone) && !isDone, "player", $"tutorialData must have '{lesson.id}' as false");
        }
    }

    private static void Check(string entry, TutorialData lesson, FaultList faults)
    {
        faults.DemandText(entry, "popupText", lesson.popupText);
        faults.Demand(lesson.popupRect is { Width: > 0, Height: > 0 }, entry, "popupRect is missing");
        faults.Demand(Endings.Contains(lesson.dismissWhen), entry, $"dismissWhen is '{lesson.dismissWhen}', but must be one of {string.Join(", ", Endings)}");
        foreach (var hole in lesson.highlightRects ?? [])
        {
            faults.Demand(hole is { Width: >= SmallestHole, Height: >= SmallestHole }, entry, $"a hole of {hole.Width} by {hole.Height} is too small to touch");
        }
    }
}
