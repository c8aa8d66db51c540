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

/// <summary>Tests the consent with which Firebase starts, and how a failed start is reported.</summary>
public sealed class FirebaseTests : IDisposable
{
    private const string StartCall = "Checked the dependencies";
    private readonly HeadlessHost _host = new();
    private readonly SimulatedFirebase _firebase = new();

    public FirebaseTests() => PlatformServices.Firebase = _firebase;

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(false, false, ConsentStatus.NoResponse, null)]
    [InlineData(true, false, ConsentStatus.Deny, "Denied")]
    [InlineData(true, false, ConsentStatus.Accept, "Granted")]
    [InlineData(false, true, ConsentStatus.Deny, "Granted")]
    public void ConsentIsSetBeforeFirebaseStarts(bool isProtected, bool wasProtected, ConsentStatus consent, string? expected)
    {
        var service = LoadService(new FakeConsentAdapter { IsApplicable = isProtected, WasApplicable = wasProtected, Consent = consent });
        Assert.Equal(FirebaseServiceStatus.IsReady, service.ServiceStatus);
        Assert.Equal(_firebase.DefaultInstance, service.FirebaseApp);
        string[] calls = expected == null
            ? [StartCall]
            : [$"Consent: AdPersonalization {expected}, AdStorage {expected}, AnalyticsStorage {expected}, AdUserData {expected}", StartCall];
        Assert.Equal(calls, _firebase.Calls);
    }

    [Fact]
    public void FirebaseDoesNotStartAfterTheSunset()
    {
        SunsetActivation.State = SunsetState.Phase2;
        var service = LoadService(new FakeConsentAdapter());
        Assert.Equal(FirebaseServiceStatus.IsConnecting, service.ServiceStatus);
        Assert.Null(service.FirebaseApp);
        Assert.Empty(_firebase.Calls);
    }

    [Theory]
    [InlineData("needs an update")]
    [InlineData("fails")]
    [InlineData("is cancelled")]
    public void AFailureIsReportedOnce(string failure)
    {
        _firebase.DependencyStatus = FirebaseDependencyStatus.UnavailableUpdaterequired;
        PlatformServices.Firebase = failure switch
        {
            "fails" => new FailingFirebase(Task.FromException<FirebaseDependencyStatus>(new InvalidOperationException("moo"))),
            "is cancelled" => new FailingFirebase(Task.FromCanceled<FirebaseDependencyStatus>(new CancellationToken(canceled: true))),
            _ => _firebase,
        };
        var errors = new List<string>();
        var service = LoadService(new FakeConsentAdapter(), error => errors.Add(error.DependencyStatus));
        Assert.Equal([failure == "needs an update" ? "UnavailableUpdaterequired" : "UnavailableOther"], errors);
        Assert.Equal(FirebaseServiceStatus.IsFailed, service.ServiceStatus);
    }

    private FirebaseService LoadService(FakeConsentAdapter consentAdapter, Action<FirebaseInitializationError>? onError = null)
    {
        ServiceUtils.LoadMissingServices((typeof(IComplianceService), () => new FakeComplianceService(consentAdapter)));
        var service = new FirebaseService();
        service.OnInitializationError += onError;
        ServiceUtils.LoadDependency<IFirebaseService, FirebaseService>(service);
        consentAdapter.Resolve();
        _host.RunFrames(5);
        return service;
    }

    private sealed class FailingFirebase(Task<FirebaseDependencyStatus> checkTask) : IFirebase
    {
        public FirebaseApp DefaultInstance => throw new InvalidOperationException();

        public Task<FirebaseDependencyStatus> CheckAndFixDependencies() => checkTask;

        public void SetConsent(IReadOnlyDictionary<FirebaseConsentType, FirebaseConsentStatus> consent)
        {
        }
    }
}
