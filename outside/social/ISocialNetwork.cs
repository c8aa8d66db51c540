namespace Outside.Social;

/// <summary>The social network on which players have accounts. It answers each call once, in a later frame.</summary>
public interface ISocialNetwork
{
    /// <summary>Whether the rest may be used.</summary>
    bool IsInitialized { get; }

    /// <summary>Whether somebody is signed in, this time or since an earlier run.</summary>
    bool IsLoggedIn { get; }

    /// <summary>As what the program has presented itself; none before that.</summary>
    string? AppId { get; }

    /// <summary>None for players who are not followed.</summary>
    SocialToken? CurrentAccessToken { get; }

    /// <summary>Only for players who are not followed.</summary>
    SocialProof? CurrentProof { get; }

    SocialProfile? CurrentProfile { get; }

    /// <param name="onReady">Called when <see cref="IsInitialized"/> is true, each time.</param>
    void Init(SocialNetworkSettings settings, Action onReady);

    /// <summary>Says which rules for the player's data the network has to follow, such as "LDU"; it finds out the place itself where it is 0.</summary>
    void SetDataOptions(IReadOnlyList<string> options, int country, int state);

    /// <summary>Covers the game and lets the player sign in. When the answer comes, the present token is there already.</summary>
    void LogInWithReadPermissions(IReadOnlyList<string> permissions, Action<SocialLogin> onAnswer);

    /// <inheritdoc cref="LogInWithReadPermissions"/>
    void LogInWithPublishPermissions(IReadOnlyList<string> permissions, Action<SocialLogin> onAnswer);

    /// <summary>Signs in a player who does not want to be followed: there is a proof with that nonce, but nothing can be asked for him.</summary>
    void LogInLimited(IReadOnlyList<string> permissions, string nonce, Action<SocialLogin> onAnswer);

    /// <summary>May take effect a little later.</summary>
    void LogOut();

    /// <summary>Asks the network for something in the player's name, such as "/me/permissions".</summary>
    /// <param name="form">Sent with a POST.</param>
    void Ask(HttpMethod method, string path, IReadOnlyDictionary<string, string>? form, Action<SocialAnswer> onAnswer);

    /// <summary>Covers the game and lets the player send a request to friends.</summary>
    void SendRequest(SocialRequest request, Action<SocialRequestAnswer> onAnswer);
}
