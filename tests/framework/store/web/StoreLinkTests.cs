/*
 * Follows links and direct visits from the game to the web store and checks the URL that is opened
 * at the end. A test changes settings first, then calls StartStore, then hands over a link with
 * OpenLink; the link arrives in ReceivedLinks, and its ProcessToken starts the work. Results come
 * some frames later in OpenedUrls or FailureEvents, so tests wait for a count before they assert.
 * Where a test expects nothing more to happen, it runs a few extra frames first. Several tests
 * also watch IsGiftCollectionEnabled, which is false while a link is being handled.
 */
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

/// <summary>Tests which links are followed, which page they open, and which hosts receive the player's token.</summary>
public sealed partial class StoreLinkTests : WebStoreTest
{
    /// <summary>The query of a link that opens the store. "L" and "T" stand for the locale and the player's token.</summary>
    private const string SignedQuery = "locale=L&currency=EUR&country_of_purchase=DEU&qv=spring%201&duuid=d-1&token=T";

    /// <summary>Only certain parameters are passed on: those of the store, and those that the game has permitted.</summary>
    [Theory]
    [InlineData("", SignedQuery)]
    [InlineData("&meta=a%26b&barn=red&utm_source=x&utm_source=y&mill=1", SignedQuery + "&utm_source=x%2Cy&meta=a%26b&barn=red")]
    public void ALinkOpensTheStoreSignedIn(string additionalParameters, string expectedQuery)
    {
        // Of the two permitted names, only "barn" occurs in the link and is passed on. "mill" is
        // not permitted and is dropped, while the two values of "utm_source" are joined to "x,y",
        // which is encoded as x%2Cy.
        Settings.PutData("WhiteListedUrlRedirectParameters", new List<string> { "barn", "shed" });
        StartStore();
        OpenLink(StoreLink + additionalParameters);
        // Processing only starts here. The URL is opened some frames later, once the player's
        // token has arrived, hence the wait.
        ReceivedLinks.Single().ProcessToken.Process();
        WaitFor(() => OpenedUrls.Count > 0);
        // The player ID differs between runs, so only its digits are matched. The anchors at both
        // ends make the test fail if any further parameter slips into the URL.
        Assert.Matches(
            $"^https://store\\.example/connect/gateway\\?player_id=[0-9]+&{Regex.Escape(expectedQuery)}$",
            RemoveVariableParts(OpenedUrls.Single()));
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
    public void OnlyTrustedLinksAreFollowed(string link, bool isFollowed)
    {
        StartStore();
        OpenLink(link);

        // Links to unknown pages of the store are also reported to the game, but processing them has no effect.
        ReceivedLinks.SingleOrDefault()?.ProcessToken.Process();
        // Gives a link that should be refused the time to open something by mistake, since the
        // check for an empty list would otherwise run before any work is done.
        Host.RunFrames(2);
        if (isFollowed)
        {
            WaitFor(() => OpenedUrls.Count > 0);
            Assert.StartsWith("https://store.example/connect/gateway?player_id=", OpenedUrls[0], StringComparison.Ordinal);
        }
        else
        {
            Assert.Empty(OpenedUrls);
        }

        // A refused link is dropped silently, so it counts neither as a visit nor as a failure.
        Assert.Empty(FailureEvents);

        // No link is being processed any more, so the game can collect gifts.
        Assert.True(IsGiftCollectionEnabled);
    }

    /// <summary>
    /// Opens the same link before and after the player's ID changes, which shows that the ID is
    /// looked up for each link and not kept from the first one.
    /// </summary>
    [Fact]
    public void LinksUseTheIdOfTheCurrentAccount()
    {
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        var qidService = ServiceLocator.Instance.GetService<IQidService>();
        StartStore();
        OpenLink(StoreLink);
        ReceivedLinks[0].ProcessToken.Process();
        WaitFor(() => OpenedUrls.Count == 1);
        // The old ID must be saved now, because the service returns the new one after the
        // migration and the wait below compares the two.
        var previousId = qidService.GetPersistedQid();
        Assert.Contains($"player_id={previousId}&", OpenedUrls[0], StringComparison.Ordinal);

        // The player receives an account of the identity service, which has another ID.
        ((QIdentityService)ServiceLocator.Instance.GetService<IQIdentityService>()).Migrator!.MarkAsQIdentityUser();
        // The new ID arrives only after some frames. A link processed earlier could still carry
        // the old one.
        WaitFor(() => qidService.GetPersistedQid() != previousId);
        OpenLink(StoreLink);
        // The list keeps the first link, so the second one is at index 1.
        ReceivedLinks[1].ProcessToken.Process();
        WaitFor(() => OpenedUrls.Count == 2);
        Assert.Contains($"player_id={qidService.GetPersistedQid()}&", OpenedUrls[1], StringComparison.Ordinal);
    }

    [Fact]
    public void OnlyOneVisitRunsAtATime()
    {
        ConnectOverNetwork();
        var store = StartStore();
        store.DirectAuthentication("/gold & more");
        // No frames are run between the two calls, so the first visit is still in progress and
        // this one is ignored without a failure event.
        store.DirectAuthentication("/too soon");
        WaitFor(() => OpenedUrls.Count == 1);
        // The wait ends at the first URL. These frames would reveal a second one that comes late.
        Host.RunFrames(2);
        // The landing page is encoded as a whole, so the "&" in "/gold & more" becomes %26 and
        // cannot begin a new parameter.
        const string expectedUrl = "https://store.example/connect/gateway?landing=%2Fgold%20%26%20more&token=T";
        Assert.Equal([expectedUrl], OpenedUrls.Select(RemoveVariableParts));
        Assert.Empty(FailureEvents);
    }

    /// <summary>
    /// An empty key removes the parameter completely instead of sending "checkout_key=" without a
    /// value.
    /// </summary>
    [Theory]
    [InlineData("k", "&checkout_key=k")]
    [InlineData("", "")]
    public void ACheckoutOpensThePageOfTheProduct(string checkoutKey, string expectedParameter)
    {
        StartStore().DirectCheckout("seed box", checkoutKey);
        WaitFor(() => OpenedUrls.Count == 1);
        // The space in the product code is encoded as %20, whereas the slash of the fixed landing
        // page stays as it is.
        const string checkoutUrl =
            "https://store.example/connect/gateway?token=T&landing=/checkout&product_id=seed%20box&utm_source=game_client";
        Assert.Equal([checkoutUrl + expectedParameter], OpenedUrls.Select(RemoveVariableParts));
        Assert.Empty(FailureEvents);
    }

    /// <summary>The player has one more VIP point at each visit.</summary>
    [Fact]
    public void EachVisitSendsTheCurrentPlayerData()
    {
        var store = StartStore();
        store.DirectAuthentication("/");
        WaitFor(() => OpenedUrls.Count == 1);
        // Lets the first visit finish after its page has opened, because a visit that begins
        // during another one is ignored.
        Host.RunFrames(2);
        store.DirectAuthentication("/");
        WaitFor(() => OpenedUrls.Count == 2);
        // Single requires that both visits share one visitor record. The amount "2" belongs to the
        // second visit, so the data of the first one has been replaced.
        var visitor = Backend.Records<JsonObject>("web store visitors").All().Single();
        Assert.Equal("""[{"key":"vip","amount":"2","currency_name":"vip"}]""", visitor["wallet"]!.ToJsonString());
    }

    /// <summary>
    /// One address has the wrong scheme and the other has none. Both end in a single failure event
    /// before any page is opened.
    /// </summary>
    [Theory]
    [InlineData("http://store.example")]
    [InlineData("store.example")]
    public void AVisitNeedsAnHttpsUrl(string storeUrl)
    {
        Settings.PutData("DirectAuthLink", storeUrl, updateIfExists: true);
        StartStore().DirectAuthentication("/");
        Host.RunFrames(2);
        Assert.Single(FailureEvents);
        Assert.Empty(OpenedUrls);
    }

    [Fact]
    public void ALinkThatStartsTheGameIsFollowed()
    {
        // The link arrives while no game is running, and the store is created only after the loop
        // has started again. The link must therefore be kept until then.
        GameLoop.Quit();
        DeepLinks.HandleLink(new Uri(StoreLink));
        GameLoop.Start(Host, static () => { });
        GameLoop.Resume();
        // The handler is passed in at the start because the link is already waiting, and it
        // processes the link as soon as it is reported.
        StartStore(static link => link.ProcessToken.Process());
        WaitFor(() => OpenedUrls.Count == 1);
        Assert.Empty(FailureEvents);
    }

    /// <summary>
    /// A link can open the web store, where the player may buy something. The game collects purchases as gifts, so it waits until the link
    /// has been processed.
    /// </summary>
    [Fact]
    public void APendingLinkDelaysGiftCollection()
    {
        // With this setting the store keeps a link to itself instead of raising the event, so
        // ReceivedLinks remains empty below.
        Settings.PutData("DoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall", true);
        Logger.GlobalSettings.Level = LogLevel.Debug;
        var store = StartStore();

        // Only the latest link is kept.
        OpenLink("https://store.example/store-open/900?qv=old&duuid=2");
        OpenLink(StoreLink);

        // Gift collection changes four times in this test: it is off while the store holds the
        // link, on once HasPendingDeepLink has handed it over, off again during processing, and on
        // at the end. HasPendingDeepLink thus has a side effect, and moving the calls would change
        // the results.
        Assert.Empty(ReceivedLinks);
        Assert.False(IsGiftCollectionEnabled);
        Assert.True(Console.Contains($"Added a Deep Link in pending state for WebStore: {StoreLink}"));

        // After this call, the game is responsible for the link.
        Assert.True(store.HasPendingDeepLink());
        Assert.True(IsGiftCollectionEnabled);
        Assert.Equal(StoreLink, store.GetPendingDeepLinkUrl());
        store.ProcessPendingDeepLink();
        Assert.False(IsGiftCollectionEnabled);
        WaitFor(() => OpenedUrls.Count == 1);
        // "spring" comes from the second link. The first one carried "old" in the same parameter.
        Assert.Contains("spring", OpenedUrls[0], StringComparison.Ordinal);
        Assert.False(store.HasPendingDeepLink());
        Assert.True(IsGiftCollectionEnabled);
    }

    [Fact]
    public void ALinkCanBeProcessedOnlyOnce()
    {
        // The browser refuses to open the page, so processing ends in a failure event.
        CanOpenBrowser = false;
        StartStore();
        OpenLink(StoreLink);
        var processToken = ReceivedLinks.Single().ProcessToken;

        // A second call is ignored while the first one is running, and throws an exception later.
        processToken.Process();
        processToken.Process();
        // The failure event marks the end of the first run. From then on, another call throws
        // instead of being ignored.
        WaitFor(() => FailureEvents.Count == 1);
        Host.RunFrames(2);
        var exception = Assert.Throws<InvalidOperationException>(processToken.Process);
        Assert.Equal("a QWebStoreDeepLinkProcessToken cannot use twice.", exception.Message);
    }

    /// <summary>
    /// Each failure event carries its own retry token, so the test fetches the latest one before
    /// each attempt. A retry with onlyOnce set to true is the last: the event of its failure has no
    /// token.
    /// </summary>
    [Fact]
    public void AFailedLinkCanBeRetriedUntilTheLastAttempt()
    {
        CanOpenBrowser = false;
        StartStore();
        OpenLink(StoreLink);
        ReceivedLinks.Single().ProcessToken.Process();
        WaitFor(() => FailureEvents.Count == 1);
        GetLastRetryToken()!.Retry(onlyOnce: false);
        WaitFor(() => FailureEvents.Count == 2);
        GetLastRetryToken()!.Retry(onlyOnce: true);
        WaitFor(() => FailureEvents.Count == 3);
        Assert.Null(GetLastRetryToken());
        // The first attempt and both retries got as far as the browser, which is counted even
        // though it opens nothing.
        Assert.Equal(3, OpenedUrls.Count);
    }

    /// <summary>The link lacks the parameter "qv".</summary>
    [Fact]
    public void AnIncompleteLinkCannotBeRetried()
    {
        StartStore();
        OpenLink("https://store.example/store-open/900?duuid=2");
        ReceivedLinks.Single().ProcessToken.Process();
        Host.RunFrames(2);
        // The helper reads the last failure event, so this line also requires that the incomplete
        // link has been reported as a failure.
        Assert.Null(GetLastRetryToken());
    }

    /// <summary>Both the link and the visit wait 30 seconds for the player's token.</summary>
    [Fact]
    public void AHangingLoginTimesOut()
    {
        // The backend stays silent from the start, so the request for the token never gets an
        // answer.
        Backend.Faults.Add(new Fault(FaultKind.Silent));
        var store = StartStore();
        OpenLink(StoreLink);
        ReceivedLinks.Single().ProcessToken.Process();
        store.DirectAuthentication("/");
        // The limit lies between the two checks: nothing has failed after 29 seconds, and both
        // waits have ended after 31.
        Host.Run(29);
        Assert.Empty(FailureEvents);
        Assert.False(IsGiftCollectionEnabled);
        Host.Run(2);
        // The link and the visit fail separately, each with its own event and log line, and gift
        // collection is released again.
        Assert.Equal(2, FailureEvents.Count);
        Assert.True(IsGiftCollectionEnabled);
        Assert.Equal(2, Console.Lines.Count(static line => line.EndsWith("QJwtToken retrieval has failed.", StringComparison.Ordinal)));
    }

    [Fact]
    public void DevelopersCanSimulateVisitsAndPurchases()
    {
        var receivedGifts = new List<string>();
        ContextBuilder.Create().BeginContext("ctx/crmservice").PutData("redeemgiftimpl", new GiftRecorder(receivedGifts));
        Settings.PutData("Host", new[] { "store.vrelworks.example" }, updateIfExists: true);
        // This store is assembled by hand, so it needs its context and the three services before
        // Initialize. The handler must be attached before SimulateBounce, which reports its link
        // through the event.
        using var store = new QWebStoreServiceInternal(new FakePlayerDataProvider());
        store.SetContext(Context.GetInstance());
        store.SetUserService(ServiceLocator.Instance.GetService<IUserService>());
        store.SetQidService(ServiceUtils.LoadDependency<IQidService, QidService>());
        store.SetQH4ProxyService(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>());
        store.Initialize();
        store.OnDeepLinkReceived += (_, link) => ReceivedLinks.Add(link);
        store.SimulateBounce();
        Assert.True(ReceivedLinks.Single().UrlWrapper.IsSimulation);
        store.SimulatePurchaseCompleted();

        // These are the products of each simulated purchase.
        Assert.Equal(["1 golemix_webstore_item1", "3 golemix_webstore_item2", "2 golemix_webstore_item3"], receivedGifts);
    }

    /// <summary>The store's own URL is not checked here, so the last value is accepted.</summary>
    [Theory]
    [InlineData("QuenzaAppId", 900, "Problem on context parameters : [ctx/qwebstoreservice]: Invalid:QuenzaAppId, ")]
    [InlineData("Host", "store.example", "Problem on context parameters : [ctx/qwebstoreservice]: Invalid:Host")]
    [InlineData("DirectAuthLink", 1, null)]
    public void InvalidSettingsAreReported(string key, object value, string? expectedReason)
    {
        Settings.PutData(key, value, updateIfExists: true);
        // The first two rows have the wrong type: a number as the app ID, and a single text where
        // the other test passes an array of hosts. An expected reason of null means that the
        // settings are valid, and the reported reason must then be null too.
        Assert.Equal(expectedReason == null, new QWebStoreServiceContextDef().Validate(out var reason));
        Assert.Equal(expectedReason, reason);
    }

    /// <summary>Replaces the player's token with "T" and the locale with "L".</summary>
    private static string RemoveVariableParts(string url) =>
        LocalePattern().Replace(TokenPattern().Replace(url, "token=T"), "locale=L");

    /// <summary>
    /// Matches up to the next "&amp;" and only values that begin with "JWT.". Any other token stays
    /// in the URL and makes the comparison fail.
    /// </summary>
    [GeneratedRegex("token=JWT\\.[^&]+")]
    private static partial Regex TokenPattern();

    [GeneratedRegex("locale=[^&]+")]
    private static partial Regex LocalePattern();

    private sealed class GiftRecorder(List<string> gifts) : ICRMServiceRedeemGift
    {
        /// <summary>
        /// Writes each gift as amount and product, such as "1 golemix_webstore_item1", so that a
        /// test can compare plain texts in order of delivery.
        /// </summary>
        public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
        {
            gifts.AddRange(redeemedGifts.Select(static gift => $"{gift.amount} {gift.product}"));
            return true;
        }
    }

    /// <summary>Returns the token for retrying the last failed link, or null if the link cannot be retried.</summary>
    private QWebStoreDeepLinkRetryToken? GetLastRetryToken() => ((QWebStoreDeepLinkProcessFailedEventArgs)FailureEvents[^1]).RetryToken;
}
