/*
 * Plays through the consent dialogs as a player would, by tapping objects by name, and checks the
 * responses that the platform passes to its callbacks. Most tests call InitializePlatform, then
 * OpenFirstLayer, then Tap, and read the results from the shared list of responses. Callbacks may
 * need frames to arrive, so the helpers run the host before they return. A restart is simulated by
 * putting a new platform object into PlatformServices, which leaves stored data as the only link
 * to the earlier decision.
 */
using System.Buffers.Text;
using System.Globalization;
using Nexo;
using Outside.Consent;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests the simulated consent platform, which lets players decide which companies may use their data.</summary>
public sealed class ConsentPlatformTests : IDisposable
{
    /// <summary>
    /// This must match the number of companies that the simulated platform offers, because it is
    /// both the expected count after allowing all and the length of the decisions in the consent
    /// string.
    /// </summary>
    private const int CompanyCount = 24;

    /// <summary>The time that a dialog needs to open or close.</summary>
    private const double DialogAnimationSeconds = 0.5;

    private readonly HeadlessHost _host = new();
    /// <summary>
    /// The layers add their responses here in the order in which they are closed, so index 0
    /// belongs to the first decision of a test.
    /// </summary>
    private readonly List<ConsentResponse> _responses = [];

    /// <summary>
    /// The property reads the service anew on each access, so the helpers use the new platform as
    /// soon as a test has replaced it.
    /// </summary>
    private static IConsentPlatform Platform => PlatformServices.ConsentPlatform;

    public void Dispose() => _host.Dispose();

    /// <summary>One of the companies is essential, so players cannot refuse it.</summary>
    [Theory]
    [InlineData("Allow all", ConsentInteraction.AcceptAll, CompanyCount)]
    [InlineData("Refuse all", ConsentInteraction.DenyAll, 1)]
    public void AllowingOrRefusingAllAppliesToAllCompanies(
        string button, ConsentInteraction expectedInteraction, int expectedAllowedCompanyCount)
    {
        Assert.True(InitializePlatform().ShouldCollectConsent);
        OpenFirstLayer();
        Tap(button);
        // Assert.Single also fails if one tap reports the decision twice.
        var response = Assert.Single(_responses);
        Assert.Equal(expectedInteraction, response.Interaction);
        Assert.Equal(expectedAllowedCompanyCount, response.Consents.Count(static consent => consent.Status));
    }

    [Fact]
    public void TheFirstLayerCannotBeClosedWithoutADecision()
    {
        InitializePlatform();
        OpenFirstLayer();
        _host.PressKeys(Key.Escape);
        Assert.Empty(_responses);
    }

    [Fact]
    public void TheDecisionIsKeptAfterARestart()
    {
        InitializePlatform();
        OpenFirstLayer();
        Tap("Allow all");

        PlatformServices.ConsentPlatform = new SimulatedConsentPlatform();
        // The new object knows no decision before it is initialised, so the consents compared
        // below must have been loaded from storage.
        Assert.Null(Platform.GetConsents());
        var status = InitializePlatform();
        Assert.False(status.ShouldCollectConsent);
        Assert.Equal(_responses.Single().Consents, status.Consents);
    }

    [Fact]
    public void EachCompanyHasItsOwnToggle()
    {
        InitializePlatform();
        OpenFirstLayer();
        Tap("Let me choose");
        // No toggle may be on in advance. The allowed companies below are therefore the essential
        // one and the one that is tapped.
        Assert.DoesNotContain(Scene.FindAll<Toggle>(), static toggle => toggle.IsOn);
        Tap("Firebase");
        Tap("Save my choice");
        var allowedCompanies = Assert.Single(_responses).Consents.Where(static consent => consent.Status);

        // The first company is essential, so it is always allowed.
        Assert.Equal(["Usercentrics", "Firebase"], allowedCompanies.Select(static consent => consent.DataProcessor));
    }

