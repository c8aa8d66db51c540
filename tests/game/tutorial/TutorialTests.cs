/*
 * Tests the life of a lesson: when it appears, which action ends it, and what it blocks or hides
 * meanwhile. A test prepares its lessons, passes them to a LessonTestFarm, which starts a
 * controller for them, and then calls Run, because the controller advances only there. Taps and
 * Perform act as the player, and both run the lessons for a moment afterwards. Results are read
 * from the text on the screen and from the list of completed lessons.
 */
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;
using static Game.Tests.Tutorial.LessonTestFarm;

namespace Game.Tests.Tutorial;

public sealed class TutorialTests
{
    /// <summary>The condition "rain" is a trigger that the test adds later.</summary>
    [Fact]
    public void LessonsAppearOneByOneWhenTheirConditionsAreMet()
    {
        // The lesson with the unmet condition comes first in the list, to show that it does not
        // hold up those behind it.
        using var lessonFarm = new LessonTestFarm(
            CreateLesson("later", conditions: "rain"), CreateLesson("first"), CreateLesson("second"));
        lessonFarm.Run();
        Assert.Equal("first", LessonText);

        lessonFarm.TapOutsideHighlight();
        Assert.Equal("second", LessonText);
        lessonFarm.TapOutsideHighlight();
        Assert.Null(LessonText);

        // The trigger only fulfils the condition. The panel appears when the controller is
        // updated, hence the Run before the next check.
        TutorialController.context.AddTrigger("rain");
        lessonFarm.Run();
        Assert.Equal("later", LessonText);

        lessonFarm.TapOutsideHighlight();
        Assert.Equal(["first", "second", "later"], lessonFarm.CompletedLessons);
    }

    [Fact]
    public void InputIsDisabledUntilTheLessonIsShown()
    {
        var lesson = CreateLesson("slow");
        // Set before the farm is created, because its constructor starts the controller. The
        // checks lie on both sides of this second: at 0.5 and at 0.5 + 0.7 = 1.2 seconds.
        lesson.delay = 1;
        using var lessonFarm = new LessonTestFarm(lesson);
        lessonFarm.Run(0.5);
        Assert.True(IsInputDisabled);
        Assert.Null(LessonText);

        lessonFarm.Run(0.7);
        Assert.False(IsInputDisabled);
        Assert.Equal("slow", LessonText);
    }

    /// <param name="otherAction">An action that must not end the lesson. It is unused if the lesson ends with any tap.</param>
    [Theory]
    [InlineData("tap_anywhere", "outside", "button")]
    [InlineData("tap_anywhere", "escape", "button")]
    [InlineData("tap_highlight", "button", "outside")]
    [InlineData("tap_highlight", "button", "beside button")]
    [InlineData("finger_down", "beside button", "outside")]
    [InlineData("merge", "merge", "outside")]
    [InlineData("merge", "merge", "button")]
    [InlineData("merge", "merge", "escape")]
    [InlineData("harvest", "harvest", "merge")]
    public void ALessonEndsWithTheActionThatItTeaches(string dismissWhen, string endingAction, string otherAction)
    {
        using var lessonFarm = new LessonTestFarm(CreateLesson("lesson", dismissWhen));
        lessonFarm.Run();
        // Any tap would end a "tap_anywhere" lesson, so there is no wrong action to try first.
        if (dismissWhen != "tap_anywhere")
        {
            // Both actions run on the same farm, so the wrong one must leave the lesson open for
            // the right one.
            Perform(lessonFarm, otherAction);
            Assert.Equal("lesson", LessonText);
        }

        Perform(lessonFarm, endingAction);
        Assert.Null(LessonText);
        Assert.Equal(["lesson"], lessonFarm.CompletedLessons);
    }

    [Fact]
    public void OnlyButtonsInTheHighlightedAreaCanBeClicked()
    {
        // A lesson that waits for a merge is not ended by taps, so the highlighted area stays in
        // place for all three of them.
        using var lessonFarm = new LessonTestFarm(CreateLesson("lesson", dismissWhen: "merge"));
        lessonFarm.Run();
        lessonFarm.Tap(0, 0);
        Assert.Equal(1, lessonFarm.ClickCount);

        // Beside the button, inside and outside the highlighted area.
        lessonFarm.Tap(90, 90);
        lessonFarm.TapOutsideHighlight();
        Assert.Equal(1, lessonFarm.ClickCount);
    }

