using Nexo;
using Outside;
using Outside.Consent;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests how consent from the consent platform is stored.</summary>
public sealed class ConsentServiceTests : IDisposable
{
    private const string FeaturesKey = "cmp_features_data";
    private readonly HeadlessHost _host = new();
    private readonly List<bool> _outcomes = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AStoredConsentIsUsedIfThePlatformDoesNotRespond()
    {
        var service = StartService();
        service.Initialize(_outcomes.Add);
        service.Initialize(_outcomes.Add);
        Assert.Empty(_outcomes);
        _host.RunFrames();
        Assert.Equal([true, true], _outcomes);
        Assert.True(service.ShouldCollectConsent);
        Assert.False(Preferences.Has(FeaturesKey));

        var isDone = false;
        service.ShowConsentDialog(() => isDone = true, static () => Assert.Fail("The platform is ready."));
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("Refuse all")!);
        Assert.True(isDone);
        Assert.True(service.IsConsentCollected);
        Assert.StartsWith(
            """{"featureAvailability":[{"feature":1,"status":true,"isEssential":true,"value":"H1Vl5NidjWX","name":"Usercentrics","isNotEmpty":true},{"feature":2,"status":false,""",
            Preferences.GetText(FeaturesKey),
            StringComparison.Ordinal);

        PlatformServices.ConsentPlatform = new DelayedConsentPlatform();
        service = StartService();
        service.Initialize(_outcomes.Add);
        _host.Run(2.9);
        Assert.Equal(2, _outcomes.Count);
        _host.Run(0.2);
        Assert.Equal([true, true, false], _outcomes);
        var data = service.GetFeatureAvailabilityData()!.Value.Value!;
        Assert.Equal(
            [CMPFeatures.Usercentrics],
            data.Where(static item => item is { Status: true, IsNotEmpty: true }).Select(static item => item.Feature));
    }

    [Fact]
    public void ALateResponseIsStoredWithoutASecondCallback()
    {
        var platform = new DelayedConsentPlatform();
        PlatformServices.ConsentPlatform = platform;
        var service = StartService();
        service.Initialize(_outcomes.Add);
        service.WhenInitialized(_outcomes.Add);
        _host.Run(10.1);
        Assert.Equal([false, false], _outcomes);

        platform.CompleteInitialization(new ConsentReadyStatus(false, [new ServiceConsent("42vRvlulK96R-F", true, "Firebase", false)]));
        Assert.Equal([false, false], _outcomes);
        Assert.Contains("\"feature\":2,\"status\":true", Preferences.GetText(FeaturesKey), StringComparison.Ordinal);
        Assert.True(service.WhenInitialized(_outcomes.Add));
    }

    [Theory]
    [InlineData(ConsentPlatformOutcome.Failed)]
    [InlineData(ConsentPlatformOutcome.Ready)]
    public void AFailedStartCanBeRepeated(ConsentPlatformOutcome second)
    {
        var platform = (SimulatedConsentPlatform)PlatformServices.ConsentPlatform;
        platform.Outcome = ConsentPlatformOutcome.Failed;
        var service = StartService();
        service.Initialize(_outcomes.Add);
        _host.RunFrames();
        platform.Outcome = second;
        service.Initialize(_outcomes.Add);
        _host.RunFrames();
        Assert.Equal([false, second == ConsentPlatformOutcome.Ready], _outcomes);
    }

    [Fact]
    public void TheConsentStringIsCheckedSixTimes()
    {
        var service = StartService();
        service.Initialize(null);
        _host.RunFrames();
        service.CheckTCFStringExists(_outcomes.Add, allowRetryOnce: true);
        _host.Run(3.5);
        Assert.Empty(_outcomes);
        _host.Run(5);
        Assert.Equal([false], _outcomes);

        service.CheckTCFStringExists(_outcomes.Add, allowRetryOnce: true);
        _host.Run(1);
        service.ShowConsentDialog(onDismiss: null, onFailToShow: null);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("Allow all")!);
        _host.Run(5);
        Assert.Equal([false, true], _outcomes);
        Assert.Equal(service.GetTCFStringCache(), Preferences.GetText("cmp_tcf_string_cache"));
        Assert.StartsWith("C", service.GetTCFStringCache(), StringComparison.Ordinal);
    }

    [Fact]
    public void StoredConsentIsDeletedEvenIfThePlatformWasNotStarted()
    {
        var platform = (SimulatedConsentPlatform)PlatformServices.ConsentPlatform;
        platform.ShowFirstLayer(static _ => { });
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("Allow all")!);
        Assert.True(Preferences.Has("consent_platform"));
        StartService().DeleteAll();
        Assert.False(Preferences.Has("consent_platform"));
    }

    [Theory]
    [InlineData("UsercentricsSettingsId", 5, false)]
    [InlineData("UsercentricsSettingsId", "ours", true)]
    [InlineData("UsercentricsAndroidStatusBarColor", "#123456", true)]
    [InlineData("UsercentricsFeatureTemplateIdMap", "none", false)]
    [InlineData("UsercentricsFeatureTemplateIdMap", CMPFeatures.Unknown, false)]
    [InlineData("UsercentricsFeatureTemplateIdMap", CMPFeatures.Firebase, true)]
    public void InvalidSettingsStopTheService(string key, object value, bool isAccepted)
    {
        ContextBuilder.Create().BeginContext("CMPService").PutData(key, value is CMPFeatures feature ? new[] { (feature, "id") } : value);
        StartService();
        Assert.Equal(isAccepted, ServiceLocator.Instance.HasService<ICMPService>());
    }

    [Theory]
    [InlineData("""{"featureAvailability":null}""")]
    [InlineData("{barn")]
    public void UnreadableDataIsNotAConsent(string stored)
    {
        Preferences.SetText(FeaturesKey, stored);
        Assert.Null(StartService().GetFeatureAvailabilityData());
    }

    internal static CMPService StartService(CMPService? service = null)
    {
        ServiceLocator.Instance.Destroy();
        service ??= new CMPService();
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(ICMPService)] = service,
        });
        return service;
    }

    private sealed class DelayedConsentPlatform : IConsentPlatform
    {
        private ConsentReadyStatus? _status;

        public Action<ConsentReadyStatus> CompleteInitialization { get; private set; } = static _ => { };

        public bool IsInitialized => _status != null;

        public void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError) =>
            CompleteInitialization = status =>
            {
                _status = status;
                onSuccess(status);
            };

        public void RestoreUserSession(string controllerId, Action<ConsentReadyStatus> onReady, Action<string> onError) =>
            throw new NotSupportedException();

        public void ClearUserSession(Action<ConsentReadyStatus> onReady, Action<string> onError) => throw new NotSupportedException();

        public void ShowFirstLayer(Action<ConsentResponse> onDismiss) => throw new NotSupportedException();

        public void ShowSecondLayer(Action<ConsentResponse> onDismiss) => throw new NotSupportedException();

        public IReadOnlyList<ServiceConsent>? GetConsents() => _status?.Consents;

        public void GetTCFData(Action<TCFData> callback) => throw new NotSupportedException();
    }
}
