using Nexo;

namespace Quenza.Content.QLocalization;

/// <summary>Finds packages among the program's resources.</summary>
public static class NexoQLocAssetLoader
{
    /// <param name="path">Below the resource folder, without an ending.</param>
    public static StreamResult FindResource(string path) => Resources.ReadBytes(path) is { } bytes
        ? new StreamResult(new MemoryStream(bytes, writable: false))
        : new StreamResult(LoadError.NotFound, "Could not find Nexo asset at: " + path);
}
