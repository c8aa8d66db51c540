using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Asks the player to accept the terms of service. There is no other way out.</summary>
public sealed class TOSDialog(bool isLegalAmendedSinceClientAccepts) : DialogAbstract<Result>
{
    public override string TrackEventName => "tos_notice";

    protected override UiPart Build()
    {
        var body = Text(LocalizationKeys.Notice_BodyForNewPlayers);
        return Welcome(
            Text(LocalizationKeys.Notice_Title),
            Reading(isLegalAmendedSinceClientAccepts ? $"{Text(LocalizationKeys.Notice_BodyForLegalUpdate)} {body}" : body),
            Ui.Answers(Ui.Button(Text(LocalizationKeys.Notice_Accept), Looks.Green).OnClick(() => DispatchResult(Result.Success()))));
    }
}
