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
internal sealed class SessionKeeper(IQdkService qdkService, IQIdentityService identity)
{
    private static readonly TimeSpan LookForNetwork = TimeSpan.FromSeconds(1);

    public void Start()
    {
        if (qdkService.Qdk?.Get<ServiceClientBase>() is { } client)
        {
            // The service itself hears of it first, and begins a login.
            client.SessionExpired += WatchAgain;
            identity.OnLegacyFlowUsageStateChanged += WatchAgain;
            _ = Watch();
        }

        void WatchAgain(object? sender, EventArgs args) => MainThread.Post(() => _ = Watch());
    }

    /// <summary>
    /// An answer that cannot be read counts too: it is what busy servers, and doors of hotels, give. So does an account that is gone: it was
    /// forgotten, and the next login begins a new one.
    /// </summary>
    private static bool MayPass(Result<LoginError> login) => !login.IsSuccessful && login.ErrorValue is LoginError.Unknown
        or LoginError.NoConnection
        or LoginError.ServerInternal
        or LoginError.ServiceError
        or LoginError.DataMalformed
        or LoginError.AccountNotFound
        or LoginError.InvalidInstallCredentials;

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
    }

    /// <summary>The end of the login that is under way, or else of a new one.</summary>
    private Task<Result<LoginError>> NextLogin()
    {
        var login = new TaskCompletionSource<Result<LoginError>>();
        qdkService.WhenLoggedIn(login.SetResult, false);
        return login.Task;
    }
}
