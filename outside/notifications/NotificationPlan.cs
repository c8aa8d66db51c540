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
    public List<Notification> TakeDue(DateTime utcNow)
    {
        List<Notification> due = [.. Scheduled.Values.Where(message => message.ShownAt.ToUniversalTime() <= utcNow).OrderBy(static message => message.ShownAt.ToUniversalTime())];
        foreach (var message in due)
        {
            Scheduled.Remove(message.Id);
            Shown[message.Id] = message;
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
            if (Scheduled.Count + Shown.Count == 0)
            {
                File.Delete(_file);
                return;
            }

            File.WriteAllText(_file + ".new", RecordJson.Write(this));
            WholeFile.Replace(_file + ".new", _file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogWarning($"The reminders could not be written: {e.Message}");
        }
    }

    private static NotificationPlan? Read(string file)
    {
        try
        {
            return File.Exists(file) ? RecordJson.Read<NotificationPlan>(WholeFile.ReadText(file)) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonFormatException)
        {
            EngineConsole.LogWarning($"The reminders of the last run are lost: {e.Message}");
            return null;
        }
    }
}
