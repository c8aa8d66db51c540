using Nexo;
using Outside;
using Outside.Advertising;
using Outside.Pages;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests offers of neighbours, which are ads that the game draws itself.</summary>
public sealed class CustomContentTests : AdTestBase, IBrowser
{
    private readonly List<string> _events = [];
    private readonly List<string> _openedUrls = [];
    private CustomContentBase[] _contents = [];

    public CustomContentTests()
    {
        PlatformServices.Browser = this;
        AdManager.OnCustomContentLoaded.AddListener((_, args) =>
        {
            _contents = args.customContents ?? [];
            var offers = _contents.Select(static content => $"{content.lineItemId}/{content.slotName}/{content.JSONPayloadString}");
            _events.Add($"loaded {args.adSlotName} {string.Join(' ', offers)}");
        });
        AdManager.OnCustomContentFailedToLoad.AddListener((_, args) => _events.Add($"not loaded {args.adSlotName} {args.errorMessage}"));
        AdManager.OnCustomContentHandledClick.AddListener(
            (_, args) => _events.Add($"opened {args.adSlotName} {args.lineItemId} {args.urlString}"));
        AdManager.OnCustomContentFailedHandleClick.AddListener(
            (_, args) => _events.Add($"not opened {args.lineItemId} {args.errorMessage?.Length > 0}"));
        StartSessionAndWait();
    }

    bool IBrowser.Open(string address)
    {
        _openedUrls.Add(address);
        return true;
    }

    [Fact]
    public void OffersCanBeUsedAfterTheirLoaderIsDestroyed()
    {
        AdManager.LoadCustomContentLoader("slot");
        Host.RunFrames(4);
        Assert.Equal(3, _contents.Length);
        Assert.All(_contents, static content => Assert.Contains("\"title\":", content.JSONPayloadString, StringComparison.Ordinal));

        _events.Clear();
        var first = _contents[0];
        var second = _contents[1];
        first.TrackDisplayed();
        first.TrackAndHandleClicked("https://www.quenza.example/legal/ads");
        second.TrackAndHandleClicked("file:///etc/passwd");
        Host.RunFrames(4);
        Assert.Equal(
            [$"opened slot {first.lineItemId} https://www.quenza.example/legal/ads", $"not opened {second.lineItemId} True"], _events);
        Assert.Equal(["https://www.quenza.example/legal/ads"], _openedUrls);

        AdManager.DestroyCustomContentLoader("slot");
        first.TrackClicked("https://a.example");
        Assert.Contains($"trackClickedCustomContent {first.lineItemId}", SimulatedAds.Events);

        Array.ForEach(_contents, static content => content.Dispose());
    }

    [Fact]
    public void AFailedLoadReportsItsReason()
    {
        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Failed });
        AdManager.LoadCustomContentLoader("slot");
        Host.RunFrames(4);
        Assert.Equal(["not loaded slot No content is available."], _events);
    }

    /// <summary>An unreadable entry does not affect the other entries.</summary>
    [Theory]
    [InlineData("OnCustomContentLoaded", "{0}|slot|li1:SLOT:WzEsMl0=", "loaded slot li1/SLOT/[1,2]")]
    [InlineData("OnCustomContentLoaded", "{0}|slot|li1:SLOT|li2:SLOT:%%|li3:SLOT:WzEsMl0=", "loaded slot li3/SLOT/[1,2]")]
    [InlineData("OnCustomContentLoaded", "{0}|slot", "loaded slot ")]
    [InlineData("OnCustomContentLoaded", "{0}", "loaded  ")]
    [InlineData("OnCustomContentFailedToLoad", "{0}|slot|why|more", "not loaded slot why")]
    [InlineData("OnHandledClick", "{0}|slot|li1|https://a.example/?b|c", "opened   ")]
    [InlineData("OnHandledClick", "12345|slot|li1|https://a.example", "")]
    [InlineData("OnHandledClick", "", "")]
    public void MalformedMessagesAreHandled(string message, string text, string expected)
    {
        var hashCodes = new List<int>();
        const string PluginClass = "com.quenza.sdk.mobileads.nexo.NexoHelper";
        var plugin = PlatformServices.Java.GetClass(PluginClass);
        PlatformServices.Java.Register(PluginClass, new PluginObjectRecorder(plugin, hashCodes));
        NativeInterface.Initialize();
        AdManager.CreateCustomContentLoader("slot");
        NativeMessages.Send("QuenzaMobileAdsObject", message, text.Replace("{0}", $"{Assert.Single(hashCodes)}", StringComparison.Ordinal));
        Host.RunFrames(2);
        Assert.Equal(expected, string.Join(", ", _events));

        Array.ForEach(_contents, static content => content.Dispose());
    }
}
