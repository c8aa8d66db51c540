/*
 * Starts the Firebase service against a simulation and checks its status, the order of its calls
 * and the errors that it reports. The constructor installs the simulation, and a test that needs
 * another one replaces it before it calls LoadService. LoadService provides the compliance
 * service, attaches the error callback, loads the service, and only then resolves the consent and
 * runs frames. The assertions therefore see the state after the start was completed, refused or
 * failed.
 */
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
    /// <summary>
    /// The simulation records this text when the dependencies are checked. Its position among the
    /// calls shows whether the consent came first.
    /// </summary>
    private const string StartCall = "Checked the dependencies";
    private readonly HeadlessHost _host = new();
    private readonly SimulatedFirebase _firebase = new();

    /// <summary>
    /// Field initializers run before this body, so the host already exists when its Firebase is
    /// replaced.
    /// </summary>
    public FirebaseTests() => PlatformServices.Firebase = _firebase;

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// Firebase receives a consent status only if a law lets the player forbid the sale of their data, or did so before. If the law no
    /// longer applies, the consent is granted again.
    /// </summary>
    [Theory]
    [InlineData(false, false, ConsentStatus.NoResponse, null)]
    [InlineData(true, false, ConsentStatus.Deny, "Denied")]
    [InlineData(true, false, ConsentStatus.Accept, "Granted")]
    [InlineData(false, true, ConsentStatus.Deny, "Granted")]
    public void ConsentIsSetBeforeFirebaseStarts(
        bool isLawApplicable, bool wasLawApplicable, ConsentStatus consent, string? expectedStatus)
    {
        var consentAdapter = new FakeConsentAdapter
        {
            IsApplicable = isLawApplicable,
            WasApplicable = wasLawApplicable,
            Consent = consent,
        };
        var service = LoadService(consentAdapter);
        Assert.Equal(FirebaseServiceStatus.IsReady, service.ServiceStatus);
        Assert.Equal(_firebase.DefaultInstance, service.FirebaseApp);

        // All four kinds of consent are set in one call, which is recorded as a single text, such
        // as "Consent: AdPersonalization Denied, AdStorage Denied, AnalyticsStorage Denied,
        // AdUserData Denied".
        var consentCall = string.Join(
            ", ",
            $"Consent: AdPersonalization {expectedStatus}",
            $"AdStorage {expectedStatus}",
            $"AnalyticsStorage {expectedStatus}",
            $"AdUserData {expectedStatus}");
        // Without an expected status, the consent must not be set at all. Otherwise, it must be
        // set before the dependencies are checked.
        Assert.Equal(expectedStatus == null ? [StartCall] : [consentCall, StartCall], _firebase.Calls);
    }

    [Fact]
    public void FirebaseDoesNotStartAfterTheSunset()
    {
        SunsetActivation.State = SunsetState.Phase2;
        var service = LoadService(new FakeConsentAdapter());
        // The service keeps waiting and does not count as failed. The empty list of calls shows
        // that not even the consent was sent.
        Assert.Equal(FirebaseServiceStatus.IsConnecting, service.ServiceStatus);
        Assert.Null(service.FirebaseApp);
        Assert.Empty(_firebase.Calls);
    }

    /// <summary>Before it starts, Firebase checks whether the components that it needs are up to date.</summary>
    [Theory]
    [InlineData(TaskStatus.RanToCompletion, "UnavailableUpdaterequired")]
    [InlineData(TaskStatus.Faulted, "UnavailableOther")]
    [InlineData(TaskStatus.Canceled, "UnavailableOther")]
    public void AFailedCheckIsReportedOnce(TaskStatus checkStatus, string expectedError)
    {
        _firebase.DependencyStatus = FirebaseDependencyStatus.UnavailableUpdaterequired;
        // A check that completes can still report a problem, as the simulation does in the default
        // case. A faulted or cancelled check has no status, so the service must report
        // "UnavailableOther" instead.
        PlatformServices.Firebase = checkStatus switch
        {
            TaskStatus.Faulted => new FailingFirebase(Task.FromException<FirebaseDependencyStatus>(new InvalidOperationException("moo"))),
            TaskStatus.Canceled => new FailingFirebase(Task.FromCanceled<FirebaseDependencyStatus>(new CancellationToken(canceled: true))),
            _ => _firebase,
        };
        var reportedErrors = new List<string>();
        var service = LoadService(new FakeConsentAdapter(), error => reportedErrors.Add(error.DependencyStatus));
        Assert.Equal([expectedError], reportedErrors);
        Assert.Equal(FirebaseServiceStatus.IsFailed, service.ServiceStatus);
    }

    private FirebaseService LoadService(FakeConsentAdapter consentAdapter, Action<FirebaseInitializationError>? onError = null)
    {
        ServiceUtils.LoadMissingServices((typeof(IComplianceService), () => new FakeComplianceService(consentAdapter)));
        var service = new FirebaseService();
        // The callback is attached before the service is loaded, so that no early error is missed.
        // Adding null to an event has no effect, so tests without a callback need no special case.
        service.OnInitializationError += onError;
        ServiceUtils.LoadDependency<IFirebaseService, FirebaseService>(service);
        // The consent arrives only after the service was loaded, so the service has to wait for
        // it. The frames then let the steps that follow the consent and the check run.
        consentAdapter.Resolve();
        _host.RunFrames(5);
        return service;
    }

    /// <summary>
    /// Returns a check that has already ended without a status. Its app throws if it is read,
    /// because a failed check leaves no app to use.
    /// </summary>
    private sealed class FailingFirebase(Task<FirebaseDependencyStatus> checkTask) : IFirebase
    {
        public FirebaseApp DefaultInstance => throw new InvalidOperationException();

        public Task<FirebaseDependencyStatus> CheckAndFixDependencies() => checkTask;

        public void SetConsent(IReadOnlyDictionary<FirebaseConsentType, FirebaseConsentStatus> consent)
        {
        }
    }
}
