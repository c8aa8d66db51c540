using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;
using static Game.Tests.Tutorial.LessonStage;

namespace Game.Tests.Tutorial;

public sealed class TutorialTests
{
    [Fact]
    public void LessonsComeOneByOneAndOnlyWhenTheirTimeHasCome()
    {
        using var stage = new LessonStage(Lesson("later", "tap_anywhere", "rain"), Lesson("first"), Lesson("second"));
        stage.Run();
        Assert.Equal("first", Speech);
        stage.Tap(0, 600);
        Assert.Equal("second", Speech);
        stage.Tap(0, 600);
        Assert.Null(Speech);

        TutorialController.context.AddTrigger("rain");
        stage.Run();
        Assert.Equal("later", Speech);
        stage.Tap(0, 600);
        Assert.Equal(["first", "second", "later"], stage.Completed);
    }

    [Fact]
    public void TheFarmIsBlockedUntilTheLessonIsShown()
    {
        var lesson = Lesson("slow");
        lesson.delay = 1;
        using var stage = new LessonStage(lesson);
        stage.Run(0.5);
        Assert.True(IsBlocked);
        Assert.Null(Speech);
        stage.Run(0.7);
        Assert.False(IsBlocked);
        Assert.Equal("slow", Speech);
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
    public void ALessonEndsWithWhatItTeaches(string dismissWhen, string right, string other)
    {
        using var stage = new LessonStage(Lesson("lesson", dismissWhen));
        stage.Run();
        if (dismissWhen != "tap_anywhere")
        {
            Do(stage, other);
            Assert.Equal("lesson", Speech);
        }

        Do(stage, right);
        Assert.Null(Speech);
        Assert.Equal(["lesson"], stage.Completed);
    }

    [Fact]
    public void AButtonInTheHoleIsClickedOnceAndOneOutsideNever()
    {
        using var stage = new LessonStage(Lesson("lesson", "merge"));
        stage.Run();
        stage.Tap(0, 0);
        Assert.Equal(1, stage.Clicks);
        stage.Tap(90, 90);
        stage.Tap(0, 600);
        Assert.Equal(1, stage.Clicks);
    }

    [Fact]
    public void TheLessonsOwnButtonEndsIt()
    {
        var lesson = Lesson("lesson", "button_click");
        (lesson.buttonText, lesson.buttonRect) = ("Fine", new Rect(540, 500, 300, 120));
        using var stage = new LessonStage(lesson);
        stage.Run();
        Assert.True(stage.Runner.shouldDisableInput);
        stage.Tap(0, 600);
        Assert.Equal("lesson", Speech);
        stage.Tap(0, 500 - 960);
        Assert.Null(Speech);
        Assert.False(stage.Runner.shouldDisableInput);
    }

    [Fact]
    public void SeveralLessonsMayCountFromTheSameMomentOn()
    {
        var lessons = new[] { Lesson("first"), Lesson("second"), Lesson("third", "tap_anywhere", "never") };
        lessons[0].completeWhen = lessons[1].completeWhen = "rain";
        using var stage = new LessonStage(lessons);
        stage.Run();
        stage.Tap(0, 600);
        stage.Tap(0, 600);
        Assert.Empty(stage.Completed);
        TutorialController.context.AddTrigger("rain");
        Assert.Equal(["first", "second"], stage.Completed);
    }

    [Fact]
    public void WhatWasLearnedIsNotTaughtAgainAndOpensTheNext()
    {
        var lessons = new[] { Lesson("first"), Lesson("second", "tap_anywhere", "first_completed", "after_first") };
        lessons[0].isCompleted = true;
        using var stage = new LessonStage(lessons);
        stage.Run();
        Assert.Equal("second", Speech);
    }

    [Fact]
    public void ALessonWaitsForFreeHandsAndGivesWayToMenus()
    {
        using var stage = new LessonStage(Lesson("lesson", "merge"));
        stage.Menus.PresentMenu(MenuType.Shop);
        stage.Run();
        Assert.Null(Speech);

        stage.Host.Press(new(540, 1700));
        stage.Menus.Pop();
        stage.Run();
        Assert.Null(Speech);

        stage.Host.Release(new(540, 1700));
        stage.Run();
        Assert.Equal("lesson", Speech);

        stage.Menus.PresentMenu(MenuType.Shop);
        stage.Run();
        Assert.Null(Speech);
        stage.Menus.Pop();
        stage.Run();
        Assert.Equal("lesson", Speech);
    }

    [Fact]
    public void ALessonIsNotLostBehindAMenuThatIsOpenedJustBeforeIt()
    {
        var lesson = Lesson("lesson", "merge");
        lesson.delay = 0.5f;
        using var stage = new LessonStage(lesson);
        stage.Run(0.2f);
        Assert.True(Main.GetInstance().inputDisabler!.ActiveSelf);
        stage.Menus.PresentMenu(MenuType.Shop);
        stage.Run(1);
        Assert.Null(Speech);
        Assert.False(Main.GetInstance().inputDisabler!.ActiveSelf);

        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Back));
        stage.Run(1);
        Assert.Equal("lesson", Speech);
    }

    [Fact]
    public void NobodyIsKeptInALesson()
    {
        using var stage = new LessonStage(Lesson("lesson", "merge"));
        stage.Run(60);
        Assert.Equal("lesson", Speech);
        stage.Host.Tap(SceneObject.Find("TutorialPanel")!.GetInChildren<Button>()!.Object);
        stage.Run();
        Assert.Null(Speech);
        Assert.Equal(["lesson"], stage.Completed);
    }

    [Fact]
    public void TimeAndHiddenPartsComeBackAfterTheLesson()
    {
        var lesson = Lesson("lesson");
        (lesson.pauseGame, lesson.hideUI) = (true, ["below the hole", "nothing of that name"]);
        using var stage = new LessonStage(lesson);
        stage.Run();
        Assert.Equal(0, Time.TimeScale);
        Assert.Null(SceneObject.Find("below the hole"));
        stage.Tap(0, 600);
        Assert.Equal(1, Time.TimeScale);
        Assert.NotNull(SceneObject.Find("below the hole"));
    }

    private static void Do(LessonStage stage, string what)
    {
        switch (what)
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
                var merging = stage.Farm.System<MergeSystem>();
                merging.Initialize();
                var (target, dropped) = (stage.Farm.Plant("tomato", 2), stage.Farm.Plant("tomato", 2, 1, 1));
                dropped.AddMerge(target);
                merging.Execute();
                stage.Run();
                break;
            case "harvest":
                stage.Farm.Plant("tomato", 2, 2, 2, fruit: 4).isHarvest = true;
                stage.Farm.System<HarvestSystem>().Execute();
                stage.Run();
                break;
        }
    }
}
