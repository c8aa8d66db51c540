using Backend;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

public sealed class RequirementsTests : BackendTest
{
    [Theory]
    [InlineData(AppId, null, null, new[] { "/qids/map", "/get-auth-token", "/get-integration-auth-token" })]
    [InlineData(AppId, "/qids/map", "Qid couldn't be fetched from QApi.", new[] { "/qids/map" })]
    [InlineData(AppId, "/get-auth-token", "QJwtToken couldn't be fetched from ProxyService.", new[] { "/qids/map", "/get-auth-token" })]
    [InlineData(" ", null, "Queue is empty. Finalizing now...", new[] { "/qids/map", "/get-auth-token", "/get-integration-auth-token" })]
    public void ARequestIsSentOnlyIfAllItsRequirementsAreMet(string appId, string? failingPath, string? error, string[] expectedPaths)
    {
        if (failingPath != null)
        {
            AddFault(FaultKind.Refusing, failingPath);
        }

        var client = new TestClient();
        client.SetQidService(ServiceUtils.LoadDependency<IQidService, QidService>());
        client.SetProxyService((QH4ProxyService)ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>());
        client.SetContext(Context.GetInstance());
        Context.GetInstance().PutData("ctx/qh4", "QuenzaAppId", appId, updateIfExists: true);
        bool? isReady = null;
        client.CheckRequirements(ready => isReady = ready);
        WaitFor(() => isReady != null);
        Assert.Equal(error == null, isReady);
        Assert.Equal(expectedPaths, TakeRequestedPaths());
        Assert.True(error == null || Console.Contains(error));
    }

    private sealed class TestClient : QApiServiceInternalAbstract
    {
        public void CheckRequirements(Action<bool> onChecked) => PreloadRequirements(
            data =>
            {
                if (PreRequirementsCheck(data, () => onChecked(false)))
                {
                    onChecked(data is { QAppId: AppId, Qid.Length: > 0, QJwtToken: not null });
                }
            },
            RequirementsOptions.Default);
    }
}
