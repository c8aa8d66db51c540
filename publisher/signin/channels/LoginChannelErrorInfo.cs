using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Describes why a login channel failed.</summary>
/// <remarks>
/// Do not rename this type. Analytics events contain its name, because <see cref="object.ToString"/> is not overridden.
/// </remarks>
public sealed class LoginChannelErrorInfo(LoginChannelFailure loginChannelFailure, LoginCredentials? loginCredentials = null)
    : IEquatable<LoginChannelErrorInfo>
{
    public LoginChannelFailure LoginChannelFailure { get; } = loginChannelFailure;

    /// <summary>The credentials known when the channel failed. They may be incomplete.</summary>
    public LoginCredentials? LoginCredentials { get; } = loginCredentials;

    public bool Equals(LoginChannelErrorInfo? other) =>
        other != null && LoginChannelFailure == other.LoginChannelFailure && Equals(LoginCredentials, other.LoginCredentials);

    public override bool Equals(object? obj) => Equals(obj as LoginChannelErrorInfo);

    public override int GetHashCode() => (LoginCredentials?.GetHashCode() ?? 0) ^ ((int)LoginChannelFailure * 397);
}
