using Nexo;
using Quenza.Ads;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>
/// Connects the studio's advertising service to the publisher's ad engine. Starts the engine, converts its events, and destroys finished
/// ads before notifying listeners.
/// </summary>
internal sealed partial class QADEInternal(AdvertisingService service) : IAdvertisingInternal
{
    private readonly Logger _logger = Logger.Factory.Create<QADEInternal>();
    private readonly AdsContext.Fetcher _adsContext = AdsContext.Fetcher.Create(Settings.GetInstance());
    private QADEManager? _adEngine;
    private AdUtility? _adUtility;
    private bool _disposed;

    public event EventHandler<SdkInitializedEventArgs>? OnSdkInitialized;

    public event EventHandler<TrackCallEventArgs>? OnTrackCall;

    public event EventHandler<TrackImpressionEventArgs>? OnTrackImpression;

    public bool IsInitialized => ActiveAdEngine.Exists() && ActiveAdEngine.IsInitialized;

    public bool HasReportedInitialization { get; private set; }

    public bool IsDisabled { get; private set; }

    /// <summary>The ad engine, or null in sunset phase 2, when the game no longer requests advertisements.</summary>
    private QADEManager? ActiveAdEngine => SunsetActivation.IsPhase2 ? null : _adEngine;

    public bool Validate()
    {
        var missingKeys = new List<string>();
        Require(AdsConsts.Context.KeyQADEAppId, _adsContext.GetQADEAppId());
        Require(AdsConsts.Context.KeyAdmobAppIdentifier, _adsContext.GetAdmobAppIdentifier());
        Require(AdsConsts.Context.KeyApplovinSdkKey, _adsContext.GetAppLovinSdkKey());
        if (missingKeys.Count == 0)
        {
            BreadcrumbRecorder.Log("Ads config validation success.");
            return true;
        }

        var keys = string.Join(", ", missingKeys);
        _logger.Error("Following fields are mandatory that should be provided via Context: {0}", keys);
        _logger.Error(AdsConsts.ErrorString.ContextValidationError);
        BreadcrumbRecorder.Log($"Ads config validation has failed: {keys}");
        return false;

        void Require(string key, string? value)
        {
            if (string.IsNullOrEmpty(value))
            {
                missingKeys.Add(key);
            }
        }
    }

    public void Disable()
    {
        if (IsDisabled)
        {
            return;
        }

        // Custom content stays available, because disabling ads does not affect it.
        foreach (var api in new IAdTypeApi?[] { service.BannerAd, service.InterstitialAd, service.PrestitialAd, service.RewardedAd })
        {
            if (api?.Exists() == true)
            {
                api.Destroy();
            }
        }

        IsDisabled = true;
        _logger.Debug("Ads are DISABLED. Cannot make API calls from now on.");
    }

    public void Enable()
    {
        if (IsDisabled)
        {
            IsDisabled = false;
            _logger.Debug("Ads are ENABLED. Can make API calls from now on.");
        }
    }

    public void Dispose()
    {
        // Has no effect if the targeting has already been stopped.
        StopFacebookTargeting();
        if (_disposed)
        {
            return;
        }

        _disposed = true;
        _qidService?.OnChanged -= HandlePlayerIdChanged;
        UnsubscribeFromConsentPlatform();

        // In sunset phase 2, when the game's online services are shut down, the ad engine was never created.
        if (SunsetActivation.IsPhase2)
        {
            return;
        }

        _logger.Debug("Disposing Internal object...");
        if (_adEngine.Exists())
        {
            RemoveAdEngineListeners(_adEngine);
            _adEngine.Dispose();
            _adEngine = null;
        }
    }

    /// <summary>
    /// Returns the ad engine. In sunset phase 2, when the game no longer requests advertisements, logs a message and returns null.
    /// </summary>
    /// <param name="sunsetMessage">The message to log in sunset phase 2.</param>
    private QADEManager? GetActiveAdEngineOrLog(string sunsetMessage)
    {
        if (SunsetActivation.IsPhase2)
        {
            _logger.Debug(sunsetMessage);
        }

        return ActiveAdEngine;
    }

    /// <summary>Returns the utility that sends analytics events about ads, or null if no analytics service is registered yet.</summary>
    private AdUtility? GetAdUtility()
    {
        if (_adUtility == null && ServiceLocator.Instance.HasService<IAnalyticsService>())
        {
            _adUtility = new AdUtility(ServiceLocator.Instance.GetService<IAnalyticsService>());
        }

        if (_adUtility == null)
        {
            _logger.Error("Analytics Service is not READY when Ads Framework needed it. Please contact with Infra Team.");
        }

        return _adUtility;
    }

    /// <summary>Logs a message, and records a breadcrumb for crash reports.</summary>
    /// <param name="breadcrumb">The text of the breadcrumb, or null to use the message.</param>
    private void LogWithBreadcrumb(string message, string? breadcrumb = null)
    {
        _logger.Debug(message);
        BreadcrumbRecorder.Log(breadcrumb ?? message);
    }
}
