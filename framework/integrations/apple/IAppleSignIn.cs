using Outside.Apple;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>Signs players in with Apple on platforms that support it. Must be called on the main thread.</summary>
public interface IAppleSignIn
{
    event EventHandler<AppleSignInLoginEventArgs>? OnLoggedIn;

    event EventHandler<AppleSignInErrorEventArgs>? OnError;

    event EventHandler? OnLoggedOut;

    event EventHandler? OnInitComplete;

    /// <summary>Raised when the player has revoked the game's access in the device settings.</summary>
    event EventHandler? OnCredentialsRevoked;

    void Initialize();

    /// <param name="failure">Receives true if the player cancelled the login.</param>
    void Login(Action? success, Action<bool>? failure);

    void Login();

    void Logout(Action? success, Action? failure);

    void Logout();

    /// <summary>Checks whether Apple still accepts the sign-in of the current player.</summary>
    void GetIdCredentialState(Action<CredentialState>? success, Action? failure);

    void GetIdCredentialState();

    /// <summary>Returns whether the player has signed in with Apple, in this run or an earlier one, and has not signed out since.</summary>
    bool IsBound();

    bool IsSupported();

    /// <summary>Returns the player who signed in with Apple last, or null if no player has.</summary>
    /// <remarks>Whether this includes players from earlier runs depends on the implementation.</remarks>
    AppleUser? GetMe();
}

/// <summary>
/// Provides Sign in with Apple, and the players' new Apple identifiers after the transfer of the game to another publisher.
/// </summary>
public interface IAppleSignInService : IAppleSignIn, IService
{
    /// <summary>Fetches the player's new Apple identifiers after the transfer of the game to another publisher.</summary>
    void GetSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback);

    /// <summary>
    /// Notifies the backend that the game now uses the new Apple identifiers that the player received when the game was transferred to
    /// another publisher.
    /// </summary>
    void CompleteSIWATransfersForUser(Action<SIWATransferEventArgs>? successCallback, Action? errorCallback);
}
