using Nexo;
using Vrelworks.Framework.Logging;
using Urls = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Urls;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A link that the player has tapped in a dialog.</summary>
/// <param name="LinkId">The ID of the link in the text.</param>
/// <param name="Url">The page behind the link, or null if the link triggers another action.</param>
public readonly record struct DialogLinkInfo(string LinkId, string? Url, IDialogBase? Sender);

/// <summary>Raises the matching event when the player taps a link in a dialog.</summary>
public static class DialogLinkHandler
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(DialogLinkHandler));

    static DialogLinkHandler() => StaticState.OnReset(static () =>
    {
        OnTOSLinkRequested = null;
        OnPrivacyPolicyLinkRequested = null;
        OnLegalAdsLinkRequested = null;
        OnQuenzaCustomerSupportLinkRequested = null;
        OnAgeGateDeleteAccountRequested = null;
    });

    public static event EventHandler<DialogLinkInfo>? OnTOSLinkRequested;

    public static event EventHandler<DialogLinkInfo>? OnPrivacyPolicyLinkRequested;

    public static event EventHandler<DialogLinkInfo>? OnLegalAdsLinkRequested;

    public static event EventHandler<DialogLinkInfo>? OnQuenzaCustomerSupportLinkRequested;

    /// <summary>Raised when a player who is too young to play wants to delete their account.</summary>
    public static event EventHandler<DialogLinkInfo>? OnAgeGateDeleteAccountRequested;

    public static void ProcessLinkId(string linkId, IDialogBase? sender)
    {
        Logger.Debug("Processing Dialog Link: " + linkId + "...");
        switch (linkId)
        {
            case "tosLink":
                Raise(OnTOSLinkRequested, Urls.TermsOfService);
                break;
            case "privacyPolicyLink":
                Raise(OnPrivacyPolicyLinkRequested, Urls.PrivacyPolicy);
                break;
            case "legalAds":
                Raise(OnLegalAdsLinkRequested, Urls.LegalAds);
                break;
            case "quenzaCustomerSupport":
                Raise(OnQuenzaCustomerSupportLinkRequested, Urls.SupportUrl);
                break;
            case "ageGateDeleteAccountLink":
                Raise(OnAgeGateDeleteAccountRequested, url: null);
                break;
            default:
                Logger.Error("No Dialog Link config found for: " + linkId);
                break;
        }

        void Raise(EventHandler<DialogLinkInfo>? handler, string? url)
        {
            Logger.Debug("Dialog Link corresponding event has found.");
            handler?.Invoke(sender, new DialogLinkInfo(linkId, url, sender));
        }
    }
}
