using System.Text.Json;

namespace Trials;

/// <summary>The events in a game's job files, by the ids under which the servers keep them.</summary>
internal static class JobFolder
{
    /// <summary>Only whole lines count: the end of a file may have been torn by the kill.</summary>
    public static IEnumerable<string> Read(string folder) =>
        from directory in Directory.GetDirectories(folder, "trackCalls*")
        from file in Directory.GetFiles(directory, "TrackCalls*", SearchOption.AllDirectories)
        let text = File.ReadAllText(file)
        from line in text[..(text.LastIndexOf('\n') + 1)].Split('\n', StringSplitOptions.RemoveEmptyEntries)
        let data = JsonDocument.Parse(line[..line.LastIndexOf(',')]).RootElement
        select $"{data.GetProperty("bUuid").GetString()}/{data.GetProperty("bIndex").GetInt32()}";
}
