using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Tells what happens with the videos that a player watches.</summary>
public sealed class VPPADialog : DialogAbstract<Result>
{
    public override string TrackEventName => "vppa_funnel";

    protected override UiPart Build() => Welcome(
        Text(LocalizationKeys.VPPA_Consent_Title),
        Reading(Text(LocalizationKeys.VPPA_Consent_Body)),
        Ui.Answers(Ui.Button(Text(LocalizationKeys.Notice_Accept), Looks.Green).OnClick(() => DispatchResult(Result.Success()))));
}
