/*
 * Pairs a legacy error code with the login it concerns and compares by value. Equals and
 * GetHashCode read settable properties, so an instance must not be changed while it is a
 * dictionary key or a member of a hash set.
 */
using System.Globalization;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Describes a failed sign-in and the login that was used. <see cref="ToString"/> contains no secrets.</summary>
public sealed class LoginErrorInfo(LoginError loginError, LoginCredentials? loginCredentials = null) : IEquatable<LoginErrorInfo>
{
    public LoginError LoginError { get; set; } = loginError;

    public LoginCredentials? LoginCredentials { get; set; } = loginCredentials;

    public override string ToString() => string.Format(
        CultureInfo.InvariantCulture, "LoginError: {0}, LoginCredentials: {1}", LoginError, LoginCredentials.ToStringWithoutSecret());

    public bool Equals(LoginErrorInfo? other) =>
        other != null && LoginError == other.LoginError && Equals(LoginCredentials, other.LoginCredentials);

    public override bool Equals(object? obj) => Equals(obj as LoginErrorInfo);

    /// <summary>
    /// Null credentials count as 0, which leaves the error's number times 397.
    /// </summary>
    public override int GetHashCode() => (LoginCredentials?.GetHashCode() ?? 0) ^ ((int)LoginError * 397);
}
