using Nexo;
using Quenza.Authentication;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Network.Http;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Sees to it that the player gets his session by itself: much waits for one without asking. A login that fails for a reason that may pass is
/// repeated, less and less often, and not before there is a network. Main thread only.
/// </summary>
internal sealed class SessionKeeper(IQdkService qdkService, IQIdentityService identity, IQidService qidService)
{
    private static readonly TimeSpan LookForNetwork = TimeSpan.FromSeconds(1);

    public void Start()
    {
        qdkService.Qdk!.Get<ServiceClientBase>().SessionExpired += (_, _) => Guard.FireAndForget(Watch());
        identity.OnLegacyFlowUsageStateChanged += (_, _) => Guard.FireAndForget(Watch());
        Guard.FireAndForget(Watch());
    }

    /// <summary>
    /// An answer that cannot be read counts too: it is what busy servers, and doors of hotels, give. So does an account that is gone: it was
    /// forgotten, and the next login begins a new one. And so does another proof that the service wants: the program does not ask the player for
    /// it by itself, but the service may do without it later.
    /// </summary>
    private static bool MayPass(Result<LoginError> login) => !login.IsSuccessful && login.ErrorValue is LoginError.Unknown
        or LoginError.NoConnection
        or LoginError.ServerInternal
        or LoginError.ServiceError
        or LoginError.DataMalformed
        or LoginError.AccountNotFound
        or LoginError.InvalidInstallCredentials
        or LoginError.SecurityChallenge
        or LoginError.SecuringCanceledLogin
        or LoginError.NoLoginAvailable;

    private async Task Watch()
    {
        for (var waits = new ExponentialBackOff(); MayPass(await NextLogin());)
        {
            await TaskUtil.Delay(TimeSpan.FromMilliseconds(waits.Next()));
            while (!Reachability.IsOnline)
            {
                await TaskUtil.Delay(LookForNetwork);
            }
        }

        if (!identity.ShouldUseLegacyAuthentication)
        {
            // It may be the session of another player than before, and others act on a new id.
            qidService.Get(null, null);
        }
    }

    /// <summary>The end of the login that is under way, or else of a new one.</summary>
    private Task<Result<LoginError>> NextLogin()
    {
        var login = new TaskCompletionSource<Result<LoginError>>();
        if (!qdkService.WhenLoggedIn(login.SetResult, false) && qdkService.LastLoginError != null)
        {
            _ = qdkService.Login();
        }

        return login.Task;
    }
}
