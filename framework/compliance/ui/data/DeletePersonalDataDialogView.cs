/*
 * Builds the windows for the three steps of deleting the player's data: the question, the
 * confirmation and the final notice. The views delete nothing; they turn clicks into events, which
 * DeletePersonalDataDialog translates into a success or a dismissal. DeletionView supplies the
 * dismissal event and the layout that both questions share.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// The view for one step of the dialog that deletes the player's data. Each view raises only the events of its own buttons.
/// </summary>
public interface IDeletePersonalDataDialogView : IDialogView
{
    /// <summary>
    /// The empty accessors let the dialog subscribe to the same three events on any of these views.
    /// If a view does not declare this event, the handler is dropped and never called.
    /// </summary>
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

/// <summary>
/// Its public OnDismissed fulfils the interface for the derived views, although this class does not
/// implement the interface itself. Derived classes cannot raise an inherited event directly, so
/// they go through RaiseDismissed.
/// </summary>
internal abstract class DeletionView : ViewAbstract
{
    public event EventHandler? OnDismissed;

    protected void RaiseDismissed() => OnDismissed?.Invoke(this, EventArgs.Empty);

    /// <summary>
    /// Takes localization keys, not finished texts. Cancelling and closing the window both raise
    /// OnDismissed, while accepting runs only onAccept.
    /// </summary>
    protected UiBuilder BuildQuestionWindow(
        string titleKey, string bodyKey, string questionKey, string acceptKey, string cancelKey, Action onAccept)
    {
        var acceptButton = Ui.Button(Text(acceptKey), Styles.Orange).OnClick(onAccept);
        var cancelButton = Ui.Button(Text(cancelKey), Styles.Green).OnClick(RaiseDismissed);
        return Window(
            Text(titleKey),
            onClose: RaiseDismissed,
            LongText(Text(bodyKey)),
            MainText(Text(questionKey)),
            Ui.DialogButtons(acceptButton, cancelButton));
    }
}

internal sealed class DeletePersonalDataDialogView : DeletionView, IDeletePersonalDataDialogView
{
    public event EventHandler? OnDeleteRequested;

    /// <summary>
    /// The lambda reads the event at the moment of the click, so handlers added after the window
    /// was built are still called.
    /// </summary>
    protected override UiBuilder Build() => BuildQuestionWindow(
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

    protected override UiBuilder Build() => BuildQuestionWindow(
        LocalizationKeys.DeletePersonalDataConfirmation_Title,
        LocalizationKeys.DeletePersonalDataConfirmation_Body,
        LocalizationKeys.DeletePersonalDataConfirmation_ConfirmationBody,
        LocalizationKeys.DeletePersonalDataConfirmation_Yes,
        LocalizationKeys.DeletePersonalDataConfirmation_Cancel,
        () => OnConfirmed?.Invoke(this, EventArgs.Empty));
}

internal sealed class DeletePersonalDataSuccessDialogView : DeletionView, IDeletePersonalDataDialogView
{
    /// <summary>
    /// There is nothing left to decide, so the button only raises OnDismissed, and the dialog
    /// reports no result.
    /// </summary>
    protected override UiBuilder Build() => MessageWindow(
        Text(LocalizationKeys.DeletePersonalDataSuccess_Title),
        Text(LocalizationKeys.DeletePersonalDataSuccess_Body),
        Text(LocalizationKeys.DeletePersonalDataSuccess_Ok),
        RaiseDismissed);
}
