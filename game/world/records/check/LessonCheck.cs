using Nexo;

namespace Vrelworks.Orchado;

internal static class LessonCheck
{
    private const float SmallestHole = 24;

    private static readonly Rect View = new(-Canvas.ReferenceSize.X / 2, -Canvas.ReferenceSize.Y / 2, Canvas.ReferenceSize.X, Canvas.ReferenceSize.Y);

    private static readonly string[] Endings = ["harvest", "merge", "tap_highlight", "tap_anywhere", "button_click", "finger_down"];

    public static void Run(TutorialData[] lessons, FaultList faults)
    {
        foreach (var gate in Lessons.All)
        {
            var isThere = Array.Exists(lessons, lesson => lesson.id == gate && lesson.type == "game");
            faults.At("tutorial").Demand(isThere, $"'{gate}' of type 'game' is missing, which opens a feature of the game");
        }

        var flags = RestCheck.ReadPlayer(faults)?.tutorialData ?? [];
        foreach (var lesson in lessons)
        {
            Check(faults.At($"tutorial '{lesson.id}'"), lesson);
            var isToCome = flags.TryGetValue(lesson.id, out var isDone) && !isDone;
            faults.At("player").Demand(isToCome, $"tutorialData must have '{lesson.id}' as false");
        }
    }

    private static bool IsEverTrue(string trigger) =>
        TutorialMilestones.Triggers.Contains(trigger)
        || trigger is "first_game_started"
        || trigger.StartsWith("after_", StringComparison.Ordinal)
        || trigger.EndsWith("_completed", StringComparison.Ordinal);

    private static void Check(DataEntry entry, TutorialData lesson)
    {
        foreach (var trigger in (lesson.conditions ?? []).Append(lesson.skipWhen).OfType<string>())
        {
            entry.Demand(IsEverTrue(trigger), $"it waits for '{trigger}', which never happens");
        }

        var isThere = lesson.pointAt == null || LessonPointer.PartOf(lesson.pointAt) != null;
        entry.Demand(isThere, $"pointAt is '{lesson.pointAt}', but no part of the interface has that name");
        entry.DemandText("popupText", lesson.popupText);
        entry.Demand(lesson.popupRect is { Width: > 0, Height: > 0 }, "popupRect is missing");
        var isEnding = Endings.Contains(lesson.dismissWhen);
        entry.Demand(isEnding, $"dismissWhen is '{lesson.dismissWhen}', but must be one of {string.Join(", ", Endings)}");
        var isMoving = lesson is { showAnimation: true, animation: "dragging_finger" };
        entry.Demand(!lesson.pauseGame || !isMoving, "pauseGame would stop the finger that shows the way");
        foreach (var hole in lesson.highlightRects ?? [])
        {
            entry.Demand(View.Intersect(hole) == hole, $"a hole at {hole.X}, {hole.Y} of {hole.Width} by {hole.Height} is not in view");
            var isLarge = hole is { Width: >= SmallestHole, Height: >= SmallestHole };
            entry.Demand(isLarge, $"a hole of {hole.Width} by {hole.Height} is too small to touch");
        }
    }
}
