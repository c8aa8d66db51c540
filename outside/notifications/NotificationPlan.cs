/*
 * Keeps the notifications in two dictionaries, which the owner changes directly or through
 * MarkDueAsShown. Changes stay in memory until Save writes both to the file that Open has set.
 * Callers must do their own locking.
 */
using Nexo;

namespace Outside.Notifications;

/// <summary>Stores scheduled and shown notifications by ID in a file. Not thread-safe.</summary>
internal sealed class NotificationPlan
{
    private string? _file;

    public SortedDictionary<int, Notification> Scheduled { get; init; } = [];

    public SortedDictionary<int, Notification> Shown { get; init; } = [];

    public static NotificationPlan Open(string file)
    {
        var plan = Read(file) ?? new NotificationPlan();
        plan._file = file;
        return plan;
    }

    /// <summary>Marks all notifications that are due as shown, and returns them in order.</summary>
    public List<Notification> MarkDueAsShown(DateTime utcNow)
    {
        // The list is complete before the loop starts, because the loop removes entries from
        // Scheduled. At 12:00 UTC, notifications for 11:59 and 12:00 are due, but not one for
        // 12:01.
        List<Notification> due =
        [
            .. Scheduled.Values
                .Where(notification => notification.ShownAt.ToUniversalTime() <= utcNow)
                .OrderBy(static notification => notification.ShownAt.ToUniversalTime()),
        ];
        foreach (var notification in due)
        {
            // This relies on each key being equal to the notification's Id.
            Scheduled.Remove(notification.Id);
            Shown[notification.Id] = notification;
        }

        return due;
    }

    public void Save()
    {
        if (_file == null)
        {
            return;
        }

        try
        {
            // An empty plan has no file; Read returns null for a missing one, and Open then starts
            // empty.
            if (Scheduled.Count + Shown.Count == 0)
            {
                File.Delete(_file);
                return;
            }

            // Writing to a second file first keeps the previous plan intact if writing fails
            // halfway.
            var newFile = _file + ".new";
            File.WriteAllText(newFile, RecordJson.Write(this));
            AtomicFile.Replace(newFile, _file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogWarning($"The scheduled notifications cannot be stored: {e.Message}");
        }
    }

    private static NotificationPlan? Read(string file)
    {
        try
        {
            return File.Exists(file) ? RecordJson.Read<NotificationPlan>(AtomicFile.ReadText(file)) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonFormatException)
        {
            EngineConsole.LogWarning($"The notifications of the last run cannot be read and are deleted: {e.Message}");
            return null;
        }
    }
}
