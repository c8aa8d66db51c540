using Nexo;
using Outside;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests the notifications that remind the player of the farm.</summary>
public sealed class NotificationTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    private static Dictionary<int, DateTime> Reminders => PlatformServices.Notifications.Scheduled.ToDictionary(static r => r.Id, static r => r.ShownAt);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void RemindersAreScheduledOnlyWhileThePlayerIsAway()
    {
        _game.Host.Run(1);
        var now = _game.Host.Now.UtcDateTime;
        GameLoop.Pause();
        Assert.Equal([1, 3, 7, 10, 100], Reminders.Keys.Order());
        Assert.Equal([now.AddDays(1), now.AddDays(3), now.AddDays(7)], [Reminders[1], Reminders[3], Reminders[7]]);
        Assert.Equal(DateTimeKind.Utc, Reminders[1].Kind);
        Assert.Equal(now + GameServices.GetOrders().getCooldownUntilFullOrNull(), Reminders[10]);

        GameLoop.Resume();
        Assert.Empty(Reminders);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AReminderIsScheduledForTheNextFullHarvest(bool isClosed)
    {
        var tomato = _game.Config.crops["tomato"];
        tomato.yieldInterval[1] = 60;
        foreach (var plant in _game.Pool.GetGroup(GameMatcher.Crop).Entities)
        {
            plant.crop.data.fruitAmount = tomato.capacity[1] - 1;
            plant.crop.data.timer = 0;
        }

        if (isClosed)
        {
            GameServices.GetNotificationProvider().Destroy();
        }
        else
        {
            GameLoop.Pause();
        }

        Assert.Equal(_game.Host.Now.UtcDateTime.AddSeconds(60), Reminders[NotificationProvider.ID_HARVEST_READY_NOTIFICATION]);
    }

    [Fact]
    public void DisabledRemindersAreNotScheduled()
    {
        GameServices.GetNotificationProvider().isEnabled = false;
        GameLoop.Pause();
        Assert.Empty(Reminders);

        GameLoop.Resume();
        _game.Restart();
        Assert.False(GameServices.GetNotificationProvider().isEnabled);
        Assert.False(GameServices.GetDB().GetBool("NOTIFICATIONS_ENABLED", true));

        // Reminders that are enabled again are scheduled from the next run on.
        GameServices.GetNotificationProvider().isEnabled = true;
        GameLoop.Pause();
        Assert.Empty(Reminders);

        GameLoop.Resume();
        _game.Restart();
        GameLoop.Pause();
        Assert.NotEmpty(Reminders);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ClosingTheGameSchedulesRemindersIfTheyAreEnabled(bool isWanted)
    {
        var provider = GameServices.GetNotificationProvider();
        provider.isEnabled = isWanted;
        provider.Destroy();
        Assert.Equal(isWanted, Reminders.Count > 0);

        var nextDay = isWanted ? _game.Host.Now.AddDays(1).ToUnixTimeSeconds() : 0;
        Assert.Equal(nextDay, GameServices.GetDB().GetLong(NotificationProvider.KEY_D1_TIMESTAMP, -1));
    }

    [Theory]
    [InlineData(PermissionResult.Denied, true)]
    [InlineData(PermissionResult.DeniedPermanently, false)]
    public void APermanentlyDeniedPermissionIsNotRequestedAgain(PermissionResult answer, bool isAskedAgain)
    {
        Preferences.DeleteAll();
        Permissions.SimulatedResult = answer;
        _game.Restart(configure: () => Permissions.SimulatedResult = answer);
        Assert.False(Permissions.IsGranted(Permissions.PostNotifications));

        _game.Restart(configure: static () => Permissions.SimulatedResult = PermissionResult.Granted);
        Assert.Equal(isAskedAgain, Permissions.IsGranted(Permissions.PostNotifications));
    }
}
