using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;
using static Game.Tests.Tutorial.LessonTestFarm;

namespace Game.Tests.Tutorial;

public sealed class TutorialTests
{
    [Fact]
    public void LessonsAppearOneByOneWhenTheirConditionsAreMet()
    {
        using var stage = new LessonTestFarm(CreateLesson("later", "tap_anywhere", "rain"), CreateLesson("first"), CreateLesson("second"));
        stage.Run();
        Assert.Equal("first", LessonText);

        stage.Tap(0, 600);
        Assert.Equal("second", LessonText);
        stage.Tap(0, 600);
        Assert.Null(LessonText);

        TutorialController.context.AddTrigger("rain");
        stage.Run();
        Assert.Equal("later", LessonText);

        stage.Tap(0, 600);
        Assert.Equal(["first", "second", "later"], stage.CompletedLessons);
    }

    [Fact]
    public void InputIsDisabledUntilTheLessonIsShown()
    {
        var lesson = CreateLesson("slow");
        lesson.delay = 1;
        using var stage = new LessonTestFarm(lesson);
        stage.Run(0.5);
        Assert.True(IsInputDisabled);
        Assert.Null(LessonText);

        stage.Run(0.7);
        Assert.False(IsInputDisabled);
        Assert.Equal("slow", LessonText);
    }

    [Theory]
    [InlineData("tap_anywhere", "outside", "button")]
    [InlineData("tap_anywhere", "escape", "button")]
    [InlineData("tap_highlight", "button", "outside")]
    [InlineData("tap_highlight", "button", "hole")]
    [InlineData("finger_down", "hole", "outside")]
    [InlineData("merge", "merge", "outside")]
    [InlineData("merge", "merge", "button")]
    [InlineData("merge", "merge", "escape")]
    [InlineData("harvest", "harvest", "merge")]
    public void ALessonEndsWithTheActionThatItTeaches(string dismissWhen, string endingAction, string otherAction)
    {
        using var stage = new LessonTestFarm(CreateLesson("lesson", dismissWhen));
        stage.Run();
        if (dismissWhen != "tap_anywhere")
        {
            Perform(stage, otherAction);
            Assert.Equal("lesson", LessonText);
        }

        Perform(stage, endingAction);
        Assert.Null(LessonText);
        Assert.Equal(["lesson"], stage.CompletedLessons);
    }

    [Fact]
    public void OnlyButtonsInTheHighlightedAreaCanBeClicked()
    {
        using var stage = new LessonTestFarm(CreateLesson("lesson", "merge"));
        stage.Run();
        stage.Tap(0, 0);
        Assert.Equal(1, stage.Clicks);

        stage.Tap(90, 90);
        stage.Tap(0, 600);
        Assert.Equal(1, stage.Clicks);
    }

    [Fact]
    public void ALessonEndsWithItsOwnButton()
    {
        var lesson = CreateLesson("lesson", "button_click");
        lesson.buttonText = "Fine";
        lesson.buttonRect = new Rect(540, 500, 300, 120);
        using var stage = new LessonTestFarm(lesson);
        stage.Run();
        Assert.True(stage.Controller.shouldDisableInput);

        stage.Tap(0, 600);
        Assert.Equal("lesson", LessonText);
        stage.Tap(0, 500 - 960);
        Assert.Null(LessonText);
        Assert.False(stage.Controller.shouldDisableInput);
    }

    [Fact]
    public void OneTriggerCanCompleteSeveralLessons()
    {
        var lessons = new[] { CreateLesson("first"), CreateLesson("second"), CreateLesson("third", "tap_anywhere", "never") };
        lessons[0].completeWhen = lessons[1].completeWhen = "rain";
        using var stage = new LessonTestFarm(lessons);
        stage.Run();
        stage.Tap(0, 600);
        stage.Tap(0, 600);
        Assert.Empty(stage.CompletedLessons);

        TutorialController.context.AddTrigger("rain");
        Assert.Equal(["first", "second"], stage.CompletedLessons);
    }

