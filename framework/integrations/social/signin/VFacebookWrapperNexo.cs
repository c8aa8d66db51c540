using Outside;
using Outside.Social;
using Quenza.Authentication.Facebook;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>
/// Wraps the publisher's Facebook login. Adds events for each login and logout, and stores the player's user ID across restarts.
/// </summary>
/// <remarks>After the game's online services have been shut down (sunset phase 2), players can no longer sign in.</remarks>
public partial class VFacebookWrapperNexo : FacebookWrapperBase
{
    private readonly FacebookWrapperBase _inner = new FacebookWrapperNoOp();
    private readonly IPersistencyService? _persistencyService;

    public VFacebookWrapperNexo(FacebookWrapperBase inner, IPersistencyService persistencyService, DeviceInfoBase deviceInfo)
    {
        if (!Preconditions.NotNull(inner) || !Preconditions.NotNull(persistencyService) || !Preconditions.NotNull(deviceInfo))
        {
            return;
        }

        _inner = inner;
        _persistencyService = persistencyService;
        Log<VFacebookWrapperNexo>.Debug("FacebookWrapper wrapped successfully: {0}", inner);
    }

    public event EventHandler? OnInitComplete;

    public event EventHandler<FacebookLoginEventArgs>? OnLoggedIn;

    public event EventHandler<FacebookLoginErrorEventArgs>? OnLoginFailed;

    public event EventHandler? OnLoggedOut;

    public event EventHandler? OnSelfLoad;

    public event EventHandler<FacebookErrorEventArgs>? OnSelfLoadFailed;

    /// <summary>The result of the last login, or null if there was none.</summary>
    public FacebookLoginResult? LoginInfo { get; private set; }

    public FBUser? CurrentUser { get; private set; }

    public override bool IsInitialized => _inner.IsInitialized;

    public override bool IsLoggedIn => _inner.IsLoggedIn;

    public override FacebookAccessToken? CurrentAccessToken => _inner.CurrentAccessToken;

    public override FacebookAuthenticationToken? CurrentAuthenticationToken => _inner.CurrentAuthenticationToken;

    private static ISocialNetwork FacebookSdk => PlatformServices.SocialNetwork;

    public override Task Init(string? appId, string? clientToken)
    {
        if (SunsetActivation.IsPhase2)
        {
            OnInitComplete?.Invoke(this, EventArgs.Empty);
            return Task.CompletedTask;
        }

        var initTask = _inner.Init(appId, clientToken);
        initTask.ContinueOnMainThread(_ => OnInitComplete?.Invoke(this, EventArgs.Empty));
        return initTask;
    }

    public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions)
    {
        if (SunsetActivation.IsPhase2)
        {
            var result = new FacebookLoginResult(
                accessToken: null, "Sunset Phase 2 is active.", resultDictionary: null, rawResult: null, cancelled: false);
            return Task.FromResult(result);
        }

        Log<VFacebookWrapperNexo>.Debug("Limited login usage: {0}", false);
        var completion = new TaskCompletionSource<FacebookLoginResult>();
        _ = RunLogin(permissions, completion);
        return completion.Task;
    }

    public override void Logout()
    {
        _inner.Logout();
        ResetPersistency();
        OnLoggedOut?.Invoke(this, EventArgs.Empty);
    }

    /// <summary>Deletes the stored login without signing the player out.</summary>
    public void ResetPersistency()
    {
        _persistencyService?.SetBool(FacebookServiceConsts.BoundKey, false, flush: true);
        _persistencyService?.SetString(FacebookServiceConsts.UserIdKey, null, flush: true);
    }

    public string? GetTokenString() => LoginInfo?.AccessToken?.TokenString ?? LoginInfo?.AuthenticationToken?.TokenString;

    /// <summary>
    /// Returns the token of the last login in the format of the studio's services, or null if the player has not signed in.
    /// </summary>
    public FacebookToken? GetLegacyToken()
    {
        if (LoginInfo?.AccessToken is { } accessToken)
        {
            return new FacebookToken(accessToken);
        }

        return LoginInfo?.AuthenticationToken is { } authenticationToken ? new FacebookToken(authenticationToken) : null;
    }

    public string? GetUserId() => CurrentUser?.Id;

    public string? GetPersistentUserId() => _persistencyService?.GetString(FacebookServiceConsts.UserIdKey, null);

    public FBUser? GetCurrentUser() => CurrentUser;

    public bool IsBound() => _persistencyService?.GetBool(FacebookServiceConsts.BoundKey, false) == true;

    public bool IsLimitedLoginActive() => false;

    /// <summary>
    /// Lets the player send an app request with a message to friends. Returns the user IDs of the recipients, or null if it was not sent.
    /// </summary>
    public Task<string[]?> SendAppRequest(
        string message,
        string[]? friendIds,
        object? payload,
        object[]? filters,
        string[]? excludeIds,
        string? title = null,
        int? maxRecipients = null)
    {
        if (SunsetActivation.IsPhase2)
        {
            return Task.FromResult<string[]?>(null);
        }

        var payloadJson = payload == null ? null : Nexo.RecordJson.Write(payload);
        var request = new SocialRequest(message, friendIds, filters, excludeIds, maxRecipients, payloadJson, title);
        var completion = new TaskCompletionSource<string[]?>();
        FacebookSdk.SendRequest(request, result =>
        {
            var isSent = result is { IsCancelled: false, To.Count: > 0 } && string.IsNullOrEmpty(result.Error);
            completion.SetResult(isSent ? [.. result.To!] : null);
        });
        return completion.Task;
    }
}
