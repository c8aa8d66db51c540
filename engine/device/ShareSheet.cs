namespace Nexo;

/// <summary>Hands a picture over to the player, who can send it on.</summary>
public static class ShareSheet
{
    /// <summary>Saves the picture among the player's own and shows it there; the path of the file, or none when the disk refuses.</summary>
    /// <param name="fileName">Such as "farm.png"; a number is added to a name that is taken.</param>
    public static string? Share(string fileName, byte[] png)
    {
        try
        {
            var folder = Directory.CreateDirectory(GameLoop.Host.PicturesFolder).FullName;
            var path = FreePath(folder, string.Concat(fileName.Split(Path.GetInvalidFileNameChars())));
            File.WriteAllBytes(path, png);
            GameLoop.Host.ShowFile(path);
            return path;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogError($"The picture could not be saved: {e.Message}");
            return null;
        }
    }

    private static string FreePath(string folder, string fileName)
    {
        var path = Path.Combine(folder, fileName);
        for (var number = 2; File.Exists(path); number++)
        {
            path = Path.Combine(folder, $"{Path.GetFileNameWithoutExtension(fileName)} {number}{Path.GetExtension(fileName)}");
        }

        return path;
    }
}
