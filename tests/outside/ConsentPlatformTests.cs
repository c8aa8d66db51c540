using System.Buffers.Text;
using System.Globalization;
using Nexo;
using Outside.Consent;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests the simulated consent platform, which lets players decide which companies may use their data.</summary>
public sealed class ConsentPlatformTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<ConsentResponse> _responses = [];

    private static IConsentPlatform Platform => PlatformServices.ConsentPlatform;

    public void Dispose() => _host.Dispose();

    /// <param name="button">The button that the player taps.</param>
    /// <param name="interaction">The reported decision.</param>
    /// <param name="allowed">The number of allowed companies. One of them is essential and cannot be refused.</param>
    [Theory]
    [InlineData("Allow all", ConsentInteraction.AcceptAll, 24)]
    [InlineData("Refuse all", ConsentInteraction.DenyAll, 1)]
    public void AcceptingOrDenyingAllAppliesToAllCompaniesAndIsStored(string button, ConsentInteraction interaction, int allowed)
    {
        Assert.True(InitializePlatform().ShouldCollectConsent);
        Platform.ShowFirstLayer(_responses.Add);
        _host.Run(0.5);
        _host.PressKeys(Key.Escape);
        Assert.Empty(_responses);

        Tap(button);
        var response = Assert.Single(_responses);
        Assert.Equal(interaction, response.Interaction);
        Assert.Equal(allowed, response.Consents.Count(static consent => consent.Status));

        PlatformServices.ConsentPlatform = new SimulatedConsentPlatform();
        Assert.Null(Platform.GetConsents());
        var status = InitializePlatform();
        Assert.False(status.ShouldCollectConsent);
        Assert.Equal(response.Consents, status.Consents);
    }

    [Fact]
    public void EachCompanyHasItsOwnToggleAndTheTcfDataMatches()
    {
        InitializePlatform();
        Platform.ShowFirstLayer(_responses.Add);
        _host.Run(0.5);
        Tap("Let me choose");
        Assert.DoesNotContain(Scene.FindAll<Toggle>(), static toggle => toggle.IsOn);
        Tap("Firebase");
        Tap("Save my choice");
        var response = Assert.Single(_responses);
        var allowed = response.Consents.Where(static consent => consent.Status);
        Assert.Equal(["Usercentrics", "Firebase"], allowed.Select(static consent => consent.DataProcessor));

        TCFData? data = null;
        Platform.GetTCFData(received => data = received);
        _host.RunFrames();
        Assert.True(data!.Vendors[2]);

        // These bits hold the version, the highest vendor ID and the consent for each vendor.
        var bytes = Base64Url.DecodeFromChars(data.TCString);
        var bits = string.Concat(bytes.Select(static part => part.ToString("b8", CultureInfo.InvariantCulture)));
        Assert.Equal(2, ReadNumber(0, 6));
        Assert.Equal(24, ReadNumber(213, 16));
        Assert.Equal("010000000000000000000000", bits.Substring(230, 24));

        int ReadNumber(int start, int length) => Convert.ToInt32(bits.Substring(start, length), 2);
    }

    [Fact]
    public void CancellingTheSecondLayerChangesNothing()
    {
        InitializePlatform();
        Platform.ShowFirstLayer(_responses.Add);
        _host.Run(0.5);
        Tap("Allow all");
        Platform.ShowSecondLayer(_responses.Add);
        _host.Run(0.5);
        Tap("Vungle");
        _host.PressKeys(Key.Escape);
        Assert.Equal(_responses[0].Consents, _responses[1].Consents);
        Assert.Equal(_responses[0].ControllerId, _responses[1].ControllerId);
    }

    [Fact]
    public void ClearingTheSessionWorksBeforeThePlatformIsInitialized()
    {
        InitializePlatform();
        Platform.ShowFirstLayer(_responses.Add);
        _host.Run(0.5);
        Tap("Allow all");

        PlatformServices.ConsentPlatform = new SimulatedConsentPlatform();
        Platform.ClearUserSession(static _ => { }, Assert.Fail);
        Assert.True(InitializePlatform().ShouldCollectConsent);
        string? error = null;
        Platform.RestoreUserSession(
            _responses[0].ControllerId,
            static _ => Assert.Fail("The deleted session was restored."),
            message => error = message);
        _host.RunFrames();
        Assert.NotNull(error);
    }

    [Theory]
    [InlineData("en-GB")]
    [InlineData("de-AT")]
    [InlineData("es-ES")]
    [InlineData("fr-FR")]
    [InlineData("it-IT")]
    [InlineData("ja-JP")]
    [InlineData("ko-KR")]
    [InlineData("ru-RU")]
    [InlineData("zh-CN")]
    [InlineData("zh-TW")]
    [InlineData("nl-NL")]
    public void BothLayersFitTheScreenInEveryLanguage(string culture)
    {
        Device.Culture = CultureInfo.GetCultureInfo(culture);
        foreach (var show in new[] { Platform.ShowFirstLayer, Platform.ShowSecondLayer })
        {
            show(_responses.Add);
            _host.Run(0.5);
            var sheet = SceneObject.Find("sheet")!.Get<Rectangle>()!;
            var area = sheet.ToScreen(sheet.Area);
            Assert.InRange(area.Y, 60, 1920);
            Assert.InRange(area.Y + area.Height, 0, 1900);
            _host.SaveImage(Path.Combine(AppContext.BaseDirectory, $"consent-{culture}-{_responses.Count % 2}.png"));
            _host.Tap(Scene.FindAll<Button>().First(static button => button.Object.GetInParents<Modal>() != null).Object);
        }

        Assert.Equal(2, _responses.Count);
    }

    /// <summary>Initialises the platform and returns its status.</summary>
    private ConsentReadyStatus InitializePlatform()
    {
        ConsentReadyStatus? status = null;
        Platform.Initialize(new ConsentPlatformSettings("farm", null, null), ready => status = ready, Assert.Fail);
        Assert.Null(status);
        _host.RunFrames();
        return status!;
    }

    private void Tap(string name)
    {
        _host.Tap(SceneObject.Find(name)!);
        _host.Run(0.5);
    }
}
