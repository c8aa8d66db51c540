using Nexo;

namespace Outside.Pages;

/// <summary>A web page that is shown on top of the program and receives all touch input. It does not pause the program.</summary>
/// <remarks>Events are raised on the main thread, in a later frame than the call that caused them.</remarks>
public interface IWebView
{
    event Action<ScreenOrientation>? OrientationChanged;

    /// <summary>Raised when a page starts to load, with its URL.</summary>
    event Action<string>? PageStarted;

    /// <summary>Raised when a page has loaded, with its HTTP status and URL.</summary>
    event Action<int, string>? PageFinished;

    event Action<WebViewError>? LoadingFailed;

    /// <summary>Called when the player wants to close the view. The view stays open if the callback returns false.</summary>
    Func<bool>? ShouldClose { get; set; }

    /// <summary>Whether a spinner is shown while a page loads.</summary>
    bool ShowsSpinner { get; set; }

    /// <summary>Whether a toolbar with the name of the website and a close button is shown.</summary>
    bool ShowsToolbar { get; set; }

    Color Background { get; set; }

    /// <summary>The opacity from 0 to 1. Even with an opacity of 0, the view receives touches.</summary>
    float Alpha { get; set; }

    void Load(string url);

    void Show();

    /// <summary>Stops loading.</summary>
    void Stop();

    /// <summary>Updates the size of the web page after the area of the view has changed.</summary>
    void Resize();

    void Destroy();
}

/// <summary>The reason why a page could not be loaded.</summary>
/// <param name="Extras">Additional values, such as the URL under "failingURL".</param>
public sealed record WebViewError(int Code, string Message, IReadOnlyDictionary<string, object?> Extras);
