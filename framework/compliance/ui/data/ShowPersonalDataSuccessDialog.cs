using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Says that the player's data are on their way to him.</summary>
public sealed class ShowPersonalDataSuccessDialog : DialogDismissibleAbstract<Result>
{
    public override string TrackEventName => "show_my_data";

    protected override UiPart Build() => Message(
        Text(LocalizationKeys.ShowPersonalDataSuccess_Title),
        Text(LocalizationKeys.ShowPersonalDataSuccess_Body),
        Text(LocalizationKeys.ShowPersonalDataSuccess_Ok),
        DispatchDismissed);
}
