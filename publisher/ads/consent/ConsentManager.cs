using Nexo;
using Outside;
using Outside.Consent;

namespace Quenza.Ads;

/// <summary>Transfers the player's decisions from the consent platform to the ad networks.</summary>
/// <remarks>
/// In passive mode, another part of the program owns the consent platform. It must call <see cref="ReadyToApplyConsent"/> or
/// <see cref="SignalNotSubjectToGdpr"/> when the player's consent is known.
/// </remarks>
public sealed partial class ConsentManager
{
    internal const string CMP_STRING = "cmp";

    private const string Tag = "ConsentManager";
    private const string TAPJOY_DPS = "tapjoy";
    private const string BuiltInSettingsId = "tk4Hc9WmZ2xQ7b";

    private string? _defaultSettingsId;

    /// <summary>
    /// Increases with each consent decision and each reset. If the value has changed since a request was sent, the response is not applied.
    /// </summary>
    private int _consentVersion;

    static ConsentManager() => StaticState.OnReset(static () => Instance = new ConsentManager());

    private ConsentManager()
    {
    }

    public static ConsentManager Instance { get; private set; } = new();

    public ConsentManagementStorage Storage { get; } = new();

    public ConsentManagementReporter Reporter { get; } = new();

    public ConsentManagementApplier Applier { get; } = new();

    /// <summary>The active configuration, or null if none has been received yet.</summary>
    public ConsentManagementConfiguration? ConsentManagementConfiguration { get; set; }

    public string DefaultSettingsId
    {
        get => _defaultSettingsId ?? BuiltInSettingsId;
        set
        {
            if (string.IsNullOrWhiteSpace(value))
            {
                AdLogger.Info($"{Tag}: The provided DefaultSettingsId is either null or whitespaces");
                return;
            }

            _defaultSettingsId = value;
        }
    }

    public bool UsingCmp => ConsentManagementConfiguration?.UsingCmp == true;

    /// <summary>Whether this manager has started the consent platform.</summary>
    public bool CmpEnabled { get; private set; }

    /// <summary>The player's consent for each ad network at the time when the consent platform became ready.</summary>
    public ConsentManagementStatus? ConsentStatusAtInitialization { get; private set; }

    public bool CmpTapjoyConsent { get; private set; }

    public bool EnablePassiveMode { get; set; }

    /// <summary>Whether the consent platform requires the player to be asked for consent.</summary>
    internal bool ShouldCollectConsent { get; private set; }

    private static IConsentPlatform Platform => PlatformServices.ConsentPlatform;

    private bool IsReady => CmpEnabled && Platform.IsInitialized;

    private Dictionary<string, string>? NetworkMappings => ConsentManagementConfiguration?.DpsMappings;

    /// <summary>Applies the same consent decision to all ad networks, or an empty list of decisions if the GDPR does not apply.</summary>
    public static void ApplyAllConsent(Dictionary<string, string>? dpsMappings, bool isOptedIn, bool isSubjectToGdpr)
    {
        if (dpsMappings == null)
        {
            AdLogger.Warning("The provided dpsMappings is null");
        }

        Instance._consentVersion++;
        var consents = isSubjectToGdpr ? ConsentManagementStatus.CreateForAllNetworks(dpsMappings, isOptedIn).Consents : [];
        Instance.Applier.ApplyConsent(consents, isSubjectToGdpr);
    }

    public static void SetAdEngineConsentManagementAttributes(
        bool cmpShouldCollectConsent, Implementation cmpVendor, bool cmpEnabled, bool cmpShouldReprompt)
    {
        Instance.Applier.SetShouldCollectConsent(cmpShouldCollectConsent);
        Instance.Applier.SetConsentManagementConfigAttributes(cmpVendor, cmpEnabled, cmpShouldReprompt);
    }

    public void ApplyAllConsent(bool isOptedIn, bool isSubjectToGdpr)
    {
        var configuration = ConsentManagementConfiguration;
        if (configuration != null)
        {
            ApplyAllConsent(configuration.DpsMappings, isOptedIn, isSubjectToGdpr);
        }
    }

    /// <summary>Asks the player for consent if the consent platform requires it.</summary>
    public void ReadyToCollectConsent()
    {
        if (EnablePassiveMode)
        {
            AdLogger.Warning($"{Tag}: ReadyToCollectConsent cannot be invoked when Passive Mode is enabled");
        }
        else if (CmpEnabled && ShouldCollectConsent)
        {
            ShowFirstLayer(static refusalReason =>
            {
                if (refusalReason != null)
                {
                    AdLogger.Info($"{Tag}: {refusalReason}");
                }
            });
        }
    }

    /// <summary>Applies the player's current decisions to the ad networks. Does nothing unless passive mode is enabled.</summary>
    /// <remarks>In passive mode, another part of the program owns the consent platform, and must call this method.</remarks>
    public void ReadyToApplyConsent()
    {
        if (!EnablePassiveMode)
        {
            AdLogger.Info("CMP is not in passive mode. ReadyToApplyConsent is a no-op.");
        }
        else if (Platform.IsInitialized)
        {
            FetchDataAndApplyDecisions(Platform.GetConsents());
        }
        else
        {
            AdLogger.Warning("CMP (Passive Mode) cannot apply consent as Usercentrics is not initialized.");
        }
    }

