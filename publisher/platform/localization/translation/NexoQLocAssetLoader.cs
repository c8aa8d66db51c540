using Nexo;

namespace Quenza.Content.QLocalization;

/// <summary>Loads localization packages from the program's resources.</summary>
public static class NexoQLocAssetLoader
{
    /// <param name="path">The path within the resource folder, without a file extension.</param>
    public static StreamResult FindResource(string path) => Resources.ReadBytes(path) is { } bytes
        ? new StreamResult(new MemoryStream(bytes, writable: false))
        : new StreamResult(LoadError.NotFound, "Could not find Nexo asset at: " + path);
}