    [Fact]
    public void ACompletedLessonIsSkippedAndUnlocksTheNextLesson()
    {
        var lessons = new[] { CreateLesson("first"), CreateLesson("second", "tap_anywhere", "first_completed", "after_first") };
        lessons[0].isCompleted = true;
        using var stage = new LessonTestFarm(lessons);
        stage.Run();
        Assert.Equal("second", LessonText);
    }

    [Fact]
    public void ALessonWaitsForTheEndOfATouchAndIsHiddenByMenus()
    {
        using var stage = new LessonTestFarm(CreateLesson("lesson", "merge"));
        stage.Menus.PresentMenu(MenuType.Shop);
        stage.Run();
        Assert.Null(LessonText);

        stage.Host.Press(new(540, 1700));
        stage.Menus.Pop();
        stage.Run();
        Assert.Null(LessonText);

        stage.Host.Release(new(540, 1700));
        stage.Run();
        Assert.Equal("lesson", LessonText);

        stage.Menus.PresentMenu(MenuType.Shop);
        stage.Run();
        Assert.Null(LessonText);

        stage.Menus.Pop();
        stage.Run();
        Assert.Equal("lesson", LessonText);
    }

    [Fact]
    public void ALessonAppearsAfterAMenuThatOpenedJustBeforeIt()
    {
        var lesson = CreateLesson("lesson", "merge");
        lesson.delay = 0.5f;
        using var stage = new LessonTestFarm(lesson);
        stage.Run(0.2f);
        Assert.True(Main.GetInstance().inputDisabler!.ActiveSelf);

        stage.Menus.PresentMenu(MenuType.Shop);
        stage.Run(1);
        Assert.Null(LessonText);
        Assert.False(Main.GetInstance().inputDisabler!.ActiveSelf);

        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Back));
        stage.Run(1);
        Assert.Equal("lesson", LessonText);
    }

    [Fact]
    public void ALessonCanBeSkippedAfterAMinute()
    {
        using var stage = new LessonTestFarm(CreateLesson("lesson", "merge"));
        stage.Run(60);
        Assert.Equal("lesson", LessonText);

        stage.Host.Tap(SceneObject.Find("TutorialPanel")!.GetInChildren<Button>()!.Object);
        stage.Run();
        Assert.Null(LessonText);
        Assert.Equal(["lesson"], stage.CompletedLessons);
    }

    [Fact]
    public void TimeAndHiddenElementsAreRestoredAfterALesson()
    {
        var lesson = CreateLesson("lesson");
        lesson.pauseGame = true;
        lesson.hideUI = ["below the hole", "nothing of that name"];
        using var stage = new LessonTestFarm(lesson);
        stage.Run();
        Assert.Equal(0, Time.TimeScale);
        Assert.Null(SceneObject.Find("below the hole"));

        stage.Tap(0, 600);
        Assert.Equal(1, Time.TimeScale);
        Assert.NotNull(SceneObject.Find("below the hole"));
    }

    private static void Perform(LessonTestFarm stage, string action)
    {
        switch (action)
        {
            case "outside":
                stage.Tap(0, 600);
                break;
            case "hole":
                stage.Tap(80, 80);
                break;
            case "button":
                stage.Tap(0, 0);
                break;
            case "escape":
                stage.Run(1);
                HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Back));
                stage.Run();
                break;
            case "merge":
                var merging = stage.Farm.CreateSystem<MergeSystem>();
                merging.Initialize();
                var target = stage.Farm.AddCrop("tomato", 2);
                var dropped = stage.Farm.AddCrop("tomato", 2, 1, 1);
                dropped.AddMerge(target);
                merging.Execute();
                stage.Run();
                break;
            case "harvest":
                stage.Farm.AddCrop("tomato", 2, 2, 2, fruitAmount: 4).isHarvest = true;
                stage.Farm.CreateSystem<HarvestSystem>().Execute();
                stage.Run();
                break;
        }
    }
}
