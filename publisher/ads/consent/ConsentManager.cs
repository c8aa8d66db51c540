using Nexo;
using Outside;
using Outside.Consent;

namespace Quenza.Ads;

/// <summary>
/// Brings the player's decisions on the consent platform to the ad networks. In passive mode another part of the program owns the platform
/// and says when there is something to bring.
/// </summary>
public sealed partial class ConsentManager
{
    internal const string CMP_STRING = "cmp";

    private const string Tag = "ConsentManager";
    private const string TAPJOY_DPS = "tapjoy";
    private const string BuiltInSettingsId = "tk4Hc9WmZ2xQ7b";

    private string? _defaultSettingsId;

    /// <summary>Counts what was decided: what comes late about one decision must not take the place of the next.</summary>
    private int _decisions;

    static ConsentManager() => ProcessState.OnReset(static () => Instance = new ConsentManager());

    private ConsentManager()
    {
    }

    public static ConsentManager Instance { get; private set; } = new();

    public ConsentManagementStorage Storage { get; } = new();

    public ConsentManagementReporter Reporter { get; } = new();

    public ConsentManagementApplier Applier { get; } = new();

    /// <summary>The configuration in force.</summary>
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

    /// <summary>Whether this manager has started the platform.</summary>
    public bool CmpEnabled { get; private set; }

    /// <summary>What held when the platform became ready.</summary>
    public ConsentManagementStatus? ConsentStatusAtInitialization { get; private set; }

    public bool CmpTapjoyConsent { get; private set; }

    public bool EnablePassiveMode { get; set; }

    /// <summary>Whether the platform wants the player asked.</summary>
    internal bool ShouldCollectConsent { get; private set; }

    private static IConsentPlatform Platform => PlatformServices.ConsentPlatform;

    private bool IsReady => CmpEnabled && Platform.IsInitialized;

    private Dictionary<string, string>? Mappings => ConsentManagementConfiguration?.DpsMappings;

    /// <summary>Tells the plug-in the same about all networks; nothing about any when the law does not ask.</summary>
    public static void ApplyAllConsent(Dictionary<string, string>? dpsMappings, bool isOptedIn, bool isSubjectToGdpr)
    {
        if (dpsMappings == null)
        {
            AdLogger.Warning("The provided dpsMappings is null");
        }

        Instance._decisions++;
        Instance.Applier.ApplyConsent(isSubjectToGdpr ? ConsentManagementStatus.Everywhere(dpsMappings, isOptedIn).Consents : [], isSubjectToGdpr);
    }

    public static void SetAdEngineConsentManagementAttributes(bool cmpShouldCollectConsent, Implementation cmpVendor, bool cmpEnabled, bool cmpShouldReprompt)
    {
        Instance.Applier.SetShouldCollectConsent(cmpShouldCollectConsent);
        Instance.Applier.SetConsentManagementConfigAttributes(cmpVendor, cmpEnabled, cmpShouldReprompt);
    }

    public void ApplyAllConsent(bool isOptedIn, bool isSubjectToGdpr)
    {
        if (ConsentManagementConfiguration is { } configuration)
        {
            ApplyAllConsent(configuration.DpsMappings, isOptedIn, isSubjectToGdpr);
        }
    }

    /// <summary>Asks the player if the platform wants that.</summary>
    public void ReadyToCollectConsent()
    {
        if (EnablePassiveMode)
        {
            AdLogger.Warning($"{Tag}: ReadyToCollectConsent cannot be invoked when Passive Mode is enabled");
        }
        else if (CmpEnabled && ShouldCollectConsent)
        {
            ShowFirstLayer(static error =>
            {
                if (error != null)
                {
                    AdLogger.Info($"{Tag}: {error}");
                }
            });
        }
    }

    /// <summary>The owner of the platform says that its decisions can be taken over.</summary>
    public void ReadyToApplyConsent()
    {
        if (!EnablePassiveMode)
        {
            AdLogger.Info("CMP is not in passive mode. ReadyToApplyConsent is a no-op.");
        }
        else if (Platform.IsInitialized)
        {
            Apply(Platform.GetConsents());
        }
        else
        {
            AdLogger.Warning("CMP (Passive Mode) cannot apply consent as Usercentrics is not initialized.");
        }
    }

