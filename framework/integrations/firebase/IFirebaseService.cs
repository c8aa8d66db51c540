using Outside.Firebase;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Firebase;

/// <summary>Starts Firebase as soon as the player's consent is known.</summary>
public interface IFirebaseService : IService
{
    event Action<FirebaseApp>? OnInitializationSucceed;

    event Action<FirebaseInitializationError>? OnInitializationError;

    /// <summary>The Firebase app, or null if Firebase is not ready.</summary>
    FirebaseApp? FirebaseApp { get; }

    FirebaseServiceStatus ServiceStatus { get; }
}

public enum FirebaseServiceStatus
{
    IsConnecting = 0,
    IsReady = 1,
    IsFailed = 2,
}

/// <param name="DependencyStatus">Firebase's name for the problem with its dependencies.</param>
public sealed record FirebaseInitializationError(string DependencyStatus);
