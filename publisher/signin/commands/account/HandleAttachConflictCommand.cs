using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Command;

/// <summary>Lets the player choose between the current account and the one that already owns their login.</summary>
public sealed class HandleAttachConflictCommand(IdentityErrorInfo? errorInfo, AuthenticationMethod authMethod) : AccountCommandBase
{
    protected override IdentityErrorCategory ErrorCategory => IdentityErrorCategory.Attach;

    protected override async Task<Result<AccountDetails, IdentityErrorInfo>> OnExecute()
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(errorInfo, "ErrorInfo");
        checks.NotNull(Account, "Account");
        if (!checks.IsSuccessful)
        {
            return Error(PreconditionError);
        }

        var conflict = errorInfo!;
        var currentAccount = Account!;
        var choice = await CallbackMapper.OnPromptAccountRecovery(currentAccount, conflict, authMethod);
        if (choice == RecoveryChoice.AttachConflictPassthrough)
        {
            Log<AuthenticationFlow>.Info("Game has not implemented recovery callback");
            return Error(conflict);
        }

        if (!Context.IsSignedIn(currentAccount))
        {
            return AccountChangedError();
        }

        Tracking.RecoverPrompt(conflict, TrackPromptAction.View);
        return choice == RecoveryChoice.Recover ? await SwitchToOtherAccount(conflict) : await KeepCurrentAccount(conflict);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> SwitchToOtherAccount(IdentityErrorInfo conflict)
    {
        Log<AuthenticationFlow>.Info("recovering {0}", authMethod);
        Tracking.RecoverPrompt(conflict, TrackPromptAction.Submit);
        var previousAccount = Account!;
        await CommandLauncher.Logout(silent: true, allDevices: false);

        // An anonymous account may be known only to this device, so keep it in the store until the other account has signed in.
        AccountStore.Save(previousAccount);
        var result = await Context.LoginWith(conflict.LoginCredentials!, createGameAccountIfNotFound: false);
        if (!result.IsSuccessful)
        {
            Tracking.RecoverPrompt(conflict, TrackPromptAction.Fail, conflict.IdentityError.ToString());
            await RestoreAccount(previousAccount);
            return result;
        }

        Tracking.RecoverPrompt(conflict, TrackPromptAction.Success);
        var previousId = previousAccount.InstallCredentials?.Identifier;
        if (result.SuccessValue.InstallCredentials?.Identifier != previousId)
        {
            AccountStore.Delete(previousId ?? 0);
        }

        return result;
    }

    private async Task RestoreAccount(AccountDetails previousAccount)
    {
        await CommandLauncher.LoginAccount(previousAccount, securityLoginCredentials: null);
        if (Account != null)
        {
            return;
        }

        // Continue with the previous token, unless the service has rejected the account and it has therefore been deleted from the store.
        var storedAccounts = AccountStore.GetAccounts() ?? [];
        var isStillStored = storedAccounts.Any(account => Equals(account.InstallCredentials, previousAccount.InstallCredentials));
        if (isStillStored)
        {
            Context.SaveAndSetSession(previousAccount);
        }
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> KeepCurrentAccount(IdentityErrorInfo conflict)
    {
        Log<AuthenticationFlow>.Info("not recovering {0}", authMethod);
        Tracking.RecoverPrompt(conflict, TrackPromptAction.Cancel);
        if (conflict.LoginCredentials is { } login)
        {
            await AuthenticationFlowUtils.LogoutChannel(LoginChannelsByAuthMethod.GetValueOrDefault(login.Type));
        }

        return Error(IdentityError.Canceled, "Account Recovery canceled by user.");
    }
}
