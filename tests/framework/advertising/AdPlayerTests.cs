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

/// <summary>As whom the ad engine knows the player.</summary>
public sealed class AdPlayerTests : BridgeTest
{
    private static string? Known => AdsRunnerBase.CmpParameters.PlayerId;

    [Fact]
    public void WhoHasAnotherAccountIsNotTakenForThePlayerBefore()
    {
        Service<IPersistencyService>().SetString("quenza_qid", "7", true);
        var qdk = ServiceUtils.LoadDependency<IQdkService, QdkService>();
        AdsContext.Builder.Create(Context.GetInstance()).SetQADEAppId("7").SetAppLovin("key");
        var ads = InternalFactory.Create(new AdvertisingService());
        ads.SetQidService(Service<IQidService>());
        ads.SetQdkService(qdk);
        ads.SetComplianceService(new GrownUps());
        ads.Initialize();
        Await(() => ads.HasReportedInitialization);
        Assert.Equal("7", Known);

        ((QIdentityService)Service<IQIdentityService>()).Migrator!.MarkAsQIdentityUser();
        AssertFollows();
        Assert.True(Await(qdk.Qdk!.Get<AuthenticationFlowBase>().CreateAnonymousAccount()).IsSuccessful);
        AssertFollows();

        void AssertFollows()
        {
            Await(() => qdk.AccountDetails?.GameAccount is { } account && $"{account.PlayerId}" == Known);
            var session = qdk.Qdk!.Get<ServiceClientBase>().Session!;
            Assert.Equal(new UserAuthInfo($"{(int)session.Snid}", Known, session.Token, null), QADEManager.Instance!.GetUserAuthInfo());
        }
    }
}
