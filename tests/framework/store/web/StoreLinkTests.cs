using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Backend;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.QWebStore;
using Vrelworks.Framework.Services.User;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Store.Web;

/// <summary>Which links are followed, where they lead, and who learns the player's token by them.</summary>
public sealed partial class StoreLinkTests : WebStoreTest
{
    private const string Signed = "locale=L&currency=EUR&country_of_purchase=DEU&qv=spring%201&duuid=d-1&token=T";

    [Theory]
    [InlineData("", Signed)]
    [InlineData("&meta=a%26b&barn=red&utm_source=x&utm_source=y&mill=1", Signed + "&utm_source=x%2Cy&meta=a%26b&barn=red")]
    public void ALinkLeadsToTheStoreSignedIn(string more, string expected)
    {
        Settings.PutData("WhiteListedUrlRedirectParameters", new List<string> { "barn", "shed" });
        Start();
        Come(Link + more);
        Received.Single().ProcessToken.Process();
        Await(() => Opened.Count > 0);
        Assert.Matches($"^https://store\\.example/connect/gateway\\?player_id=[0-9]+&{Regex.Escape(expected)}$", Plain(Opened.Single()));
    }

    [Theory]
    [InlineData("orchado://store.example/store-open/900?qv=1&duuid=2", true)]
    [InlineData("http://store.example/store-open/900?qv=1&duuid=2", true)]
    [InlineData("https://rosa@store.example:81/store-open/900/?qv=1&duuid=2", true)]
    [InlineData("https://store.example@fox.example/store-open/900?qv=1&duuid=2", false)]
    [InlineData("https://fox.example/store-open/900?qv=1&duuid=2", false)]
    [InlineData("https://store.example.fox.example/store-open/900?qv=1&duuid=2", false)]
    [InlineData("https://foxstore.example/store-open/900?qv=1&duuid=2", false)]
    [InlineData("https://store.example/store-open/9001?qv=1&duuid=2", false)]
    [InlineData("https://store.example/Store-Open/900?qv=1&duuid=2", false)]
    [InlineData("https://store.example/store-return/900?qv=1&duuid=2", false)]
    [InlineData("/store-open/900?qv=1&duuid=2", false)]
    [InlineData("orchado:moo", false)]
    public void TheTokenGoesToTheStudioAloneAndEncrypted(string link, bool isFollowed)
    {
        Start();
        Come(link);
        Received.SingleOrDefault()?.ProcessToken.Process();
        Host.RunFrames(2);
        if (isFollowed)
        {
            Await(() => Opened.Count > 0);
        }

        const string Gateway = "https://store.example/connect/gateway?player_id=";
        Assert.Equal(isFollowed, Opened.Exists(static address => address.StartsWith(Gateway, StringComparison.Ordinal)));
        Assert.Empty(Failed);
        Assert.True(AreGiftsCollected);
    }

    [Fact]
    public void WhoHasAnotherAccountComesUnderItsId()
    {
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        var qids = ServiceLocator.Instance.GetService<IQidService>();
        Start();
        Come(Link);
        Received[0].ProcessToken.Process();
        Await(() => Opened.Count == 1);
        var before = qids.GetPersistedQid();

        ((QIdentityService)ServiceLocator.Instance.GetService<IQIdentityService>()).Migrator!.MarkAsQIdentityUser();
        Await(() => qids.GetPersistedQid() != before);
        Come(Link);
        Received[1].ProcessToken.Process();
        Await(() => Opened.Count == 2);
        Assert.Contains($"player_id={before}&", Opened[0], StringComparison.Ordinal);
        Assert.Contains($"player_id={qids.GetPersistedQid()}&", Opened[1], StringComparison.Ordinal);
    }

    [Fact]
    public void VisitsFromTheGameGoOneByOne()
    {
        Connect();
        var store = Start();
        store.DirectAuthentication("/gold & more");
        store.DirectAuthentication("/too soon");
        Await(() => Opened.Count == 1);
        store.DirectCheckout("seed box", "k");
        Await(() => Opened.Count == 2);
        Host.RunFrames(2);
        store.DirectCheckout("seed box", "");
        Await(() => Opened.Count == 3);
        Assert.Equal(
            [
                "https://store.example/connect/gateway?landing=%2Fgold%20%26%20more&token=T",
                "https://store.example/connect/gateway?token=T&landing=/checkout&product_id=seed%20box&utm_source=game_client&checkout_key=k",
                "https://store.example/connect/gateway?token=T&landing=/checkout&product_id=seed%20box&utm_source=game_client",
            ],
            Opened.Select(Plain));
        Assert.Empty(Failed);
        var visitor = World.Records<JsonObject>("web store visitors").All().Single();
        Assert.Equal("""[{"key":"vip","amount":"3","currency_name":"vip"}]""", visitor["wallet"]!.ToJsonString());
    }

    [Theory]
    [InlineData("http://store.example")]
    [InlineData("store.example")]
    public void AVisitFromTheGameNeedsASafeAddress(string address)
    {
        Settings.PutData("DirectAuthLink", address, updateIfExists: true);
        Start().DirectAuthentication("/");
        Host.RunFrames(2);
        Assert.Single(Failed);
        Assert.Empty(Opened);
    }

