using System.Globalization;
using Nexo;

namespace Orchado;

/// <summary>The size of a window, in units of the window system, and whether it is maximised.</summary>
internal readonly record struct WindowSize(int Width, int Height, bool IsMaximized = false)
{
    private const string FileName = "window";
    private const string MaximizedState = "maximised";
    private const string NormalState = "free";

    /// <summary>
    /// Returns the size and state in which the player last left the window, or null if they are unknown or do not fit the display.
    /// </summary>
    public static WindowSize? Read(string dataFolder, int maxWidth, int maxHeight)
    {
        try
        {
            var path = Path.Combine(dataFolder, FileName);
            if (!File.Exists(path) || Parse(AtomicFile.ReadText(path)) is not { } size)
            {
                return null;
            }

            var fitsDisplay = size.Width > 0 && size.Width <= maxWidth && size.Height > 0 && size.Height <= maxHeight;
            return fitsDisplay ? size : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public void Write(string dataFolder)
    {
        try
        {
            var state = IsMaximized ? MaximizedState : NormalState;
            var text = string.Create(CultureInfo.InvariantCulture, $"{Width} {Height} {state}");
            LockedFile.RetryWhileLocked(() => File.WriteAllText(Path.Combine(dataFolder, FileName), text));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogWarning($"The size of the window could not be saved: {e.Message}");
        }
    }

    /// <summary>Parses a string such as "1280 720 maximised".</summary>
    private static WindowSize? Parse(string text)
    {
        if (text.Split(' ') is [var width, var height, var state]
            && int.TryParse(width, CultureInfo.InvariantCulture, out var parsedWidth)
            && int.TryParse(height, CultureInfo.InvariantCulture, out var parsedHeight))
        {
            return new WindowSize(parsedWidth, parsedHeight, state == MaximizedState);
        }

        return null;
    }
}
