using System.Collections;
using System.Numerics;
using Nexo;

namespace Quenza.Ads;

/// <summary>Shows the icon of a dynamic ad placement over a UI element while an ad is loaded and nothing covers the element.</summary>
public sealed class DAPRectFrame : Component
{
    /// <summary>Whether an ad is loaded. Shared by all placements, because each of them receives the events of all the others.</summary>
    private static bool isDAPLoaded;

    private readonly List<IDAPVisibilityCheck> visibilityChecks = [];
    private QADEManager? qadeManager;
    private Coroutine? precacheCoroutine;
    private int failedLoadCount;
    private bool isDAPVisible;

    static DAPRectFrame() => StaticState.OnReset(static () => isDAPLoaded = false);

    /// <summary>The UI element over which the ad placement's icon appears.</summary>
    public required UiTransform positionReference { get; set; }

    /// <summary>The UI element that must be visible. While other objects cover it, the ad placement's icon is hidden.</summary>
    public required UiTransform visibilityReference { get; init; }

    /// <summary>The element to resize to the safe area of the screen, or null if there is none.</summary>
    public UiTransform? safeArea { get; init; }

    public required DAPRaycaster DAPRaycaster { get; init; }

    public required string slotName { get; init; }

    public required string surfaceName { get; init; }

    /// <summary>
    /// Half the delay before an ad is requested again after the first failure, in seconds. The delay doubles with each consecutive failure.
    /// </summary>
    public float precacheDelay { get; set; } = 3;

    /// <summary>The maximum number of times that loading an ad is retried after consecutive failures.</summary>
    public int retryLoadLimit { get; set; } = 5;

    /// <summary>The object that covered <see cref="visibilityReference"/> at the last check, or null.</summary>
    public SceneObject? obstruction { get; private set; }

    /// <summary>Shows the icon of the ad placement over a UI element.</summary>
    public void Show(UiTransform element)
    {
        if (qadeManager is { IsInitialized: true } manager)
        {
            manager.CreateDAPIfNotExists(slotName, surfaceName);
            manager.SetDAPIconPositionAndScale(slotName, surfaceName, element);
            manager.ShowDAPIcon(slotName, surfaceName);
        }
    }

    /// <summary>Moves the icon to another UI element. The icon disappears immediately and reappears in the next frame.</summary>
    public void UpdateReferencePosition(UiTransform? newPositionReference)
    {
        if (newPositionReference.Exists())
        {
            Hide();
            positionReference = newPositionReference;
        }
    }

    protected override void OnStart() => StartCoroutine(StartWhenManagerExists());

    protected override void OnUpdate()
    {
        if (qadeManager is not { IsInitialized: true })
        {
            return;
        }

        var shouldBeVisible = ShouldBeVisible();
        if (shouldBeVisible == isDAPVisible)
        {
            return;
        }

        if (shouldBeVisible)
        {
            isDAPVisible = true;
            Show(positionReference);
        }
        else
        {
            // Also sets isDAPVisible to false.
            Hide();
        }
    }

    /// <summary>Requests an ad if none is loaded, because retries do not take place while the component is disabled.</summary>
    protected override void OnEnabled()
    {
        if (qadeManager is { IsInitialized: true } && !isDAPLoaded)
        {
            qadeManager.PrecacheDAP(slotName, surfaceName);
        }
    }

    protected override void OnDisabled() => Hide();

    protected override void OnDestroyed()
    {
        if (qadeManager != null)
        {
            qadeManager.OnSDKInitialized.RemoveListener(OnSDKInitialized);
            StopListening(qadeManager);
        }
    }

    private IEnumerator StartWhenManagerExists()
    {
        do
        {
            yield return null;
        }
        while (QADEManager.Instance == null);

        ApplySafeArea();
        visibilityChecks.AddRange(Object.Components.OfType<IDAPVisibilityCheck>());
        qadeManager = QADEManager.Instance;
        if (qadeManager.IsInitialized)
        {
            ListenAndPrecache(qadeManager);
        }
        else
        {
            qadeManager.OnSDKInitialized.AddListener(OnSDKInitialized);
        }
    }

