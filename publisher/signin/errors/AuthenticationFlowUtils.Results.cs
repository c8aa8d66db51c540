/*
 * Translates failures in both directions between IdentityErrorInfo and the legacy error types, and
 * wraps them in matching results. The error methods translate the code and decide which details
 * survive, because the legacy types hold fewer of them. The result methods build on these and
 * carry message, service error or exception alongside the translated error. ConvertResult holds
 * the common path for results that keep their success value and takes the error translation as a
 * delegate.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <content>Converts errors and results between the current and the legacy API.</content>
public static partial class AuthenticationFlowUtils
{
    /// <summary>
    /// The legacy error has no category, so the one distinction that depends on it moves into the
    /// error code. UndeliverableEmailAddress in the AccountRecovery category becomes
    /// RecoveringUndeliverableEmailAddress, while in another category it stays as it is. Player,
    /// message and service error are dropped here, so callers that need them must pass them on
    /// separately.
    /// </summary>
    public static LoginErrorInfo ToLoginErrorInfo(IdentityErrorInfo error)
    {
        var loginError = ToLoginError(error.IdentityError);
        var isAccountRecovery = error.Category == IdentityErrorCategory.AccountRecovery;
        if (isAccountRecovery && loginError == LoginError.UndeliverableEmailAddress)
        {
            loginError = LoginError.RecoveringUndeliverableEmailAddress;
        }

        return new LoginErrorInfo(loginError, error.LoginCredentials);
    }

    /// <summary>
    /// Converts an error for the legacy API. If the login belongs to another account, the error becomes an <see cref="AttachConflict"/>.
    /// </summary>
    public static Either<AttachConflict, LoginErrorInfo> ToLoginEitherError(IdentityErrorInfo error) =>
        error is { IdentityError: IdentityError.AttachConflict, LoginCredentials: { } credentials }
            ? new AttachConflict(credentials, error.PlayerId)
            : ToLoginErrorInfo(error);

    /// <summary>
    /// Restores the category only where the legacy code implies it. Any other code gets Undefined,
    /// so converting an error to the legacy type and back can lose its category. The new error has
    /// no message, player or service error.
    /// </summary>
    public static IdentityErrorInfo ToIdentityErrorInfo(LoginErrorInfo error)
    {
        var isRecovery = error.LoginError == LoginError.RecoveringUndeliverableEmailAddress;
        var category = isRecovery ? IdentityErrorCategory.AccountRecovery : IdentityErrorCategory.Undefined;
        return new IdentityErrorInfo(ToIdentityError(error.LoginError), category, message: null, error.LoginCredentials);
    }

    /// <summary>
    /// A conflict has no category or message of its own, so fixed ones are filled in, and its
    /// player is kept. If its credentials are null, ToLoginEitherError will not turn the new error
    /// back into a conflict, because it requires a login.
    /// </summary>
    public static IdentityErrorInfo ToIdentityErrorInfo(Either<AttachConflict, LoginErrorInfo> error) => error.Match(
        static conflict => new IdentityErrorInfo(
            IdentityError.AttachConflict, IdentityErrorCategory.Attach, "Attach Conflict", conflict.LoginCredentials, conflict.PlayerId),
        ToIdentityErrorInfo);

    public static Result<T, LoginErrorInfo> ToLoginResult<T>(Result<T, IdentityErrorInfo> result) =>
        ConvertResult(result, ToLoginErrorInfo);

    /// <summary>
    /// Serves operations without a success value. T appears only in the return type, so callers
    /// must name it. On success the value is the default of T, for example null for a class, so
    /// callers should rely on IsSuccessful and not on the value.
    /// </summary>
    public static Result<T, LoginErrorInfo> ToLoginResult<T>(Result<IdentityErrorInfo> result)
    {
        if (result.IsSuccessful)
        {
            // The operation returns no value, but the legacy result type requires one.
            return Result<T, LoginErrorInfo>.Success(default!);
        }

        var error = result.ErrorValue;
        return Result<T, LoginErrorInfo>.Error(
            ToLoginErrorInfo(error), error.Message, ToServiceErrorInfo(error), result.ErrorInfo?.Exception);
    }

    /// <summary>
    /// The error side is a conflict only if the source error is AttachConflict and also has a
    /// login; otherwise it is a LoginErrorInfo.
    /// </summary>
    public static Result<T, Either<AttachConflict, LoginErrorInfo>> ToLoginEitherResult<T>(Result<T, IdentityErrorInfo> result) =>
        ConvertResult(result, ToLoginEitherError);

    /// <summary>
    /// The message travels twice: inside the VerifyErrorInfo and, through ConvertResult, on the
    /// result itself.
    /// </summary>
    public static Result<T, VerifyErrorInfo> ToVerifyResult<T>(Result<T, IdentityErrorInfo> result) =>
        ConvertResult(result, static error => new VerifyErrorInfo(ToVerifyError(error.IdentityError), error.Message));

    /// <summary>
    /// Unlike ConvertResult, this hands on the message and the service error but not the exception.
    /// </summary>
    public static Result<T, ImpersonateError> ToImpersonateResult<T>(Result<T, IdentityErrorInfo> result)
    {
        if (result.IsSuccessful)
        {
            return Result<T, ImpersonateError>.Success(result.SuccessValue);
        }

        var error = result.ErrorValue;
        return Result<T, ImpersonateError>.Error(ToImpersonateError(error.IdentityError), error.Message, ToServiceErrorInfo(error));
    }

    /// <summary>
    /// Takes an error and not a result, so the outcome is a failure in each case. Callers handle
    /// success themselves.
    /// </summary>
    public static Result<LoginCredentials, AuthSecretError> ToAuthSecretResult(IdentityErrorInfo error) =>
        Result<LoginCredentials, AuthSecretError>.Error(ToAuthSecretError(error.IdentityError), error.Message, ToServiceErrorInfo(error));

    public static Result<AuthSecretError> ToSimpleAuthSecretResult(IdentityErrorInfo error) =>
        Result<AuthSecretError>.Error(ToAuthSecretError(error.IdentityError), error.Message, ToServiceErrorInfo(error));

    /// <summary>
    /// Without updatedMessage the new error has no message, because ToIdentityErrorInfo sets none.
    /// </summary>
    public static Result<T, IdentityErrorInfo> ToIdentityResult<T>(Result<T, LoginErrorInfo> result, string? updatedMessage = null)
    {
        if (result.IsSuccessful)
        {
            return Result<T, IdentityErrorInfo>.Success(result.SuccessValue);
        }

        var error = new IdentityErrorInfo(ToIdentityErrorInfo(result.ErrorValue), message: updatedMessage);
        // A LoginErrorInfo holds no service error, so the inner error comes from the source result
        // instead of ToServiceErrorInfo.
        return Result<T, IdentityErrorInfo>.Error(error, error.Message, result.ErrorInfo?.InnerError, result.ErrorInfo?.Exception);
    }

    /// <summary>Copies the error of a failed result to a result with a different success type.</summary>
    public static Result<TOut, IdentityErrorInfo> ConvertIdentityErrorResult<TIn, TOut>(Result<TIn, IdentityErrorInfo> result)
    {
        // Callers must pass a failed result. A successful one has no error to copy and no value of
        // type TOut, so the misuse is reported as an ImplementationError failure instead of an
        // exception.
        if (result.IsSuccessful)
        {
            const string Message = "ConvertIdentityErrorResult called with successful Result";
            return Result<TOut, IdentityErrorInfo>.Error(
                new IdentityErrorInfo(IdentityError.ImplementationError, IdentityErrorCategory.Undefined, Message), Message);
        }

        var error = result.ErrorValue;
        return Result<TOut, IdentityErrorInfo>.Error(error, error.Message, ToServiceErrorInfo(error), result.ErrorInfo?.Exception);
    }

    /// <summary>
    /// Calls convertError only for a failure. Message, service error and exception are read from
    /// the source error and result, so they reach the caller even if TError has no place for them.
    /// </summary>
    private static Result<T, TError> ConvertResult<T, TError>(
        Result<T, IdentityErrorInfo> result, Func<IdentityErrorInfo, TError> convertError)
    {
        if (result.IsSuccessful)
        {
            return Result<T, TError>.Success(result.SuccessValue);
        }

        var error = result.ErrorValue;
        return Result<T, TError>.Error(convertError(error), error.Message, ToServiceErrorInfo(error), result.ErrorInfo?.Exception);
    }

    /// <summary>Returns the identity service error from which the given error was created.</summary>
    private static ErrorInfo ToServiceErrorInfo(IdentityErrorInfo error) => new(error.ServiceError, message: null);
}
