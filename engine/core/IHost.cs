namespace Nexo;

/// <summary>What the engine asks of the program around it: a window, or nothing but memory.</summary>
public interface IHost
{
    /// <summary>Where settings, saves and logs lie; exists, without a trailing separator.</summary>
    string DataFolder { get; }

    /// <summary>Where pictures are saved that the player shares; may not exist yet.</summary>
    string PicturesFolder { get; }

    IMachine Machine { get; }

    /// <summary>The text that was copied last, in this program or another one; empty when there is none.</summary>
    string CopiedText { get; set; }

    /// <summary>Opens a link with the system's own program for it; false when there is none. The caller has checked the link.</summary>
    bool OpenLink(Uri link);

    /// <summary>Shows the player where a file lies that was saved for them.</summary>
    void ShowFile(string path);

    /// <summary>Has the desktop show a short message to somebody who does not look at the program. Any thread.</summary>
    /// <param name="onAnswered">Called on the main thread when that brings the player back into the program.</param>
    void ShowNotice(string title, string text, Action onAnswered);

    /// <summary>Sends the program to the background, as minimising does.</summary>
    void Minimise();

    /// <summary>Ends the program after the running frame.</summary>
    void RequestQuit();
}
