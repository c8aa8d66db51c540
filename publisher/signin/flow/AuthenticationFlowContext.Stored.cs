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
    }

    private void PutAside(Exception e)
    {
        Log<AuthenticationFlowContext>.Error($"The stored accounts cannot be read and are put aside: {e.GetType().Name}");
        AccountStore.PutAside();
    }
}
