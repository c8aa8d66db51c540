namespace Vrelworks.Framework.Services.Compliance.UI;

public enum ShowPersonalDataDialogType
{
    /// <summary>The dialog that asks for the player's e-mail address.</summary>
    Default = 0,

    /// <summary>The dialog that asks for the code that was sent to the player's e-mail address.</summary>
    Confirmation = 1,

    /// <summary>The dialog that tells the player that their data is being sent to them.</summary>
    Success = 2,
}

public enum ShowPersonalDataState
{
    SubmitEmail = 0,
    SubmitCode = 1,
    RequestNewCode = 2,
    EnterCode = 3,
}

/// <param name="Email">The e-mail address to which the code was sent.</param>
/// <param name="ShowEmailError">Whether to show that the player's previous input was rejected.</param>
public readonly record struct ShowPersonalDataDialogOptions(
    string? Email, ShowPersonalDataDialogType Type, bool ShowEmailError) : IDialogOptions
{
    public static ShowPersonalDataDialogOptions Default(bool showEmailError) =>
        new(Email: null, ShowPersonalDataDialogType.Default, showEmailError);

    public static ShowPersonalDataDialogOptions Confirmation(string email, bool showEmailError) =>
        new(email, ShowPersonalDataDialogType.Confirmation, showEmailError);

    public static ShowPersonalDataDialogOptions Success() => new(Email: null, ShowPersonalDataDialogType.Success, ShowEmailError: false);
}

/// <summary>The player's choice in a dialog for requesting their data, with the e-mail address or code that they entered.</summary>
public readonly record struct ShowPersonalDataDialogResult(ResultType ResultType, ShowPersonalDataState State, string? Email, string? Code)
    : IDialogResult<ShowPersonalDataDialogResult>
{
    public static ShowPersonalDataDialogResult Error() => new(ResultType.Error, State: default, Email: null, Code: null);

    public static ShowPersonalDataDialogResult ResultSubmitEmail(string email) =>
        new(ResultType.Success, ShowPersonalDataState.SubmitEmail, email, Code: null);

    public static ShowPersonalDataDialogResult ResultSubmitCode(string? email, string code) =>
        new(ResultType.Success, ShowPersonalDataState.SubmitCode, email, code);

    public static ShowPersonalDataDialogResult ResultRequestNewCode() =>
        new(ResultType.Success, ShowPersonalDataState.RequestNewCode, Email: null, Code: null);

    /// <param name="optionalEmail">The e-mail address, or null if the player has not entered a valid one.</param>
    public static ShowPersonalDataDialogResult ResultEnterCode(string? optionalEmail) =>
        new(ResultType.Success, ShowPersonalDataState.EnterCode, optionalEmail, Code: null);
}

/// <summary>Shows one step of a request for the player's data.</summary>
public sealed class ShowPersonalDataDialog
    : DialogDismissibleAbstract<IShowPersonalDataDialogView, ShowPersonalDataDialogOptions, ShowPersonalDataDialogResult>
{
    public override string TrackEventName => "show_my_data";

    public override IDialogView InitializeView() => Options.Type switch
    {
        ShowPersonalDataDialogType.Default => RootViewController.GetShowPersonalDataDialogView(),
        ShowPersonalDataDialogType.Confirmation => RootViewController.GetShowPersonalDataConfirmationDialogView(),
        ShowPersonalDataDialogType.Success => RootViewController.GetShowPersonalDataSuccessDialogView(),
        _ => throw new InvalidOperationException($"Cannot handle the Options.Type {Options.Type}"),
    };

    public override void Initialize()
    {
        base.Initialize();
        View.SetEmail(Options.Email, Options.ShowEmailError);
    }

    public override void PreOpen()
    {
        View.OnEnterCode += HandleOnEnterCode;
        View.OnSubmitEmail += HandleOnSubmitEmail;
        View.OnRequestNewCode += HandleOnRequestNewCode;
        View.OnDismiss += HandleOnDismiss;
        View.OnSubmitCode += HandleOnSubmitCode;
    }

    public override void PreDismiss()
    {
        View.OnEnterCode -= HandleOnEnterCode;
        View.OnSubmitEmail -= HandleOnSubmitEmail;
        View.OnRequestNewCode -= HandleOnRequestNewCode;
        View.OnDismiss -= HandleOnDismiss;
        View.OnSubmitCode -= HandleOnSubmitCode;
    }

    private void HandleOnEnterCode(object? sender, string? email) => DispatchResult(ShowPersonalDataDialogResult.ResultEnterCode(email));

    private void HandleOnSubmitEmail(object? sender, string email) => DispatchResult(ShowPersonalDataDialogResult.ResultSubmitEmail(email));

    private void HandleOnRequestNewCode(object? sender, EventArgs args) =>
        DispatchResult(ShowPersonalDataDialogResult.ResultRequestNewCode());

    private void HandleOnSubmitCode(object? sender, string code) =>
        DispatchResult(ShowPersonalDataDialogResult.ResultSubmitCode(Options.Email, code));

    private void HandleOnDismiss(object? sender, EventArgs args) => DispatchDismissed();
}
