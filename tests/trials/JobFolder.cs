using System.Text.Json;

namespace Trials;

/// <summary>Reads the tracking events from the job files of a game, and returns the IDs under which the backend stores them.</summary>
internal static class JobFolder
{
    /// <summary>Returns the events of complete lines only, because the kill may have truncated the last line of a file.</summary>
    public static IEnumerable<string> Read(string folder) =>
        from directory in Directory.GetDirectories(folder, "trackCalls*")
        from file in Directory.GetFiles(directory, "TrackCalls*", SearchOption.AllDirectories)
        let text = File.ReadAllText(file)
        from line in text[..(text.LastIndexOf('\n') + 1)].Split('\n', StringSplitOptions.RemoveEmptyEntries)
        let data = JsonDocument.Parse(line[..line.LastIndexOf(',')]).RootElement
        select $"{data.GetProperty("bUuid").GetString()}/{data.GetProperty("bIndex").GetInt32()}";
}
