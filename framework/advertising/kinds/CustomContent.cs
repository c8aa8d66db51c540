namespace Vrelworks.Framework.Services.Advertising;

/// <summary>The data of an advertisement that the game draws itself, and methods to report what happens to it.</summary>
public interface ICustomContentInternal : IAdvertisingInternalBase, IDisposable
{
    string LineItemId { get; }

    string SlotName { get; }

    /// <summary>The data that the game needs to draw the advertisement, as JSON.</summary>
    string PayloadJsonString { get; }

    /// <summary>Reports a click on the advertisement, without opening the URL.</summary>
    void TrackClicked(string? url);

    /// <summary>Reports a click on the advertisement, and lets the ad engine open the URL.</summary>
    void TrackAndHandleClicked(string? url);

    void TrackDisplayed();

    /// <param name="message">The reason for the failure.</param>
    void TrackFailedToDisplay(string? message);
}

/// <summary>An advertisement that the game draws itself. The receiver must dispose it.</summary>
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
