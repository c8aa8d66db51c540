using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.Qdk;
using AuthenticationFlowBase = Quenza.Authentication.V2.AuthenticationFlowBase;

namespace Vrelworks.Orchado;

/// <summary>
/// Runs the operations of the identity service for the player's account. Their dialogs appear as the player would see them.
/// </summary>
internal sealed class AccountPage : DeveloperPage
{
    public override string Name => "Account";

    private static QIdentityService? Identity =>
        ServiceLocator.Instance.HasService<IQIdentityService>() ? ServiceLocator.Instance.GetService<IQIdentityService>() as QIdentityService : null;

    private static AuthenticationFlowBase? Flow => ServiceTable.Container?.Get<AuthenticationFlowBase>();

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Account");
        yield return Ui.LiveText(Describe);
        if (Identity is not { IsInitialized: true } identity)
        {
            yield break;
        }

        if (identity.ShouldUseLegacyAuthentication)
        {
            yield return Ui.PlainText("The studio's token signs this player in. Nothing below works before he has an account.");
            yield return Ui.Buttons(
                1,
                ("Become a player of the identity service", () =>
                {
                    identity.Migrator!.BecomeQIdentityUser();
                    Rebuild();
                }),
                ("Bring him over with his old id and a login elsewhere", () => Migrate(identity.Migrator!)));
            yield break;
        }

        yield return Ui.Heading("Sign in");
        yield return Ui.Buttons(
            2,
            CreateAction("As before", static flow => flow.Login(true)),
            CreateAction("As somebody new", static flow => flow.CreateAnonymousAccount()),
            CreateAction("With an e-mail address", static flow => flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, true)),
            CreateAction("With the network", static flow => flow.LoginWith(AuthenticationMethod.Facebook, true)));

        yield return Ui.Heading("Change the account");
        yield return Ui.Buttons(
            2,
            CreateAction("Add an e-mail address", static flow => flow.Attach(AuthenticationMethod.QuenzaEmailUnverified)),
            CreateAction("Add the network", static flow => flow.Attach(AuthenticationMethod.Facebook)),
            CreateAction("Verify the address", static flow => flow.InitiateEmailVerification()),
            CreateAction("Change the address", static flow => flow.InitiateEmailUpdate()),
            CreateAction("Claim the address", static flow => flow.AttributeEmail()),
            CreateAction("Remove the network", static flow => flow.Detach(AuthenticationMethod.Facebook)));

        yield return Ui.Heading("Sign out");
        yield return Ui.Buttons(
            2,
            CreateAction("Here", static flow => flow.Logout(false)),
            CreateAction("On all devices", static flow => flow.Logout(true)),
            CreateAction("On the other devices", static flow => flow.InvalidateTokens()));
    }

    /// <summary>Migrates a player of the old sign-in to a new account, and reports whether that succeeded.</summary>
    private void Migrate(QIdentityMigrator migrator)
    {
        var notifier = new QIdentityNotifier().SetFacebookId(ServiceLocator.Instance.GetService<IFacebookService>().GetUserId() ?? "1001");
        notifier.Notify();
        migrator.SetNotifier(notifier);
        migrator.SetMigrationNeeded(true);
        migrator.WhenMigrationCompleted(isMigrated =>
        {
            DeveloperPanel.ShowMessage(isMigrated ? "He has an account now." : "He could not be brought over. The log says more.");
            Rebuild();
        });
        migrator.MigrateIfEligible();
    }

    private static string Describe()
    {
        if (Identity is not { IsInitialized: true } identity)
        {
            return "The identity service is not running.";
        }

        if (identity.AccountDetails is not { } account)
        {
            return "Nobody is signed in with an account.";
        }

        var logins = new[] { account.UserAccount?.Email?.Id, account.UserAccount?.Facebook?.Name }.OfType<string>().ToArray();
        return $"Player {account.GameAccount?.PlayerId}, {(logins.Length == 0 ? "known to this device alone" : string.Join(", ", logins))}";
    }

    private static (string Caption, Action Run) CreateAction<T>(string caption, Func<AuthenticationFlowBase, Task<T>> operation)
        where T : Result<IdentityErrorInfo> =>
        (caption, () => Guard.FireAndForget(RunOperation(caption, operation)));

    /// <summary>Closes the console while the operation shows its dialogs to the player, and then reopens it with the result.</summary>
    private static async Task RunOperation<T>(string caption, Func<AuthenticationFlowBase, Task<T>> operation)
        where T : Result<IdentityErrorInfo>
    {
        if (Flow is not { } flow)
        {
            return;
        }

        DeveloperPanel.Close();
        var result = await SignInPrompts.RunForPlayer(() => operation(flow));
        DeveloperPanel.Open();
        DeveloperPanel.ShowMessage(result.IsSuccessful ? $"{caption}: done." : $"{caption}: {result.ErrorValue.IdentityError} ({result.ErrorValue.Category})");
    }
}
