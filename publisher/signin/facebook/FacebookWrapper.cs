/*
 * Adapts the callbacks of the platform's social network to tasks. Login answers from an existing
 * session if it can and otherwise goes through RefreshLogin, which sends the request and converts
 * the reply with ToLoginResult. The status properties query the SDK on each read, so their values
 * can change between two reads. LoginChannelFacebook awaits Init before it calls Login.
 */
using Outside;
using Outside.Social;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;

namespace Quenza.Authentication.Facebook;

/// <summary>Signs in players through the device's native Facebook SDK.</summary>
public class FacebookWrapper : FacebookWrapperBase
{
    private static readonly TimeSpan InitTimeout = TimeSpan.FromSeconds(10);
    /// <summary>
    /// The task of the first Init call, whether it succeeded or failed. Later calls return it, so
    /// their arguments have no effect.
    /// </summary>
    private Task? _initTask;

    public override bool IsInitialized => FacebookSdk.IsInitialized;

    public override bool IsLoggedIn => FacebookSdk.IsLoggedIn;

    public override FacebookAccessToken? CurrentAccessToken => FacebookAccessToken.From(FacebookSdk.CurrentAccessToken);

    /// <summary>
    /// A limited-login token is delivered only in the result of LimitedLoginInternal and is not
    /// kept here.
    /// </summary>
    public override FacebookAuthenticationToken? CurrentAuthenticationToken => null;

    private static ISocialNetwork FacebookSdk => PlatformServices.SocialNetwork;

    /// <summary>
    /// Initialises Facebook on the first call. If that times out, later calls fail immediately, even though <see cref="IsInitialized"/> may
    /// still become true.
    /// </summary>
    public override Task Init(string? appId, string? clientToken) => _initTask ??= InitializeNetwork(appId, clientToken);

    public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions)
    {
        // Both checks are needed, because the result must contain a token. With an existing
        // session the permissions are not looked at.
        if (!IsLoggedIn || CurrentAccessToken is not { } token)
        {
            return RefreshLogin(permissions);
        }

        Log<FacebookWrapper>.Trace("FacebookWrapper.Login(): already logged-in.");
        return Task.FromResult(new FacebookLoginResult(
            token, error: null, resultDictionary: null, rawResult: null, cancelled: false));
    }

    public override Task<FacebookLoginResult> RefreshLogin(IEnumerable<string>? permissions)
    {
        // Errors and cancellation also complete the task normally and are described in the result.
        // TrySetResult ignores a repeated callback, where SetResult would throw.
        var completionSource = new TaskCompletionSource<FacebookLoginResult>();
        FacebookSdk.LogInWithReadPermissions([.. permissions ?? []], login => completionSource.TrySetResult(ToLoginResult(login)));
        return completionSource.Task;
    }

    public override void Logout()
    {
        // An exception is only logged, so callers must read IsLoggedIn to learn whether the
        // sign-out worked.
        try
        {
            FacebookSdk.LogOut();
        }
        catch (Exception e)
        {
            Log<FacebookWrapper>.Error(e, "Couldn't log out of facebook");
        }
    }

    /// <summary>
    /// Returns whether players sign in with Facebook's limited login, which does not allow tracking. Always false on this platform.
    /// </summary>
    protected static bool IsUsingLimitedLogin() => false;

    /// <summary>
    /// Signs in a player with Facebook's limited login, which does not allow tracking. For subclasses in applications that support it.
    /// </summary>
    protected static Task<FacebookLoginResult> LimitedLoginInternal(IEnumerable<string>? permissions)
    {
        var completionSource = new TaskCompletionSource<FacebookLoginResult>();
        FacebookSdk.LogInLimited([.. permissions ?? []], "", login =>
        {
            LogFailure("LimitedLoginInternal", login);
            var token = login.IdentityToken is { } identityToken
                ? new FacebookAuthenticationToken(identityToken.Text, identityToken.Nonce)
                : null;
            // ToLoginResult does not fit here, because it fills the access token and leaves the
            // authentication token null.
            completionSource.TrySetResult(
                new FacebookLoginResult(accessToken: null, token, login.Error, login.Values, login.Raw, login.IsCancelled));
        });
        return completionSource.Task;
    }

    private static async Task InitializeNetwork(string? appId, string? clientToken)
    {
        // Covers an SDK that was initialised elsewhere before the first Init call.
        if (FacebookSdk.IsInitialized)
        {
            return;
        }

        var initialization = new TaskCompletionSource<bool>();
        FacebookSdk.Init(new SocialNetworkSettings(appId ?? "", clientToken ?? ""), () => initialization.TrySetResult(true));

        var isInitialized = await initialization.Task.WithTimeoutStruct(
            InitTimeout, taskCancellationTokenSource: null, threadDispatcher: null);
        // The callback only ever sets true, so null means that the time ran out. A callback that
        // arrives later just completes a task that is no longer awaited.
        if (isInitialized == null)
        {
            throw new TimeoutException($"Facebook was not initialised within {InitTimeout.TotalSeconds} seconds.");
        }
    }

    private static FacebookLoginResult ToLoginResult(SocialLoginResult login)
    {
        LogFailure("Login", login);
        return new FacebookLoginResult(FacebookAccessToken.From(login.Token), login.Error, login.Values, login.Raw, login.IsCancelled);
    }

    /// <summary>
    /// An error takes precedence, so a sign-in with both an error and the cancelled flag is logged
    /// only as an error.
    /// </summary>
    private static void LogFailure(string operation, SocialLoginResult login)
    {
        if (!string.IsNullOrEmpty(login.Error))
        {
            // The doubled braces leave placeholders for the logger. For "Login" the format becomes
            // "FacebookWrapper.Login(): failed with error={0}, raw={1}."
            Log<FacebookWrapper>.Error($"FacebookWrapper.{operation}(): failed with error={{0}}, raw={{1}}.", login.Error, login.Raw);
        }
        else if (login.IsCancelled)
        {
            Log<FacebookWrapper>.Trace($"FacebookWrapper.{operation}(): cancelled.");
        }
    }
}
