namespace Quenza.Authentication;

/// <summary>Accepts accounts that other components have signed in.</summary>
public interface IAuthenticationStore
{
    void SaveAndSetSession(AccountDetails accountDetails);
}
