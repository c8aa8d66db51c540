/*
 * Exercises the proxy client that obtains a studio token, exchanges it for a publisher token, and
 * uses the studio token for player screenings. Most checks compare the exact list of requested
 * paths, which shows what came from memory or storage and what was requested again.
 * TakeRequestedPaths empties that list, so a test calls it after its preparation to ignore those
 * requests. Expiry is tested by moving the host's clock, and errors by adding faults to the
 * backend.
 */
using System.Text;
using Backend;
using Nexo;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Bridge;

/// <summary>Tests the tokens, screening results and products that the game fetches from the studio's proxy.</summary>
public sealed class ProxyServiceTests : BackendTest
{
    private const string StudioTokenPath = "/get-auth-token";
    private const string PublisherTokenPath = "/get-integration-auth-token";
    private const string ScreeningPath = "/iap/screen";
    /// <summary>
    /// The studio's token is stored under this key, which lets a test plant a token of its own.
    /// </summary>
    private const string StudioTokenKey = "VJWT_TOKEN_KEY_generic";

    /// <summary>
    /// The service is looked up at each access, so that a test uses the current instance after
    /// RestartGame.
    /// </summary>
    private static QH4ProxyService Proxy => (QH4ProxyService)ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>();

    [Fact]
    public void ConcurrentCallersShareOneToken()
    {
        var notifiedCallers = new List<string>();
        // This callback throws after it has recorded its call. The second callback and the waiting
        // task must still be served, in the order of their registration.
        Proxy.GetQJwtToken(
            _ =>
            {
                notifiedCallers.Add("first");
                throw new InvalidOperationException("An exception in one callback must not stop the others.");
            },
            onFail: null);
        Proxy.GetQJwtToken(_ => notifiedCallers.Add("second"), onFail: null);
        var token = WaitFor(Proxy.GetQJwtTokenAsync())!;
        Assert.Equal(["first", "second"], notifiedCallers);
        // The studio's token is needed to request the publisher's, so it comes first. Each path
        // appears once although there were three callers.
        Assert.Equal([StudioTokenPath, PublisherTokenPath], TakeRequestedPaths());
        Assert.StartsWith("JWT.ey", token.GetAuthorizationHeaderValue(), StringComparison.Ordinal);
    }

    /// <summary>A token is valid for one day, but is not used during its last five minutes.</summary>
    [Fact]
    public void AStoredTokenIsUsedUntilShortlyBeforeItExpires()
    {
        var token = WaitFor(Proxy.GetQJwtTokenAsync())!;
        _ = TakeRequestedPaths();
        // After the restart the tokens can come only from storage, and the empty list of requests
        // at the end confirms that.
        RestartGame();

        // This is 23 hours and 55 minutes. The clock first moves to one second before that limit,
        // where the token is still returned, and then two seconds further, which is one second
        // past it.
        var usableTime = TimeSpan.FromDays(1) - TimeSpan.FromMinutes(5);
        Host.Now += usableTime - TimeSpan.FromSeconds(1);
        Assert.Equal(token.TokenString, Proxy.GetCurrentQJwtToken()!.TokenString);
        Assert.NotNull(Proxy.GetCurrentVJwtToken());
        Host.Now += TimeSpan.FromSeconds(2);
        Assert.Null(Proxy.GetCurrentQJwtToken());
        Assert.Empty(TakeRequestedPaths());
    }

    [Fact]
    public void FailedTokenPrefetchingIsRetried()
    {
        // The fault hits only the first studio request. The expected paths therefore contain that
        // path twice, followed by the publisher's, which is not requested before a studio token
        // exists.
        AddFault(FaultKind.Refusing, StudioTokenPath, times: 1);
        var prefetchTask = new CacheVQJwtTokensTask(Proxy);
        // The task works in steps, so Run is called until it reports that it is done.
        WaitFor(() => prefetchTask.Run() == FrameControlledTaskExecutionState.Done);
        Assert.NotNull(Proxy.GetCurrentQJwtToken());
        Assert.Equal([StudioTokenPath, StudioTokenPath, PublisherTokenPath], TakeRequestedPaths());
    }