    /// <summary>
    /// Notifies the ad networks that the GDPR does not apply to the player. Does nothing unless passive mode is enabled.
    /// </summary>
    /// <remarks>
    /// In passive mode, another part of the program owns the consent platform, and must call this method if the GDPR does not apply.
    /// </remarks>
    public void SignalNotSubjectToGdpr()
    {
        if (EnablePassiveMode)
        {
            ApplyAllConsent(isOptedIn: true, isSubjectToGdpr: false);
        }
        else
        {
            AdLogger.Info("CMP is not in passive mode. SignalNotSubjectToGdpr is a no-op.");
        }
    }

    /// <summary>Shows the dialog that asks the player for consent.</summary>
    /// <param name="onDismissed">Receives null after the dialog has closed, or the reason why it could not be shown.</param>
    public void ShowFirstLayer(Action<string?> onDismissed)
    {
        var refusalReason = GetRefusalReason("ShowFirstLayer");
        if (refusalReason != null)
        {
            onDismissed(refusalReason);
            return;
        }

        Platform.ShowFirstLayer(response =>
        {
            ReportAndApply(response);
            ShouldCollectConsent = false;
            ConsentManagementConfiguration?.ShouldReprompt = false;
            SetAdEngineConsentManagementAttributes();
            RaiseConsentChanged(response);
            onDismissed(null);
        });
    }

    /// <inheritdoc cref="ShowFirstLayer"/>
    /// <summary>Shows the dialog in which the player can give or refuse consent for each company individually.</summary>
    public void ShowConsentSettingsDialog(bool showCloseButton, Action<string?> onDismissed)
    {
        AdLogger.Trace(Tag, "ShowConsentSettingsDialog", showCloseButton);
        var refusalReason = GetRefusalReason("ShowConsentSettingsDialog");
        if (refusalReason != null)
        {
            onDismissed(refusalReason);
            return;
        }

        Platform.ShowSecondLayer(showCloseButton, response =>
        {
            ReportAndApply(response);
            RaiseConsentChanged(response);
            onDismissed(null);
        });
    }

    /// <summary>Informs the ad plug-in which consent platform is used, and whether the player must still be asked for consent.</summary>
    public void SetAdEngineConsentManagementAttributes() => SetAdEngineConsentManagementAttributes(
        ShouldCollectConsent,
        ConsentManagementConfiguration?.Vendor ?? Implementation.Quenza,
        CmpEnabled,
        ConsentManagementConfiguration?.ShouldReprompt == true);

    /// <summary>Returns why a dialog of the consent platform cannot be shown, or null if it can be shown.</summary>
    private string? GetRefusalReason(string operation)
    {
        if (EnablePassiveMode)
        {
            return $"{operation} cannot be invoked when Passive Mode is enabled";
        }

        if (IsReady)
        {
            return null;
        }

        var reason = $"{operation} cannot be invoked if the Usercentrics SDK has not yet been initialized "
            + "or if vendor consent management is not used";
        AdLogger.Info($"{Tag}: {reason}");
        return reason;
    }

    private void RaiseConsentChanged(ConsentResponse response) =>
        AdsRunnerBase.RaiseConsentChanged(
            new ConsentManagementStatus(ConsentManagementStatus.MapConsentsToNetworks(response.Consents, NetworkMappings)));

    private void ReportAndApply(ConsentResponse response) =>
        FetchDataAndApplyDecisions(
            response.Consents, tcfData => Reporter.ReportConsentStatus(response.ControllerId, response.Interaction, tcfData));

    /// <summary>Fetches the consent data for advertisers (TCF), then applies the player's decisions to the ad networks.</summary>
    /// <param name="onDataReceived">
    /// Called with the consent data for advertisers, or null after a timeout, before the decisions are applied.
    /// </param>
    private void FetchDataAndApplyDecisions(IReadOnlyList<ServiceConsent>? consents, Action<TCFData?>? onDataReceived = null)
    {
        // An empty list contains nothing to apply, so an earlier decision whose data is still being fetched remains the latest one.
        if (consents is { Count: > 0 })
        {
            _consentVersion++;
        }

        var requestedVersion = _consentVersion;
        ConsentPlatformRequest.SendWithTimeout<TCFData>(Platform.GetTCFData, data =>
        {
            onDataReceived?.Invoke(data);
            var isUpToDate = requestedVersion == _consentVersion;
            if (isUpToDate)
            {
                ApplyDecisions(consents, data);
            }
        });
    }

    /// <param name="tcfData">The consent data for advertisers. If null, only <paramref name="consents"/> are applied.</param>
    private void ApplyDecisions(IReadOnlyList<ServiceConsent>? consents, TCFData? tcfData)
    {
        if (consents is not { Count: > 0 })
        {
            AdLogger.Warning("The provided consent status list is null or empty");
            return;
        }

        if (NetworkMappings == null)
        {
            AdLogger.Warning("Consent Management Configuration is null or DpsMappings is null");
        }

        var isAllowedByNetwork = ConsentManagementStatus.MapConsentsToNetworks(consents, NetworkMappings);
        if (isAllowedByNetwork.TryGetValue(TAPJOY_DPS, out var isTapjoyAllowed))
        {
            CmpTapjoyConsent = isTapjoyAllowed;
        }

        if (tcfData == null)
        {
            AdLogger.Info("The TCFData passed is null");
        }

        // If a network is mapped to both a service and an advertiser, the decision about the advertiser applies.
        foreach (var (vendor, isVendorAllowed) in tcfData?.VendorsByName ?? new Dictionary<string, bool>())
        {
            if (NetworkMappings?.TryGetValue(vendor, out var network) == true)
            {
                isAllowedByNetwork[network] = isVendorAllowed;
            }
        }

        Applier.ApplyConsent(isAllowedByNetwork, isSubjectToGdpr: true);
    }
}
