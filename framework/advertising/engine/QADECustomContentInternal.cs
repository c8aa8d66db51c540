/*
 * Wraps one content object of the ad engine behind ICustomContentInternal, so that the rest of the
 * framework does not depend on the engine's type. Properties read from the wrapped object at each
 * access, and the Track methods log the game's reports and forward them.
 */
using Quenza.Ads;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>An advertisement that the publisher's ad engine has loaded and the game draws itself.</summary>
internal sealed class QADECustomContentInternal(CustomContentBase content) : ICustomContentInternal
{
    private readonly Logger _logger = Logger.Factory.Create<QADECustomContentInternal>();

    public string LineItemId => content.lineItemId;

    public string SlotName => content.slotName;

    public string PayloadJsonString => content.JSONPayloadString;

    public void TrackClicked(string? url)
    {
        _logger.Debug("TrackClicked(Url={0})", url);
        content.TrackClicked(url);
    }

    /// <summary>
    /// Reports the click like TrackClicked, but also leaves the reaction to it to the ad engine.
    /// </summary>
    public void TrackAndHandleClicked(string? url)
    {
        _logger.Debug("TrackAndHandleClicked(Url={0})", url);
        content.TrackAndHandleClicked(url);
    }

    public void TrackDisplayed()
    {
        _logger.Debug("TrackDisplayed()");
        content.TrackDisplayed();
    }

    public void TrackFailedToDisplay(string? message)
    {
        _logger.Debug("TrackFailedToDisplay()");
        content.TrackFailedToDisplay(message);
    }

    /// <summary>
    /// Disposes the engine's object too, so the wrapper owns it and must not be used afterwards.
    /// </summary>
    public void Dispose()
    {
        _logger.Debug("Disposing CustomContent Internal object...");
        content.Dispose();
    }
}
