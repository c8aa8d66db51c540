using Outside;
using Outside.Firebase;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Threading;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Firebase;

/// <inheritdoc cref="IFirebaseService"/>
public class FirebaseService : AbstractService, IFirebaseService
{
    public event Action<FirebaseApp>? OnInitializationSucceed;

    public event Action<FirebaseInitializationError>? OnInitializationError;

    public FirebaseApp? FirebaseApp { get; private set; }

    public FirebaseServiceStatus ServiceStatus { get; private set; }

    public void Awake()
    {
    }

    public void Start()
    {
        var compliance = new FirebaseCompliance();
        compliance.WhenResolved(StartSdk);
        compliance.Initialize();
    }

    public void Destroy()
    {
    }

    private void StartSdk()
    {
        if (SunsetActivation.IsPhase2)
        {
            logger.Warn("Cannot start FirebaseService due to Sunset.");
            return;
        }

        logger.Debug("Starting Firebase SDK...");
        PlatformServices.Firebase.CheckAndFixDependencies().ContinueOnMainThread(
            logger,
            (statusTask, isCompleted) => HandleDependencyStatus(isCompleted ? statusTask.Result : FirebaseDependencyStatus.UnavailableOther));
    }

    private void HandleDependencyStatus(FirebaseDependencyStatus status)
    {
        if (status != FirebaseDependencyStatus.Available)
        {
            logger.Error("Could not resolve all Firebase dependencies: {0}", status);
            ServiceStatus = FirebaseServiceStatus.IsFailed;
            OnInitializationError?.Invoke(new FirebaseInitializationError($"{status}"));
            return;
        }

        logger.Debug("Firebase initialization is successful.");
        FirebaseApp = PlatformServices.Firebase.DefaultInstance;
        ServiceStatus = FirebaseServiceStatus.IsReady;
        OnInitializationSucceed?.Invoke(FirebaseApp);
    }
}
