/*
 * Runs the notification service on a headless host and checks which reminders reach the platform's
 * list of scheduled notifications. xUnit creates a new instance of the class for each test case,
 * so the constructor prepares a fresh host and an initialized service each time, and Dispose ends
 * the host. A typical test asks for the permission, schedules reminders and lets the host run
 * frames, because the prompt is expected to close only then. After that it compares
 * ScheduledNotifications with the expected texts.
 */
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
    /// <summary>
    /// Field initializers run from top to bottom, so the host exists before the service is
    /// constructed.
    /// </summary>
    private readonly HeadlessHost _host = new();
    private readonly NotificationService _service = new();

    public NotificationServiceTests()
    {
        ServiceUtils.LoadMissingServices((typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])));
        _service.Initialization();
    }

    /// <summary>
    /// The query is built again at each access, so each assertion sees the current schedule. A
    /// reminder with ID 7 and the text "harvest" becomes "7 harvest".
    /// </summary>
    private static IEnumerable<string> ScheduledNotifications =>
        PlatformServices.Notifications.Scheduled.Select(static each => $"{each.Id} {each.Text}");

    public void Dispose() => _host.Dispose();

    /// <summary>The service schedules reminders even if the player denies the permission.</summary>
    [Theory]
    [InlineData(PermissionResult.Granted)]
    [InlineData(PermissionResult.Denied)]
    public void RemindersAreScheduledAfterThePermissionPrompt(PermissionResult permission)
    {
        Permissions.SimulatedResult = permission;
        var isPromptClosed = false;
        _service.AskPermission(() => isPromptClosed = true);
        _service.Schedule(CreateReminder(7, "harvest"));
        // The prompt is still open here, so the reminder must be held back instead of reaching the
        // platform.
        Assert.Empty(ScheduledNotifications);

        _host.RunFrames(2);
        Assert.True(isPromptClosed);
        Assert.Equal(["7 harvest"], ScheduledNotifications);
        // After a denial this property is expected to be false although the prompt was shown, so
        // it tells whether the permission was granted.
        Assert.Equal(permission == PermissionResult.Granted, _service.IsAskedPermission);
    }

    [Fact]
    public void AReminderReplacesTheOneWithTheSameId()
    {
        _service.AskPermission();
        _host.RunFrames(2);
        _service.Schedule(CreateReminder(7, "harvest"));
        _service.Schedule(CreateReminder(7, "orders"));
        // The expected list puts ID 1 before ID 7 although 7 was scheduled first, so it does not
        // follow the order of the calls.
        _service.Schedule(CreateReminder(MobileNotificationBuilder.AutomaticId, "later"));

        // The first automatic ID is 1.
        Assert.Equal(["1 later", "7 orders"], ScheduledNotifications);
    }

    /// <summary>The second caller asks for the permission while the prompt of the first one is open.</summary>
    [Fact]
    public void RemindersAreScheduledBeforeTheCallersAreNotified()
    {
        var steps = new List<string>();
        _service.AskPermission(() => steps.Add("first caller notified"));
        _service.Schedule(CreateReminder(7, "harvest"));
        // The list is read when the callback runs, so "7 harvest" proves that the reminder was
        // already scheduled. The second caller is expected to be notified before the first.
        _service.AskPermission(() => steps.Add(string.Join(',', ScheduledNotifications)));
        _host.RunFrames(2);
        Assert.Equal(["7 harvest", "first caller notified"], steps);
    }

    [Fact]
    public void CancelledRemindersAreNotScheduled()
    {
        var isPromptClosed = false;
        _service.Schedule(CreateReminder(7, "before the prompt"));
        _service.AskPermission(() => isPromptClosed = true);
        _service.Schedule(CreateReminder(8, "during the prompt"));
        // Drops reminders 7 and 8, which are both still waiting for the permission. The callback
        // of the prompt must survive, and reminder 9 must not be affected.
        _service.CancelAllSchedule();
        _service.Schedule(CreateReminder(9, "after the cancellation"));
        _host.RunFrames(2);
        Assert.True(isPromptClosed);
        Assert.Equal(["9 after the cancellation"], ScheduledNotifications);
    }

    [Fact]
    public void TheGameKnowsWhichNotificationWasClicked()
    {
        _service.AskPermission();
        _host.RunFrames(2);

        // The reminder is due in one hour, and the delay adds ten minutes.
        _service.Schedule(CreateReminder(7, "harvest").SetDelay(TimeSpan.FromMinutes(10)));
        Assert.Null(_service.GetLastRespondedNotification());

        GameLoop.Pause();
        // The reminder is due after 60 + 10 = 70 minutes. It must be absent after 69 minutes and
        // shown after 71. Without the delay it would already appear at 60.
        _host.Now += TimeSpan.FromMinutes(69);
        Assert.Empty(_host.Notifications);
        _host.Now += TimeSpan.FromMinutes(2);
        Assert.Single(_host.Notifications).OnClicked();
        Assert.Equal("id of harvest", _service.GetLastRespondedNotification()!.Identifier);
    }

    /// <summary>
    /// The fire time is counted from the clock at the moment of this call, so create the reminder
    /// before moving the clock.
    /// </summary>
    private static MobileNotificationBuilder CreateReminder(int id, string text) =>
        new MobileNotificationBuilder().SetId(id).SetIdentifier($"id of {text}").SetText(text).SetFireTime(Clock.Now.AddHours(1));
}
