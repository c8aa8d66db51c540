/*
 * Runs the loading of request requirements through a small client derived from the API's abstract
 * base class. TryLoadRequirements connects the client to real ID and proxy services, writes the
 * app ID to the context and waits for a single yes or no. The tests compare the requested paths to
 * see how far the loading came before it ended.
 */
using Backend;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

/// <summary>Tests how the game loads the data that each request to the publisher needs: the app ID, the player's ID and a token.</summary>
public sealed class RequirementsTests : BackendTest
{
    [Theory]
    [InlineData(null, null, new[] { "/qids/map", "/get-auth-token", "/get-integration-auth-token" })]
    [InlineData("/qids/map", "Qid couldn't be fetched from QApi.", new[] { "/qids/map" })]
    [InlineData("/get-auth-token", "QJwtToken couldn't be fetched from ProxyService.", new[] { "/qids/map", "/get-auth-token" })]
    public void RequirementsAreLoadedUntilOneFails(string? failingPath, string? expectedError, string[] expectedPaths)
    {
        if (failingPath != null)
        {
            // The fault has no limit, so repeated attempts would fail too. The paths end with the
            // failing one, which shows that later requirements are not requested.
            AddFault(FaultKind.Refusing, failingPath);
        }

        Assert.Equal(expectedError == null, TryLoadRequirements(AppId));
        Assert.Equal(expectedPaths, TakeRequestedPaths());
        Assert.True(expectedError == null || Console.Contains(expectedError));
    }

    [Fact]
    public void ABlankAppIdDoesNotMeetTheRequirements()
    {
        // A blank ID is found only in the final check, after the loading has finished, so the
        // paths are the same as in a successful run.
        Assert.False(TryLoadRequirements(appId: " "));

        // The other requirements are loaded nevertheless.
        Assert.Equal(["/qids/map", "/get-auth-token", "/get-integration-auth-token"], TakeRequestedPaths());
        Assert.True(Console.Contains("Queue is empty. Finalizing now..."));
    }

    private bool TryLoadRequirements(string appId)
    {
        var client = new TestClient();
        client.SetQidService(ServiceUtils.LoadDependency<IQidService, QidService>());
        client.SetProxyService((QH4ProxyService)ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>());
        client.SetContext(Context.GetInstance());
        // The existing ID has to be replaced, otherwise the blank one would not reach the check.
        Context.GetInstance().PutData("ctx/qh4", "QuenzaAppId", appId, updateIfExists: true);
        // Null means that the client has not answered yet, so the wait can tell this from a
        // negative answer.
        bool? areRequirementsMet = null;
        client.CheckRequirements(areMet => areRequirementsMet = areMet);
        WaitFor(() => areRequirementsMet != null);
        return areRequirementsMet!.Value;
    }

    private sealed class TestClient : QApiServiceInternalAbstract
    {
        public void CheckRequirements(Action<bool> onChecked) => PreloadRequirements(
            data =>
            {
                // If a requirement is missing, the check reports that through the callback it
                // receives. The result is therefore passed on here only if the check succeeds.
                if (PreRequirementsCheck(data, () => onChecked(false)))
                {
                    // The data must also hold the expected app ID, a player ID that is not empty,
                    // and a token.
                    onChecked(data is { QAppId: AppId, Qid.Length: > 0, QJwtToken: not null });
                }
            },
            RequirementsOptions.Default);
    }
}
