/*
 * Checks when reminders are scheduled, cancelled and shown. The tests pause, resume, restart or
 * close a headless game and then read the scheduled reminders from PlatformServices.Notifications,
 * while the host's list tells which ones were really shown. Time passes only as far as a test
 * moves the host's clock or runs frames, so expected times can be compared exactly. The last test
 * covers the permission to post notifications, which is requested when the game starts.
 */
using Nexo;
using Outside;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests the notifications that remind the player of the farm.</summary>
public sealed class NotificationTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    /// <summary>The times of the scheduled reminders, by their IDs.</summary>
    private static Dictionary<int, DateTime> Reminders =>
        PlatformServices.Notifications.Scheduled.ToDictionary(static reminder => reminder.Id, static reminder => reminder.ShownAt);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void RemindersAreScheduledOnlyWhileThePlayerIsAway()
    {
        _game.Host.Run(1);
        // The time is read directly before the pause, since the delays of the reminders count from
        // that moment.
        var now = _game.Host.Now.UtcDateTime;
        GameLoop.Pause();
        // The five are those for one, three and seven days, the one for the orders and the one for
        // the harvest.
        Assert.Equal(5, Reminders.Count);
        Assert.Equal(now.AddDays(1), Reminders[NotificationProvider.ID_1D_NOTIFICATION]);
        Assert.Equal(now.AddDays(3), Reminders[NotificationProvider.ID_3D_NOTIFICATION]);
        Assert.Equal(now.AddDays(7), Reminders[NotificationProvider.ID_7D_NOTIFICATION]);
        // Comparing two DateTime values ignores their kind, so a local time with the same digits
        // would pass the checks above.
        Assert.Equal(DateTimeKind.Utc, Reminders[NotificationProvider.ID_1D_NOTIFICATION].Kind);

        var timeUntilAllOrders = GameServices.GetOrders().getCooldownUntilFullOrNull();
        Assert.Equal(now + timeUntilAllOrders, Reminders[NotificationProvider.ID_ORDERS_READY_NOTIFICATION]);
        Assert.Contains(NotificationProvider.ID_HARVEST_READY_NOTIFICATION, Reminders.Keys);

        GameLoop.Resume();
        Assert.Empty(Reminders);
    }

    /// <summary>An overlay pauses the game, but the player is still there, for example to watch a video.</summary>
    [Fact]
    public void RemindersAreShownOnlyIfTheWindowIsHidden()
    {
        Overlay.Show(static _ => Ui.Canvas("video").AddToScene());
        _game.Host.RunFrames(3);
        Assert.NotEmpty(Reminders);

        // Reminders are scheduled at this point, yet an hour later none has been shown, because
        // the window is still visible.
        _game.Host.Now += TimeSpan.FromHours(1);
        Assert.Empty(_game.Host.Notifications);

        GameLoop.Pause();
        // The jump of one day reaches the time of the one-day reminder.
        _game.Host.Now += TimeSpan.FromDays(1);
        Assert.Single(_game.Host.Notifications);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AReminderIsScheduledForTheNextFullHarvest(bool isGameClosed)
    {
        // All plants of a new farm are tomatoes of level 2, whose values have the index 1. They bear fruit every minute.
        var tomato = _game.Config.crops["tomato"];
        tomato.yieldInterval[1] = 60;

        // One fruit is missing on each plant.
        foreach (var plant in _game.Pool.GetGroup(GameMatcher.Crop).Entities)
        {
            // With one fruit missing and the timer at zero, a full interval of 60 seconds remains
            // for every plant, so the whole harvest is ready exactly 60 seconds from now.
            plant.crop.data.fruitAmount = tomato.capacity[1] - 1;
            plant.crop.data.timer = 0;
        }

        if (isGameClosed)
        {
            // Closing the game must schedule the same reminder as pausing it.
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
        // The restart shows that the setting is read back from the database and not just kept in
        // memory.
        _game.Restart();
        Assert.False(GameServices.GetNotificationProvider().isEnabled);
        // The default is true, so a missing entry would fail the test.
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
    public void ClosingTheGameSchedulesRemindersIfTheyAreEnabled(bool areEnabled)
    {
        var provider = GameServices.GetNotificationProvider();
        provider.isEnabled = areEnabled;
        provider.Destroy();
        Assert.Equal(areEnabled, Reminders.Count > 0);

        // Disabled reminders store the timestamp 0. The default of -1 in the next line tells that
        // apart from a timestamp that was never written.
        var expectedTimestamp = areEnabled ? _game.Host.Now.AddDays(1).ToUnixTimeSeconds() : 0;
        Assert.Equal(expectedTimestamp, GameServices.GetDB().GetLong(NotificationProvider.KEY_D1_TIMESTAMP, -1));
    }

    [Theory]
    [InlineData(PermissionResult.Denied, true)]
    [InlineData(PermissionResult.DeniedPermanently, false)]
    public void APermanentlyDeniedPermissionIsNotRequestedAgain(PermissionResult firstResult, bool isRequestedAgain)
    {
        // The permission was granted at the first start.
        Preferences.DeleteAll();
        Permissions.SimulatedResult = firstResult;
        _game.Restart(configure: () => Permissions.SimulatedResult = firstResult);
        Assert.False(Permissions.IsGranted(Permissions.PostNotifications));

        // From now on each request would be granted. The permission is therefore granted after
        // this start only if the game has asked for it again.
        _game.Restart(configure: static () => Permissions.SimulatedResult = PermissionResult.Granted);
        Assert.Equal(isRequestedAgain, Permissions.IsGranted(Permissions.PostNotifications));
    }
}
