/*
 * Passes each request for a component on to the current Provider, so that a single assignment
 * changes how the compliance service is built. Nothing is cached here: a call returns whatever the
 * provider hands back. Because the provider is read anew on each call, a replacement affects only
 * components requested afterwards, while those already handed out stay in use.
 */
using Nexo;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Creates the components of the compliance service. Games can replace <see cref="Provider"/> before the service starts.</summary>
public static class ComplianceFactory
{
    /// <summary>
    /// The initializer of Provider runs before this constructor body, and both run before the first
    /// access to the class. The reset callback is therefore registered even if a game's first
    /// action is to assign its own provider. After a reset, that provider is gone and must be
    /// assigned again.
    /// </summary>
    static ComplianceFactory() => StaticState.OnReset(static () => Provider = new ComplianceFactoryProvider());

    /// <summary>
    /// Must not be set to null, because the methods below call it without a check.
    /// </summary>
    public static IComplianceFactoryProvider Provider { get; set; } = new ComplianceFactoryProvider();

    public static IAnalyticsBinding CreateAnalyticsBinding(IAnalyticsService service) => Provider.CreateAnalyticsBinding(service);

    public static IDialogManager CreateDialogManager(
        ILocalization localization, IPlatformLayer platformLayer, IAnalyticsBinding analyticsBinding) =>
        Provider.CreateDialogManager(localization, platformLayer, analyticsBinding);

    public static ILocalization CreateLocalization(ComplianceServiceInternalProvider serviceProvider, IPlatformLayer platformLayer) =>
        Provider.CreateLocalization(serviceProvider, platformLayer);

    public static IPlatformLayer CreatePlatformLayer() => Provider.CreatePlatformLayer();

    public static IComplianceRestInternal CreateRestInternal(string sharedSecret, IPlatformLayer platformLayer) =>
        Provider.CreateRestInternal(sharedSecret, platformLayer);

    public static ITOSAdapter CreateTOSAdapter() => Provider.CreateTOSAdapter();

    public static IUKAADCAdapter CreateUKAADCAdapter(UKAADCGateParameters gateParameters) => Provider.CreateUKAADCAdapter(gateParameters);

    public static IUKAADCAdapterLegacy CreateUKAADCAdapterLegacy() => Provider.CreateUKAADCAdapterLegacy();

    public static IGDPRAdapter CreateGDPRAdapter() => Provider.CreateGDPRAdapter();

    public static ICCPAAdapter CreateCCPAAdapter() => Provider.CreateCCPAAdapter();

    public static IPreInitializationAdapter CreatePreInitializationAdapter() => Provider.CreatePreInitializationAdapter();

    public static IPrivacySettingsAdapter CreatePrivacySettingsAdapter(ComplianceServiceConsts.DeleteDataFromDevice? deleteDataCallback) =>
        Provider.CreatePrivacySettingsAdapter(deleteDataCallback);

    public static INoticeAdapter CreatePolicyChangeAdapter(ILocalization localization) => Provider.CreatePolicyChangeAdapter(localization);

    public static IPallixAdapter CreatePallixAdapter() => Provider.CreatePallixAdapter();

    public static IVPPAAdapter CreateVPPAAdapter() => Provider.CreateVPPAAdapter();
}
