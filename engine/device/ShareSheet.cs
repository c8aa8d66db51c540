namespace Nexo;

/// <summary>Saves images in the player's pictures folder, so that the player can share them.</summary>
public static class ShareSheet
{
    /// <summary>
    /// Saves an image in the player's pictures folder and shows the file there. Returns its path, or null if saving failed.
    /// </summary>
    /// <param name="fileName">The name of the file, such as "farm.png". A number is added if the file already exists.</param>
    public static string? Share(string fileName, byte[] png)
    {
        try
        {
            var folder = Directory.CreateDirectory(GameLoop.Host.PicturesFolder).FullName;
            var path = GetUnusedPath(folder, string.Concat(fileName.Split(Path.GetInvalidFileNameChars())));
            File.WriteAllBytes(path, png);
            GameLoop.Host.ShowFile(path);
            return path;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogError($"Cannot save the image '{fileName}': {e.Message}");
            return null;
        }
    }

    private static string GetUnusedPath(string folder, string fileName)
    {
        var path = Path.Combine(folder, fileName);
        for (var number = 2; File.Exists(path); number++)
        {
            path = Path.Combine(folder, $"{Path.GetFileNameWithoutExtension(fileName)} {number}{Path.GetExtension(fileName)}");
        }

        return path;
    }
}
