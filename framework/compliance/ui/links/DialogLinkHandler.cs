using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A link in a dialog that the player has followed.</summary>
/// <param name="LinkId">As it stands in the text.</param>
public readonly record struct DialogLinkInfo(string LinkId, IDialogBase? Sender);

/// <summary>Brings links in the texts of dialogs to those who know where they lead.</summary>
public static class DialogLinkHandler
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(DialogLinkHandler));

    static DialogLinkHandler() => ProcessState.OnReset(static () =>
        OnTOSLinkRequested = OnPrivacyPolicyLinkRequested = OnLegalAdsLinkRequested =
            OnQuenzaCustomerSupportLinkRequested = OnAgeGateDeleteAccountRequested = null);

    public static event EventHandler<DialogLinkInfo>? OnTOSLinkRequested;

    public static event EventHandler<DialogLinkInfo>? OnPrivacyPolicyLinkRequested;

    public static event EventHandler<DialogLinkInfo>? OnLegalAdsLinkRequested;

    public static event EventHandler<DialogLinkInfo>? OnQuenzaCustomerSupportLinkRequested;

    /// <summary>Raised by a player whom the age gate holds and who wants his account deleted.</summary>
    public static event EventHandler<DialogLinkInfo>? OnAgeGateDeleteAccountRequested;

    public static void ProcessLinkId(string linkId, IDialogBase? sender)
    {
        var info = new DialogLinkInfo(linkId, sender);
        switch (linkId)
        {
            case "tosLink":
                OnTOSLinkRequested?.Invoke(sender, info);
                break;
            case "privacyPolicyLink":
                OnPrivacyPolicyLinkRequested?.Invoke(sender, info);
                break;
            case "legalAds":
                OnLegalAdsLinkRequested?.Invoke(sender, info);
                break;
            case "quenzaCustomerSupport":
                OnQuenzaCustomerSupportLinkRequested?.Invoke(sender, info);
                break;
            case "ageGateDeleteAccountLink":
                OnAgeGateDeleteAccountRequested?.Invoke(sender, info);
                break;
            default:
                Logger.Error("No Dialog Link config found for: " + linkId);
                break;
        }
    }
}
