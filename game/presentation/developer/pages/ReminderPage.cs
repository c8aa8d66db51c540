/*
 * Schedules test reminders through the game's notification service, and reads the results back
 * from the notifications of PlatformServices. The lists are live texts that query the current
 * collections, so the page stores nothing but its last ID. Shown notifications, and opening one,
 * need the desktop notification centre.
 */
using Nexo;
using Outside;
using Outside.Notifications;
using Vrelworks.Framework.Services.Notification;

namespace Vrelworks.Orchado;

/// <summary>Schedules game notifications, and lists those that the device has scheduled and shown.</summary>
internal sealed class ReminderPage : DeveloperPage
{
    /// <summary>
    /// The last ID that this page has used. A notification replaces any earlier one with the same ID, and the game's own reminders have IDs
    /// up to 100, so this page uses higher IDs.
    /// </summary>
    private int _lastNotificationId = 1000;

    public override string Name => "Reminders";

    /// <summary>
    /// Null if another implementation is in use. The list of shown notifications is then empty, and
    /// opening the last one does nothing.
    /// </summary>
    private static DesktopNotificationCentre? NotificationCentre => PlatformServices.Notifications as DesktopNotificationCentre;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.PlainText(
            "The game schedules its reminders when it is paused, and cancels all reminders when it resumes, including those of this page.");
        yield return Ui.Buttons(
            columnCount: 3,
            ("In 10 seconds", () => ScheduleReminder(TimeSpan.FromSeconds(10))),
            ("In an hour", () => ScheduleReminder(TimeSpan.FromHours(1))),
            ("Cancel all", static () => GameServices.GetNotificationService().CancelAllSchedule()));

        yield return Ui.Heading("Scheduled");
        yield return Ui.LiveText(static () => DescribeNotifications(PlatformServices.Notifications.Scheduled));
        yield return Ui.Heading("Shown");
        yield return Ui.LiveText(static () => DescribeNotifications(NotificationCentre?.Shown ?? []));
        yield return Ui.Buttons(columnCount: 3, ("Open the last", OpenLastNotification));
        yield return Ui.Heading("Last opened by the player");
        // At most one notification is remembered as opened, so it is wrapped in a list to reuse
        // the same formatting.
        yield return Ui.LiveText(
            static () => PlatformServices.Notifications.LastOpened is { } opened ? DescribeNotifications([opened]) : "None");
    }

    private static void OpenLastNotification()
    {
        // Takes the final entry of the shown list. An empty list gives null, and the button then
        // has no effect.
        if (NotificationCentre?.Shown.LastOrDefault() is { } notification)
        {
            NotificationCentre.OnOpened(notification);
        }
    }

    private void ScheduleReminder(TimeSpan delay)
    {
        // Raised before use, so the first reminder gets 1001 and the next 1002. Distinct IDs let
        // several test reminders wait at the same time.
        _lastNotificationId++;
        // The fire time is the present moment by the game's clock, and the wait is passed
        // separately as the delay.
        GameServices.GetNotificationService().Schedule(new MobileNotificationBuilder()
            .SetId(_lastNotificationId)
            .SetIdentifier("developer")
            .SetTitle(Application.ProductName)
            .SetText("This is a test reminder.")
            .SetFireTime(Clock.UtcNow)
            .SetDelay(delay));
    }

    private static string DescribeNotifications(IReadOnlyCollection<Notification> notifications)
    {
        var lines = notifications.Select(static notification =>
            $"{notification.ShownAt.ToLocalTime():d MMM HH:mm:ss}   {notification.Id}   {notification.Text}");
        // The query above runs only when the lines are joined, so an empty collection yields
        // "None" without formatting anything.
        return notifications.Count == 0 ? "None" : string.Join('\n', lines);
    }
}
