using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Why a login channel has failed, and how far it came. Statistics know it by the name of its type, which is its text.</summary>
public sealed class LoginChannelErrorInfo(LoginChannelFailure loginChannelFailure, LoginCredentials? loginCredentials = null)
    : IEquatable<LoginChannelErrorInfo>
{
    public LoginChannelFailure LoginChannelFailure { get; } = loginChannelFailure;

    /// <summary>The login as far as it was known.</summary>
    public LoginCredentials? LoginCredentials { get; } = loginCredentials;

    public bool Equals(LoginChannelErrorInfo? other) =>
        other != null && LoginChannelFailure == other.LoginChannelFailure && Equals(LoginCredentials, other.LoginCredentials);

    public override bool Equals(object? obj) => Equals(obj as LoginChannelErrorInfo);

    public override int GetHashCode() => (LoginCredentials?.GetHashCode() ?? 0) ^ ((int)LoginChannelFailure * 397);
}
