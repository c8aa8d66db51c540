using Nexo;

namespace Vrelworks.Framework.Services.Analytics.Events.Upload;

/// <summary>An event that was sent, and what came of it.</summary>
public sealed record Upload(DateTime Answered, string Event, string Answer);

/// <summary>What the collector has answered last, for the developer's page.</summary>
public static class UploadJournal
{
    private const int Length = 30;
    private static readonly Queue<Upload> Uploads = new();

    static UploadJournal() => ProcessState.OnReset(static () =>
    {
        lock (Uploads)
        {
            Uploads.Clear();
        }
    });

    /// <summary>The last uploads, the oldest first.</summary>
    public static Upload[] Read()
    {
        lock (Uploads)
        {
            return [.. Uploads];
        }
    }

    internal static void Add(Event sent, string answer)
    {
        lock (Uploads)
        {
            if (Uploads.Count == Length)
            {
                Uploads.Dequeue();
            }

            Uploads.Enqueue(new Upload(Clock.Now, sent.d?.GetValueOrDefault("ev") ?? sent.e ?? "", answer));
        }
    }
}