    /// <summary>The consent string is a bit field in the format of the Transparency and Consent Framework (TCF).</summary>
    [Fact]
    public void TheConsentStringContainsTheDecisionForEachCompany()
    {
        const int firebaseId = 2;
        const int versionLength = 6;
        const int highestCompanyIdStart = 213;
        const int highestCompanyIdLength = 16;
        // The highest ID takes bits 213 to 228. Bit 229 tells whether ranges are used instead of
        // single bits, so the decisions start at 230, and company n has bit 230 + n - 1.
        const int decisionsStart = 230;
        InitializePlatform();
        OpenFirstLayer();
        Tap("Let me choose");
        Tap("Firebase");
        Tap("Save my choice");
        TCFData? consentData = null;
        Platform.GetTCFData(data => consentData = data);
        _host.RunFrames();
        Assert.True(consentData!.Vendors[firebaseId]);

        var bytes = Base64Url.DecodeFromChars(consentData.TCString);
        // The format b8 pads each byte to eight digits, for example 2 to 00000010. Without the
        // leading zeros, all later positions would shift.
        var bits = string.Concat(bytes.Select(static value => value.ToString("b8", CultureInfo.InvariantCulture)));
        var version = ReadNumber(start: 0, versionLength);
        Assert.Equal(2, version);
        Assert.Equal(CompanyCount, ReadNumber(highestCompanyIdStart, highestCompanyIdLength));

        // There is one bit for each company. Only Firebase, the second one, is allowed.
        Assert.Equal("010000000000000000000000", bits.Substring(decisionsStart, CompanyCount));

        // The highest bit comes first, so the 16 digits 0000000000011000 give 24.
        int ReadNumber(int start, int length) => Convert.ToInt32(bits.Substring(start, length), 2);
    }

    [Fact]
    public void CancellingTheSecondLayerChangesNothing()
    {
        InitializePlatform();
        OpenFirstLayer();
        Tap("Allow all");
        Platform.ShowSecondLayer(_responses.Add);
        _host.Run(DialogAnimationSeconds);
        // This changes a toggle without saving it, so the comparison below would fail if Escape
        // kept the change.
        Tap("Vungle");
        _host.PressKeys(Key.Escape);
        // Cancelling must still report a response. Without one, index 1 would be out of range and
        // the test would fail.
        Assert.Equal(_responses[0].Consents, _responses[1].Consents);
        Assert.Equal(_responses[0].ControllerId, _responses[1].ControllerId);
    }

    [Fact]
    public void TheSessionCanBeClearedBeforeThePlatformIsInitialized()
    {
        InitializePlatform();
        OpenFirstLayer();
        Tap("Allow all");

        PlatformServices.ConsentPlatform = new SimulatedConsentPlatform();
        // This is called on the new platform before Initialize, and no frame is run in between.
        // The initialisation that follows must already find the decision gone.
        Platform.ClearUserSession(static _ => { }, Assert.Fail);
        Assert.True(InitializePlatform().ShouldCollectConsent);

        // The deleted session cannot be restored.
        string? restoreError = null;
        Platform.RestoreUserSession(
            _responses[0].ControllerId,
            static _ => Assert.Fail("The deleted session was restored."),
            error => restoreError = error);
        _host.RunFrames();
        Assert.NotNull(restoreError);
    }

    /// <summary>Also saves an image of each layer in the output folder of the tests.</summary>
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
        const float screenHeight = 1920;
        const float bottomMargin = 60;
        const float topMargin = 20;
        Device.Culture = CultureInfo.GetCultureInfo(culture);
        (string Name, Action<Action<ConsentResponse>> Show)[] layers =
        [
            ("first", Platform.ShowFirstLayer),
            ("second", Platform.ShowSecondLayer),
        ];
        foreach (var layer in layers)
        {
            layer.Show(_responses.Add);
            _host.Run(DialogAnimationSeconds);
            var sheet = SceneObject.Find("sheet")!.Get<UiTransform>()!;
            var sheetArea = sheet.ToScreen(sheet.Area);
            // Y is the lower edge, because screen coordinates grow upwards. The sheet must stay
            // between 60 and 1900 of the 1920 units.
            Assert.InRange(sheetArea.Y, bottomMargin, screenHeight);
            Assert.InRange(sheetArea.Y + sheetArea.Height, 0, screenHeight - topMargin);
            _host.SaveImage(Path.Combine(AppContext.BaseDirectory, $"consent-{culture}-{layer.Name}.png"));

            // Close the layer with its first button.
            _host.Tap(Scene.FindAll<Button>().First(static button => button.Object.GetInParents<Modal>() != null).Object);
        }

        // Each layer must have reported exactly one response when its button was tapped.
        Assert.Equal(2, _responses.Count);
    }

    /// <summary>Initialises the platform and returns its status.</summary>
    private ConsentReadyStatus InitializePlatform()
    {
        ConsentReadyStatus? status = null;
        Platform.Initialize(new ConsentPlatformSettings("farm", null, null), readyStatus => status = readyStatus, Assert.Fail);
        // The callback must not run inside Initialize itself, but only while the frames below are
        // run.
        Assert.Null(status);
        _host.RunFrames();
        return status!;
    }

    private void OpenFirstLayer()
    {
        Platform.ShowFirstLayer(_responses.Add);
        _host.Run(DialogAnimationSeconds);
    }

    private void Tap(string name)
    {
        _host.Tap(SceneObject.Find(name)!);
        // Waiting lets a layer finish opening or closing, so that the next tap finds its target in
        // place.
        _host.Run(DialogAnimationSeconds);
    }
}
