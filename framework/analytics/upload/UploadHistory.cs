using Nexo;

namespace Vrelworks.Framework.Services.Analytics.Events.Upload;

/// <summary>A log entry about an event that was sent, with the response or the error.</summary>
public sealed record Upload(DateTime Time, string Event, string Response);

/// <summary>Stores the latest responses of the analytics server for the developer console. Can be used from any thread.</summary>
public static class UploadHistory
{
    private const int MaxUploads = 30;
    private static readonly Queue<Upload> Uploads = new();

    static UploadHistory() => StaticState.OnReset(static () =>
    {
        lock (Uploads)
        {
            Uploads.Clear();
        }
    });

    /// <summary>Returns the latest uploads, oldest first.</summary>
    public static Upload[] Read()
    {
        lock (Uploads)
        {
            return [.. Uploads];
        }
    }

    internal static void Add(Event sentEvent, string response)
    {
        // Only game events have a name. Other events are listed with the letter of their type.
        var eventName = sentEvent.d?.GetValueOrDefault("ev") ?? sentEvent.e ?? "";
        lock (Uploads)
        {
            if (Uploads.Count == MaxUploads)
            {
                Uploads.Dequeue();
            }

            Uploads.Enqueue(new Upload(Clock.Now, eventName, response));
        }
    }
}
