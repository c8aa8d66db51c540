/*
 * Checks that the ad engine follows the player's account. The test stores a player ID, starts the
 * account service and the ads, and then changes the account twice. After each change, it waits
 * until both sides agree on the ID and compares the login data that the engine would use.
 */
using Framework.Tests.Analytics;
using Framework.Tests.Bridge;
using Quenza.Ads;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using AuthenticationFlowBase = Quenza.Authentication.V2.AuthenticationFlowBase;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Advertising;

/// <summary>Tests which player ID the ad engine uses.</summary>
public sealed class AdPlayerTests : BackendTest
{
    /// <summary>
    /// Read from the engine's static parameters on each access, so waiting code sees a new ID as
    /// soon as it is set.
    /// </summary>
    private static string? AdPlayerId => AdsRunnerBase.CmpParameters.PlayerId;

    [Fact]
    public void TheAdEngineUsesTheIdOfTheCurrentAccount()
    {
        const string storedPlayerId = "7";
        // The ID must be stored before the account service is loaded, so that the service starts
        // with this player.
        GetService<IPersistencyService>().SetString("quenza_qid", storedPlayerId, flush: true);
        var qdkService = ServiceUtils.LoadDependency<IQdkService, QdkService>();
        InitializeAds(qdkService);
        Assert.Equal(storedPlayerId, AdPlayerId);

        // The player receives an account of the identity service, and later replaces it with another one.
        ((QIdentityService)GetService<IQIdentityService>()).Migrator!.MarkAsQIdentityUser();
        AssertAdPlayerIsCurrentPlayer();
        Assert.True(WaitFor(qdkService.Qdk!.Get<AuthenticationFlowBase>().CreateAnonymousAccount()).IsSuccessful);
        AssertAdPlayerIsCurrentPlayer();

        void AssertAdPlayerIsCurrentPlayer()
        {
            // The account may be missing for a while during the change; the pattern then fails and
            // the wait goes on.
            WaitFor(() => qdkService.AccountDetails?.GameAccount is { } account && $"{account.PlayerId}" == AdPlayerId);
            var session = qdkService.Qdk!.Get<ServiceClientBase>().Session!;
            Assert.Equal(
                new UserAuthInfo($"{(int)session.Snid}", AdPlayerId, session.Token, null), QADEManager.Instance!.GetUserAuthInfo());
        }
    }

    private void InitializeAds(IQdkService qdkService)
    {
        AdsContext.Builder.Create(Context.GetInstance()).SetQADEAppId("7").SetAppLovin("key");
        var ads = InternalFactory.Create(new AdvertisingService());
        // The adapter receives its services before it is initialized, because it needs the
        // player's account from the start.
        ads.SetQidService(GetService<IQidService>());
        ads.SetQdkService(qdkService);
        ads.SetComplianceService(new FakeComplianceService());
        ads.Initialize();
        // Initialization finishes later, so the player ID must not be read before it is reported.
        WaitFor(() => ads.HasReportedInitialization);
    }
}
