using Nexo;
using Outside;
using Outside.Advertising;
using Outside.Pages;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Offers of neighbours that the game draws itself.</summary>
public sealed class CustomContentTests : AdEngineTest, IBrowser
{
    private readonly List<string> _told = [];
    private readonly List<string> _opened = [];
    private CustomContentBase[] _contents = [];

    public CustomContentTests()
    {
        PlatformServices.Browser = this;
        Facade.OnCustomContentLoaded.AddListener((_, args) =>
        {
            _contents = args.customContents ?? [];
            _told.Add($"loaded {args.adSlotName} {string.Join(' ', _contents.Select(static content => $"{content.lineItemId}/{content.slotName}/{content.JSONPayloadString}"))}");
        });
        Facade.OnCustomContentFailedToLoad.AddListener((_, args) => _told.Add($"not loaded {args.adSlotName} {args.errorMessage}"));
        Facade.OnCustomContentHandledClick.AddListener((_, args) => _told.Add($"opened {args.adSlotName} {args.lineItemId} {args.urlString}"));
        Facade.OnCustomContentFailedHandleClick.AddListener((_, args) => _told.Add($"not opened {args.lineItemId} {args.errorMessage?.Length > 0}"));
        Begin();
    }

    bool IBrowser.Open(string address)
    {
        _opened.Add(address);
        return true;
    }

    [Fact]
    public void AnOfferOutlivesItsLoader()
    {
        Facade.LoadCustomContentLoader("slot");
        Host.RunFrames(4);
        Assert.Equal(3, _contents.Length);
        Assert.All(_contents, static content => Assert.Contains("\"title\":", content.JSONPayloadString, StringComparison.Ordinal));

        _told.Clear();
        var (first, second) = (_contents[0], _contents[1]);
        first.TrackDisplayed();
        first.TrackAndHandleClicked("https://www.quenza.example/legal/ads");
        second.TrackAndHandleClicked("file:///etc/passwd");
        Host.RunFrames(4);
        Assert.Equal([$"opened slot {first.lineItemId} https://www.quenza.example/legal/ads", $"not opened {second.lineItemId} True"], _told);
        Assert.Equal(["https://www.quenza.example/legal/ads"], _opened);

        Facade.DestroyCustomContentLoader("slot");
        first.TrackClicked("https://a.example");
        Assert.Contains($"trackClickedCustomContent {first.lineItemId}", Ads.Events);
        Array.ForEach(_contents, static content => content.Dispose());
    }

    [Fact]
    public void ASlotWithoutOffersSaysWhy()
    {
        Behave(static manners => manners with { Load = AdOutcome.Failed });
        Facade.LoadCustomContentLoader("slot");
        Host.RunFrames(4);
        Assert.Equal(["not loaded slot No neighbour has anything to offer."], _told);
    }

    /// <summary>What cannot be read takes nothing else with it.</summary>
    [Theory]
    [InlineData("OnCustomContentLoaded", "{0}|slot|li1:SLOT:WzEsMl0=", "loaded slot li1/SLOT/[1,2]")]
    [InlineData("OnCustomContentLoaded", "{0}|slot|li1:SLOT|li2:SLOT:%%|li3:SLOT:WzEsMl0=", "loaded slot li3/SLOT/[1,2]")]
    [InlineData("OnCustomContentLoaded", "{0}|slot", "loaded slot ")]
    [InlineData("OnCustomContentLoaded", "{0}", "loaded  ")]
    [InlineData("OnCustomContentFailedToLoad", "{0}|slot|why|more", "not loaded slot why")]
    [InlineData("OnHandledClick", "{0}|slot|li1|https://a.example/?b|c", "opened   ")]
    [InlineData("OnHandledClick", "12345|slot|li1|https://a.example", "")]
    [InlineData("OnHandledClick", "", "")]
    public void MessagesAreReadWithCare(string message, string text, string expected)
    {
        var codes = new List<int>();
        PlatformServices.Java.Register("com.quenza.sdk.mobileads.nexo.NexoHelper", new Recorder(PlatformServices.Java.GetClass("com.quenza.sdk.mobileads.nexo.NexoHelper"), codes));
        NativeInterface.Initialize();
        Facade.CreateCustomContentLoader("slot");
        NativeMessages.Send("QuenzaMobileAdsObject", message, text.Replace("{0}", $"{Assert.Single(codes)}", StringComparison.Ordinal));
        Host.RunFrames(2);
        Assert.Equal(expected, string.Join(", ", _told));
        Array.ForEach(_contents, static content => content.Dispose());
    }
}
