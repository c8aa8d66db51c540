namespace Vrelworks.Framework.Services.Compliance.UI;

public enum DeletePersonalDataDialogType
{
    /// <summary>The dialog that asks the player whether to delete their data.</summary>
    Default = 0,

    /// <summary>The dialog that asks for confirmation, because the deletion cannot be undone.</summary>
    Confirmation = 1,

    /// <summary>The dialog that tells the player that their data has been deleted.</summary>
    Success = 2,
}

public readonly record struct DeletePersonalDataDialogOptions(DeletePersonalDataDialogType Type) : IDialogOptions
{
    public static DeletePersonalDataDialogOptions Default() => new(DeletePersonalDataDialogType.Default);

    public static DeletePersonalDataDialogOptions Confirmation() => new(DeletePersonalDataDialogType.Confirmation);

    public static DeletePersonalDataDialogOptions Success() => new(DeletePersonalDataDialogType.Success);
}

/// <summary>The dialog for one step of deleting the player's data.</summary>
public sealed class DeletePersonalDataDialog
    : DialogDismissibleAbstract<IDeletePersonalDataDialogView, DeletePersonalDataDialogOptions, Result>
{
    public override string TrackEventName => "delete_my_data";

    public override IDialogView InitializeView() => Options.Type switch
    {
        DeletePersonalDataDialogType.Default => RootViewController.GetDeletePersonalDataDialogView(),
        DeletePersonalDataDialogType.Confirmation => RootViewController.GetDeletePersonalDataConfirmationDialogView(),
        DeletePersonalDataDialogType.Success => RootViewController.GetDeletePersonalDataSuccessDialogView(),
        _ => throw new InvalidOperationException($"Cannot handle the Options.Type {Options.Type}"),
    };

    public override void PreOpen()
    {
        View.OnDeleteRequested += HandleOnDeleteRequested;
        View.OnConfirmed += HandleOnConfirmed;
        View.OnDismissed += HandleOnDismissed;
    }

    public override void PreDismiss()
    {
        View.OnDeleteRequested -= HandleOnDeleteRequested;
        View.OnConfirmed -= HandleOnConfirmed;
        View.OnDismissed -= HandleOnDismissed;
    }

    private void HandleOnDeleteRequested(object? sender, EventArgs args) => DispatchResult(Result.Success());

    private void HandleOnConfirmed(object? sender, EventArgs args) => DispatchResult(Result.Success());

    private void HandleOnDismissed(object? sender, EventArgs args) => DispatchDismissed();
}
