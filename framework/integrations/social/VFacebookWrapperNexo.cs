using Quenza.Authentication.Facebook;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Facebook as the studio lets the publisher's sign-in use it. Nothing is asked of it any more once the game's service ends.</summary>
public class VFacebookWrapperNexo(FacebookWrapperBase inner) : FacebookWrapperBase
{
    public override bool IsInitialized => inner.IsInitialized;

    public override bool IsLoggedIn => inner.IsLoggedIn;

    public override FacebookAccessToken? CurrentAccessToken => inner.CurrentAccessToken;

    public override FacebookAuthenticationToken? CurrentAuthenticationToken => inner.CurrentAuthenticationToken;

    public override Task Init(string? appId, string? clientToken) =>
        SunsetActivation.IsPhase2 ? Task.CompletedTask : inner.Init(appId, clientToken);

    public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions) => SunsetActivation.IsPhase2
        ? Task.FromResult(new FacebookLoginResult(null, "Sunset Phase 2 is active.", null, null, false))
        : inner.Login(permissions);

    public override void Logout() => inner.Logout();
}
