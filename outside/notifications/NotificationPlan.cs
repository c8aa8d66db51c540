using Nexo;

namespace Outside.Notifications;

/// <summary>What is to be shown and what was, by number, in a file that outlives the program. Belongs to one thread at a time.</summary>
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

    /// <summary>Moves what is due over to what was shown.</summary>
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
            AtomicFile.Replace(_file + ".new", _file);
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
            return File.Exists(file) ? RecordJson.Read<NotificationPlan>(AtomicFile.ReadText(file)) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonFormatException)
        {
            EngineConsole.LogWarning($"The reminders of the last run are lost: {e.Message}");
            return null;
        }
    }
}
