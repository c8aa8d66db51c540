using Quenza.Core.QLogger;

namespace Quenza.Authentication;

/// <summary>Reads what earlier starts have stored.</summary>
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
            Log<AuthenticationFlowContext>.Error($"The stored accounts cannot be read and are put aside: {e.GetType().Name}");
            AccountStore.PutAside();
            return null;
        }
    }
}
