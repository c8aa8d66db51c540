using System.Globalization;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Describes a failed sign-in operation.</summary>
/// <remarks><see cref="ToString"/> contains no secrets, because its result is logged and sent to statistics.</remarks>
public sealed class IdentityErrorInfo : IEquatable<IdentityErrorInfo>
{
    /// <summary>Creates an error from an identity service error.</summary>
    public IdentityErrorInfo(
        IdentityServiceError serviceError,
        IdentityErrorCategory category,
        string? message,
        LoginCredentials? loginCredentials = null,
        Pid? playerId = null)
    {
        MapIdentityServiceError(serviceError);
        SetValues(category, message, loginCredentials, playerId);
    }

    /// <summary>
    /// Creates an error from an identity service error, but replaces the automatically derived <see cref="IdentityError"/>.
    /// </summary>
    public IdentityErrorInfo(
        IdentityServiceError serviceError,
        IdentityError identityError,
        IdentityErrorCategory category,
        string? message,
        LoginCredentials? loginCredentials = null,
        Pid? playerId = null)
        : this(serviceError, category, message, loginCredentials, playerId) =>
        IdentityError = identityError;

    public IdentityErrorInfo(
        IdentityError identityError,
        IdentityErrorCategory category,
        string? message = null,
        LoginCredentials? loginCredentials = null,
        Pid? playerId = null,
        IdentityServiceError? serviceError = null)
    {
        IdentityError = identityError;
        ServiceError = serviceError;
        SetValues(category, message, loginCredentials, playerId);
    }

    /// <summary>
    /// Copies an error, except for <see cref="IsRetryable"/>. Each argument that is not null replaces the corresponding detail of the
    /// original.
    /// </summary>
    public IdentityErrorInfo(
        IdentityErrorInfo original,
        IdentityErrorCategory? category = null,
        string? message = null,
        LoginCredentials? loginCredentials = null,
        Pid? playerId = null,
        IdentityServiceError? serviceError = null)
        : this(
            original.IdentityError,
            category ?? original.Category,
            message ?? original.Message,
            loginCredentials ?? original.LoginCredentials,
            playerId ?? original.PlayerId,
            serviceError ?? original.ServiceError)
    {
    }

    public IdentityError IdentityError { get; set; }

    public IdentityErrorCategory Category { get; set; }

    /// <summary>The login for which the operation failed, or null if it is unknown.</summary>
    public LoginCredentials? LoginCredentials { get; set; }

    /// <summary>The account that already owns the login.</summary>
    public Pid? PlayerId { get; set; }

    public IdentityServiceError? ServiceError { get; set; }

    /// <summary>Whether the operation may succeed if it is retried later.</summary>
    public bool IsRetryable { get; set; }

    public string? Message { get; set; }

    public void MapIdentityServiceError(IdentityServiceError error)
    {
        ServiceError = error;
        IdentityError = AuthenticationFlowUtils.ToIdentityError(error.Category, IdentityError.Unknown);
        IsRetryable = IdentityServiceUtils.IsRetryable(error.Category);
    }

    public void SetValues(IdentityErrorCategory category, string? message, LoginCredentials? loginCredentials, Pid? playerId)
    {
        Category = category;
        Message = message;
        LoginCredentials = loginCredentials;
        PlayerId = playerId;
    }

    public override string ToString() => string.Format(
        CultureInfo.InvariantCulture,
        "IdentityError: {0}, Category: {1}, Message: {2}, LoginCredentials: {3}, PlayerId: {4}, ServiceError: {5}, IsRetryable: {6}",
        IdentityError,
        Category,
        Message,
        LoginCredentials.ToStringWithoutSecret(),
        PlayerId,
        ServiceError,
        IsRetryable);

    public bool Equals(IdentityErrorInfo? other) =>
        other != null
        && IdentityError == other.IdentityError
        && Category == other.Category
        && PlayerId == other.PlayerId
        && IsRetryable == other.IsRetryable
        && Message == other.Message
        && Equals(LoginCredentials, other.LoginCredentials)
        && Equals(ServiceError, other.ServiceError);

    public override bool Equals(object? obj) => Equals(obj as IdentityErrorInfo);

    public override int GetHashCode() =>
        ((int)IdentityError * 397)
        ^ ((int)Category * 397)
        ^ (LoginCredentials?.GetHashCode() ?? 0)
        ^ (ServiceError?.GetHashCode() ?? 0)
        ^ (Message?.GetHashCode(StringComparison.Ordinal) ?? 0);
}
