using Framework.Tests.Analytics;
using Framework.Tests.Compliance;
using Nexo;
using Outside;
using Outside.Firebase;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Firebase;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>With which consent Firebase starts, and how that is told.</summary>
public sealed class FirebaseTests : IDisposable
{
    private const string Start = "Checked the dependencies";
    private readonly HeadlessHost _host = new();
    private readonly SimulatedFirebase _firebase = new();

    public FirebaseTests() => PlatformServices.Firebase = _firebase;

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(false, false, ConsentStatus.NoResponse, null)]
    [InlineData(true, false, ConsentStatus.Deny, "Denied")]
    [InlineData(true, false, ConsentStatus.Accept, "Granted")]
    [InlineData(false, true, ConsentStatus.Deny, "Granted")]
    public void TheConsentComesFirst(bool isProtected, bool wasProtected, ConsentStatus consent, string? expected)
    {
        var service = Load(new ConsentKeeper { IsApplicable = isProtected, WasApplicable = wasProtected, Consent = consent });
        Assert.Equal((FirebaseServiceStatus.IsReady, _firebase.DefaultInstance), (service.ServiceStatus, service.FirebaseApp));
        string[] calls = expected == null
            ? [Start]
            : [$"Consent: AdPersonalization {expected}, AdStorage {expected}, AnalyticsStorage {expected}, AdUserData {expected}", Start];
        Assert.Equal(calls, _firebase.Calls);
    }

    [Fact]
    public void AtTheEndOfTheGameItDoesNotStart()
    {
        SunsetActivation.State = SunsetState.Phase2;
        var service = Load(new ConsentKeeper());
        Assert.Equal((FirebaseServiceStatus.IsConnecting, null), (service.ServiceStatus, service.FirebaseApp));
        Assert.Empty(_firebase.Calls);
    }

    [Theory]
    [InlineData("lacks something")]
    [InlineData("fails")]
    [InlineData("is cancelled")]
    public void AFailureIsToldOnce(string how)
    {
        _firebase.DependencyStatus = FirebaseDependencyStatus.UnavailableUpdaterequired;
        PlatformServices.Firebase = how == "lacks something" ? _firebase : new Faulty(how == "fails"
            ? Task.FromException<FirebaseDependencyStatus>(new InvalidOperationException("moo"))
            : Task.FromCanceled<FirebaseDependencyStatus>(new CancellationToken(true)));
        var errors = new List<string>();
        var service = Load(new ConsentKeeper(), error => errors.Add(error.DependencyStatus));
        Assert.Equal([how == "lacks something" ? "UnavailableUpdaterequired" : "UnavailableOther"], errors);
        Assert.Equal(FirebaseServiceStatus.IsFailed, service.ServiceStatus);
    }

    private FirebaseService Load(ConsentKeeper keeper, Action<FirebaseInitializationError>? onError = null)
    {
        ServiceUtils.LoadMissingServices((typeof(IComplianceService), () => new GrownUps(keeper)));
        var service = new FirebaseService();
        service.OnInitializationError += onError;
        ServiceUtils.LoadDependency<IFirebaseService, FirebaseService>(service);
        keeper.Resolve();
        _host.RunFrames(5);
        return service;
    }

    private sealed class Faulty(Task<FirebaseDependencyStatus> check) : IFirebase
    {
        public FirebaseApp DefaultInstance => throw new InvalidOperationException();

        public Task<FirebaseDependencyStatus> CheckAndFixDependencies() => check;

        public void SetConsent(IReadOnlyDictionary<FirebaseConsentType, FirebaseConsentStatus> consent)
        {
        }
    }
}
