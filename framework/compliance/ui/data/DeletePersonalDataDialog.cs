namespace Vrelworks.Framework.Services.Compliance.UI;

public enum DeletePersonalDataDialogType
{
    /// <summary>Asks whether the player's data shall be deleted.</summary>
    Default = 0,

    /// <summary>Asks a second time, because there is no way back.</summary>
    Confirmation = 1,

    /// <summary>Says goodbye.</summary>
    Success = 2,
}

public readonly record struct DeletePersonalDataDialogOptions(DeletePersonalDataDialogType Type) : IDialogOptions
{
    public static DeletePersonalDataDialogOptions Default() => new(DeletePersonalDataDialogType.Default);

    public static DeletePersonalDataDialogOptions Confirmation() => new(DeletePersonalDataDialogType.Confirmation);

    public static DeletePersonalDataDialogOptions Success() => new(DeletePersonalDataDialogType.Success);
}

/// <summary>A step on the way to the end of all that is known about the player.</summary>
public sealed class DeletePersonalDataDialog : DialogDismissibleAbstract<IDeletePersonalDataDialogView, DeletePersonalDataDialogOptions, Result>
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
