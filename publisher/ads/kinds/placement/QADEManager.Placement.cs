using System.Diagnostics.CodeAnalysis;
using Nexo;

namespace Quenza.Ads;

/// <content>Dynamic ad placements (DAPs), which are identified by slot and surface.</content>
public sealed partial class QADEManager
{
    private const string DAP_LOG_TAG = "QADEManagerDAP";

    public AdEvent<object?, DAPEventArgs> OnDAPIconLoaded { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnDAPIconDisplayed { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnDAPIconClicked { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnDAPIconFailedToDisplay { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnDAPFailedMemoryThreshold { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnFullScreenAdDisplayed { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnFullScreenAdClicked { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnFullScreenAdFailedToDisplay { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnFullScreenAdFailedToLoad { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnFullScreenAdLoaded { get; } = new();

    public AdEvent<object?, DAPEventArgs> OnFullScreenAdDismissed { get; } = new();

    private static Dictionary<(string Slot, string Surface), DynamicAdPlacement> DAPs { get; } = [];

    public bool IsDAPExists([NotNullWhen(true)] string? adSlot, [NotNullWhen(true)] string? surfaceName) =>
        !IsNullOrEmptyAdSlot(adSlot, $"{DAP_LOG_TAG} IsDAPExists: null or empty Ad Slot.")
        && !IsNullOrEmptyAdSlot(surfaceName, $"{DAP_LOG_TAG} IsDAPExists: null or empty surface name.")
        && DAPs.ContainsKey((adSlot, surfaceName));

    public DynamicAdPlacement? GetDAP(string? adSlot, string? surfaceName) =>
        IsDAPExists(adSlot, surfaceName) ? DAPs[(adSlot, surfaceName)] : null;

    /// <param name="maxAdWidth">The maximum width of the icon, or -1 for no limit. The same applies to the height.</param>
    public void CreateDAPIcon(string? adSlot, string? surfaceName, int maxAdWidth, int maxAdHeight)
    {
        if (string.IsNullOrEmpty(adSlot) || string.IsNullOrEmpty(surfaceName))
        {
            AdLogger.Error("Cannot create DAP icon because ad slot name or surface name is null or empty");
        }
        else if (IsDAPExists(adSlot, surfaceName))
        {
            AdLogger.Error($"DAP for {adSlot} with surface name {surfaceName} already available");
        }
        else if (CheckSessionStarted())
        {
            var placement = new NativeDynamicAdPlacement(adSlot, surfaceName, maxAdWidth, maxAdHeight);
            DAPs.Add((adSlot, surfaceName), placement);
            ForwardEvents(placement);
            AdLogger.Info($"DAP for {adSlot} with surface name {surfaceName} created");
        }
    }

    public DynamicAdPlacement? CreateDAPIfNotExists(string? adSlot, string? surfaceName)
    {
        if (!IsDAPExists(adSlot, surfaceName))
        {
            CreateDAPIcon(adSlot, surfaceName, DynamicAdPlacement.DefaultMaxAdWidth, DynamicAdPlacement.DefaultMaxAdHeight);
        }

        return GetDAP(adSlot, surfaceName);
    }

    public void PrecacheDAP(string? adSlot, string? surfaceName)
    {
        var placement = CreateDAPIfNotExists(adSlot, surfaceName);
        if (placement != null)
        {
            placement.Precache();
            AdLogger.Info($"DAP for {adSlot} with surface name {surfaceName} precached");
        }
    }

    public void ShowDAPIcon(string? adSlot, string? surfaceName)
    {
        var placement = CreateDAPIfNotExists(adSlot, surfaceName);
        if (placement != null)
        {
            placement.Show();
            AdLogger.Info($"DAP for {adSlot} show called with surface name: {surfaceName}");
        }
    }

    public void HideDAPIcon(string? adSlot, string? surfaceName) => GetDAP(adSlot, surfaceName)?.Hide();

    public void HideDAPsForAdSlot(string? adSlot)
    {
        foreach (var surface in GetSurfaces(adSlot))
        {
            HideDAPIcon(adSlot, surface);
        }
    }

    public void DestroyDAP(string? adSlot, string? surfaceName)
    {
        if (IsDAPExists(adSlot, surfaceName) && DAPs.Remove((adSlot, surfaceName), out var placement))
        {
            placement.Dispose();
        }
    }

    public void DestroyDAPsForAdSlot(string? adSlot)
    {
        foreach (var surface in GetSurfaces(adSlot))
        {
            DestroyDAP(adSlot, surface);
        }
    }

    /// <summary>Sets the area of the ad placement's icon. Takes effect the next time the icon is shown.</summary>
    public void SetDAPIconPosition(string? adSlot, string? surfaceName, int x, int y, int width, int height) =>
        GetDAPOrLogError(adSlot, surfaceName)?.SetPosition(x, y, width, height);

    /// <summary>Places an ad placement's icon over a UI element. Assumes that the game has the same resolution as the device.</summary>
    /// <remarks>If the resolutions can differ, use <see cref="SetDAPIconPositionAndScale"/> instead.</remarks>
    public void SetDAPIconPosition(string? adSlot, string? surfaceName, UiTransform? element) =>
        SetDAPIconPosition(adSlot, surfaceName, element, BannerUtils.ScaleFactor(), BannerUtils.ScaleFactor());

    /// <summary>
    /// Places an ad placement's icon over a UI element. Scales the coordinates to device pixels, because the device can have a higher
    /// resolution than the game.
    /// </summary>
    public void SetDAPIconPositionAndScale(string? adSlot, string? surfaceName, UiTransform? element)
    {
        var deviceWidth = GetNativeScreenWidth() ?? Screen.Width;
        var deviceHeight = GetNativeScreenHeight() ?? Screen.Height;
        var scaleX = (float)Screen.Width / deviceWidth;
        var scaleY = (float)Screen.Height / deviceHeight;
        SetDAPIconPosition(adSlot, surfaceName, element, scaleX, scaleY);
    }

    /// <param name="scaleX">The width of the game's screen divided by the width of the device's screen.</param>
    /// <param name="scaleY">The height of the game's screen divided by the height of the device's screen.</param>
    private static void SetDAPIconPosition(string? adSlot, string? surfaceName, UiTransform? element, float scaleX, float scaleY)
    {
        var placement = GetDAPOrLogError(adSlot, surfaceName);
        if (placement == null)
        {
            return;
        }

        if (!element.Exists())
        {
            AdLogger.Error($"rectFrame cannot be null for ad slot {adSlot} with surface name {surfaceName}");
            return;
        }

        var area = ElementBounds.GetScreenArea(element);
        var distanceFromTop = Screen.Height - area.Top;
        placement.SetPosition(
            ToWholePixels(area.X / scaleX),
            ToWholePixels(distanceFromTop / scaleY),
            ToWholePixels(area.Width / scaleX),
            ToWholePixels(area.Height / scaleY));
    }

    /// <summary>Rounds down to whole pixels, with a tolerance for inaccurate element coordinates.</summary>
    private static int ToWholePixels(float length) => (int)(length + 0.01f);

    private static DynamicAdPlacement? GetDAPOrLogError(string? adSlot, string? surfaceName)
    {
        if (DAPs.TryGetValue((adSlot ?? "", surfaceName ?? ""), out var placement))
        {
            return placement;
        }

        AdLogger.Error($"DAP for {adSlot} with surface name {surfaceName} not available");
        return null;
    }

    private static string[] GetSurfaces(string? adSlot) =>
        [.. DAPs.Keys.Where(key => key.Slot == adSlot).Select(static key => key.Surface)];

    private void ForwardEvents(DynamicAdPlacement placement)
    {
        // The events on the right are AdEvent objects, which exist even without subscribers.
        placement.DAPIconLoaded += OnDAPIconLoaded.Invoke;
        placement.DAPIconDisplayed += OnDAPIconDisplayed.Invoke;
        placement.DAPIconClicked += OnDAPIconClicked.Invoke;
        placement.DAPIconFailedToDisplay += OnDAPIconFailedToDisplay.Invoke;
        placement.DAPFailedMemoryThreshold += OnDAPFailedMemoryThreshold.Invoke;
        placement.FullScreenAdDisplayed += OnFullScreenAdDisplayed.Invoke;
        placement.FullScreenAdClicked += OnFullScreenAdClicked.Invoke;
        placement.FullScreenAdFailedToDisplay += OnFullScreenAdFailedToDisplay.Invoke;
        placement.FullScreenAdFailedToLoad += OnFullScreenAdFailedToLoad.Invoke;
        placement.FullScreenAdLoaded += OnFullScreenAdLoaded.Invoke;
        placement.FullScreenAdDismissed += OnFullScreenAdDismissed.Invoke;
    }
}
