using Outside;
using Outside.Social;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;

namespace Quenza.Authentication.Facebook;

/// <summary>The Facebook of this device.</summary>
public class FacebookWrapper : FacebookWrapperBase
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);
    private Task? _init;

    public override bool IsInitialized => Network.IsInitialized;

    public override bool IsLoggedIn => Network.IsLoggedIn;

    public override FacebookAccessToken? CurrentAccessToken => FacebookAccessToken.From(Network.CurrentAccessToken);

    public override FacebookAuthenticationToken? CurrentAuthenticationToken => null;

    private static ISocialNetwork Network => PlatformServices.SocialNetwork;

    /// <summary>Asks once. When nothing comes back, this fails at once from then on, until <see cref="IsInitialized"/> says otherwise.</summary>
    public override Task Init(string? appId, string? clientToken) => _init ??= Begin(appId, clientToken);

    public override Task<FacebookLoginResult> Login(IEnumerable<string>? permissions)
    {
        if (!IsLoggedIn || CurrentAccessToken is not { } token)
        {
            return RefreshLogin(permissions);
        }

        Log<FacebookWrapper>.Trace("FacebookWrapper.Login(): already logged-in.");
        return Task.FromResult(new FacebookLoginResult(token, null, null, null, false));
    }

    public override Task<FacebookLoginResult> RefreshLogin(IEnumerable<string>? permissions)
    {
        var answer = new TaskCompletionSource<FacebookLoginResult>();
        Network.LogInWithReadPermissions([.. permissions ?? []], login => answer.TrySetResult(Convert(login)));
        return answer.Task;
    }

    public override void Logout()
    {
        try
        {
            Network.LogOut();
        }
        catch (Exception e)
        {
            Log<FacebookWrapper>.Error(e, "Couldn't log out of facebook");
        }
    }

    /// <summary>Whether players of this device sign in without being followed: none do.</summary>
    protected static bool IsUsingLimitedLogin() => false;

    /// <summary>Signs in a player who does not want to be followed. It is for wrappers of hosts that have such players.</summary>
    protected static Task<FacebookLoginResult> LimitedLoginInternal(IEnumerable<string>? permissions)
    {
        var answer = new TaskCompletionSource<FacebookLoginResult>();
        Network.LogInLimited([.. permissions ?? []], "", login =>
        {
            Report("LimitedLoginInternal", login);
            var token = login.Proof is { } proof ? new FacebookAuthenticationToken(proof.Text, proof.Nonce) : null;
            answer.TrySetResult(new FacebookLoginResult(null, token, login.Error, login.Values, login.Raw, login.IsCancelled));
        });
        return answer.Task;
    }

    private static async Task Begin(string? appId, string? clientToken)
    {
        if (Network.IsInitialized)
        {
            return;
        }

        var ready = new TaskCompletionSource<bool>();
        Network.Init(new SocialNetworkSettings(appId ?? "", clientToken ?? ""), () => ready.TrySetResult(true));
        if (await ready.Task.WithTimeoutStruct(Patience, null, null) == null)
        {
            throw new TimeoutException($"Facebook was not ready after {Patience.TotalSeconds} seconds.");
        }
    }

    private static FacebookLoginResult Convert(SocialLogin login)
    {
        Report("Login", login);
        return new FacebookLoginResult(FacebookAccessToken.From(login.Token), login.Error, login.Values, login.Raw, login.IsCancelled);
    }

    private static void Report(string operation, SocialLogin login)
    {
        if (!string.IsNullOrEmpty(login.Error))
        {
            Log<FacebookWrapper>.Error($"FacebookWrapper.{operation}(): failed with error={{0}}, raw={{1}}.", login.Error, login.Raw);
        }
        else if (login.IsCancelled)
        {
            Log<FacebookWrapper>.Trace($"FacebookWrapper.{operation}(): cancelled.");
        }
    }
}
