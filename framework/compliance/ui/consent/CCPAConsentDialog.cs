using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="ResultType">A success when the player's data may be sold or shared, <see cref="ResultType.Dismissed"/> when not.</param>
public readonly record struct CCPAConsentDialogResult(ResultType ResultType) : IDialogResult<CCPAConsentDialogResult>
{
    public static CCPAConsentDialogResult Error() => new(ResultType.Error);
}

/// <summary>Lets the player forbid that his data are sold or shared. The switch counts when he closes the dialog.</summary>
public sealed class CCPAConsentDialog(ConsentStatus consent) : DialogDismissibleAbstract<CCPAConsentDialogResult>
{
    private bool _isForbidden = consent == ConsentStatus.Deny;

    public override string TrackEventName => "ccpa_consent_notice";

    protected override UiPart Build()
    {
        var option = Ui.Switch(Markup.ForPaper(Text(LocalizationKeys.CCPA_Data_Toggle_Text)), out var toggle);
        toggle.IsOn = _isForbidden;
        toggle.Changed += isOn => _isForbidden = isOn;
        return Window(
            () => DispatchResult(new CCPAConsentDialogResult(_isForbidden ? ResultType.Dismissed : ResultType.Success)),
            Reading($"{Text(LocalizationKeys.CCPA_DataRequest_Upper_Body)}\n\n{Text(LocalizationKeys.CCPA_DataRequest_Lower_Body)}"),
            option);
    }
}
