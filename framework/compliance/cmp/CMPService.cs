/*
 * Offers the consent platform to the game as a framework service and leaves the work to a
 * CMPServiceInternal, which it creates in its constructor. Start passes on the settings and the
 * persistency service and then validates them. Members that read stored data need the persistency
 * service, so they can be used only after Start or after the constructor that accepts one. Events
 * are forwarded as well, so no handlers are kept here.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="ICMPBase"/>
public class CMPService : AbstractService, ICMPService
{
    /// <summary>
    /// Created in the constructor, not in Start, so that handlers can be added to the events before
    /// the service starts.
    /// </summary>
    private readonly CMPServiceInternal _internal;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistenceService = null;

    public CMPService() => _internal = new CMPServiceInternal();

    /// <summary>Creates a service that uses another consent platform, for tests.</summary>
    /// <param name="adapter">The consent platform.</param>
    /// <param name="persistencyService">
    /// Stores the consent data. Can be null if <see cref="Start"/> is called, which sets the persistency service as well.
    /// </param>
    public CMPService(ICMPAdapter adapter, IPersistencyService? persistencyService = null)
    {
        _internal = new CMPServiceInternal(adapter);
        // Lets a test use the stored data without calling Start. A later Start replaces this
        // service with the injected one.
        _internal.SetPersistencyService(persistencyService);
    }

    public event EventHandler<UpdateFeaturesEventArgs>? OnUpdateFeaturesAvailability
    {
        // The handler is passed down to the adapter, so this class does not raise the event or
        // choose its sender.
        add => _internal.OnUpdateFeaturesAvailability += value;
        remove => _internal.OnUpdateFeaturesAvailability -= value;
    }

    public event EventHandler<TCStringEventArgs>? OnTCString
    {
        add => _internal.OnTCString += value;
        remove => _internal.OnTCString -= value;
    }

    public event EventHandler<bool>? OnInitialized
    {
        add => _internal.OnInitialized += value;
        remove => _internal.OnInitialized -= value;
    }

    public bool Supports => _internal.Supports;

    public bool ShouldCollectConsent => _internal.ShouldCollectConsent;

    /// <summary>
    /// Read from storage, unlike the neighbouring properties, which ask the adapter.
    /// </summary>
    public bool IsConsentCollected => _internal.IsConsentCollected;

    public bool IsInitialized => _internal.IsInitialized;

    public void Awake()
    {
    }

    public void Start()
    {
        // The order matters: Validate uses both values set before it, and throws if the adapter
        // rejects the settings or the persistency service is null.
        _internal.SetContext(Settings.GetInstance());
        _internal.SetPersistencyService(_persistenceService);
        _internal.Validate();
    }

    public void Destroy()
    {
    }

    public void Initialize(Action<bool>? onComplete) => _internal.Initialize(onComplete);

    public void ShowConsentDialog(Action? onDismiss, Action? onFailToShow) => _internal.ShowConsentDialog(onDismiss, onFailToShow);

    public void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow) => _internal.ShowSettingsDialog(onDismiss, onFailToShow);

    public void GetTCFString(Action<string?> onReceived) => _internal.GetTCFString(onReceived);

    public string? GetTCFStringCache() => _internal.GetTCFStringCache();

    public void CheckTCFStringExists(Action<bool> onComplete, bool allowRetryOnce) =>
        _internal.CheckTCFStringExists(onComplete, allowRetryOnce);

    public void DeleteAll() => _internal.DeleteAll();

    public FeatureAvailabilityData? GetFeatureAvailabilityData() => _internal.GetFeatureAvailabilityData();

    /// <summary>
    /// Returns true if the callback has already run, or false if it waits for the next
    /// initialization result.
    /// </summary>
    public bool WhenInitialized(Action<bool> callback) => _internal.WhenInitialized(callback);
}