    /// <summary>The owner of the platform says that the law does not ask for the player's consent.</summary>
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

    /// <param name="onDismissed">Told why the player could not be asked, or nothing once he has answered.</param>
    public void ShowFirstLayer(Action<string?> onDismissed)
    {
        if (WhyNot("ShowFirstLayer") is { } refusal)
        {
            onDismissed(refusal);
            return;
        }

        Platform.ShowFirstLayer(response =>
        {
            ReportAndApply(response);
            ShouldCollectConsent = false;
            ConsentManagementConfiguration?.ShouldReprompt = false;
            SetAdEngineConsentManagementAttributes();
            RaiseChanged(response);
            onDismissed(null);
        });
    }

    /// <inheritdoc cref="ShowFirstLayer"/>
    /// <summary>Lets the player decide about each company.</summary>
    public void ShowConsentSettingsDialog(bool showCloseButton, Action<string?> onDismissed)
    {
        AdLogger.Trace(Tag, "ShowConsentSettingsDialog", showCloseButton);
        if (WhyNot("ShowConsentSettingsDialog") is { } refusal)
        {
            onDismissed(refusal);
            return;
        }

        Platform.ShowSecondLayer(showCloseButton, response =>
        {
            ReportAndApply(response);
            RaiseChanged(response);
            onDismissed(null);
        });
    }

    /// <summary>Tells the plug-in how things stand.</summary>
    public void SetAdEngineConsentManagementAttributes() => SetAdEngineConsentManagementAttributes(
        ShouldCollectConsent,
        ConsentManagementConfiguration?.Vendor ?? Implementation.Quenza,
        CmpEnabled,
        ConsentManagementConfiguration?.ShouldReprompt == true);

    private string? WhyNot(string operation)
    {
        if (EnablePassiveMode)
        {
            return $"{operation} cannot be invoked when Passive Mode is enabled";
        }

        if (IsReady)
        {
            return null;
        }

        var reason = $"{operation} cannot be invoked if the Usercentrics SDK has not yet been initialized or if vendor consent management is not used";
        AdLogger.Info($"{Tag}: {reason}");
        return reason;
    }

    private void RaiseChanged(ConsentResponse response) =>
        AdsRunnerBase.RaiseConsentChanged(new ConsentManagementStatus(ConsentManagementStatus.Read(response.Consents, Mappings)));

    private void ReportAndApply(ConsentResponse response) =>
        Apply(response.Consents, data => Reporter.ReportConsentStatus(response.ControllerId, response.Interaction, data));

    private void Apply(IReadOnlyList<ServiceConsent>? consents, Action<TCFData?>? report = null)
    {
        _decisions += consents is { Count: > 0 } ? 1 : 0;
        var decision = _decisions;
        PlatformCall.Within<TCFData>(Platform.GetTCFData, data =>
        {
            report?.Invoke(data);
            if (decision == _decisions)
            {
                Apply(consents, data);
            }
        });
    }

    /// <param name="data">What advertisers are told. Without it the decisions about the companies themselves count alone.</param>
    private void Apply(IReadOnlyList<ServiceConsent>? consents, TCFData? data)
    {
        if (consents is not { Count: > 0 })
        {
            AdLogger.Warning("The provided consent status list is null or empty");
            return;
        }

        if (Mappings == null)
        {
            AdLogger.Warning("Consent Management Configuration is null or DpsMappings is null");
        }

        var networks = ConsentManagementStatus.Read(consents, Mappings);
        if (networks.TryGetValue(TAPJOY_DPS, out var isAllowed))
        {
            CmpTapjoyConsent = isAllowed;
        }

        if (data == null)
        {
            AdLogger.Info("The TCFData passed is null");
        }

        foreach (var (vendor, isVendorAllowed) in data?.Names ?? new Dictionary<string, bool>())
        {
            if (Mappings?.TryGetValue(vendor, out var network) == true)
            {
                networks[network] = isVendorAllowed;
            }
        }

        Applier.ApplyConsent(networks, isSubjectToGdpr: true);
    }
}
