/*
 * Keeps the setting names, permissions, storage keys and messages of the social network code in
 * one place, so that code which shares a value uses the same text.
 */
namespace Vrelworks.Framework.Services.Facebook;

public static class FacebookServiceConsts
{
    public const string FacebookDetailedProfileFlag = "FacebookDetailedProfileFlag";
    public const string UserFriendsPermission = "user_friends";
    public const string PublicProfilePermission = "public_profile";
    /// <summary>
    /// GetFriends passes this text to its failure callback as the error, whereas GetPicture only
    /// logs it.
    /// </summary>
    public const string LimitedLoginApiRestrictionError = "Cannot make the Graph call due the Limited Login active";

    /// <summary>The base URL for profile pictures.</summary>
    internal const string GraphUrl = "https://graph.people.example/";

    /// <summary>
    /// Names a stored value: with a different text, IsBound would no longer find the flag saved
    /// under this one.
    /// </summary>
    internal const string BoundKey = "facebookBound";
    internal const string LoginTypeKey = "facebookLoginTypeKey";
    internal const string UserIdKey = "facebookUserId";
}

/// <summary>Constants shared by the social network services.</summary>
public static class SocialNetworkServicesConsts
{
    public const string ContextName = "SocialNetworkService";
    public const string SdkVersion = "4.10.0";
}
