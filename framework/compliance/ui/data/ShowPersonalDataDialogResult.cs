/*
 * Carries the player's choice out of the dialogs for requesting personal data. The factory methods
 * set State and fill only the fields that belong to it, so check ResultType first, then State,
 * before using Email or Code.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

public enum ShowPersonalDataState
{
    SubmitEmail = 0,
    SubmitCode = 1,
    RequestNewCode = 2,
    EnterCode = 3,
}

/// <summary>What a player wants next who has asked for his data.</summary>
public readonly record struct ShowPersonalDataDialogResult(ResultType ResultType, ShowPersonalDataState State, string? Email, string? Code)
    : IDialogResult<ShowPersonalDataDialogResult>
{
    /// <summary>
    /// The default State equals SubmitEmail (0), so State says nothing about the player's choice
    /// when ResultType is Error.
    /// </summary>
    public static ShowPersonalDataDialogResult Error() => new(ResultType.Error, default, null, null);

    public static ShowPersonalDataDialogResult ResultSubmitEmail(string email) => new(ResultType.Success, ShowPersonalDataState.SubmitEmail, email, null);

    public static ShowPersonalDataDialogResult ResultSubmitCode(string email, string code) => new(ResultType.Success, ShowPersonalDataState.SubmitCode, email, code);

    public static ShowPersonalDataDialogResult ResultRequestNewCode() => new(ResultType.Success, ShowPersonalDataState.RequestNewCode, null, null);

    /// <param name="email">None when the player has written no address.</param>
    public static ShowPersonalDataDialogResult ResultEnterCode(string? email) => new(ResultType.Success, ShowPersonalDataState.EnterCode, email, null);
}
