namespace Quenza.Authentication;

/// <summary>Accepts accounts signed in by other components.</summary>
public interface IAuthenticationStore
{
    void SaveAndSetSession(AccountDetails accountDetails);
}
