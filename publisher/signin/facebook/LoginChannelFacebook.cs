/*
 * Turns a Facebook sign-in into LoginCredentials whose secret is the Facebook token. Login,
 * LoginFrictionless and Logout first go through InitFacebook, which starts the SDK if necessary
 * and reports failure as false. Both sign-in paths end in ExecuteLogin, which subclasses can
 * override. Expected failures are returned as results: Canceled if the player did not complete the
 * sign-in or has no session, and Unknown for the rest.
 */
using Quenza.Authentication.Impl;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using LoginResult = Quenza.Core.Util.Result<Quenza.Qdk.Services.Identity.LoginCredentials, Quenza.Authentication.Impl.LoginChannelErrorInfo>;

namespace Quenza.Authentication.Facebook;

/// <summary>Signs players in with their Facebook accounts.</summary>
public class LoginChannelFacebook : LoginChannelBase
{
    /// <summary>
    /// In milliseconds. Together with MaxLogoutDelayAttempts it limits the wait in Logout to about
    /// 10 × 100 ms = 1 second.
    /// </summary>
    public const int LogoutDelayInterval = 100;
    public const int MaxLogoutDelayAttempts = 10;

    public LoginChannelFacebook(FacebookWrapperBase? facebook, LoginChannelFacebookSettings? settings)
    {
        if (facebook == null || settings == null)
        {
            Log<LoginChannelFacebook>.Trace("Facebook wrapper and settings cannot be null");
            return;
        }

        Facebook = facebook;
        Settings = settings;
    }

    public override AuthenticationMethod AuthenticationMethod => AuthenticationMethod.Facebook;

    public override bool SupportsFrictionless => true;

    /// <summary>
    /// Covers only the limited-login token. It is null with FacebookWrapper, even while an access
    /// token exists.
    /// </summary>
    public override string? AuthenticationToken => Facebook.CurrentAuthenticationToken?.TokenString;

    protected FacebookWrapperBase Facebook { get; } = null!;

    protected LoginChannelFacebookSettings Settings { get; } = null!;

    protected string? ClientToken => Settings.ClientToken;

    /// <summary>
    /// Does not start the SDK, so it is false until initialisation is done, even if a session
    /// exists. LoginFrictionless therefore calls InitFacebook first.
    /// </summary>
    public override Task<bool> IsAuthenticated => Task.FromResult(Facebook.IsInitialized && Facebook.IsLoggedIn);

    public override Task<LoginResult> Login() => ExecuteLogin();

    /// <summary>Signs in without UI. Fails if the player is not already signed in to Facebook.</summary>
    public override async Task<LoginResult> LoginFrictionless()
    {
        if (!await InitFacebook())
        {
            return CreateError(LoginChannelFailure.Unknown);
        }

        if (!await IsAuthenticated)
        {
            // Reported as cancelled instead of failed, because the player would first have to sign in with Facebook's UI.
            return CreateError(LoginChannelFailure.Canceled);
        }

        // The session was checked above, so the wrapper's Login can normally answer with the
        // existing token and show no page.
        return await ExecuteLogin();
    }

    public override async Task<Result<LoginChannelErrorInfo>> Logout()
    {
        if (!await InitFacebook())
        {
            return Result<LoginChannelErrorInfo>.Error(new LoginChannelErrorInfo(LoginChannelFailure.Unknown));
        }

        Log<LoginChannelFacebook>.Trace("Trying to logout from Facebook");
        // Being signed out already counts as success.
        if (!Facebook.IsLoggedIn)
        {
            Log<LoginChannelFacebook>.Trace("Facebook Not logged in");
            return Result<LoginChannelErrorInfo>.Success();
        }

        Facebook.Logout();
        // The SDK may end the session with a delay, so the state is polled. If it changes after
        // 250 ms, the checks at 0, 100 and 200 ms each lead to a wait, and the check at 300 ms
        // ends the loop.
        for (var attempt = 0; Facebook.IsLoggedIn && attempt < MaxLogoutDelayAttempts; attempt++)
        {
            if (attempt == 0)
            {
                Log<LoginChannelFacebook>.Trace("Facebook still logged in : Delay and check again");
            }

            await TaskUtil.Delay(TimeSpan.FromMilliseconds(LogoutDelayInterval));
        }

        // The loop also ends when the attempts are used up, so the state decides between success
        // and failure.
        if (Facebook.IsLoggedIn)
        {
            Log<LoginChannelFacebook>.Trace("Facebook logged in After max attempts of delay logout");
            return Result<LoginChannelErrorInfo>.Error(new LoginChannelErrorInfo(LoginChannelFailure.Unknown));
        }

        Log<LoginChannelFacebook>.Trace("Facebook Logged out");
        return Result<LoginChannelErrorInfo>.Success();
    }

    protected virtual async Task<LoginResult> ExecuteLogin()
    {
        Log<LoginChannelFacebook>.Trace("Trying to login with Facebook");
        if (!await InitFacebook())
        {
            return CreateError(LoginChannelFailure.Unknown);
        }

        var result = await Facebook.Login(Settings.FacebookPermissions);
        // Attached to failures so that the error still names the sign-in method, without an
        // identifier or secret.
        var emptyCredentials = new LoginCredentials(AuthenticationMethod.Facebook, identifier: null, secret: null);
        if (result.Error != null)
        {
            Log<LoginChannelFacebook>.Trace("Facebook login Failure " + result.Error);
            return CreateError(LoginChannelFailure.Unknown, emptyCredentials);
        }

        // Must follow the error check, because the cancelled flag means nothing if there is an
        // error. A result with no error and no token is treated as cancelled too.
        if (result.Cancelled || (result.AccessToken == null && result.AuthenticationToken == null))
        {
            Log<LoginChannelFacebook>.Trace(
                result.Cancelled ? "Facebook login Cancelled" : "Facebook login Cancelled or not authorized.");
            return CreateError(LoginChannelFailure.Canceled, emptyCredentials);
        }

        // The access token comes first; the limited-login token is used only if there is no access
        // token text. The identifier stays null, so the secret is all that describes the player.
        var secret = result.AccessToken?.TokenString ?? result.AuthenticationToken?.TokenString;
        var credentials = new LoginCredentials(AuthenticationMethod.Facebook, identifier: null, secret);
        return Result<LoginCredentials, LoginChannelErrorInfo>.Success(credentials);
    }

    private static LoginResult CreateError(LoginChannelFailure failure, LoginCredentials? credentials = null) =>
        Result<LoginCredentials, LoginChannelErrorInfo>.Error(new LoginChannelErrorInfo(failure, credentials));

    private async Task<bool> InitFacebook()
    {
        // Also matters after a timeout. FacebookWrapper.Init keeps returning its failed task, but
        // if the SDK becomes ready late, this check lets the sign-in go ahead.
        if (Facebook.IsInitialized)
        {
            return true;
        }

        try
        {
            // Awaited inside the try block so that a failed task, such as a timeout, is caught
            // here. Success means that Init did not throw; IsInitialized is not read again, and
            // with FacebookWrapperNoOp it is still false.
            await Facebook.Init(Settings.FacebookAppId, Settings.ClientToken);
            return true;
        }
        catch (Exception e)
        {
            Log<LoginChannelFacebook>.Error(e, "(Facebook): facebook.Init() failed due to exception.");
            Log<LoginChannelFacebook>.Error("Failed to init Facebook plugin");
            return false;
        }
    }
}
