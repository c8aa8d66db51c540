using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Creates the components of the compliance service.</summary>
public interface IComplianceFactoryProvider
{
    IAnalyticsBinding CreateAnalyticsBinding(IAnalyticsService service);

    IDialogManager CreateDialogManager(ILocalization localization, IPlatformLayer platformLayer, IAnalyticsBinding analyticsBinding);

    ILocalization CreateLocalization(ComplianceServiceInternalProvider serviceProvider, IPlatformLayer platformLayer);

    IPlatformLayer CreatePlatformLayer();

    IComplianceRestInternal CreateRestInternal(string sharedSecret, IPlatformLayer platformLayer);

    ITOSAdapter CreateTOSAdapter();

    IUKAADCAdapter CreateUKAADCAdapter(UKAADCGateParameters gateParameters);

    IUKAADCAdapterLegacy CreateUKAADCAdapterLegacy();

    IGDPRAdapter CreateGDPRAdapter();

    ICCPAAdapter CreateCCPAAdapter();

    IPreInitializationAdapter CreatePreInitializationAdapter();

    IPrivacySettingsAdapter CreatePrivacySettingsAdapter(ComplianceServiceConsts.DeleteDataFromDevice? deleteDataCallback);

    INoticeAdapter CreatePolicyChangeAdapter(ILocalization localization);

    IPallixAdapter CreatePallixAdapter();

    IVPPAAdapter CreateVPPAAdapter();
}
