using Quenza.Core.QLogger;

namespace Quenza.Authentication.Facebook;

/// <summary>As what the application presents itself to Facebook, and what it wants to know of a player.</summary>
public sealed class LoginChannelFacebookSettings
{
    public static readonly IReadOnlyList<string> DefaultPermissions = ["email"];

    /// <param name="permissions">The default ones when there are none.</param>
    /// <param name="facebookWrapper">Kept for hosts; the channel has its own.</param>
    public LoginChannelFacebookSettings(
        string? fbAppId, IEnumerable<string>? permissions, FacebookWrapperBase? facebookWrapper, string? clientToken)
    {
        if (string.IsNullOrEmpty(fbAppId))
        {
            Log<LoginChannelFacebookSettings>.Trace("Facebook AppId cannot be null");
            return;
        }

        (FacebookAppId, FacebookPermissions) = (fbAppId, permissions ?? DefaultPermissions);
        (FacebookWrapper, ClientToken) = (facebookWrapper, clientToken);
    }

    public string? FacebookAppId { get; }

    public IEnumerable<string>? FacebookPermissions { get; }

    public string? ClientToken { get; }

    public FacebookWrapperBase? FacebookWrapper { get; }
}
