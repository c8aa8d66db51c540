/*
 * Lets a developer try local notifications on a device from the console. NotificationTest builds
 * its reminders with CreateReminder and schedules them on a NotificationService of its own. After
 * one of them has been used to open the game, LastRespondedNotificationTest logs what the platform
 * reports as the last opened notification.
 */
using System.ComponentModel;
using Nexo;
using Outside;
using Vrelworks.Framework.Services.Notification;

namespace Vrelworks.Orchado;

/// <content>Tests notifications.</content>
public sealed partial class DebugOptions
{
    private const string RemindersCategory = "--- FRAMEWORK_DEBUG --- MOBILE_NOTIFICATION";
    private const int RemindersPriority = 9003;

    /// <summary>Schedules six test notifications over the next three hours.</summary>
    [Category(RemindersCategory)]
    [SortPriority(RemindersPriority)]
    public void NotificationTest()
    {
        EngineConsole.Log("Testing Create Local Notification");
        // This instance is separate from the one that GameServices registers as
        // INotificationService, so the test initializes it itself before scheduling anything.
        var service = new NotificationService();
        service.Initialization();
        // This is the only reminder with a category. It can be added here because CreateReminder
        // returns the builder and not a finished notification.
        service.Schedule(CreateReminder(123456, "golemix-1min", TimeSpan.FromSeconds(60), "1 minute").SetCategory("test"));
        // Despite its ID and its text, this reminder is due after one minute.
        service.Schedule(CreateReminder(11231, "golemix-5min", TimeSpan.FromMinutes(1), "5 minutes"));
        service.Schedule(CreateReminder(11232, "golemix-10mins", TimeSpan.FromMinutes(10), "10 minutes"));
        service.Schedule(CreateReminder(11235, "golemix-30mins", TimeSpan.FromMinutes(30), "30 minutes"));
        service.Schedule(CreateReminder(11236, "golemix-1hour", TimeSpan.FromHours(1), "1 hour"));
        service.Schedule(CreateReminder(11237, "golemix-3hours", TimeSpan.FromHours(3), "3 hours"));
    }

    /// <summary>Logs the last notification that opened the game.</summary>
    [Category(RemindersCategory)]
    [SortPriority(RemindersPriority)]
    public void LastRespondedNotificationTest()
    {
        EngineConsole.Log("Testing Local Notification LastRespondedNotification");
        // The pattern checks for null and names the value in one step, so the lines after the
        // early return can read its properties.
        if (PlatformServices.Notifications.LastOpened is not { } openedNotification)
        {
            EngineConsole.Log("Notification is NULL");
            return;
        }

        EngineConsole.Log($"Notification Identifier {openedNotification.Id}");
        EngineConsole.Log($"Notification Group {openedNotification.Group}");
        EngineConsole.Log($"Notification Data {openedNotification.Data}");
        EngineConsole.Log($"Notification Title {openedNotification.Title}");
        EngineConsole.Log($"Notification Text {openedNotification.Text}");
        EngineConsole.Log($"Notification ToString {openedNotification}");
    }

    /// <summary>
    /// The fire time is the clock's time at the call plus the delay: a call at 14:00 with ten
    /// minutes gives 14:10. The time parameter only appears in the text and is not derived from the
    /// delay, so change both together. The extensions for iOS and Android are both set, whichever
    /// platform is running.
    /// </summary>
    private static MobileNotificationBuilder CreateReminder(int id, string identifier, TimeSpan delay, string time) =>
        new MobileNotificationBuilder()
            .SetId(id)
            .SetIdentifier(identifier)
            .SetTitle("Orchado")
            .SetText($"Test: This is a testing message in {time}\n It should properly show")
            .SetFireTime(Clock.Now + delay)
            .SetIOSNotificationExtension(new IOSNotificationExtension())
            .SetAndroidNotificationExtension(new AndroidNotificationExtension
            {
                LargeIcon = "icon_fix",
                SmallIcon = "default_icon",
                AutoCancel = true,
                SortKey = "sortKey",
            });
}
