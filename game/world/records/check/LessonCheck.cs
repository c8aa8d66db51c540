/*
 * Compares the tutorial lessons with what they depend on: expected IDs, triggers, UI elements, the
 * screen and the data of a new player. Run first looks at the lessons as a set, then passes each
 * to CheckLesson. A failed check does not stop the rest. Highlights are measured on the reference
 * screen, so the lessons must not yet hold positions in the current window.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Finds mistakes in the data of the tutorial lessons.</summary>
internal static class LessonCheck
{
    private const float MinimumHighlightSize = 24;

    /// <summary>
    /// The origin is in the middle: a width of 100 would reach from -50 to 50.
    /// </summary>
    private static readonly Rect ReferenceScreen =
        new(-Canvas.ReferenceSize.X / 2, -Canvas.ReferenceSize.Y / 2, Canvas.ReferenceSize.X, Canvas.ReferenceSize.Y);

    private static readonly string[] DismissalActions =
        ["harvest", "merge", "tap_highlight", "tap_anywhere", "button_click", "finger_down"];

    public static void Run(TutorialData[] lessons, DataErrorList errors)
    {
        foreach (var id in Lessons.All)
        {
            var doesLessonExist = Array.Exists(lessons, lesson => lesson.id == id && lesson.type == "game");
            errors.ForEntry("tutorial").Expect(doesLessonExist, $"the lesson '{id}' of type 'game' is missing, but unlocks a feature");
        }

        foreach (var duplicates in lessons.GroupBy(static lesson => lesson.id))
        {
            var lessonCount = duplicates.Count();
            errors.ForEntry("tutorial").Expect(lessonCount == 1, $"{lessonCount} lessons have the ID '{duplicates.Key}'");
        }

        // If no player data can be read, the dictionary is empty and each lesson below is reported
        // as absent from it.
        var lessonCompletion = PlayerCheck.ReadPlayer(errors)?.tutorialData ?? [];
        foreach (var lesson in lessons)
        {
            CheckLesson(errors.ForEntry($"tutorial '{lesson.id}'"), lesson, lessons);
            // Both a missing entry and the value true fail. A null ID is replaced first, because
            // the lookup would throw.
            var startsIncomplete = lessonCompletion.TryGetValue(lesson.id ?? "", out var isCompleted) && !isCompleted;
            errors.ForEntry("player").Expect(startsIncomplete, $"tutorialData must contain '{lesson.id}' with the value false");
        }
    }

    /// <summary>
    /// A lesson with the ID 'water' makes 'after_water' and 'water_completed' valid, wherever it
    /// stands in the array.
    /// </summary>
    private static bool IsKnownTrigger(string trigger, TutorialData[] lessons) =>
        TutorialMilestones.Triggers.Contains(trigger)
        || trigger is "first_game_started"
        || Array.Exists(lessons, lesson => trigger == $"after_{lesson.id}" || trigger == $"{lesson.id}_completed");

    private static void CheckLesson(DataEntryCheck entry, TutorialData lesson, TutorialData[] lessons)
    {
        // All three sources are optional; OfType below drops the nulls, so only triggers that are
        // set get checked.
        string?[] triggers = [.. lesson.conditions ?? [], lesson.skipWhen, lesson.completeWhen];
        foreach (var trigger in triggers.OfType<string>())
        {
            entry.Expect(IsKnownTrigger(trigger, lessons), $"the trigger '{trigger}' does not exist");
        }

        var doesTargetExist = lesson.pointAt == null || LessonHighlighter.FindElement(lesson.pointAt) != null;
        entry.Expect(doesTargetExist, $"pointAt is '{lesson.pointAt}', but no UI element is registered under that name");
        entry.ExpectText("popupText", lesson.popupText);
        entry.Expect(lesson.popupRect is { Width: > 0, Height: > 0 }, "popupRect is missing");

        var canBeDismissed = DismissalActions.Contains(lesson.dismissWhen);
        entry.Expect(canBeDismissed, $"dismissWhen is '{lesson.dismissWhen}', but must be one of {string.Join(", ", DismissalActions)}");

        var isDragging = lesson.showAnimation && lesson.animation == LessonHighlighter.DraggingFinger;
        entry.Expect(!lesson.pauseGame || !isDragging, "pauseGame must be false, because it would stop the animated hand");
        foreach (var highlightedArea in lesson.highlightRects ?? [])
        {
            var areaSize = $"{highlightedArea.Width} by {highlightedArea.Height}";
            // Intersect cuts off what lies outside, so only a completely visible area stays equal.
            // On a screen from -50 to 50, an area at 40 of width 20 shrinks to 10 and fails.
            var isVisible = ReferenceScreen.Intersect(highlightedArea) == highlightedArea;
            entry.Expect(
                isVisible, $"the highlighted area at {highlightedArea.X}, {highlightedArea.Y} of {areaSize} is not completely visible");

            var isLarge = highlightedArea is { Width: >= MinimumHighlightSize, Height: >= MinimumHighlightSize };
            entry.Expect(isLarge, $"the highlighted area of {areaSize} is too small to touch");
        }
    }
}
