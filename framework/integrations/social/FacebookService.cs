/*
 * Holds the settings of the social login, the player's loaded profile and friends, and the events
 * that announce changes to them. The constructor stores the permissions, builds the score and
 * picture helpers around this instance and calls ChooseLoginType; Initialize later starts the SDK,
 * which answers through HandleInitCompleted. The token and user ID getters ask
 * IsLimitedLoginActive first, because the two login types keep their data in different SDK
 * properties. In phase 2 of the sunset, Initialize only logs a warning and IsLoggedIn returns
 * false.
 */
using Outside;
using Outside.Social;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Facebook;

/// <inheritdoc cref="IFacebookService"/>
public partial class FacebookService : AbstractService, IFacebookService
{
    private readonly bool _loadsDetailedProfile;
    private readonly IPersistencyService _persistencyService = ServiceLocator.Instance.GetService<IPersistencyService>();
    /// <summary>
    /// May be null; GetFriend then searches an empty array and returns null instead of throwing.
    /// </summary>
    private FBUser[]? _friends;
    private FBUser? _self;

    public FacebookService(string[]? readPermissions, string[]? publishPermissions, bool disableLimitedLogin)
    {
        _readPermissions = readPermissions;
        _publishPermissions = publishPermissions;
        _disableLimitedLogin = disableLimitedLogin;
        Score = new ScoreImplementation(this);
        Picture = new PictureImplementation(this);
        // Both conditions are needed: a setting that is missing counts as off, whatever the out
        // value holds.
        var hasSetting = Settings.GetInstance().TryGet(
            SocialNetworkServicesConsts.ContextName, FacebookServiceConsts.FacebookDetailedProfileFlag, out bool isDetailed, out _);
        _loadsDetailedProfile = hasSetting && isDetailed;
        ChooseLoginType();
    }

    public event EventHandler<FacebookLoginEventArgs>? OnLoggedIn;

    public event EventHandler<FacebookLoginErrorEventArgs>? OnLoginFailed;

    public event EventHandler? OnSelfLoad;

    public event EventHandler<FacebookErrorEventArgs>? OnSelfLoadFailed;

    public event EventHandler? OnFriendsLoad;

    public event EventHandler<FacebookErrorEventArgs>? OnFriendsLoadFailed;

    public event EventHandler? OnLoggedOut;

    public event EventHandler? OnScoreUpdate;

    public event EventHandler? OnInitComplete;

    public ScoreImplementation? Score { get; set; }

    public PictureImplementation? Picture { get; set; }

    private static ISocialNetwork FacebookSdk => PlatformServices.SocialNetwork;

    public void Awake()
    {
    }

    /// <summary>
    /// Starts listening for logouts through the publisher's sign-in, because they end this service's login as well. Otherwise, ad networks
    /// would still receive the data of the player who has signed out.
    /// </summary>
    public void Start() => ServiceLocator.Instance.GetServiceAsync<IQdkService>(qdkService =>
        qdkService.Qdk?.Get<VFacebookWrapperNexo>().OnLoggedOut += (_, _) => HandleLogoutCompleted());

    public void Destroy()
    {
    }

    public void Initialize()
    {
        // Leaves before the SDK is touched, so HandleInitCompleted is not called from here and the
        // caller learns of it only from the log.
        if (SunsetActivation.IsPhase2)
        {
            logger.Warn("Cannot initialize FacebookService due to Sunset.");
            return;
        }

        logger.Debug("Initiating...");
        InitializeNetwork();
    }

    /// <summary>
    /// The sunset check comes first, so in phase 2 the result is false even if the SDK still holds
    /// a session.
    /// </summary>
    public bool IsLoggedIn() => !SunsetActivation.IsPhase2 && FacebookSdk.IsLoggedIn;

    /// <summary>
    /// Reads a persisted flag instead of asking the SDK, so it can still be true when IsLoggedIn is
    /// false, for example in phase 2.
    /// </summary>
    public bool IsBound() => _persistencyService.GetBool(FacebookServiceConsts.BoundKey, false);

    public FBUser? GetMe() => _self;

    public FBUser[]? GetFriends() => _friends;

    public FBUser? GetFriend(string facebookUserId) => Array.Find(_friends ?? [], friend => friend.Id == facebookUserId);

    public void UpdateFBScore() => OnScoreUpdate?.Invoke(this, EventArgs.Empty);

    public string? GetCurrentAccessToken() => GetCurrentToken()?.GetTokenString();

    /// <summary>
    /// Wraps the token that the SDK holds at the time of the call, so a result that is kept does
    /// not follow a later login or logout.
    /// </summary>
    public IFacebookToken? GetCurrentToken()
    {
        if (IsLimitedLoginActive())
        {
            return FacebookSdk.CurrentIdentityToken is { } identityToken ? new FacebookToken(identityToken) : null;
        }

        return FacebookSdk.CurrentAccessToken is { } accessToken ? new FacebookToken(accessToken) : null;
    }

    /// <summary>
    /// Null if the profile or access token that belongs to the login type is missing. GetMyPicture
    /// passes the result on, and a null ID ends in its failure callback.
    /// </summary>
    public string? GetUserId() => IsLimitedLoginActive() ? FacebookSdk.CurrentProfile?.UserId : FacebookSdk.CurrentAccessToken?.UserId;

    private void InitializeNetwork()
    {
        var settings = new SocialNetworkSettings(Secrets.Get("facebook-app-id"), Secrets.Get("facebook-client-token"));
        FacebookSdk.Init(settings, HandleInitCompleted);
    }
}
