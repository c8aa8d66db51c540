namespace Outside.Social;

/// <summary>The social network on which players have accounts. It answers each call once, in a later frame.</summary>
public interface ISocialNetwork
{
    /// <summary>Whether the rest may be used.</summary>
    bool IsInitialized { get; }

    /// <summary>Whether somebody is signed in, this time or since an earlier run.</summary>
    bool IsLoggedIn { get; }

    SocialToken? CurrentAccessToken { get; }

    /// <param name="onReady">Called when <see cref="IsInitialized"/> is true.</param>
    void Init(SocialNetworkSettings settings, Action onReady);

    /// <summary>Covers the game and lets the player sign in. When the answer comes, the present token is there already.</summary>
    void LogInWithReadPermissions(IReadOnlyList<string> permissions, Action<SocialLogin> onAnswer);

    /// <summary>May take effect a little later.</summary>
    void LogOut();
}
