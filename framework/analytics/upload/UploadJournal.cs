using Nexo;

namespace Vrelworks.Framework.Services.Analytics.Events.Upload;

/// <summary>A sent event with the response or error.</summary>
public sealed record Upload(DateTime Answered, string Event, string Answer);

/// <summary>Stores the last responses of the collector for the developer panel. Can be used from any thread.</summary>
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

    /// <summary>Returns the last uploads, oldest first.</summary>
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
