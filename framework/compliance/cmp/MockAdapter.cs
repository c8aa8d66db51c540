/*
 * Stands in for a consent platform in tests, where the test decides when and how each request
 * ends. The options drive the boolean answers and the result of Initialize, and both options and
 * consents can be swapped later. The Show methods and GetTCFString store their callbacks, and
 * nothing happens until the test calls the matching Did method.
 */
using Vrelworks.Framework.Services.Persistence;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

[Flags]
public enum MockOptions
{
    None = 0,
    Supports = 1,
    ShouldCollectConsent = 2,
    ShouldInitialize = 4,
}

/// <summary>A consent platform for tests, controlled by its options. Without options, it behaves as if there were no platform.</summary>
public sealed class MockAdapter(MockOptions options = MockOptions.None, FeatureAvailabilityData? data = null) : ICMPAdapter
{
    private MockOptions _options = options;
    private FeatureAvailabilityData? _data = data;
    private DialogCallback? _showConsentDialogCallback;
    private DialogCallback? _showSettingsDialogCallback;
    private Action<string?>? _tcfStringCallback;

    /// <summary>
    /// The empty accessors discard subscribers, because the mock does not raise this event; a test
    /// that needs consents reads them with TryGetConsent.
    /// </summary>
    public event EventHandler<UpdateFeaturesEventArgs>? OnUpdateFeaturesAvailability
    {
        add { }
        remove { }
    }

    public event EventHandler<TCStringEventArgs>? OnTCString
    {
        add { }
        remove { }
    }

    public event EventHandler<bool>? OnInitialized;

    public bool Supports => _options.HasFlag(MockOptions.Supports);

    public bool ShouldCollectConsent => _options.HasFlag(MockOptions.ShouldCollectConsent);

    public bool IsInitialized { get; private set; }

    public void SetOptions(MockOptions options) => _options = options;

    public void SetFeatureAvailabilityData(FeatureAvailabilityData? data) => _data = data;

    public void SetPersistencyService(IPersistencyService? persistencyService)
    {
    }

    public bool TrySetOptions(Settings context, out string? errorMessage)
    {
        errorMessage = null;
        return true;
    }

    public bool TryGetConsent(out FeatureAvailabilityData data)
    {
        // Without data the caller gets false and a default struct, whose Value array is null.
        data = _data.GetValueOrDefault();
        return _data != null;
    }

    public void Initialize(Action<bool>? onComplete)
    {
        // The OR makes success stick: after one run with ShouldInitialize, a later run without
        // that option still reports true. The property is set before the callback and the event,
        // so both see the new state.
        IsInitialized |= _options.HasFlag(MockOptions.ShouldInitialize);
        onComplete?.Invoke(IsInitialized);
        OnInitialized?.Invoke(this, IsInitialized);
    }

    /// <summary>
    /// Holds one pending request; another call before the test answers replaces it.
    /// </summary>
    public void ShowConsentDialog(Action? onDismiss, Action? onFailToShow) =>
        _showConsentDialogCallback = new DialogCallback(onDismiss, onFailToShow);

    public void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow) =>
        _showSettingsDialogCallback = new DialogCallback(onDismiss, onFailToShow);

    public void GetTCFString(Action<string?> onReceived) => _tcfStringCallback = onReceived;

    public void DeleteAll()
    {
    }

    public void DidDismissConsentDialog() => TakeCallback(ref _showConsentDialogCallback)?.OnDismiss?.Invoke();

    public void DidFailedToShowConsentDialog() => TakeCallback(ref _showConsentDialogCallback)?.OnFailedToShow?.Invoke();

    public void DidDismissSettingsDialog() => TakeCallback(ref _showSettingsDialogCallback)?.OnDismiss?.Invoke();

    public void DidFailedToShowSettingsDialog() => TakeCallback(ref _showSettingsDialogCallback)?.OnFailedToShow?.Invoke();

    public void DidReceivedTCFString(string? tcfString) => TakeCallback(ref _tcfStringCallback)?.Invoke(tcfString);

    /// <summary>
    /// Empties the field before the caller invokes the callback. Each request is thus answered at
    /// most once, and a callback that opens the dialog again can store a new request without it
    /// being wiped.
    /// </summary>
    private static T? TakeCallback<T>(ref T? callback)
    {
        var takenCallback = callback;
        callback = default;
        return takenCallback;
    }

    private readonly record struct DialogCallback(Action? OnDismiss, Action? OnFailedToShow);
}
