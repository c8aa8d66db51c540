using System.Text.Json;

namespace Trials;

/// <summary>Reads the tracking events from the job files of a game, and returns the IDs under which the backend stores them.</summary>
internal static class JobFileReader
{
    /// <summary>Reads only complete lines, because the kill may have truncated the last line of a file.</summary>
    public static IEnumerable<string> ReadEventIds(string folder)
    {
        var files = Directory.GetDirectories(folder, "trackCalls*")
            .SelectMany(static directory => Directory.GetFiles(directory, "TrackCalls*", SearchOption.AllDirectories));
        foreach (var file in files)
        {
            var text = File.ReadAllText(file);
            var completeLines = text[..(text.LastIndexOf('\n') + 1)];
            foreach (var line in completeLines.Split('\n', StringSplitOptions.RemoveEmptyEntries))
            {
                // A line consists of the event in JSON, a comma and the format version.
                var eventJson = line[..line.LastIndexOf(',')];
                using var document = JsonDocument.Parse(eventJson);
                var batchId = document.RootElement.GetProperty("bUuid").GetString();
                var index = document.RootElement.GetProperty("bIndex").GetInt32();
                yield return $"{batchId}/{index}";
            }
        }
    }
}
