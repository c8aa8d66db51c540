/*
 * Runs debug commands on a farm and checks the state that they leave behind. The farm is created
 * by its field initialiser, so it exists before the constructor calls DebugOptions.Create. Tests
 * find an option by its name in DebugConsole.Options, and set inputs such as the crop type on
 * DebugOptions.Current before they run the command that reads them.
 */
using Nexo;
using Outside;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

public sealed class DebugOptionsTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public DebugOptionsTests() => DebugOptions.Create();

    public void Dispose() => _farm.Dispose();

    /// <summary>The player's level, gold and lessons are reset as well.</summary>
    [Fact]
    public void ClearingTheDataCreatesANewFarmWithTwoTomatoes()
    {
        // The lesson starts as completed, so that the reset to false at the end is visible.
        _farm.Config.tutorials = [new TutorialData { id = "Merge1", isCompleted = true }];
        _farm.AddCrop("wheat", level: 3, x: 4, y: 4);
        _farm.Player.xpLevel = 9;
        RunCommand("ClearAllData");
        _farm.Host.RunFrames();
        var crops = _farm.Pool.GetGroup(GameMatcher.Crop).Entities;
        Assert.Equal([("tomato", 2), ("tomato", 2)], crops.Select(static crop => (crop.crop.data.id, crop.crop.data.level)));
        // Each crop must also be registered in the cell that it names as its origin.
        Assert.All(crops, crop => Assert.Same(crop, _farm[crop.gridElement.origin.x, crop.gridElement.origin.y]));

        PlayerUtils.Save();
        Assert.Equal(1, _farm.Player.xpLevel);
        Assert.Equal(100, _farm.Player.softCurrency);
        Assert.False(_farm.Player.tutorialData!["Merge1"]);
    }

    /// <summary>
    /// Crops are chosen by their index in the balance data. An unknown index creates a tomato. The level is limited to the crop's levels.
    /// </summary>
    [Theory]
    [InlineData(0, 0, "tomato", 1)]
    [InlineData(1, 3, "wheat", 3)]
    [InlineData(99, 20, "tomato", 4)]
    public void CropsOfAnyKindAndLevelCanBeCreated(int cropIndex, int level, string expectedId, int expectedLevel)
    {
        DebugOptions.Current!.CropType = cropIndex;
        DebugOptions.Current.CropLevel = level;
        RunCommand("CreateCrop");
        // The farm already has two tomatoes, so the new crop is taken from the end of the group.
        var createdCrop = _farm.Pool.GetGroup(GameMatcher.Crop).Entities[^1].crop.data;
        Assert.Equal(expectedId, createdCrop.id);
        Assert.Equal(expectedLevel, createdCrop.level);
    }

    [Fact]
    public void ChangedValuesAreReportedToTheConsole()
    {
        var changedOptions = new List<string>();
        DebugConsole.ValueChanged += changedOptions.Add;
        // One assignment must both change the player's gold and report the option's name.
        DebugConsole.Options.Single(static option => option.Name == "SetCoin").Value = 321;
        Assert.Equal(321, _farm.Player.softCurrency);
        Assert.Equal(["SetCoin"], changedOptions);
    }

    [Fact]
    public void ClearingTheDataAndQuittingStartsANewFarm()
    {
        _farm.Player.softCurrency = 12345;
        RunCommand("ClearAllData_AndQuit");
        Assert.True(_farm.Host.HasQuit);

        // The restarted farm would still have 12345 gold if the old data had survived.
        _farm.Restart();
        Assert.NotEqual(12345, _farm.Player.softCurrency);
    }

    [Fact]
    public void TestNotificationsAreScheduled()
    {
        // Without the permission, the game would request it first and schedule the notifications in a later frame.
        Permissions.Request(Permissions.PostNotifications, static _ => { }, static _ => { }, static _ => { });
        _farm.Host.RunFrames();
        RunCommand("NotificationTest");
        var delays = PlatformServices.Notifications.Scheduled.Select(static notification => notification.ShownAt - Clock.Now);
        // Two notifications share the delay of one minute. Sorting makes the check independent of
        // the order in which they were scheduled.
        Assert.Equal([1, 1, 10, 30, 60, 180], delays.Select(static delay => delay.TotalMinutes).Order());
    }

    [Fact]
    public void TheLogSaysIfNoNotificationWasOpened()
    {
        RunCommand("LastRespondedNotificationTest");
        Assert.Equal("Notification is NULL", _farm.Log.Last());
    }

    /// <summary>
    /// Single throws if no option or more than one has this name, so a renamed command fails the
    /// test.
    /// </summary>
    private static void RunCommand(string name) => DebugConsole.Options.Single(option => option.Name == name).Run();
}
