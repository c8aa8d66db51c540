using Nexo;
using Outside;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Notification;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>Tests how reminders are scheduled on the device.</summary>
public sealed class NotificationServiceTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly NotificationService _service = new();

    public NotificationServiceTests()
    {
        ServiceUtils.LoadMissingServices((typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])));
        _service.Initialization();
    }

    private static IEnumerable<string> ScheduledNotifications =>
        PlatformServices.Notifications.Scheduled.Select(static each => $"{each.Id} {each.Text}");

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(PermissionResult.Granted)]
    [InlineData(PermissionResult.Denied)]
    public void NotificationsAreScheduledAfterThePermissionPrompt(PermissionResult permission)
    {
        Permissions.SimulatedResult = permission;
        var steps = new List<string>();
        _service.AskPermission(() => steps.Add("first"));
        _service.Schedule(CreateReminder(7, "harvest"));
        _service.AskPermission(() => steps.Add(string.Join(',', ScheduledNotifications)));
        Assert.Empty(ScheduledNotifications);

        _host.RunFrames(2);
        Assert.Equal(["7 harvest", "first"], steps);
        Assert.Equal(permission == PermissionResult.Granted, _service.IsAskedPermission);

        _service.Schedule(CreateReminder(7, "orders"));
        _service.Schedule(CreateReminder(MobileNotificationBuilder.AutomaticId, "later"));
        Assert.Equal(["1 later", "7 orders"], ScheduledNotifications);
    }

    [Fact]
    public void CancelledNotificationsAreNotScheduled()
    {
        var hasEnded = false;
        _service.Schedule(CreateReminder(7, "harvest"));
        _service.AskPermission(() => hasEnded = true);
        _service.Schedule(CreateReminder(8, "orders"));
        _service.CancelAllSchedule();
        _service.Schedule(CreateReminder(9, "new"));
        _host.RunFrames(2);
        Assert.True(hasEnded);
        Assert.Equal(["9 new"], ScheduledNotifications);
    }

    [Fact]
    public void TheClickedNotificationIsKnown()
    {
        _service.AskPermission();
        _host.RunFrames(2);
        _service.Schedule(CreateReminder(7, "harvest").SetDelay(TimeSpan.FromMinutes(10)));
        Assert.Null(_service.GetLastRespondedNotification());
        GameLoop.Pause();
        _host.Now += TimeSpan.FromMinutes(69);
        Assert.Empty(_host.Notifications);
        _host.Now += TimeSpan.FromMinutes(2);
        Assert.Single(_host.Notifications).OnClicked();
        Assert.Equal("id of harvest", _service.GetLastRespondedNotification()!.Identifier);
    }

    private static MobileNotificationBuilder CreateReminder(int id, string text) =>
        new MobileNotificationBuilder().SetId(id).SetIdentifier($"id of {text}").SetText(text).SetFireTime(Clock.Now.AddHours(1));
}