    [Fact]
    public void TokensAreNeitherLoggedNorStoredInPlainText()
    {
        var publisherToken = WaitFor(Proxy.GetQJwtTokenAsync())!.TokenString!;
        var studioToken = Proxy.GetCurrentVJwtToken()!.TokenString!;
        // The data has to be written before the files are read, otherwise the search could miss
        // tokens that are still held in memory.
        GetService<IPersistencyService>().PersistData();

        string[] storedTexts = [.. Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories).Select(AtomicFile.ReadText)];
        // Assert.All accepts an empty collection, so this line makes sure that there are files to
        // check.
        Assert.NotEmpty(storedTexts);
        Assert.All(storedTexts.Concat(Console.Lines), text =>
        {
            Assert.DoesNotContain(publisherToken, text, StringComparison.Ordinal);
            Assert.DoesNotContain(studioToken, text, StringComparison.Ordinal);
        });
    }

    /// <summary>All tokens begin with "eyJ".</summary>
    [Theory]
    [InlineData("""{"status":"ok","authToken":"eyJhbGci""")]
    [InlineData("""{"status":"ok","authToken":{"text":"eyJhbGci"}}""")]
    [InlineData("""["eyJhbGci"]""")]
    public void ADamagedTokenIsRejectedAndNotLogged(string response)
    {
        // The status 200 sends the damaged body to the parser. The three bodies are cut off, have
        // an object in place of the text, and have an array in place of the object.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Status = 200, Body = response });
        Assert.Null(WaitFor(Proxy.GetVJwtTokenAsync()));
        Assert.DoesNotContain(Console.Lines, static line => line.Contains("eyJ"));
        Assert.Contains(Console.Lines, static line => line.Contains("Auth token is either empty or not provided in response."));
    }

    /// <summary>
    /// If the proxy rejects the studio's token, the game requests both tokens again. Other errors are not related to the token.
    /// </summary>
    [Theory]
    [InlineData(FaultKind.Expired, 1, true, new[] { PublisherTokenPath, StudioTokenPath, PublisherTokenPath })]
    [InlineData(FaultKind.Expired, null, false, new[] { PublisherTokenPath, StudioTokenPath, PublisherTokenPath })]
    [InlineData(FaultKind.Lost, null, false, new[] { PublisherTokenPath })]
    public void ARejectedTokenIsReplacedOnce(FaultKind fault, int? failingRequestCount, bool isSuccessful, string[] expectedPaths)
    {
        // The studio's token is fetched in advance and its path is taken from the list, so the
        // expected paths begin with the publisher's request.
        WaitFor(Proxy.GetVJwtTokenAsync());
        Assert.Equal([StudioTokenPath], TakeRequestedPaths());
        // With a count of 1, the first publisher request fails and the one after the new studio
        // token succeeds. With null, the fault stays, so the second attempt fails too and there is
        // no third.
        AddFault(fault, PublisherTokenPath, failingRequestCount);
        Assert.Equal(isSuccessful, WaitFor(Proxy.GetQJwtTokenAsync()) != null);
        Assert.Equal(expectedPaths, TakeRequestedPaths());

        // The next caller receives a new token without a delay.
        Backend.Faults.Clear();
        Assert.NotNull(WaitFor(Proxy.GetQJwtTokenAsync()));
    }

    /// <summary>
    /// The issuer is the app ID of the game. If the clock shows a time before the token was issued, the token is not used, but it is not
    /// deleted either.
    /// </summary>
    [Theory]
    [InlineData("farm", 0, true, true)]
    [InlineData("another farm", 0, false, false)]
    [InlineData("farm", -1, false, true)]
    public void OnlyAValidTokenOfThisGameIsUsed(string issuer, int daysSinceIssue, bool isUsed, bool isKept)
    {
        // A JWT consists of three parts separated by dots, and its Base64 has no padding. The
        // claims for "farm" are 14 bytes long, which would otherwise end with one "=".
        var claims = Convert.ToBase64String(Encoding.UTF8.GetBytes($$"""{"iss":"{{issuer}}"}""")).TrimEnd('=');
        var token = new VJwtToken($"header.{claims}.signature", VDateTime.UtcNow);
        var storage = GetService<IPersistencyService>();
        // The token is planted before the test first accesses Proxy, so that the proxy finds it in
        // storage.
        storage.SetString(StudioTokenKey, token.ToJson(), flush: true);

        // A value of -1 moves the clock to a day before the token was issued. The token may become
        // usable once the clock is correct again, so it is kept, while a token of another issuer
        // is removed.
        Host.Now += TimeSpan.FromDays(daysSinceIssue);
        Assert.Equal(isUsed, Proxy.GetCurrentVJwtToken() != null);
        // This check has to follow GetCurrentVJwtToken, because reading the token is what removes
        // an unsuitable one.
        Assert.Equal(isKept, storage.HasKey(StudioTokenKey));
    }

    /// <summary>A screening determines which features a player may use.</summary>
    [Fact]
    public void ScreeningResultsAreCachedForEachPlayer()
    {
        Backend.Records<object>("screenings").Set(
            GetService<Vrelworks.Framework.Services.User.IUserService>().GetUserId(),
            new { Result = "blocked", Blocked = new[] { "shop" } });
        Assert.Equal("blocked shop", ScreenPlayer("7"));
        Assert.Equal("blocked shop", ScreenPlayer("7"));
        // The second screening of player "7" causes no request. The studio's token is fetched once
        // and then reused for player "8", who needs only a screening.
        Assert.Equal([StudioTokenPath, ScreeningPath], TakeRequestedPaths());

        ScreenPlayer("8");
        Assert.Equal([ScreeningPath], TakeRequestedPaths());

        string ScreenPlayer(string qid)
        {
            VPostIAPScreenResponse? response = null;
            // There is no error callback, so a failed screening leaves the response null and the
            // wait below can't succeed.
            Proxy.PostIAPScreen(qid, result => response = result, onError: null, useMemoryCache: true);
            WaitFor(() => response != null);
            return $"{response!.ScreenResult} {string.Join(' ', response.BlockedFeatures!)}";
        }
    }

    [Fact]
    public void TheCatalogueContainsAllDataOfTheStoresProducts()
    {
        Backend.Records<object>("products").Set("gems", new
        {
            productCode = "gems",
            productType = "consumable",
            price = 1.99,
            adjustments = new { gem = 5 },
            stores = new[] { "barn" },
        });
        var product = Assert.Single(WaitFor(Proxy.GetIAPCatalogAsync("barn", useMemoryCache: true))!.Products!);
        Assert.Equal("gems", product.ProductCode);
        Assert.Equal("consumable", product.StoreType);
        Assert.Equal(1.99f, product.Price);
        Assert.Equal(5, product.Adjustments!["gem"]);
        // The record has no such text, and the product then holds an empty string rather than
        // null.
        Assert.Equal("", product.ValueStampText);
        // The catalogue of "barn" is already in the memory cache at this point, but it must not be
        // returned for another store.
        Assert.Empty(WaitFor(Proxy.GetIAPCatalogAsync("mill", useMemoryCache: true))!.Products!);
    }

    [Fact]
    public void AFailedCatalogueRequestThrows()
    {
        AddFault(FaultKind.Refusing, "/iap");
        // The token methods report a failure as null, but this one throws an exception that
        // carries the status of the response.
        var exception = Assert.Throws<URApiException>(() => WaitFor(Proxy.GetIAPCatalogAsync(storeKeyFilter: null, useMemoryCache: true)));
        Assert.Equal(DefaultFaultStatus, exception.ApiError!.Value.StatusCode);
    }
}
