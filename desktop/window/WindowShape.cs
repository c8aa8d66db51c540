/*
 * Keeps a window's size and state between runs as one line of text, such as "1280 720 maximised".
 * Write stores it, and Read gives it back only if it parses and fits the limits passed in. Neither
 * lets a failed file access reach the caller.
 */
using System.Globalization;
using Nexo;

namespace Orchado;

/// <summary>How large a window is, in the window system's own units.</summary>
internal readonly record struct WindowShape(int Width, int Height, bool IsMaximised = false)
{
    private const string FileName = "window";

    /// <summary>How the player left the window the last time, if that fits the display that there is now.</summary>
    public static WindowShape? Read(string folder, int widest, int highest)
    {
        try
        {
            var path = Path.Combine(folder, FileName);
            // Wants exactly three parts. A size of zero, below zero or over its limit gives null,
            // while any third word but "maximised" counts as not maximised.
            return File.Exists(path)
                && WholeFile.ReadText(path).Split(' ') is [var width, var height, var state]
                && int.TryParse(width, CultureInfo.InvariantCulture, out var w) && w > 0 && w <= widest
                && int.TryParse(height, CultureInfo.InvariantCulture, out var h) && h > 0 && h <= highest
                ? new WindowShape(w, h, state == "maximised")
                : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public void Write(string folder)
    {
        try
        {
            // The invariant culture matches the parsing in Read, whatever the system's language.
            var text = string.Create(CultureInfo.InvariantCulture, $"{Width} {Height} {(IsMaximised ? "maximised" : "free")}");
            BusyFile.Outlast(() => File.WriteAllText(Path.Combine(folder, FileName), text));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogWarning($"The size of the window is not remembered: {e.Message}");
        }
    }
}
