using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.Qdk;
using AuthenticationFlowBase = Quenza.Authentication.V2.AuthenticationFlowBase;

namespace Vrelworks.Orchado;

/// <summary>The player's account at the identity service, and all that he can do with it. What it asks him is shown as he would see it.</summary>
internal sealed class AccountPage : DeveloperPage
{
    public override string Name => "Account";

    private static QIdentityService? Identity =>
        ServiceLocator.Instance.HasService<IQIdentityService>() ? ServiceLocator.Instance.GetService<IQIdentityService>() as QIdentityService : null;

    private static AuthenticationFlowBase? Flow => ServiceTable.Container?.Get<AuthenticationFlowBase>();

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Account");
        yield return Ui.Live(Describe);
        if (Identity is not { IsInitialized: true } identity)
        {
            yield break;
        }

        if (identity.ShouldUseLegacyAuthentication)
        {
            yield return Ui.Plain("The studio's token signs this player in. Nothing below works before he has an account.");
            yield return Ui.Actions(
                1,
                ("Become a player of the identity service", () =>
                {
                    identity.Migrator!.MarkAsQIdentityUser();
                    Renew();
                }),
                ("Bring him over with his old id and a login elsewhere", () => BringOver(identity.Migrator!)));
            yield break;
        }

        yield return Ui.Heading("Sign in");
        yield return Ui.Actions(
            2,
            Wish("As before", static flow => flow.Login(true)),
            Wish("As somebody new", static flow => flow.CreateAnonymousAccount()),
            Wish("With an e-mail address", static flow => flow.LoginWith(AuthenticationMethod.QuenzaEmailUnverified, true)),
            Wish("With the network", static flow => flow.LoginWith(AuthenticationMethod.Facebook, true)));

        yield return Ui.Heading("Change the account");
        yield return Ui.Actions(
            2,
            Wish("Add an e-mail address", static flow => flow.Attach(AuthenticationMethod.QuenzaEmailUnverified)),
            Wish("Add the network", static flow => flow.Attach(AuthenticationMethod.Facebook)),
            Wish("Verify the address", static flow => flow.InitiateEmailVerification()),
            Wish("Change the address", static flow => flow.InitiateEmailUpdate()),
            Wish("Claim the address", static flow => flow.AttributeEmail()),
            Wish("Remove the network", static flow => flow.Detach(AuthenticationMethod.Facebook)));

        yield return Ui.Heading("Sign out");
        yield return Ui.Actions(
            2,
            Wish("Here", static flow => flow.Logout(false)),
            Wish("On all devices", static flow => flow.Logout(true)),
            Wish("On the other devices", static flow => flow.InvalidateTokens()));
    }

    /// <summary>Ends in a new account, or in a word about why there is none.</summary>
    private void BringOver(QIdentityMigrator migrator)
    {
        var notifier = new QIdentityNotifier().SetFacebookId(ServiceLocator.Instance.GetService<IFacebookService>().GetUserId() ?? "1001");
        notifier.Notify();
        migrator.SetNotifier(notifier);
        migrator.SetMigrationNeeded(true);
        migrator.WhenMigrationCompleted(isMigrated =>
        {
            DeveloperPanel.Say(isMigrated ? "He has an account now." : "He could not be brought over. The log says more.");
            Renew();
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

    private static (string Caption, Action Run) Wish<T>(string caption, Func<AuthenticationFlowBase, Task<T>> operation)
        where T : Result<IdentityErrorInfo> =>
        (caption, () => Guard.FireAndForget(Do(caption, operation)));

    /// <summary>The panel makes room for the questions to the player, and comes back with the answer.</summary>
    private static async Task Do<T>(string caption, Func<AuthenticationFlowBase, Task<T>> operation)
        where T : Result<IdentityErrorInfo>
    {
        if (Flow is not { } flow)
        {
            return;
        }

        DeveloperPanel.Close();
        var result = await SignInPrompts.RunForPlayer(() => operation(flow));
        DeveloperPanel.Open();
        DeveloperPanel.Say(result.IsSuccessful ? $"{caption}: done." : $"{caption}: {result.ErrorValue.IdentityError} ({result.ErrorValue.Category})");
    }
}
