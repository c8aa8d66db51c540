namespace Quenza.Authentication;

/// <summary>Takes the accounts that are signed in by others.</summary>
public interface IAuthenticationStore
{
    void SaveAndSetSession(AccountDetails accountDetails);
}
