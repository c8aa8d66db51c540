/*
 * Answers each call at once, without network or UI. Init logs a warning but succeeds, so
 * LoginChannelFacebook carries on to Login and meets the failure there, as an error message in the
 * result and not as an exception. IsInitialized stays false, so the channel calls Init again for
 * each operation.
 */
using Quenza.Core.QLogger;

namespace Quenza.Authentication.Facebook;

/// <summary>An implementation for programs in which Facebook is unavailable. Every sign-in fails.</summary>
public sealed class FacebookWrapperNoOp : FacebookWrapperBase
{
    public override bool IsInitialized => false;

    public override bool IsLoggedIn => false;

    public override FacebookAccessToken? CurrentAccessToken => null;

    public override FacebookAuthenticationToken? CurrentAuthenticationToken => null;

    public override Task Init(string? appId, string? clientToken)
    {
        Log<FacebookWrapperNoOp>.Warn("FacebookWrapperNoOp.Init() called.");
        return Task.CompletedTask;
    }

    public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions) => CreateNotSupportedResult("Login");

    public override Task<FacebookLoginResult> RefreshLogin(IEnumerable<string>? permissions) => CreateNotSupportedResult("RefreshLogin");

    /// <summary>
    /// Nobody can be signed in, so there is nothing to undo.
    /// </summary>
    public override void Logout()
    {
    }

    private static Task<FacebookLoginResult> CreateNotSupportedResult(string operation)
    {
        Log<FacebookWrapperNoOp>.Warn($"FacebookWrapperNoOp.{operation}() called.");
        // The cancelled flag is false because the player made no choice; the error alone marks the
        // failure.
        return Task.FromResult(new FacebookLoginResult(
            null, "You cannot use FacebookWrapper in this mode.", new Dictionary<string, object?>(), null, false));
    }
}
