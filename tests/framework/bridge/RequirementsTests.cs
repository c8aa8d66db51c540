using Backend;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

public sealed class RequirementsTests : BridgeTest
{
    [Theory]
    [InlineData(App, null, null, new[] { "/qids/map", "/get-auth-token", "/get-integration-auth-token" })]
    [InlineData(App, "/qids/map", "Qid couldn't be fetched from QApi.", new[] { "/qids/map" })]
    [InlineData(App, "/get-auth-token", "QJwtToken couldn't be fetched from ProxyService.", new[] { "/qids/map", "/get-auth-token" })]
    [InlineData(" ", null, "Queue is empty. Finalizing now...", new[] { "/qids/map", "/get-auth-token", "/get-integration-auth-token" })]
    public void ARequestIsMadeWithAllThatItNeedsOrNotAtAll(string appId, string? broken, string? error, string[] asked)
    {
        if (broken != null)
        {
            Fail(FaultKind.Refusing, broken);
        }

        var client = new Client();
        client.SetQidService(ServiceUtils.LoadDependency<IQidService, QidService>());
        client.SetProxyService((QH4ProxyService)ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>());
        client.SetContext(Context.GetInstance());
        Context.GetInstance().PutData("ctx/qh4", "QuenzaAppId", appId, true);
        bool? isReady = null;
        client.Ask(ready => isReady = ready);
        Await(() => isReady != null);
        Assert.Equal(error == null, isReady);
        Assert.Equal(asked, Paths);
        Assert.True(error == null || Console.All.Exists(line => line.Contains(error, StringComparison.Ordinal)));
    }

    private sealed class Client : QApiServiceInternalAbstract
    {
        public void Ask(Action<bool> done) => PreloadRequirements(
            data =>
            {
                if (PreRequirementsCheck(data, () => done(false)))
                {
                    done(data is { QAppId: App, Qid.Length: > 0, QJwtToken: not null });
                }
            },
            RequirementsOptions.Default);
    }
}