    [Fact]
    public void ALessonEndsWithItsOwnButton()
    {
        var lesson = CreateLesson("lesson", dismissWhen: "button_click");
        lesson.buttonText = "Fine";

        // The rectangle contains the centre of the button, measured from the lower left corner of the screen, and its size.
        const int ScreenCenterY = 960;
        // Tap adds the centre of the screen again: 500 - 960 = -460, and 960 - 460 = 500, so the
        // later tap hits the centre of the button.
        const int ButtonY = 500;
        lesson.buttonRect = new Rect(540, ButtonY, 300, 120);
        using var lessonFarm = new LessonTestFarm(lesson);
        lessonFarm.Run();
        Assert.True(lessonFarm.Controller.shouldDisableInput);

        lessonFarm.TapOutsideHighlight();
        Assert.Equal("lesson", LessonText);

        // Taps are relative to the centre of the screen.
        lessonFarm.Tap(0, ButtonY - ScreenCenterY);
        Assert.Null(LessonText);
        Assert.False(lessonFarm.Controller.shouldDisableInput);
    }

    [Fact]
    public void OneTriggerCanCompleteSeveralLessons()
    {
        // The third lesson has a condition that is not met and no completeWhen, so it must be
        // missing from the completed ones at the end.
        var lessons = new[] { CreateLesson("first"), CreateLesson("second"), CreateLesson("third", conditions: "never") };
        lessons[0].completeWhen = "rain";
        lessons[1].completeWhen = "rain";
        using var lessonFarm = new LessonTestFarm(lessons);
        lessonFarm.Run();
        lessonFarm.TapOutsideHighlight();
        lessonFarm.TapOutsideHighlight();
        // Both lessons have been tapped away, but with completeWhen set, dismissing a lesson does
        // not complete it.
        Assert.Empty(lessonFarm.CompletedLessons);

        TutorialController.context.AddTrigger("rain");
        // There is no Run after the trigger, so the lessons must be completed within the call of
        // AddTrigger.
        Assert.Equal(["first", "second"], lessonFarm.CompletedLessons);
    }

    [Fact]
    public void ACompletedLessonIsSkippedAndUnlocksTheNextLesson()
    {
        // "second" needs both triggers, and "first" must supply them although it is skipped.
        var lessons = new[] { CreateLesson("first"), CreateLesson("second", conditions: ["first_completed", "after_first"]) };
        lessons[0].isCompleted = true;
        using var lessonFarm = new LessonTestFarm(lessons);
        lessonFarm.Run();
        Assert.Equal("second", LessonText);
    }

    [Fact]
    public void ALessonWaitsForTheEndOfATouchAndIsHiddenByMenus()
    {
        using var lessonFarm = new LessonTestFarm(CreateLesson("lesson", dismissWhen: "merge"));
        lessonFarm.Menus.PresentMenu(MenuType.Shop);
        lessonFarm.Run();
        Assert.Null(LessonText);

        // The touch begins while the shop is open and outlasts it, so after Pop only the finger
        // holds the lesson back.
        lessonFarm.Host.Press(new(540, 1700));
        lessonFarm.Menus.Pop();
        lessonFarm.Run();
        Assert.Null(LessonText);

        lessonFarm.Host.Release(new(540, 1700));
        lessonFarm.Run();
        Assert.Equal("lesson", LessonText);

        // Unlike the first time, the lesson is already on the screen. The menu must hide it
        // without ending it, so that it returns after Pop.
        lessonFarm.Menus.PresentMenu(MenuType.Shop);
        lessonFarm.Run();
        Assert.Null(LessonText);

        lessonFarm.Menus.Pop();
        lessonFarm.Run();
        Assert.Equal("lesson", LessonText);
    }

