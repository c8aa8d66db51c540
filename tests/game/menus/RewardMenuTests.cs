/*
 * Checks when rewards are paid and what the reward menus show. xUnit creates a new instance of the
 * class for each test case, so each one starts with its own game. The tests set the player's state
 * directly, drive the menus by taps or through the menu stack, and then compare gold, lesson
 * triggers or the active menu. Expected gold is worked out before the step that pays it, from the
 * level or challenge that is current at that moment.
 */
using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests the menus that grant rewards for new levels and daily challenges.</summary>
public sealed class RewardMenuTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ALevelBonusIsGrantedOnceEvenIfAPopupCoversItsMenu()
    {
        _game.Player.xpLevel = 2;
        var goldBefore = _game.Player.softCurrency;
        // The method takes no level and uses the player's current one, so the level must be set
        // first.
        var bonus = PlayerUtils.CalculateLevelUpBonusForLevel();
        _game.ShowMenu(MenuType.LevelUp);
        ErrorPopups.ShowNotEnoughGold();
        _game.Host.RunFrames(3);
        // The popup on top must not make the menu below pay early. The second check, after the tap
        // on the button, fails if the bonus is missing or paid twice.
        Assert.Equal(goldBefore, _game.Player.softCurrency);

        _game.Menus.Pop();
        _game.WaitForMenuAnimation();
        _game.Tap(_game.GetMenu<LevelUpMenu>().OkButton);
        Assert.Equal(goldBefore + bonus, _game.Player.softCurrency);

        // Lessons that wait for this level can start now.
        Assert.True(TutorialController.context.HasTrigger("reached_level_2"));
    }

    [Fact]
    public void TheLevelUpMenuClosesOnlyWithItsButton()
    {
        _game.ShowMenu(MenuType.LevelUp);
        _game.Host.Run(1.5);
        var outsideThePanel = new Vector2(60, 400);
        _game.Host.Tap(outsideThePanel);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.LevelUp, _game.ActiveMenu);

        _game.Tap(_game.GetMenu<LevelUpMenu>().OkButton);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    /// <summary>These levels unlock plants with long names. In a wide window, texts shrink less.</summary>
    [Theory]
    [InlineData(4)]
    [InlineData(28)]
    [InlineData(36)]
    public void TheNamesOfNewItemsFitTheirTiles(int level)
    {
        Rendering.SetWindow(1280, 800);
        _game.Player.xpLevel = level;
        // The level was set directly and not through AddXp, so the panel is updated explicitly
        // before the menu opens.
        UiUtils.UpdateLevelUpInfoPanel();
        _game.ShowMenu(MenuType.LevelUp);
        var names = _game.GetMenu<LevelUpMenu>().Object.GetAllInChildren<Label>().Where(static label => label.AdaptsFontSize).ToList();
        // Assert.All passes for an empty list, so without this check the test would succeed if no
        // label adapted its size.
        Assert.NotEmpty(names);
        Assert.All(names, static name => Assert.True(name.FitsAtSmallestSize(), name.Text));
    }

    [Theory]
    [InlineData(MenuType.ItemDiscovered)]
    [InlineData(MenuType.RewardedBoost)]
    [InlineData(MenuType.StarterPack)]
    public void ClosingAMenuStartsTheLessonAboutTheFirstOrder(MenuType type)
    {
        const string LessonTrigger = "discovered_level2_tomato";
        // A trigger left from earlier would make the check after the first closing fail, so it is
        // removed first. The completed case must also run first, because the second closing sets
        // the trigger.
        TutorialController.context.RemoveTrigger(LessonTrigger);

        // The player has already completed the lesson.
        _game.Player.tutorialData = new Dictionary<string, bool> { ["Order1"] = true };
        OpenAndClose();
        Assert.False(TutorialController.context.HasTrigger(LessonTrigger));

        // A new player has no record of completed lessons before the first save, so the lesson must still start.
        _game.Player.tutorialData = [];
        OpenAndClose();
        Assert.True(TutorialController.context.HasTrigger(LessonTrigger));

        void OpenAndClose()
        {
            _game.ShowMenu(type);
            _game.Menus.Pop();
        }
    }

    [Fact]
    public void ClosingTheGameDuringTheLevelUpMenuKeepsTheBonus()
    {
        // Adding exactly the experience missing for the next level raises the player by one level
        // and opens the menu.
        PlayerUtils.AddXp(PlayerUtils.xpForNextLevel());
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.LevelUp, _game.ActiveMenu);

        // The level has already risen here but the gold has not, so the bonus is that of the new
        // level.
        var expectedGold = _game.Player.softCurrency + PlayerUtils.CalculateLevelUpBonusForLevel();
        _game.Restart();
        Assert.Equal(expectedGold, _game.Player.softCurrency);

        // The second restart shows that the bonus was also recorded as paid and is not granted
        // again.
        _game.Restart();
        Assert.Equal(expectedGold, _game.Player.softCurrency);
    }

    /// <summary>A difficult challenge can raise a beginner by two levels. The menu shows only the last level and its bonus.</summary>
    [Fact]
    public void ReachingSeveralLevelsAtOnceGrantsTheBonusOfEach()
    {
        const int InitialLevel = 7;
        const int ReachedLevel = 10;
        var expectedGold = _game.Player.softCurrency;
        // Sums the bonuses of levels 8, 9 and 10. The initial level is left out, because the
        // player already has it.
        for (var level = InitialLevel + 1; level <= ReachedLevel; level++)
        {
            _game.Player.xpLevel = level;
            expectedGold += PlayerUtils.CalculateLevelUpBonusForLevel();
        }

        _game.Player.xpLevel = InitialLevel;
        // The end of the range is exclusive, so it takes the entries 7, 8 and 9: the steps from 7
        // to 8, 8 to 9 and 9 to 10.
        PlayerUtils.AddXp((ulong)_game.Config.orders.xpForNextLevel[InitialLevel..ReachedLevel].Sum());
        _game.WaitForMenuAnimation();
        _game.Tap(_game.GetMenu<LevelUpMenu>().OkButton);
        Assert.Equal(ReachedLevel, _game.Player.xpLevel);
        Assert.Equal(expectedGold, _game.Player.softCurrency);
    }

    [Fact]
    public void TheDailyChallengeIsRewardedOnceItsPlantsAreOnTheFarm()
    {
        _game.Player.xpLevel = 9;
        // The plants placed below need empty tiles.
        _game.BuyAllTiles();
        var challenges = GameServices.GetDailyChallenge();
        challenges.CreateNewDailyChallenge();
        _game.Tap(_game.GetMenu<InGameMenu>().DailyChallengeItem);
        _game.WaitForMenuAnimation();
        var menu = _game.GetMenu<DailyChallengeMenu>();
        _game.Tap(menu.sellButton);

        // Without the plants, the button has no effect.
        Assert.Equal(MenuType.DailyChallenge, _game.ActiveMenu);

        var challenge = challenges.GetActiveChallenge()!;
        var expectedGold = _game.Player.softCurrency + DailyChallengeUtils.GetCoinReward(challenge);
        foreach (var challengeOrder in challenge.orders)
        {
            // The plant reaches its level while the challenge is open.
            CropUtils.SetDiscoveredLevel(challengeOrder.type, challengeOrder.level);
            // The plant starts one level too low. For an order of level 3, a plant of level 2 is
            // placed, and the upgrade by 1 below brings it to 3.
            _game.PlaceOnEmptyTiles(size: 1, cell => _game.AddCrop(challengeOrder.type, challengeOrder.level - 1, cell.x, cell.y));
            CropUtils.UpgradeCrop(CropUtils.GetCrop(challengeOrder.type, challengeOrder.level - 1)!, amount: 1);
        }

        // The menu has stayed open since the failed sale, so the button must have noticed the
        // upgrades without reopening.
        Assert.Equal(true, UiUtils.uiContext.GetValue("dailychallenge.button.sellTextEnabled"));
        _game.Tap(menu.sellButton);
        Assert.Equal(expectedGold, _game.Player.softCurrency);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.False(_game.GetMenu<InGameMenu>().DailyChallengeItem.IsActive);
    }

    /// <summary>The next challenge starts at midnight, but the open menu still belongs to the expired one.</summary>
    [Fact]
    public void TheMenuShowsTheNextDailyChallengeOnlyAfterReopening()
    {
        const string PlantCard = "plant";
        _game.Player.xpLevel = 9;
        GameServices.GetDailyChallenge().CreateNewDailyChallenge();
        _game.ShowMenu(MenuType.DailyChallenge);
        Assert.NotNull(SceneObject.Find(PlantCard));

        // A full day passes midnight whatever the time at which the test starts.
        _game.Host.Now += TimeSpan.FromDays(1);
        _game.Host.RunFrames(2);
        Assert.Equal("EXPIRED", _game.GetMenu<DailyChallengeMenu>().timer.Text);
        Assert.Null(SceneObject.Find(PlantCard));

        _game.Menus.Pop();
        // The test creates no second challenge itself, so the card found below comes from the one
        // that the game has provided.
        _game.ShowMenu(MenuType.DailyChallenge);
        Assert.NotNull(SceneObject.Find(PlantCard));
    }
}
