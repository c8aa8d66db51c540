using Outside.Apple;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>Signs players in with Apple, where there is such a thing. Main thread only.</summary>
public interface IAppleSignIn
{
    event EventHandler<AppleSignInLoginEventArgs>? OnLoggedIn;

    event EventHandler<AppleSignInErrorEventArgs>? OnError;

    event EventHandler? OnLoggedOut;

    event EventHandler? OnInitComplete;

    /// <summary>Raised when the player has taken back his sign-in in the settings of his device.</summary>
    event EventHandler? OnCredentialsRevoked;

    void Initialize();

    /// <param name="failure">Told whether the player has changed his mind.</param>
    void Login(Action? success, Action<bool>? failure);

    void Login();

    void Logout(Action? success, Action? failure);

    void Logout();

    /// <summary>Asks whether Apple still knows the player who has signed in.</summary>
    void GetIdCredentialState(Action<CredentialState>? success, Action? failure);

    void GetIdCredentialState();

    /// <summary>Whether the player has signed in and not out since, in whatever run.</summary>
    bool IsBound();

    bool IsSupported();

    /// <summary>Who has signed in during this run.</summary>
    AppleUser? GetMe();
}

/// <summary>Sign in with Apple, and the new identifiers of players since the game belongs to another publisher.</summary>
public interface IAppleSignInService : IAppleSignIn, IService
{
    void GetSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback);

    /// <summary>Says that the player's new identifiers are in use.</summary>
    void CompleteSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback);
}
