/*
 * Runs custom content offers through the ad manager and the simulated plugin, and compares the
 * outcome with text lines. The constructor subscribes to the load and click events, each of which
 * adds one line to a shared list, and then starts a session. The class also acts as the browser,
 * so the addresses that the SDK opens are recorded. Most tests load offers and wait for the frames
 * that deliver the result, while the last one sends raw plugin messages instead.
 */
using Outside;
using Outside.Advertising;
using Outside.Pages;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests the offers of neighbours, a type of ad that the game draws itself.</summary>
public sealed class CustomContentTests : AdTestBase, IBrowser
{
    private readonly List<string> _events = [];
    private readonly List<string> _openedUrls = [];
    /// <summary>
    /// Holds the offers of the latest load event, which Dispose releases.
    /// </summary>
    private CustomContentBase[] _offers = [];

    public CustomContentTests()
    {
        PlatformServices.Browser = this;
        AdManager.OnCustomContentLoaded.AddListener((_, args) =>
        {
            // Null becomes an empty array, so a message without a slot and offers still gives
            // "loaded  ", with nothing after either space.
            _offers = args.customContents ?? [];
            var descriptions = _offers.Select(static offer => $"{offer.lineItemId}/{offer.slotName}/{offer.JSONPayloadString}");
            _events.Add($"loaded {args.adSlotName} {string.Join(' ', descriptions)}");
        });
        AdManager.OnCustomContentFailedToLoad.AddListener((_, args) => _events.Add($"not loaded {args.adSlotName} {args.errorMessage}"));
        AdManager.OnCustomContentHandledClick.AddListener(
            (_, args) => _events.Add($"opened {args.adSlotName} {args.lineItemId} {args.urlString}"));
        // Records only whether there is a reason, so the tests do not depend on its wording.
        AdManager.OnCustomContentFailedHandleClick.AddListener(
            (_, args) => _events.Add($"not opened {args.lineItemId}, has reason: {args.errorMessage?.Length > 0}"));
        StartSessionAndWait();
    }

    public override void Dispose()
    {
        // The offers go first, while the host still exists. The base class then checks the logged
        // exceptions.
        Array.ForEach(_offers, static offer => offer.Dispose());
        base.Dispose();
    }

    /// <summary>
    /// Accepts every address, so a link can only be refused before it gets here.
    /// </summary>
    bool IBrowser.Open(string address)
    {
        _openedUrls.Add(address);
        return true;
    }

    [Fact]
    public void OffersHaveATitle()
    {
        LoadOffers();
        Assert.Equal(3, _offers.Length);
        Assert.All(_offers, static offer => Assert.Contains("\"title\":", offer.JSONPayloadString, StringComparison.Ordinal));
    }

    [Fact]
    public void AClickOnAnOfferOpensOnlyWebPages()
    {
        const string WebPage = "https://www.quenza.example/legal/ads";
        LoadOffers();
        // Removes the line of the load event, so that only the results of the clicks are compared.
        _events.Clear();
        _offers[0].TrackDisplayed();
        _offers[0].TrackAndHandleClicked(WebPage);
        _offers[1].TrackAndHandleClicked("file:///etc/passwd");
        WaitForPluginAndAnimations();
        Assert.Equal(
            [$"opened slot {_offers[0].lineItemId} {WebPage}", $"not opened {_offers[1].lineItemId}, has reason: True"], _events);
        Assert.Equal([WebPage], _openedUrls);
    }

    [Fact]
    public void OffersCanBeUsedAfterTheirLoaderIsDestroyed()
    {
        LoadOffers();
        AdManager.DestroyCustomContentLoader("slot");
        _offers[0].TrackClicked("https://a.example");
        // No frame runs after the click, so the call must have reached the plugin immediately.
        Assert.Contains($"trackClickedCustomContent {_offers[0].lineItemId}", SimulatedAds.Events);
    }

    [Fact]
    public void AFailedLoadReportsItsReason()
    {
        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Failed });
        AdManager.LoadCustomContentLoader("slot");
        WaitForPluginAndAnimations();
        Assert.Equal(["not loaded slot No content is available."], _events);
    }

    /// <summary>An unreadable entry does not affect the other entries.</summary>
    /// <param name="content">
    /// The fields of the message, where {loader} stands for the hash code of the loader. WzEsMl0= is [1,2] in Base64.
    /// </param>
    [Theory]
    [InlineData("OnCustomContentLoaded", "{loader}|slot|li1:SLOT:WzEsMl0=", "loaded slot li1/SLOT/[1,2]")]
    [InlineData("OnCustomContentLoaded", "{loader}|slot|li1:SLOT|li2:SLOT:%%|li3:SLOT:WzEsMl0=", "loaded slot li3/SLOT/[1,2]")]
    [InlineData("OnCustomContentLoaded", "{loader}|slot", "loaded slot ")]
    [InlineData("OnCustomContentLoaded", "{loader}", "loaded  ")]
    [InlineData("OnCustomContentFailedToLoad", "{loader}|slot|why|more", "not loaded slot why")]
    // The separator in the URL creates one field too many, so no field is used.
    [InlineData("OnHandledClick", "{loader}|slot|li1|https://a.example/?b|c", "opened   ")]
    [InlineData("OnHandledClick", "12345|slot|li1|https://a.example", "")]
    [InlineData("OnHandledClick", "", "")]
    public void UnreadableFieldsOfPluginMessagesAreIgnored(string messageName, string content, string expectedEvents)
    {
        // The recorder must be in place before the loader is created, because it supplies the hash
        // code that addresses the message to this loader.
        var recorder = WrapPlugin(static plugin => new PluginObjectRecorder(plugin));
        AdManager.CreateCustomContentLoader("slot");
        var loaderHashCode = Assert.Single(recorder.CreatedHashCodes);
        SendPluginMessage(messageName, content.Replace("{loader}", $"{loaderHashCode}", StringComparison.Ordinal));
        WaitForPluginAndAnimations();
        // Without events the joined text is empty, as expected for an unknown hash code. In the
        // second case, li1 lacks a field and %% is not Base64, so only li3 remains.
        Assert.Equal(expectedEvents, string.Join(", ", _events));
    }

    private void LoadOffers()
    {
        AdManager.LoadCustomContentLoader("slot");
        WaitForPluginAndAnimations();
    }
}
