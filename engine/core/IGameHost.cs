namespace Nexo;

/// <summary>The program that runs the engine, with or without a window.</summary>
public interface IGameHost
{
    /// <summary>The folder for settings, saved games and logs. It exists, and its path has no trailing separator.</summary>
    string DataFolder { get; }

    /// <summary>The folder for pictures that the player shares. It may not exist yet.</summary>
    string PicturesFolder { get; }

    /// <summary>Information about the hardware.</summary>
    IHardware Hardware { get; }

    /// <summary>The text on the clipboard, or an empty string.</summary>
    string ClipboardText { get; set; }

    /// <summary>
    /// Opens a link in the system's default program. Returns false if that is not possible. The caller must validate the link.
    /// </summary>
    bool OpenLink(Uri link);

    /// <summary>Shows the player where a saved file is located.</summary>
    void ShowFile(string path);

    /// <summary>
    /// Shows a desktop notification, which is visible even if the player is not looking at the game. Can be called from any thread.
    /// </summary>
    /// <param name="onClicked">Called on the main thread when the notification has brought the player back to the game.</param>
    void ShowNotification(string title, string text, Action onClicked);

    /// <summary>Minimises the window.</summary>
    void Minimize();

    /// <summary>Ends the program after the current frame.</summary>
    void RequestQuit();
}
