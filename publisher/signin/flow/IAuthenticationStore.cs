namespace Quenza.Authentication;

/// <summary>Lets other components store an account and make it the signed-in account.</summary>
public interface IAuthenticationStore
{
    void SaveAndSetSession(AccountDetails accountDetails);
}