    [Fact]
    public void TheLinkThatStartsTheGameCanBeFollowedAtOnce()
    {
        GameLoop.Quit();
        DeepLinks.HandleLink(new Uri(Link));
        GameLoop.Start(Host, static () => { });
        GameLoop.Resume();
        Start(static link => link.ProcessToken.Process());
        Await(() => Opened.Count == 1);
        Assert.Empty(Failed);
    }

    [Fact]
    public void AFirstLinkWaitsUntilTheGameAsksAndHoldsBackTheGifts()
    {
        Settings.PutData("DoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall", true);
        Logger.GlobalSettings.Level = LogLevel.Debug;
        var store = Start();
        Come("https://store.example/store-open/900?qv=old&duuid=2");
        Come(Link);
        Assert.Empty(Received);
        Assert.False(AreGiftsCollected);
        Assert.Contains(Console.All, static line => line.EndsWith($"Added a Deep Link in pending state for WebStore: {Link}", StringComparison.Ordinal));

        Assert.True(store.HasPendingDeepLink());
        Assert.True(AreGiftsCollected);
        Assert.Equal(Link, store.GetPendingDeepLinkUrl());
        store.ProcessPendingDeepLink();
        Assert.False(AreGiftsCollected);
        Await(() => Opened.Count == 1);
        Assert.Contains("spring", Opened[0], StringComparison.Ordinal);
        Assert.False(store.HasPendingDeepLink());
        Assert.True(AreGiftsCollected);
    }

    [Fact]
    public void ATokenIsGoodForOneUseAndAFailureForAnotherTry()
    {
        HasBrowser = false;
        Start();
        Come(Link);
        var first = Received.Single().ProcessToken;
        first.Process();
        first.Process();
        Await(() => Failed.Count == 1);
        Host.RunFrames(2);
        Assert.Equal("a QWebStoreDeepLinkProcessToken cannot use twice.", Assert.Throws<InvalidOperationException>(first.Process).Message);

        Retry(false);
        Await(() => Failed.Count == 2);
        Retry(true);
        Await(() => Failed.Count == 3);
        Assert.Null(((QWebStoreDeepLinkProcessFailedEventArgs)Failed[2]).RetryToken);
        Assert.Equal(3, Opened.Count);

        Come("https://store.example/store-open/900?duuid=2");
        Received[^1].ProcessToken.Process();
        Host.RunFrames(2);
        Assert.Null(((QWebStoreDeepLinkProcessFailedEventArgs)Failed[3]).RetryToken);
    }

    [Fact]
    public void ALoginThatHangsHoldsUpNothingForLong()
    {
        World.Faults.Add(new Fault(FaultKind.Silent));
        var store = Start();
        Come(Link);
        Received.Single().ProcessToken.Process();
        store.DirectAuthentication("/");
        Host.Run(29);
        Assert.Empty(Failed);
        Assert.False(AreGiftsCollected);
        Host.Run(2);
        Assert.Equal(2, Failed.Count);
        Assert.True(AreGiftsCollected);
        Assert.Equal(2, Console.All.Count(static line => line.EndsWith("QJwtToken retrieval has failed.", StringComparison.Ordinal)));
    }

    [Fact]
    public void DevelopersCanMakeUpAVisitAndItsGoods()
    {
        var goods = new List<string>();
        ContextBuilder.Create().BeginContext("ctx/crmservice").PutData("redeemgiftimpl", new Basket(goods));
        Settings.PutData("Host", new[] { "store.vrelworks.example" }, updateIfExists: true);
        using var store = new QWebStoreServiceInternal(new Rosa());
        store.SetContext(Context.GetInstance());
        store.SetUserService(ServiceLocator.Instance.GetService<IUserService>());
        store.SetQidService(ServiceUtils.LoadDependency<IQidService, QidService>());
        store.SetQH4ProxyService(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>());
        store.Initialize();
        store.OnDeepLinkReceived += (_, link) => Received.Add(link);
        store.SimulateBounce();
        Assert.True(Received.Single().UrlWrapper.IsSimulation);
        store.SimulatePurchaseCompleted();
        Assert.Equal(["1 golemix_webstore_item1", "3 golemix_webstore_item2", "2 golemix_webstore_item3"], goods);
    }

    [Theory]
    [InlineData("QuenzaAppId", 900, "Problem on context parameters : [ctx/qwebstoreservice]: Invalid:QuenzaAppId, ")]
    [InlineData("Host", "store.example", "Problem on context parameters : [ctx/qwebstoreservice]: Invalid:Host")]
    [InlineData("DirectAuthLink", 1, null)]
    public void WrongSettingsAreNamed(string key, object value, string? expected)
    {
        Settings.PutData(key, value, updateIfExists: true);
        Assert.Equal(expected == null, new QWebStoreServiceContextDef().Validate(out var reason));
        Assert.Equal(expected, reason);
    }

    private static string Plain(string address) => Language().Replace(Token().Replace(address, "token=T"), "locale=L");

    [GeneratedRegex("token=JWT\\.[^&]+")]
    private static partial Regex Token();

    [GeneratedRegex("locale=[^&]+")]
    private static partial Regex Language();

    private sealed class Basket(List<string> goods) : ICRMServiceRedeemGift
    {
        public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
        {
            goods.AddRange(redeemedGifts.Select(static gift => $"{gift.amount} {gift.product}"));
            return true;
        }
    }

    private void Retry(bool onlyOnce) => ((QWebStoreDeepLinkProcessFailedEventArgs)Failed[^1]).RetryToken!.Retry(onlyOnce);
}
