/*
 * Supplies the default implementation of each component as a new object per call, so callers that
 * need a shared instance must keep it themselves. The methods are virtual: a game can derive from
 * this class, override the few it wants to change and assign the result to
 * ComplianceFactory.Provider. The arguments go to the constructors unchanged.
 */
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Creates the components of the compliance service that the game uses.</summary>
public class ComplianceFactoryProvider : IComplianceFactoryProvider
{
    public virtual IAnalyticsBinding CreateAnalyticsBinding(IAnalyticsService service) => new AnalyticsBinding(service);

    public virtual IDialogManager CreateDialogManager(
        ILocalization localization, IPlatformLayer platformLayer, IAnalyticsBinding analyticsBinding) =>
        new DialogManager(localization, platformLayer, analyticsBinding);

    /// <summary>
    /// The parameters dictate the order of creation: the platform layer comes first, then the
    /// localization, and the dialog manager last, since it needs both of them and the analytics
    /// binding.
    /// </summary>
    public virtual ILocalization CreateLocalization(ComplianceServiceInternalProvider serviceProvider, IPlatformLayer platformLayer) =>
        new Localization(serviceProvider, platformLayer);

    public virtual IPlatformLayer CreatePlatformLayer() => new NexoPlatformLayer();

    public virtual IComplianceRestInternal CreateRestInternal(string sharedSecret, IPlatformLayer platformLayer) =>
        new ComplianceRestInternal(sharedSecret, platformLayer);

    public virtual IPallixAdapter CreatePallixAdapter() => new PallixAdapter();

    public virtual ITOSAdapter CreateTOSAdapter() => new TOSAdapter();

    public virtual IVPPAAdapter CreateVPPAAdapter() => new VPPAAdapter();

    public virtual IUKAADCAdapter CreateUKAADCAdapter(UKAADCGateParameters gateParameters) => new UKAADCAdapter(gateParameters);

    public virtual IUKAADCAdapterLegacy CreateUKAADCAdapterLegacy() => new UKAADCAdapterLegacy();

    public virtual IGDPRAdapter CreateGDPRAdapter() => new GDPRAdapter();

    public virtual ICCPAAdapter CreateCCPAAdapter() => new CCPAAdapter();

    /// <summary>
    /// The callback may be null, and it is handed on as it is, so an override must accept null as
    /// well.
    /// </summary>
    public virtual IPrivacySettingsAdapter CreatePrivacySettingsAdapter(ComplianceServiceConsts.DeleteDataFromDevice? deleteDataCallback) =>
        new PrivacySettingsAdapter(deleteDataCallback);

    public virtual INoticeAdapter CreatePolicyChangeAdapter(ILocalization localization) => new NoticeAdapter(localization);

    /// <summary>Creates the adapter for the player's location. The game does not need this adapter at startup.</summary>
    public virtual IPreInitializationAdapter CreatePreInitializationAdapter() => new PreInitializationAdapter();
}
