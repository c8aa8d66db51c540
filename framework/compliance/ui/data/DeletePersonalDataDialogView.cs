using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A screen on the way to the end of the player's data. Each raises only what its buttons are for.</summary>
public interface IDeletePersonalDataDialogView : IDialogView
{
    event EventHandler? OnConfirmed
    {
        add { }
        remove { }
    }

    event EventHandler? OnDeleteRequested
    {
        add { }
        remove { }
    }

    event EventHandler? OnDismissed;
}

internal abstract class DeletionView : ViewAbstract
{
    public event EventHandler? OnDismissed;

    protected void Leave() => OnDismissed?.Invoke(this, EventArgs.Empty);

    protected UiBuilder Question(string title, string body, string question, string yes, string cancel, Action agree) => Window(
        Text(title),
        Leave,
        Reading(Text(body)),
        Headline(Text(question)),
        Ui.Answers(
            Ui.Button(Text(yes), Styles.Orange).OnClick(agree),
            Ui.Button(Text(cancel), Styles.Green).OnClick(Leave)));
}

internal sealed class DeletePersonalDataDialogView : DeletionView, IDeletePersonalDataDialogView
{
    public event EventHandler? OnDeleteRequested;

    protected override UiBuilder Build() => Question(
        LocalizationKeys.DeletePersonalData_Title,
        LocalizationKeys.DeletePersonalData_Body,
        LocalizationKeys.DeletePersonalData_ConfirmationBody,
        LocalizationKeys.DeletePersonalData_Yes,
        LocalizationKeys.DeletePersonalData_Cancel,
        () => OnDeleteRequested?.Invoke(this, EventArgs.Empty));
}

internal sealed class DeletePersonalDataConfirmationDialogView : DeletionView, IDeletePersonalDataDialogView
{
    public event EventHandler? OnConfirmed;

    protected override UiBuilder Build() => Question(
        LocalizationKeys.DeletePersonalDataConfirmation_Title,
        LocalizationKeys.DeletePersonalDataConfirmation_Body,
        LocalizationKeys.DeletePersonalDataConfirmation_ConfirmationBody,
        LocalizationKeys.DeletePersonalDataConfirmation_Yes,
        LocalizationKeys.DeletePersonalDataConfirmation_Cancel,
        () => OnConfirmed?.Invoke(this, EventArgs.Empty));
}

internal sealed class DeletePersonalDataSuccessDialogView : DeletionView, IDeletePersonalDataDialogView
{
    protected override UiBuilder Build() => Message(
        Text(LocalizationKeys.DeletePersonalDataSuccess_Title),
        Text(LocalizationKeys.DeletePersonalDataSuccess_Body),
        Text(LocalizationKeys.DeletePersonalDataSuccess_Ok),
        Leave);
}
