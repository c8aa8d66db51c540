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

public sealed class ProxyServiceTests : BackendTest
{
    private const string StudioTokenPath = "/get-auth-token";
    private const string PublisherTokenPath = "/get-integration-auth-token";

    private static QH4ProxyService Proxy => (QH4ProxyService)ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>();

    [Fact]
    public void ConcurrentCallersShareOneStoredToken()
    {
        var notifiedCallers = new List<int>();
        Proxy.GetQJwtToken(
            _ =>
            {
                notifiedCallers.Add(1);
                throw new InvalidOperationException("The barn door is stuck.");
            },
            onFail: null);
        Proxy.GetQJwtToken(_ => notifiedCallers.Add(2), onFail: null);
        var token = WaitFor(Proxy.GetQJwtTokenAsync())!;
        Assert.Equal([1, 2], notifiedCallers);
        Assert.Equal([StudioTokenPath, PublisherTokenPath], TakeRequestedPaths());
        Assert.StartsWith("JWT.ey", token.GetAuthorizationHeaderValue(), StringComparison.Ordinal);

        RestartGame();
        // A token is valid for one day, but is not used during its last five minutes.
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
        AddFault(FaultKind.Refusing, StudioTokenPath, 1);
        var task = new CacheVQJwtTokensTask(Proxy);
        WaitFor(() => task.Run() == FrameControlledTaskExecutionState.Done);
        Assert.NotNull(Proxy.GetCurrentQJwtToken());
        Assert.Equal([StudioTokenPath, StudioTokenPath, PublisherTokenPath], TakeRequestedPaths());
    }

    [Fact]
    public void TokensAreNeitherLoggedNorStoredInPlainText()
    {
        var token = WaitFor(Proxy.GetQJwtTokenAsync())!.TokenString!;
        var other = Proxy.GetCurrentVJwtToken()!.TokenString!;
        GetService<IPersistencyService>().PersistData();
        Assert.DoesNotContain(
            Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories).Select(AtomicFile.ReadText).Concat(Console.Lines),
            text => text.Contains(token, StringComparison.Ordinal) || text.Contains(other, StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("""{"status":"ok","authToken":"eyJhbGci""")]
    [InlineData("""{"status":"ok","authToken":{"text":"eyJhbGci"}}""")]
    [InlineData("""["eyJhbGci"]""")]
    public void ADamagedTokenIsRejectedAndNotLogged(string response)
    {
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Status = 200, Body = response });
        Assert.Null(WaitFor(Proxy.GetVJwtTokenAsync()));
        Assert.DoesNotContain(Console.Lines, static line => line.Contains("eyJ"));
        Assert.Contains(Console.Lines, static line => line.Contains("Auth token is either empty or not provided in response."));
    }

    [Theory]
    [InlineData(FaultKind.Expired, 1, true, new[] { PublisherTokenPath, StudioTokenPath, PublisherTokenPath })]
    [InlineData(FaultKind.Expired, null, false, new[] { PublisherTokenPath, StudioTokenPath, PublisherTokenPath })]
    [InlineData(FaultKind.Lost, null, false, new[] { PublisherTokenPath })]
    public void ARejectedTokenIsReplacedOnce(FaultKind fault, int? times, bool succeeds, string[] expectedPaths)
    {
        WaitFor(Proxy.GetVJwtTokenAsync());
        Assert.Equal([StudioTokenPath], TakeRequestedPaths());
        AddFault(fault, PublisherTokenPath, times);
        Assert.Equal(succeeds, WaitFor(Proxy.GetQJwtTokenAsync()) != null);
        Assert.Equal(expectedPaths, TakeRequestedPaths());

        // The next caller receives a new token without a delay.
        Backend.Faults.Clear();
        Assert.NotNull(WaitFor(Proxy.GetQJwtTokenAsync()));
    }

    [Theory]
    [InlineData("farm", 0, true)]
    [InlineData("another farm", 0, false)]
    [InlineData("farm", -1, false)]
    public void OnlyAValidTokenOfThisGameIsUsed(string issuer, int days, bool isUsed)
    {
        var claims = Convert.ToBase64String(Encoding.UTF8.GetBytes($$"""{"iss":"{{issuer}}"}""")).TrimEnd('=');
        GetService<IPersistencyService>().SetString(
            "VJWT_TOKEN_KEY_generic", new VJwtToken($"a.{claims}.c", VDateTime.UtcNow).ToJson(), true);
        Host.Now += TimeSpan.FromDays(days);
        Assert.Equal(isUsed, Proxy.GetCurrentVJwtToken() != null);
        Assert.Equal(issuer == "farm", GetService<IPersistencyService>().HasKey("VJWT_TOKEN_KEY_generic"));
    }

    [Fact]
    public void ScreeningResultsBelongToOnePlayer()
    {
        Backend.Records<object>("screenings").Set(
            GetService<Vrelworks.Framework.Services.User.IUserService>().GetUserId(),
            new { Result = "blocked", Blocked = new[] { "shop" } });
        Assert.Equal("blocked shop", ScreenPlayer("7"));
        Assert.Equal("blocked shop", ScreenPlayer("7"));
        Assert.Equal([StudioTokenPath, "/iap/screen"], TakeRequestedPaths());
        ScreenPlayer("8");
        Assert.Equal(["/iap/screen"], TakeRequestedPaths());

        string ScreenPlayer(string qid)
        {
            VPostIAPScreenResponse? response = null;
            Proxy.PostIAPScreen(qid, result => response = result, onError: null, useMemoryCache: true);
            WaitFor(() => response != null);
            return $"{response!.ScreenResult} {string.Join(' ', response.BlockedFeatures!)}";
        }
    }

    [Fact]
    public void TheCatalogueContainsAllProductData()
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
        Assert.Equal("", product.ValueStampText);
        Assert.Empty(WaitFor(Proxy.GetIAPCatalogAsync("mill", useMemoryCache: true))!.Products!);

        AddFault(FaultKind.Refusing, "/iap");
        Assert.Equal(503, Assert.Throws<URApiException>(() => WaitFor(Proxy.GetIAPCatalogAsync(null, true))).ApiError!.Value.StatusCode);
    }
}
