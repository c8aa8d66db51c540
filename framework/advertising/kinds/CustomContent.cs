namespace Vrelworks.Framework.Services.Advertising;

/// <summary>What an ad engine knows of an advertisement that the game draws itself.</summary>
public interface ICustomContentInternal : IAdvertisingInternalBase, IDisposable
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

/// <summary>An advertisement that the game draws itself. Whoever got it disposes it.</summary>
public interface ICustomContent : ICustomContentInternal;

public sealed class CustomContent : ICustomContent
{
    private readonly ICustomContentInternal _internalAdapter;

    internal CustomContent(ICustomContentInternal internalAdapter) => _internalAdapter = internalAdapter;

    public string LineItemId => _internalAdapter.LineItemId;

    public string SlotName => _internalAdapter.SlotName;

    public string PayloadJsonString => _internalAdapter.PayloadJsonString;

    public void TrackClicked(string? url) => _internalAdapter.TrackClicked(url);

    public void TrackAndHandleClicked(string? url) => _internalAdapter.TrackAndHandleClicked(url);

    public void TrackDisplayed() => _internalAdapter.TrackDisplayed();

    public void TrackFailedToDisplay(string? message) => _internalAdapter.TrackFailedToDisplay(message);

    public void Dispose() => _internalAdapter.Dispose();
}
