using Quenza.Ads;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>An advertisement that the game draws itself. Whoever got it disposes it.</summary>
public interface ICustomContent : IDisposable
{
    string LineItemId { get; }

    string SlotName { get; }

    /// <summary>What there is to draw.</summary>
    string PayloadJsonString { get; }

    /// <summary>The player has clicked it, which the game deals with.</summary>
    void TrackClicked(string? url);

    /// <summary>The player has clicked it, and the ad engine opens the page.</summary>
    void TrackAndHandleClicked(string? url);

    void TrackDisplayed();

    /// <param name="message">The reason.</param>
    void TrackFailedToDisplay(string? message);
}

/// <summary>One that the ad engine has brought.</summary>
public sealed class CustomContent : ICustomContent
{
    private readonly Logger _logger = Logger.Factory.Create<CustomContent>();
    private readonly CustomContentBase _content;

    internal CustomContent(CustomContentBase content) => _content = content;

    public string LineItemId => _content.lineItemId;

    public string SlotName => _content.slotName;

    public string PayloadJsonString => _content.JSONPayloadString;

    public void TrackClicked(string? url)
    {
        _logger.Debug("TrackClicked(Url={0})", url);
        _content.TrackClicked(url);
    }

    public void TrackAndHandleClicked(string? url)
    {
        _logger.Debug("TrackAndHandleClicked(Url={0})", url);
        _content.TrackAndHandleClicked(url);
    }

    public void TrackDisplayed()
    {
        _logger.Debug("TrackDisplayed()");
        _content.TrackDisplayed();
    }

    public void TrackFailedToDisplay(string? message)
    {
        _logger.Debug("TrackFailedToDisplay()");
        _content.TrackFailedToDisplay(message);
    }

    public void Dispose()
    {
        _logger.Debug("Disposing CustomContent Internal object...");
        _content.Dispose();
    }
}
