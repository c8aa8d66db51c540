namespace Nexo;

/// <summary>Pictures, texts, sounds and data that come with the program, by path without ending, such as "Data/player".</summary>
public static class Resources
{
    /// <summary>A baked picture, or none.</summary>
    public static Sprite? Sprite(string path) => null;

    /// <summary>A text or data file, or none.</summary>
    public static string? Text(string path) => null;
}