    private void ApplySafeArea()
    {
        var area = Screen.SafeArea;
        var coversScreen = area.Width >= Screen.Width && area.Height >= Screen.Height;
        if (!safeArea.Exists() || coversScreen)
        {
            return;
        }

        var screenSize = new Vector2(Screen.Width, Screen.Height);
        safeArea.AnchorMin = new Vector2(area.X, area.Y) / screenSize;
        safeArea.AnchorMax = new Vector2(area.Right, area.Top) / screenSize;
        safeArea.AnchoredPosition = Vector2.Zero;
        safeArea.SizeDelta = Vector2.Zero;
    }

    private void OnSDKInitialized(SDK sdk, string? message)
    {
        if (qadeManager is { IsInitialized: true })
        {
            ListenAndPrecache(qadeManager);
        }
    }

    private void ListenAndPrecache(QADEManager manager)
    {
        // The SDK can be initialized more than once, but each event must have only one listener.
        StopListening(manager);
        manager.OnFullScreenAdLoaded.AddListener(OnAdLoaded);
        manager.OnFullScreenAdDismissed.AddListener(OnAdUsed);
        manager.OnFullScreenAdDisplayed.AddListener(OnAdUsed);
        manager.OnFullScreenAdFailedToLoad.AddListener(OnAdFailed);
        manager.OnDAPIconFailedToDisplay.AddListener(OnAdFailed);
        if (!isDAPLoaded)
        {
            manager.PrecacheDAP(slotName, surfaceName);
        }
    }

    private void StopListening(QADEManager manager)
    {
        manager.OnFullScreenAdLoaded.RemoveListener(OnAdLoaded);
        manager.OnFullScreenAdDismissed.RemoveListener(OnAdUsed);
        manager.OnFullScreenAdDisplayed.RemoveListener(OnAdUsed);
        manager.OnFullScreenAdFailedToLoad.RemoveListener(OnAdFailed);
        manager.OnDAPIconFailedToDisplay.RemoveListener(OnAdFailed);
    }

    private void OnAdLoaded(object? sender, DAPEventArgs args)
    {
        failedLoadCount = 0;
        isDAPLoaded = true;
    }

    private void OnAdUsed(object? sender, DAPEventArgs args) => isDAPLoaded = false;

    private void OnAdFailed(object? sender, DAPEventArgs args)
    {
        failedLoadCount++;
        AdLogger.Info($"DAP Icon failed to load, failed load count: {failedLoadCount}");
        if (failedLoadCount > retryLoadLimit)
        {
            AdLogger.Error($"{nameof(DAPRectFrame)} Reached retry load limit skipping DAP precache");
            return;
        }

        isDAPVisible = false;
        isDAPLoaded = false;
        qadeManager!.DestroyDAP(slotName, surfaceName);
        precacheCoroutine?.Stop();
        if (IsActive)
        {
            var delay = precacheDelay * MathF.Pow(2, failedLoadCount);
            precacheCoroutine = StartCoroutine(PrecacheAfterDelay(delay));
        }
    }

    private IEnumerator PrecacheAfterDelay(float seconds)
    {
        yield return Wait.Seconds(seconds);
        qadeManager!.PrecacheDAP(slotName, surfaceName);
    }

    private bool ShouldBeVisible()
    {
        if (!isDAPLoaded)
        {
            return false;
        }

        foreach (var check in visibilityChecks)
        {
            if (!check.ShouldBeVisible())
            {
                return false;
            }
        }

        return !IsObstructed();
    }

    /// <summary>
    /// Returns whether other objects cover the UI element. It also counts as covered if the raycast hits nothing, not even the element
    /// itself.
    /// </summary>
    private bool IsObstructed()
    {
        obstruction = null;
        var topmostObjects = DAPRaycaster.GetObstructionObjects();
        for (var i = 0; i < topmostObjects.Count; i++)
        {
            if (topmostObjects[i] != visibilityReference.Object)
            {
                obstruction = topmostObjects[i];
                return true;
            }
        }

        return topmostObjects.Count == 0;
    }

    private void Hide()
    {
        if (qadeManager is { IsInitialized: true } manager)
        {
            manager.HideDAPIcon(slotName, surfaceName);
            isDAPVisible = false;
        }
    }
}

/// <summary>Implemented by components that can hide the icon of the ad placement on the same scene object.</summary>
public interface IDAPVisibilityCheck
{
    bool ShouldBeVisible();
}
