using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;

namespace Quenza.Authentication;

/// <summary>Reads what earlier starts have stored, and adds to it.</summary>
public partial class AuthenticationFlowContext
{
    /// <summary>The account that was signed in last. Accounts that cannot be read are put aside, or nobody would ever sign in here again.</summary>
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

    /// <summary>Keeps an account also when the others cannot be read: often only this device knows it.</summary>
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

    /// <summary>Each time that an account is found again the service takes this device for a new one. Only the latest can be signed out.</summary>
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
