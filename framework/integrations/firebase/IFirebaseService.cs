using Outside.Firebase;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Firebase;

/// <summary>Starts Firebase once the player's consent is known.</summary>
public interface IFirebaseService : IService
{
    event Action<FirebaseApp>? OnInitializationSucceed;

    event Action<FirebaseInitializationError>? OnInitializationError;

    /// <summary>None until it is ready.</summary>
    FirebaseApp? FirebaseApp { get; }

    FirebaseServiceStatus ServiceStatus { get; }
}

public enum FirebaseServiceStatus
{
    IsConnecting = 0,
    IsReady = 1,
    IsFailed = 2,
}

/// <param name="DependencyStatus">What the device lacks, in Firebase's words.</param>
public sealed record FirebaseInitializationError(string DependencyStatus);
