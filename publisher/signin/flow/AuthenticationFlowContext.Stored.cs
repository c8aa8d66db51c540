using Quenza.Core.QLogger;

namespace Quenza.Authentication;

/// <content>Loads accounts and tokens, and stores accounts.</content>
public partial class AuthenticationFlowContext
{
    /// <summary>
    /// Returns the account that the player signed in to last, or null. Unreadable accounts are moved to a backup, because they would block
    /// every sign-in.
    /// </summary>
    internal AccountDetails? GetLastUsedAccount()
    {
        try
        {
            return AccountStore.GetLastUsedAccount();
        }
        catch (Exception e)
        {
            RemoveUnreadableAccounts(e);
            return null;
        }
    }

    /// <summary>
    /// Returns the single sign-on token stored on this device, or null. Unreadable tokens are deleted, because they would prevent the
    /// player from signing in or out.
    /// </summary>
    internal SsoTokenInfo? GetSsoToken()
    {
        try
        {
            return SsoTokenStore.Get();
        }
        catch (Exception e)
        {
            // The exception message is omitted, because it can quote the tokens.
            Log<AuthenticationFlowContext>.Error($"The single sign-on tokens are unreadable and were deleted: {e.GetType().Name}");
            SsoTokenStore.Delete();
            return null;
        }
    }

    /// <summary>
    /// Stores an account. If it has an installation ID, also marks it as the account that the player signed in to last, and deletes older
    /// credentials for the same player.
    /// </summary>
    /// <remarks>
    /// If the other stored accounts are unreadable, they are removed first. The new account must not be lost, because an anonymous account
    /// is often known only to this device.
    /// </remarks>
    private void StoreAccount(AccountDetails account)
    {
        // This call removes unreadable accounts.
        _ = GetLastUsedAccount();
        AccountStore.Save(account);

        var installationId = account.InstallCredentials?.Identifier ?? 0;
        if (installationId != 0)
        {
            DeleteOlderInstallations(account, installationId);
            AccountStore.SetLastUsedAccount(account);
        }
    }

    /// <summary>Deletes older install credentials for the same account.</summary>
    /// <remarks>The service creates new credentials at every recovery, and only the newest credentials can be signed out.</remarks>
    private void DeleteOlderInstallations(AccountDetails account, long installationId)
    {
        foreach (var storedAccount in AccountStore.GetAccounts() ?? [])
        {
            var isSamePlayer = storedAccount.GameAccount?.PlayerId == account.GameAccount?.PlayerId;
            if (isSamePlayer && storedAccount.InstallCredentials?.Identifier is { } storedId && storedId != installationId)
            {
                AccountStore.Delete(storedId);
            }
        }
    }

    private void RemoveUnreadableAccounts(Exception e)
    {
        Log<AuthenticationFlowContext>.Error($"The stored accounts are unreadable and were moved to a backup: {e.GetType().Name}");
        AccountStore.RemoveUnreadableAccounts();
    }
}
