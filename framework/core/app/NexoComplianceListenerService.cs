/*
 * Matches the engine's analytics to the player's Apple tracking authorization.
 * DisableAutoInitialization turns off the automatic start, and EnableAnalytics later resumes it.
 * Awake subscribes to changes of the authorization, Start applies the status that already exists,
 * and Destroy ends the subscription. Both routes lead to SetComplianceStatus, which picks limited,
 * disabled or full analytics.
 */
using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Core.App.Dodarido.Dedididaza;

/// <summary>Enables or disables the engine's analytics according to the player's tracking authorization.</summary>
public class NexoComplianceListenerService : AbstractService, IService
{
    private static readonly Logger Logger = Logger.Factory.Create<NexoComplianceListenerService>();

    /// <summary>
    /// Must be set before Awake, which uses it without a null check.
    /// </summary>
    [ServiceDependency(typeof(IKRVNCoreComplianceService))]
    private readonly IKRVNCoreComplianceService? _coreComplianceService = null;

    /// <summary>
    /// Prevents the engine's analytics from starting automatically. Must be called before the first scene, so that nothing is collected
    /// before this service has checked the player's consent.
    /// </summary>
    public static void DisableAutoInitialization()
    {
        EngineConsole.Log("Disabling Nexo Analytics before Scene load.");
        EngineAnalytics.StartsAutomatically = false;
    }

    public void Awake() => _coreComplianceService!.OnAppleAppTrackingTransparencyConsentChanged += OnConsentChanged;

    public void Start() => SetComplianceStatus();

    public void Destroy() => _coreComplianceService!.OnAppleAppTrackingTransparencyConsentChanged -= OnConsentChanged;

    public void EnableAnalytics(bool limited)
    {
        // The limit is set before initialization resumes, so that it is already in force when the
        // analytics start.
        if (limited)
        {
            EngineAnalytics.IsTrackingLimited = true;
        }

        EngineAnalytics.ResumeInitialization();
    }

    public void DisableAnalytics()
    {
        EngineAnalytics.IsEnabled = false;
        EngineAnalytics.ReportsDevice = false;
        EngineAnalytics.ReportsPerformance = false;
    }

    private void OnConsentChanged(object? sender, AppTrackingAuthorizationStatus status) => SetComplianceStatus();

    /// <summary>
    /// Reads the status from the service instead of taking it from the event, so that the first
    /// check and later changes follow the same path. A status other than Restricted or Denied
    /// reaches the default case, which enables analytics without setting the limit.
    /// </summary>
    private void SetComplianceStatus()
    {
        switch (_coreComplianceService!.AppleAppTrackingTransparencyUserConsentStatus())
        {
            case AppTrackingAuthorizationStatus.Restricted:
                Logger.Debug("Apple Tracking is restricted. Enabling Limited Data mode Analytics status of Nexo");
                EnableAnalytics(limited: true);
                break;
            case AppTrackingAuthorizationStatus.Denied:
                Logger.Debug("Apple Tracking is denied. Disabling Analytics status of Nexo");
                DisableAnalytics();
                break;
            default:
                Logger.Debug("Apple Tracking is neither denied nor restricted. Enabling Analytics status of Nexo");
                EnableAnalytics(limited: false);
                break;
        }
    }
}
