using Nexo;
using Outside;
using Outside.Notifications;
using Vrelworks.Framework.Services.Notification;

namespace Vrelworks.Orchado;

/// <summary>Schedules notifications of the game, and lists those that the device has scheduled and shown.</summary>
internal sealed class ReminderPage : DeveloperPage
{
    /// <summary>
    /// The last ID that this page has used. The game numbers its own reminders from 1 and replaces notifications with the same ID, so this
    /// page uses higher IDs.
    /// </summary>
    private int _lastId = 1000;

    public override string Name => "Reminders";

    private static DesktopNotificationCentre? NotificationCentre => PlatformServices.Notifications as DesktopNotificationCentre;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.PlainText("The game plans its reminders when it is put away and takes them back when it returns. Those of this page stay until then.");
        yield return Ui.Buttons(
            3,
            ("In 10 seconds", () => ScheduleReminder(TimeSpan.FromSeconds(10))),
            ("In an hour", () => ScheduleReminder(TimeSpan.FromHours(1))),
            ("Take them back", static () => GameServices.GetNotificationService().CancelAllSchedule()));

        yield return Ui.Heading("To come");
        yield return Ui.LiveText(static () => Describe(PlatformServices.Notifications.Scheduled));
        yield return Ui.Heading("Shown");
        yield return Ui.LiveText(static () => Describe(NotificationCentre?.Shown ?? []));
        yield return Ui.Buttons(3, ("Answer the last", static () =>
        {
            if (NotificationCentre?.Shown.LastOrDefault() is { } shown)
            {
                NotificationCentre.OnOpened(shown);
            }
        }));
        yield return Ui.Heading("The player came by");
        yield return Ui.LiveText(static () => PlatformServices.Notifications.LastOpened is { } answered ? Describe([answered]) : "None");
    }

    private void ScheduleReminder(TimeSpan delay) => GameServices.GetNotificationService().Schedule(new MobileNotificationBuilder()
        .SetId(++_lastId)
        .SetIdentifier("developer")
        .SetTitle(Application.ProductName)
        .SetText("A developer wants to see a reminder.")
        .SetFireTime(Clock.UtcNow)
        .SetDelay(delay));

    private static string Describe(IReadOnlyCollection<Notification> notifications) => notifications.Count == 0
        ? "None"
        : string.Join('\n', notifications.Select(static each => $"{each.ShownAt.ToLocalTime():d MMM HH:mm:ss}   {each.Id}   {each.Text}"));
}
