using Quenza.Core.QLogger;

namespace Quenza.Authentication.Facebook;

/// <summary>The application's Facebook ID and the permissions that players are asked for.</summary>
public sealed class LoginChannelFacebookSettings
{
    public static readonly IReadOnlyList<string> DefaultPermissions = ["email"];

    /// <param name="permissions">The requested permissions, or null for <see cref="DefaultPermissions"/>.</param>
    /// <param name="facebookWrapper">Stored for the application. The login channel uses its own wrapper.</param>
    public LoginChannelFacebookSettings(
        string? fbAppId, IEnumerable<string>? permissions, FacebookWrapperBase? facebookWrapper, string? clientToken)
    {
        if (string.IsNullOrEmpty(fbAppId))
        {
            Log<LoginChannelFacebookSettings>.Trace("Facebook AppId cannot be null");
            return;
        }

        FacebookAppId = fbAppId;
        FacebookPermissions = permissions ?? DefaultPermissions;
        FacebookWrapper = facebookWrapper;
        ClientToken = clientToken;
    }

    public string? FacebookAppId { get; }

    public IEnumerable<string>? FacebookPermissions { get; }

    public string? ClientToken { get; }

    public FacebookWrapperBase? FacebookWrapper { get; }
}
