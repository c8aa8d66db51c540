using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;

namespace Quenza.Authentication;

/// <content>Loads and stores accounts.</content>
public partial class AuthenticationFlowContext
{
    /// <summary>Returns the account that signed in last, or null. Unreadable accounts are moved to a backup, because they would block every sign-in.</summary>
    internal AccountDetails? GetLastUsedAccount()
    {
        try
        {
            return AccountStore.GetLastUsedAccount();
        }
        catch (Exception e)
        {
            PutAside(e);
            return null;
        }
    }

    /// <summary>Stores an account, even if the other stored accounts are unreadable, because an anonymous account is often known only to this device.</summary>
    private void Store(AccountDetails account)
    {
        try
        {
            AccountStore.Save(account);
        }
        catch (ParseException e)
        {
            PutAside(e);
            AccountStore.Save(account);
        }

        if (account.InstallCredentials is { Identifier: not 0 } installation)
        {
            ForgetOtherInstallations(account, installation.Identifier);
            AccountStore.Remember(account);
        }
    }

    /// <summary>Deletes older install credentials of the same account.</summary>
    /// <remarks>The service creates new credentials at every recovery, and only the newest can be signed out.</remarks>
    private void ForgetOtherInstallations(AccountDetails account, long installation)
    {
        foreach (var other in AccountStore.GetAccounts() ?? [])
        {
            if (other.InstallCredentials?.Identifier is { } old && old != installation && other.GameAccount?.PlayerId == account.GameAccount?.PlayerId)
            {
                AccountStore.Delete(old);
            }
        }
    }

    private void PutAside(Exception e)
    {
        Log<AuthenticationFlowContext>.Error($"The stored accounts cannot be read and are put aside: {e.GetType().Name}");
        AccountStore.PutAside();
    }
}
