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

    [Fact]
    public void ClearingTheDataCreatesANewFarmWithTwoTomatoes()
    {
        _farm.Config.tutorials = [new TutorialData { id = "Merge1", isCompleted = true }];
        _farm.AddCrop("wheat", level: 3, x: 4, y: 4);
        _farm.Player.xpLevel = 9;
        Run("ClearAllData");
        _farm.Host.RunFrames();
        var tomatoes = _farm.Pool.GetGroup(GameMatcher.Crop).Entities;
        Assert.Equal(["tomato 2", "tomato 2"], tomatoes.Select(static e => $"{e.crop.data.id} {e.crop.data.level}"));
        Assert.All(tomatoes, tomato => Assert.Same(tomato, _farm[tomato.gridElement.origin.x, tomato.gridElement.origin.y]));

        PlayerUtils.Save();
        Assert.Equal(1, _farm.Player.xpLevel);
        Assert.Equal(100, _farm.Player.softCurrency);
        Assert.False(_farm.Player.tutorialData!["Merge1"]);
    }

    [Theory]
    [InlineData(0, 0, "tomato 1")]
    [InlineData(1, 3, "wheat 3")]
    [InlineData(99, 20, "tomato 4")]
    public void CropsOfAnyKindAndLevelCanBeCreated(int type, int level, string expected)
    {
        DebugOptions.Current!.CropType = type;
        DebugOptions.Current.CropLevel = level;
        Run("CreateCrop");
        var createdCrop = _farm.Pool.GetGroup(GameMatcher.Crop).Entities[^1].crop.data;
        Assert.Equal(expected, $"{createdCrop.id} {createdCrop.level}");
    }

    [Fact]
    public void ChangedValuesAreReportedToTheConsole()
    {
        var changes = new List<string>();
        DebugConsole.ValueChanged += changes.Add;
        DebugConsole.Options.Single(static option => option.Name == "SetCoin").Value = 321;
        Assert.Equal(321, _farm.Player.softCurrency);
        Assert.Equal(["SetCoin"], changes);
    }

    [Fact]
    public void ClearingTheDataAndQuittingStartsANewFarm()
    {
        _farm.Player.softCurrency = 12345;
        Run("ClearAllData_AndQuit");
        Assert.True(_farm.Host.HasQuit);

        _farm.Restart();
        Assert.NotEqual(12345, _farm.Player.softCurrency);
    }

    [Fact]
    public void TestNotificationsAreScheduled()
    {
        Permissions.Request(Permissions.PostNotifications, static _ => { }, static _ => { }, static _ => { });
        _farm.Host.RunFrames();
        Run("NotificationTest");
        var times = PlatformServices.Notifications.Scheduled.Select(static reminder => reminder.ShownAt).Order();
        Assert.Equal([1, 1, 10, 30, 60, 180], times.Select(static time => (time - Clock.Now).TotalMinutes));

        Run("LastRespondedNotificationTest");
        Assert.Equal("Notification is NULL", _farm.Log.Last());
    }

    private static void Run(string name) => DebugConsole.Options.Single(option => option.Name == name).Run();
}