    [Fact]
    public void ALessonAppearsAfterAMenuThatOpenedJustBeforeIt()
    {
        var lesson = CreateLesson("lesson", dismissWhen: "merge");
        lesson.delay = 0.5f;
        using var lessonFarm = new LessonTestFarm(lesson);
        lessonFarm.Run(0.2f);
        Assert.True(Main.GetInstance().inputDisabler!.ActiveSelf);

        // The menu opens 0.2 seconds into the delay of 0.5. Running for another second passes the
        // end of the delay, so only the menu keeps the lesson away.
        lessonFarm.Menus.PresentMenu(MenuType.Shop);
        lessonFarm.Run(1);
        Assert.Null(LessonText);
        // If input stayed disabled here, the player could not close the menu, and the lesson would
        // never appear.
        Assert.False(Main.GetInstance().inputDisabler!.ActiveSelf);

        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Escape));
        lessonFarm.Run(1);
        Assert.Equal("lesson", LessonText);
    }

    [Fact]
    public void ALessonCanBeSkippedAfterAMinute()
    {
        using var lessonFarm = new LessonTestFarm(CreateLesson("lesson", dismissWhen: "merge"));
        lessonFarm.Run(60);
        // The lesson does not end by itself after the minute; it takes a tap on the button in its
        // panel.
        Assert.Equal("lesson", LessonText);

        lessonFarm.Host.Tap(SceneObject.Find("TutorialPanel")!.GetInChildren<Button>()!.Object);
        lessonFarm.Run();
        Assert.Null(LessonText);
        // A skipped lesson counts as completed.
        Assert.Equal(["lesson"], lessonFarm.CompletedLessons);
    }

    [Fact]
    public void TimeAndHiddenElementsAreRestoredAfterALesson()
    {
        var lesson = CreateLesson("lesson");
        lesson.pauseGame = true;

        // Elements that do not exist are ignored.
        lesson.hideUI = ["below the hole", "missing element"];
        using var lessonFarm = new LessonTestFarm(lesson);
        lessonFarm.Run();
        // Run measures its duration by Host.Now, which goes on while the time scale is 0, so the
        // lesson can still be tapped away.
        Assert.Equal(0, Time.TimeScale);
        // Find does not return hidden elements, so null means hidden here, and the element is
        // found again after the lesson.
        Assert.Null(SceneObject.Find("below the hole"));

        lessonFarm.TapOutsideHighlight();
        Assert.Equal(1, Time.TimeScale);
        Assert.NotNull(SceneObject.Find("below the hole"));
    }

    /// <summary>
    /// Carries out an action named in the test data and runs the lessons, so that the caller can
    /// check the result at once. An unknown name does nothing.
    /// </summary>
    private static void Perform(LessonTestFarm lessonFarm, string action)
    {
        switch (action)
        {
            case "outside":
                lessonFarm.TapOutsideHighlight();
                break;
            case "beside button":
                // The highlighted area reaches 100 units from the centre and the button only 30,
                // so (80, 80) is inside the area but misses the button.
                lessonFarm.Tap(80, 80);
                break;
            case "button":
                lessonFarm.Tap(0, 0);
                break;
            case "escape":
                lessonFarm.Run(1);
                // The key is only queued here; the Run after it provides the frames that handle
                // it.
                HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Escape));
                lessonFarm.Run();
                break;
            case "merge":
                var mergeSystem = lessonFarm.Farm.CreateSystem<MergeSystem>();
                mergeSystem.Initialize();
                var targetPlant = lessonFarm.Farm.AddCrop("tomato", level: 2);
                var droppedPlant = lessonFarm.Farm.AddCrop("tomato", level: 2, x: 1, y: 1);
                // Requests the merge directly instead of dragging, and Execute then carries it
                // out. Both plants have the same kind and level, as a merge requires.
                droppedPlant.AddMerge(targetPlant);
                mergeSystem.Execute();
                lessonFarm.Run();
                break;
            case "harvest":
                // The tile differs from (1, 1), which "merge" uses, because one test performs both
                // actions on the same farm.
                lessonFarm.Farm.AddCrop("tomato", level: 2, x: 2, y: 2, fruitAmount: 4).isHarvest = true;
                lessonFarm.Farm.CreateSystem<HarvestSystem>().Execute();
                lessonFarm.Run();
                break;
        }
    }
}
