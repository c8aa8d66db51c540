/*
 * Builds a console page whose buttons run sign-in, account and sign-out operations against the
 * identity service. What the page offers depends on the state at build time: only a status text
 * without a running service, two migration buttons for a legacy player, and otherwise the full
 * set. The full set goes through CreateAction and RunOperation, which close the console, await the
 * operation and report its result. The legacy buttons work on the migrator instead and rebuild the
 * page, because their success changes which buttons apply.
 */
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
    /// <summary>The ID of a simulated Facebook user, used if nobody is signed in to Facebook.</summary>
    private const string DefaultFacebookId = "1001";

    public override string Name => "Account";

    /// <summary>
    /// Null if no identity service is registered, and also if the registered one is not a
    /// QIdentityService, because of the cast with "as".
    /// </summary>
    private static QIdentityService? Identity =>
        ServiceLocator.Instance.HasService<IQIdentityService>() ? ServiceLocator.Instance.GetService<IQIdentityService>() as QIdentityService : null;

    /// <summary>
    /// Looked up again on each read, so an operation gets the flow that the container holds when
    /// its button is pressed.
    /// </summary>
    private static AuthenticationFlowBase? AuthenticationFlow => CallableServices.Container?.Get<AuthenticationFlowBase>();

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Account");
        yield return Ui.LiveText(DescribeAccount);
        // The pattern covers a missing service and one that has not finished its initialization.
        // The page then ends after the status text.
        if (Identity is not { IsInitialized: true } identity)
        {
            yield break;
        }

        // This check must come before the other buttons, which need an account. The migrator is
        // taken as present in this state, hence the null-forgiving operators below.
        if (identity.ShouldUseLegacyAuthentication)
        {
            yield return Ui.PlainText("The player is signed in with the studio's token. They need an account before you can use this page.");
            yield return Ui.Buttons(
                columnCount: 1,
                ("Create an account at the identity service", () => CreateAccount(identity.Migrator!)),
                ("Migrate the player's old ID and social login", () => Migrate(identity.Migrator!)));
            yield break;
        }

        yield return Ui.Heading("Sign in");
        yield return Ui.Buttons(
            columnCount: 2,
            CreateAction("As the last player", static flow => flow.Login(frictionlessRecoveryEnabled: true)),
            CreateAction("As a new player", static flow => flow.CreateAnonymousAccount()),
            CreateAction("With an e-mail address", static flow => LoginWith(flow, AuthenticationMethod.QuenzaEmailUnverified)),
            CreateAction("With the social network", static flow => LoginWith(flow, AuthenticationMethod.Facebook)));

        yield return Ui.Heading("Change the account");
        yield return Ui.Buttons(
            columnCount: 2,
            CreateAction("Add an e-mail address", static flow => flow.Attach(AuthenticationMethod.QuenzaEmailUnverified)),
            CreateAction("Add the social network", static flow => flow.Attach(AuthenticationMethod.Facebook)),
            CreateAction("Verify the e-mail address", static flow => flow.InitiateEmailVerification()),
            CreateAction("Change the e-mail address", static flow => flow.InitiateEmailUpdate()),
            CreateAction("Claim the e-mail address", static flow => flow.AttributeEmail()),
            CreateAction("Remove the social network", static flow => flow.Detach(AuthenticationMethod.Facebook)));

        yield return Ui.Heading("Sign out");
        yield return Ui.Buttons(
            columnCount: 2,
            CreateAction("On this device", static flow => flow.Logout(allDevices: false)),
            CreateAction("On all devices", static flow => flow.Logout(allDevices: true)),
            CreateAction("On all other devices", static flow => flow.InvalidateTokens()));
    }

    private static Task<Result<AccountDetails, IdentityErrorInfo>> LoginWith(AuthenticationFlowBase flow, AuthenticationMethod method) =>
        flow.LoginWith(method, createGameAccountIfNotFound: true);

    private void CreateAccount(QIdentityMigrator migrator)
    {
        // The mark has to be set before the rebuild, because Build reads the authentication state
        // again to choose the buttons.
        migrator.MarkAsQIdentityUser();
        Rebuild();
    }

    /// <summary>Migrates a player from the old sign-in system to a new account, and shows whether that succeeded.</summary>
    private void Migrate(QIdentityMigrator migrator)
    {
        // Only null leads to the default ID. An empty ID from the service would be used as it is.
        var facebookId = ServiceLocator.Instance.GetService<IFacebookService>().GetUserId() ?? DefaultFacebookId;
        var notifier = new QIdentityNotifier().SetFacebookId(facebookId);
        notifier.Notify();
        migrator.SetNotifier(notifier);
        migrator.SetMigrationNeeded(true);
        // The callback is registered before the migration starts, so that even a migration that
        // completes at once is reported and rebuilds the page.
        migrator.WhenMigrationCompleted(isMigrated =>
        {
            DeveloperPanel.ShowMessage(isMigrated ? "The player has an account now." : "The migration has failed. See the log for the reason.");
            Rebuild();
        });
        migrator.MigrateIfEligible();
    }

    private static string DescribeAccount()
    {
        if (Identity is not { IsInitialized: true } identity)
        {
            return "The identity service is not running.";
        }

        if (identity.AccountDetails is not { } account)
        {
            return "No player is signed in with an account.";
        }

        // OfType drops the nulls, so a player with only a Facebook name gets that name without a
        // stray comma, and a player with neither login gets an empty array and the text for a
        // device-only account.
        var logins = new[] { account.UserAccount?.Email?.Id, account.UserAccount?.Facebook?.Name }.OfType<string>().ToArray();
        var loginText = logins.Length == 0 ? "without a login, known only on this device" : string.Join(", ", logins);
        return $"Player {account.GameAccount?.PlayerId}, {loginText}";
    }

    /// <summary>
    /// T is generic because Task&lt;T&gt; is not covariant: a task of a more derived result, such
    /// as the one from LoginWith, could not be passed as a task of Result&lt;IdentityErrorInfo&gt;.
    /// </summary>
    private static (string Caption, Action Run) CreateAction<T>(string caption, Func<AuthenticationFlowBase, Task<T>> operation)
        where T : Result<IdentityErrorInfo> =>
        (caption, () => SafeInvoker.FireAndForget(RunOperation(caption, operation)));

    /// <summary>Closes the console while the operation shows its dialogs to the player, and then reopens it with the result.</summary>
    private static async Task RunOperation<T>(string caption, Func<AuthenticationFlowBase, Task<T>> operation)
        where T : Result<IdentityErrorInfo>
    {
        // Checked before the console closes, so without a flow the console simply stays open.
        var flow = AuthenticationFlow;
        if (flow == null)
        {
            return;
        }

        DeveloperPanel.Close();
        var result = await SignInPrompts.RunWithPrompts(() => operation(flow));
        // The console must be open again before the message with the outcome is shown in it.
        DeveloperPanel.Open();

        // The error value is read only after a failure. It gives the error and its category, such
        // as "Error (Category)" after the caption.
        var outcome = result.IsSuccessful ? "done." : $"{result.ErrorValue.IdentityError} ({result.ErrorValue.Category})";
        DeveloperPanel.ShowMessage($"{caption}: {outcome}");
    }
}
