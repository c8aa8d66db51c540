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

public sealed class ProxyServiceTests : BridgeTest
{
    private const string StudioToken = "/get-auth-token";
    private const string PublisherToken = "/get-integration-auth-token";

    private static QH4ProxyService Proxy => (QH4ProxyService)ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>();

    [Fact]
    public void HoweverManyAskATokenIsFetchedOnceAndOutlivesTheProgram()
    {
        var told = new List<int>();
        Proxy.GetQJwtToken(
            _ =>
            {
                told.Add(1);
                throw new InvalidOperationException("The barn door is stuck.");
            },
            null);
        Proxy.GetQJwtToken(_ => told.Add(2), null);
        var token = Await(Proxy.GetQJwtTokenAsync())!;
        Assert.Equal([1, 2], told);
        Assert.Equal([StudioToken, PublisherToken], Paths);
        Assert.StartsWith("JWT.ey", token.GetAuthorizationHeaderValue(), StringComparison.Ordinal);

        Restart();
        Host.Now += TimeSpan.FromSeconds(86_099);
        Assert.Equal(token.TokenString, Proxy.GetCurrentQJwtToken()!.TokenString);
        Assert.NotNull(Proxy.GetCurrentVJwtToken());
        Host.Now += TimeSpan.FromSeconds(2);
        Assert.Null(Proxy.GetCurrentQJwtToken());
        Assert.Empty(Paths);
    }

    [Fact]
    public void WhoFetchesTokensAheadTriesAgain()
    {
        Fail(FaultKind.Refusing, StudioToken, 1);
        var task = new CacheVQJwtTokensTask(Proxy);
        Await(() => task.Run() == FrameControlledTaskExecutionState.Done);
        Assert.NotNull(Proxy.GetCurrentQJwtToken());
        Assert.Equal([StudioToken, StudioToken, PublisherToken], Paths);
    }

    [Fact]
    public void TokensLieOnNoDiskAndInNoLogAsTheyAre()
    {
        var token = Await(Proxy.GetQJwtTokenAsync())!.TokenString!;
        var other = Proxy.GetCurrentVJwtToken()!.TokenString!;
        Service<IPersistencyService>().PersistData();
        Assert.DoesNotContain(
            Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories).Select(AtomicFile.ReadText).Concat(Console.All),
            text => text.Contains(token, StringComparison.Ordinal) || text.Contains(other, StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("""{"status":"ok","authToken":"eyJhbGci""")]
    [InlineData("""{"status":"ok","authToken":{"text":"eyJhbGci"}}""")]
    [InlineData("""["eyJhbGci"]""")]
    public void ADamagedTokenIsNoneAndReachesNoLog(string answer)
    {
        World.Faults.Add(new Fault(FaultKind.Refusing) { Status = 200, Body = answer });
        Assert.Null(Await(Proxy.GetVJwtTokenAsync()));
        Assert.DoesNotContain(Console.All, static line => line.Contains("eyJ"));
        Assert.Contains(Console.All, static line => line.Contains("Auth token is either empty or not provided in response."));
    }

    [Theory]
    [InlineData(FaultKind.Expired, 1, true, new[] { PublisherToken, StudioToken, PublisherToken })]
    [InlineData(FaultKind.Expired, null, false, new[] { PublisherToken, StudioToken, PublisherToken })]
    [InlineData(FaultKind.Lost, null, false, new[] { PublisherToken })]
    public void ATokenThatIsRefusedIsReplacedOnce(FaultKind fault, int? times, bool succeeds, string[] asked)
    {
        Await(Proxy.GetVJwtTokenAsync());
        Assert.Equal([StudioToken], Paths);
        Fail(fault, PublisherToken, times);
        Assert.Equal(succeeds, Await(Proxy.GetQJwtTokenAsync()) != null);
        Assert.Equal(asked, Paths);

        // The next one who asks is not kept waiting.
        World.Faults.Clear();
        Assert.NotNull(Await(Proxy.GetQJwtTokenAsync()));
    }

    [Theory]
    [InlineData("farm", 0, true)]
    [InlineData("another farm", 0, false)]
    [InlineData("farm", -1, false)]
    public void ATokenOfAnotherGameOrOfTheFutureIsNotUsed(string issuer, int days, bool isUsed)
    {
        var claims = Convert.ToBase64String(Encoding.UTF8.GetBytes($$"""{"iss":"{{issuer}}"}""")).TrimEnd('=');
        Service<IPersistencyService>().SetString("VJWT_TOKEN_KEY_generic", new VJwtToken($"a.{claims}.c", VDateTime.UtcNow).ToJson(), true);
        Host.Now += TimeSpan.FromDays(days);
        Assert.Equal(isUsed, Proxy.GetCurrentVJwtToken() != null);
        Assert.Equal(issuer == "farm", Service<IPersistencyService>().HasKey("VJWT_TOKEN_KEY_generic"));
    }

    [Fact]
    public void NobodyBuysOnTheWordOfAnother()
    {
        World.Records<object>("screenings").Set(Service<Vrelworks.Framework.Services.User.IUserService>().GetUserId(), new { Result = "blocked", Blocked = new[] { "shop" } });
        Assert.Equal("blocked shop", Screen("7"));
        Assert.Equal("blocked shop", Screen("7"));
        Assert.Equal([StudioToken, "/iap/screen"], Paths);
        Screen("8");
        Assert.Equal(["/iap/screen"], Paths);

        string Screen(string qid)
        {
            VPostIAPScreenResponse? verdict = null;
            Proxy.PostIAPScreen(qid, given => verdict = given, null, true);
            Await(() => verdict != null);
            return $"{verdict!.ScreenResult} {string.Join(' ', verdict.BlockedFeatures!)}";
        }
    }

    [Fact]
    public void TheCatalogueComesWithAllThatAProductIs()
    {
        World.Records<object>("products").Set("gems", new { productCode = "gems", productType = "consumable", price = 1.99, adjustments = new { gem = 5 }, stores = new[] { "barn" } });
        var product = Assert.Single(Await(Proxy.GetIAPCatalogAsync("barn", true))!.Products!);
        Assert.Equal(("gems", "consumable", 1.99f, 5, ""), (product.ProductCode, product.StoreType, product.Price, product.Adjustments!["gem"], product.ValueStampText));
        Assert.Empty(Await(Proxy.GetIAPCatalogAsync("mill", true))!.Products!);

        Fail(FaultKind.Refusing, "/iap");
        Assert.Equal(503, Assert.Throws<URApiException>(() => Await(Proxy.GetIAPCatalogAsync(null, true))).ApiError!.Value.StatusCode);
    }
}
