using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Base class for commands whose errors specify which kind of operation failed.</summary>
public abstract class IdentityCommandBase<TReturn> : CommandBase<TReturn, IdentityErrorInfo>
{
    protected abstract IdentityErrorCategory ErrorCategory { get; }

    protected override IdentityErrorInfo PreconditionError => new(IdentityError.Preconditions, ErrorCategory);

    protected override IdentityErrorInfo CanceledOperationError => new(IdentityError.Canceled, ErrorCategory);

    protected override IdentityErrorInfo ExceptionError => new(IdentityError.Unknown, ErrorCategory);

    protected static Result<TReturn, IdentityErrorInfo> Success(TReturn value) => Result<TReturn, IdentityErrorInfo>.Success(value);

    protected static Result<TReturn, IdentityErrorInfo> Error(IdentityErrorInfo error) => Result<TReturn, IdentityErrorInfo>.Error(error);

    /// <summary>Returns a failed result for an error that this command has detected itself.</summary>
    protected Result<TReturn, IdentityErrorInfo> Error(
        IdentityError error, string? message = null, LoginCredentials? loginCredentials = null) =>
        Error(new IdentityErrorInfo(error, ErrorCategory, message, loginCredentials));

    /// <summary>Returns a failed result for an error from the identity service.</summary>
    protected Result<TReturn, IdentityErrorInfo> Error(
        IdentityServiceError error, string? message = null, LoginCredentials? loginCredentials = null, Pid? playerId = null) =>
        Error(new IdentityErrorInfo(error, ErrorCategory, message, loginCredentials, playerId));

    /// <summary>Copies another command's error, and replaces the error's category with this command's category.</summary>
    protected Result<TReturn, IdentityErrorInfo> ErrorWithCommandCategory(IdentityErrorInfo error) =>
        Error(new IdentityErrorInfo(error, ErrorCategory));
}
