namespace Outside.Social;

/// <summary>A social network that players can use to sign in. Each callback is called once, in a later frame.</summary>
public interface ISocialNetwork
{
    /// <summary>Whether the network has been initialised. The other members can be used only after that.</summary>
    bool IsInitialized { get; }

    /// <summary>Whether a player is signed in. Players stay signed in when the program restarts.</summary>
    bool IsLoggedIn { get; }

    /// <summary>The app ID that the program used to initialise the network, or null if the network is not initialised.</summary>
    string? AppId { get; }

    /// <summary>The player's access token. Null after <see cref="LogInLimited"/>, which provides no access token.</summary>
    SocialAccessToken? CurrentAccessToken { get; }

    /// <summary>The identity token of a player who has signed in with <see cref="LogInLimited"/>. Null after a normal login.</summary>
    SocialIdentityToken? CurrentIdentityToken { get; }

    SocialProfile? CurrentProfile { get; }

    /// <param name="onReady">Called after each call to this method, once <see cref="IsInitialized"/> is true.</param>
    void Init(SocialNetworkSettings settings, Action onReady);

    /// <summary>Sets the privacy rules that the network must apply to the player's data, such as "LDU" (limited data use).</summary>
    /// <remarks>
    /// Country and state are numbers that the network defines. If both are 0, the network determines the location itself.
    /// </remarks>
    void SetDataOptions(IReadOnlyList<string> options, int country, int state);

    /// <summary>
    /// Pauses the game and lets the player sign in. When the callback is called, <see cref="CurrentAccessToken"/> is already set.
    /// </summary>
    void LogInWithReadPermissions(IReadOnlyList<string> permissions, Action<SocialLoginResult> onResult);

    /// <inheritdoc cref="LogInWithReadPermissions"/>
    void LogInWithPublishPermissions(IReadOnlyList<string> permissions, Action<SocialLoginResult> onResult);

    /// <summary>
    /// Signs in a player who does not want to be tracked. They receive an identity token with the given nonce, but no access to the
    /// network's API.
    /// </summary>
    void LogInLimited(IReadOnlyList<string> permissions, string nonce, Action<SocialLoginResult> onResult);

    /// <summary>Signs the player out. The player may remain signed in for a short time.</summary>
    void LogOut();

    /// <summary>Calls the network's API on behalf of the player, for example "/me/permissions".</summary>
    /// <param name="form">The form fields of a POST request.</param>
    void CallApi(HttpMethod method, string path, IReadOnlyDictionary<string, string>? form, Action<SocialResponse> onResponse);

    /// <summary>Pauses the game and lets the player send a request to friends.</summary>
    void SendRequest(SocialRequest request, Action<SocialRequestResult> onResult);
}
