using Quenza.Authentication.Facebook;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>
/// Connects the game to the social network through the publisher's SDK. Friends, scores and profile pictures are not supported.
/// </summary>
public class FacebookServiceWrapper : AbstractService, IFacebookService
{
    private readonly string[]? _readPermissions;
    private readonly VFacebookWrapperNexo _wrapper;
    private readonly LoginChannelFacebookSettings _settings;

    public FacebookServiceWrapper(string[]? readPermissions, string[]? publishPermissions, bool disableLimitedLogin)
    {
        _readPermissions = readPermissions;
        var container = ServiceLocator.Instance.GetService<IQdkService>().Qdk!;
        _wrapper = container.Get<VFacebookWrapperNexo>();
        _settings = container.Get<LoginChannelFacebookSettings>();
    }

    public event EventHandler<FacebookLoginEventArgs>? OnLoggedIn
    {
        add => _wrapper.OnLoggedIn += value;
        remove => _wrapper.OnLoggedIn -= value;
    }

    public event EventHandler<FacebookLoginErrorEventArgs>? OnLoginFailed
    {
        add => _wrapper.OnLoginFailed += value;
        remove => _wrapper.OnLoginFailed -= value;
    }

    public event EventHandler? OnSelfLoad
    {
        add => _wrapper.OnSelfLoad += value;
        remove => _wrapper.OnSelfLoad -= value;
    }

    public event EventHandler<FacebookErrorEventArgs>? OnSelfLoadFailed
    {
        add => _wrapper.OnSelfLoadFailed += value;
        remove => _wrapper.OnSelfLoadFailed -= value;
    }

    public event EventHandler? OnFriendsLoad
    {
        add => LogEventUnsupported(nameof(OnFriendsLoad), "+=", "friends");
        remove => LogEventUnsupported(nameof(OnFriendsLoad), "-=", "friends");
    }

    public event EventHandler<FacebookErrorEventArgs>? OnFriendsLoadFailed
    {
        add => LogEventUnsupported(nameof(OnFriendsLoadFailed), "+=", "friends");
        remove => LogEventUnsupported(nameof(OnFriendsLoadFailed), "-=", "friends");
    }

    public event EventHandler? OnLoggedOut
    {
        add => _wrapper.OnLoggedOut += value;
        remove => _wrapper.OnLoggedOut -= value;
    }

    public event EventHandler? OnScoreUpdate
    {
        add => LogEventUnsupported(nameof(OnScoreUpdate), "+=", "score");
        remove => LogEventUnsupported(nameof(OnScoreUpdate), "-=", "score");
    }

    public event EventHandler? OnInitComplete
    {
        add => _wrapper.OnInitComplete += value;
        remove => _wrapper.OnInitComplete -= value;
    }

    public ScoreImplementation? Score
    {
        get
        {
            logger.Error("Score getter failed. New Facebook wrapper does not support Score yet.");
            return null;
        }

        set
        {
            // The interface requires a setter.
        }
    }

    public PictureImplementation? Picture
    {
        get
        {
            logger.Error("Picture getter failed. New Facebook wrapper does not support Picture yet.");
            return null;
        }

        set
        {
            // The interface requires a setter.
        }
    }

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void Initialize() => _ = _wrapper.Init(_settings.FacebookAppId, _settings.ClientToken);

    public void Login(Action? success, Action<LoginFailureReason>? failure)
    {
        _wrapper.Login(_readPermissions).ContinueOnMainThread((loginTask, hasResult) =>
        {
            var hasToken = hasResult && (loginTask.Result.AccessToken != null || loginTask.Result.AuthenticationToken != null);
            if (hasToken)
            {
                success?.Invoke();
            }
            else
            {
                failure?.Invoke(LoginFailureReason.RequestError);
            }
        });
    }

    public void Login() => _ = _wrapper.Login(_readPermissions);

    /// <summary>Signs the player out. Ignores the callbacks, because the publisher's SDK does not report a result.</summary>
    public void Logout(Action? success, Action? failure) => Logout();

    public void Logout() => _wrapper.Logout();

    public bool IsLoggedIn() => _wrapper.IsLoggedIn;

    public bool IsLimitedLoginActive() => _wrapper.IsLimitedLoginActive();

    public bool IsBound() => _wrapper.IsBound();

    public FBUser? GetMe() => _wrapper.CurrentUser;

    public FBUser? GetFriend(string facebookUserId)
    {
        LogFriendsUnsupported(nameof(GetFriend));
        return null;
    }

    public FBUser[]? GetFriends()
    {
        LogFriendsUnsupported(nameof(GetFriends));
        return null;
    }

    public void UpdateFBScore() => logger.Warn("UpdateFBScore() failed. New Facebook Wrapper cannot handle the Scores at the moment.");

    public string? GetCurrentAccessToken() => _wrapper.LoginInfo?.AccessToken?.TokenString;

    public IFacebookToken? GetCurrentToken() => _wrapper.GetLegacyToken();

    public string? GetUserId() => _wrapper.GetUserId() ?? _wrapper.GetPersistentUserId();

    public void RefreshFriends() => LogFriendsUnsupported(nameof(RefreshFriends));

    public void SendAppRequest(
        string message,
        string[]? friendIds,
        object? payload,
        object[]? filters,
        string[]? excludeIds,
        Action<string[]>? onComplete,
        Action? onFail)
    {
        _wrapper.SendAppRequest(message, friendIds, payload, filters, excludeIds).ContinueOnMainThread((requestTask, hasResult) =>
        {
            var recipients = hasResult ? requestTask.Result : null;
            if (recipients != null)
            {
                onComplete?.Invoke(recipients);
            }
            else
            {
                onFail?.Invoke();
            }
        });
    }

    private void LogFriendsUnsupported(string operation) =>
        logger.Warn(operation + "() failed. New Facebook Wrapper cannot handle the friends at the moment.");

    private void LogEventUnsupported(string eventName, string operation, string feature) =>
        logger.Warn($"{eventName} {operation} handler failed. New Facebook wrapper cannot handle the {feature} for the moment.");
}
