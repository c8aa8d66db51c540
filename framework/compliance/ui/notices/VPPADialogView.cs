using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IVPPADialogView : IDialogView
{
    /// <summary>Raised when the player accepts.</summary>
    event EventHandler? OnDismiss;
}

internal sealed class VPPADialogView : ViewAbstract, IVPPADialogView
{
    public event EventHandler? OnDismiss;

    protected override UiBuilder Build() => Welcome(
        Text(LocalizationKeys.VPPA_Consent_Title),
        Reading(Text(LocalizationKeys.VPPA_Consent_Body)),
        Ui.Answers(Ui.Button(Text(LocalizationKeys.Notice_Accept), Styles.Green).OnClick(() => OnDismiss?.Invoke(this, EventArgs.Empty))));
}
