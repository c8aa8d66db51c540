using Nexo;

namespace Outside.Pages;

/// <summary>
/// A page inside the program. It lies over all that the program draws and takes its touches, while the program goes on. What it tells comes
/// on the main thread, in a later frame.
/// </summary>
public interface IWebView
{
    event Action<ScreenOrientation>? OrientationChanged;

    /// <summary>Told the address of a page that begins to load.</summary>
    event Action<string>? PageStarted;

    /// <summary>Told the HTTP status and the address of a page that is there.</summary>
    event Action<int, string>? PageFinished;

    event Action<WebViewError>? LoadingFailed;

    /// <summary>Asked when the player wants to close the view, which goes if it may.</summary>
    Func<bool>? ShouldClose { get; set; }

    /// <summary>Whether something moves while a page loads.</summary>
    bool ShowsSpinner { get; set; }

    /// <summary>Whether there is a bar that says where one is, with a way to close the view.</summary>
    bool ShowsToolbar { get; set; }

    Color Background { get; set; }

    /// <summary>At 0 it is not seen, but takes touches.</summary>
    float Alpha { get; set; }

    void Load(string address);

    void Show();

    /// <summary>Loads no further.</summary>
    void Stop();

    /// <summary>Takes the size of its frame again.</summary>
    void Resize();

    void Destroy();
}

/// <param name="Extras">Among them "failingURL", the address.</param>
public sealed record WebViewError(int Code, string Message, IReadOnlyDictionary<string, object?> Extras);
