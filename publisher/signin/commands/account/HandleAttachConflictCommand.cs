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
        var asked = Account!;
        var choice = await CallbackMapper.OnPromptAccountRecovery(asked, conflict, authMethod);
        if (choice == RecoveryChoice.AttachConflictPassthrough)
        {
            Log<AuthenticationFlow>.Info("Game has not implemented recovery callback");
            return Error(conflict);
        }

        if (!Context.IsSignedIn(asked))
        {
            return Overtaken();
        }

        Tracking.RecoverPrompt(conflict, TrackPromptAction.View);
        return choice == RecoveryChoice.Recover ? await Recover(conflict) : await Keep(conflict);
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> Recover(IdentityErrorInfo conflict)
    {
        Log<AuthenticationFlow>.Info("recovering {0}", authMethod);
        Tracking.RecoverPrompt(conflict, TrackPromptAction.Submit);
        var old = Account!;
        await CommandLauncher.Logout(silent: true, allDevices: false);

        // An anonymous account may be known only to this device, so it stays stored until the other account has signed in.
        AccountStore.Save(old);
        var login = conflict.LoginCredentials!;
        var result = AuthenticationFlowUtils.IsQuenzaEmailAccount(login.Type) && string.IsNullOrWhiteSpace(login.Secret)
            ? await CommandLauncher.CreateOrRecoverAccountWithEmail(login, createGameAccountIfNotFound: false)
            : await CommandLauncher.CreateOrRecoverAccount(login, createGameAccountIfNotFound: false);
        if (result.IsSuccessful)
        {
            Tracking.RecoverPrompt(conflict, TrackPromptAction.Success);
            if (result.SuccessValue.InstallCredentials?.Identifier != old.InstallCredentials?.Identifier)
            {
                AccountStore.Delete(old.InstallCredentials?.Identifier ?? 0);
            }

            return result;
        }

        Tracking.RecoverPrompt(conflict, TrackPromptAction.Fail, conflict.IdentityError.ToString());
        await Return(old);
        return result;
    }

    private async Task Return(AccountDetails old)
    {
        await CommandLauncher.LoginAccount(old, null);

        // The previous token remains valid unless the service has rejected the account.
        if (Account == null && AccountStore.GetAccounts()?.Any(stored => Equals(stored.InstallCredentials, old.InstallCredentials)) == true)
        {
            Context.SaveAndSetSession(old);
        }
    }

    private async Task<Result<AccountDetails, IdentityErrorInfo>> Keep(IdentityErrorInfo conflict)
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
