/*
 * Runs the game's social service and Apple sign-in service on demand and shows what they answer.
 * Without a registered social service, the page ends after the account's description. The settings
 * for sign-in results and permissions also require the simulated network. Scores, transfers and
 * failures arrive through callbacks that write to _response, which a live text shows without a
 * rebuild. Only the picture needs a rebuild, because Build creates its image.
 */
using System.Globalization;
using Nexo;
using Outside;
using Outside.Social;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.AppleSignIn;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.User;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Orchado;

/// <summary>
/// Tests the simulated social network with the player's account and friends, and the transfer of the player's Apple user ID.
/// </summary>
internal sealed class FriendsPage : DeveloperPage
{
    /// <summary>
    /// This ID and the next one form the transfer record that CreateAppleIdTransfer stores for the
    /// player.
    /// </summary>
    private const string OldAppleId = "000123.old.0456";
    private const string NewAppleId = "000123.new.0456";
    /// <summary>
    /// Used for both the caption and the delay, so that the two agree.
    /// </summary>
    private const int SlowLogoutSeconds = 2;
    /// <summary>
    /// These permissions are requested by "Sign in with friends", and each one also gets a setting
    /// that grants or denies it.
    /// </summary>
    private static readonly string[] Permissions = ["public_profile", "email", "user_friends"];

    /// <summary>The captions of the <see cref="SimulatedLoginOutcome"/> values, in the same order.</summary>
    private static readonly string[] LoginOutcomeCaptions =
        ["The player chooses", "Last player signed in", "Cancelled", "Failed", "No response"];

    private string _response = "";
    /// <summary>
    /// Kept as text because the developer can type anything. SendScore checks it when the button is
    /// pressed.
    /// </summary>
    private string _score = "500";
    /// <summary>
    /// Null until a picture has been loaded. It then survives later rebuilds of the page.
    /// </summary>
    private Texture? _picture;

    public override string Name => "Friends";

    /// <summary>
    /// Looked up on each access, so the account's live text can notice a service that is registered
    /// later. The controls that depend on it appear only after the page is built again.
    /// </summary>
    private static IFacebookService? SocialService =>
        ServiceLocator.Instance.HasService<IFacebookService>() ? ServiceLocator.Instance.GetService<IFacebookService>() : null;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Account in the simulated social network");
        yield return Ui.LiveText(DescribeAccount);
        if (SocialService is not { } socialService)
        {
            yield break;
        }

        // "Sign in" goes through the game's service. "Sign in with friends" asks the network
        // directly for the listed permissions and then refreshes the friends whatever the result,
        // because its callback ignores the argument.
        yield return Ui.Buttons(
            columnCount: 3,
            ("Sign in", () => CloseConsoleAndRun(() => SignIn(socialService))),
            ("Sign in with friends", () => CloseConsoleAndRun(() =>
                PlatformServices.SocialNetwork.LogInWithReadPermissions(Permissions, _ => socialService.RefreshFriends()))),
            ("Sign out", socialService.Logout));
        if (PlatformServices.SocialNetwork is SimulatedNetwork network)
        {
            foreach (var setting in BuildNetworkSettings(network))
            {
                yield return setting;
            }
        }

        yield return Ui.Heading("Friends");
        yield return Ui.Setting("Score", _score, score => _score = score);
        yield return Ui.Buttons(
            columnCount: 3,
            ("Send the score", () => SendScore(socialService)),
            ("Show all scores", () => socialService.GetScoredFriends(includeSelf: true, ShowScores, ShowFailure)),
            ("Show my picture", () => socialService.GetMyPicture(ShowPicture, ShowFailure)),
            ("Invite friends", () => CloseConsoleAndRun(() => InviteFriends(socialService))));

        yield return Ui.Heading("Apple user ID");
        yield return Ui.PlainText("Players get a new ID if their game is transferred to another publisher.");
        // The first button stores a transfer in the backend, which gives the other two something
        // to show or complete.
        yield return Ui.Buttons(
            columnCount: 3,
            ("Create a new ID", () => _ = CreateAppleIdTransfer()),
            ("Show transfers", () => GetAppleSignIn().GetSIWATransfersForUser(ShowTransfers, ShowFailure)),
            ("Complete transfers", () => GetAppleSignIn().CompleteSIWATransfersForUser(ShowTransfers, ShowFailure)));

        yield return Ui.Heading("Response");
        yield return Ui.LiveText(() => _response).Named("answer");
        if (_picture != null)
        {
            yield return Ui.Image(new Sprite(_picture)).Size(200, 200);
        }
    }

    private static IEnumerable<SceneObject?> BuildNetworkSettings(SimulatedNetwork network)
    {
        yield return Ui.Setting(
            "Result of a sign-in",
            LoginOutcomeCaptions,
            (int)network.LoginOutcome,
            index => network.LoginOutcome = (SimulatedLoginOutcome)index);
        // Any delay above 0 counts as slow, and turning the setting off resets the delay to 0.
        yield return Ui.Setting(
            $"Signing out takes {SlowLogoutSeconds} seconds",
            () => network.LogoutDelaySeconds > 0,
            isSlow => network.LogoutDelaySeconds = isSlow ? SlowLogoutSeconds : 0);
        // The network stores denied permissions while the page shows granted ones, so the value is
        // inverted. Each pass has its own loop variable, so each setting keeps its own permission.
        foreach (var permission in Permissions)
        {
            yield return Ui.Setting(
                $"Players grant {permission}",
                () => !network.DeniedPermissions.Contains(permission),
                isGranted => SetPermission(network, permission, isGranted));
        }
    }

    private static void SetPermission(SimulatedNetwork network, string permission, bool isGranted)
    {
        // The permission is removed first in either case, so denying it twice does not list it
        // twice. If "email" is denied, denying "user_friends" gives both, and granting "email"
        // then leaves only "user_friends".
        var otherPermissions = network.DeniedPermissions.Except([permission]);
        network.DeniedPermissions = isGranted ? [.. otherPermissions] : [.. otherPermissions, permission];
    }

    private static IAppleSignInService GetAppleSignIn() => ServiceUtils.LoadDependency<IAppleSignInService, AppleSignInService>();

    private static string DescribeAccount()
    {
        var network = PlatformServices.SocialNetwork;
        if (!network.IsLoggedIn || network.CurrentProfile is not { } profile)
        {
            // The game's service can still be bound to a player while the network has nobody
            // signed in, so the two states are described separately.
            return SocialService?.IsBound() == true
                ? "No player is signed in. The last player has not signed out in the game."
                : "No player is signed in.";
        }

        var token = network.CurrentAccessToken;
        // A player can have a profile but no access token, in which case there are no permissions
        // to list.
        var permissions = token == null ? "tracking not allowed" : $"permissions: {string.Join(", ", token.Permissions)}";
        var friends = SocialService?.GetFriends();
        // Null means that the friends have not been loaded, whereas an empty array is shown as 0.
        var friendCount = friends == null ? "not loaded" : $"{friends.Length}";
        return $"{profile.Name} ({profile.UserId}), {permissions}, friends: {friendCount}";
    }

    private static void SignIn(IFacebookService service) => service.Login(
        static () => DeveloperPanel.ShowMessage("Signed in."), static reason => DeveloperPanel.ShowMessage($"Not signed in: {reason}"));

    private static void InviteFriends(IFacebookService service) => service.SendAppRequest(
        "Come and help on my farm!",
        null,
        null,
        null,
        null,
        static ids => DeveloperPanel.ShowMessage($"Invited: {string.Join(", ", ids)}"),
        static () => DeveloperPanel.ShowMessage("No friend was invited."));

    private static Task CreateAppleIdTransfer()
    {
        var playerId = ServiceLocator.Instance.GetService<IUserService>().GetUserId();
        // The property names become the JSON keys and match the members that ShowTransfers reads
        // from a transfer.
        var transfer = new { oldSIWAId = OldAppleId, newSIWAId = NewAppleId, status = "GENERATED" };
        return BackendAdminClient.SendAndShowSuccess(
            HttpMethod.Put,
            $"records/transfers/{playerId}?owner={playerId}",
            new[] { transfer },
            "The player has a new Apple user ID.");
    }

    private void SendScore(IFacebookService service)
    {
        // Accepts a leading sign and surrounding spaces, but neither decimals nor group
        // separators: "-5" is sent, while "1,000" and "1.5" are reported as invalid.
        if (long.TryParse(_score, CultureInfo.InvariantCulture, out var score))
        {
            service.SetScore(score, () => ShowResponse($"The score {score} was sent."), ShowFailure);
        }
        else
        {
            ShowResponse($"'{_score}' is not a number.");
        }
    }

    private void ShowScores(ScoredFBUser[] friends) =>
        ShowResponse(string.Join('\n', friends.Select(static friend => $"{friend.Score} {friend.Name}")));

    private void ShowTransfers(SIWATransferEventArgs result)
    {
        // The query runs only when the lines are joined, so nothing is formatted if there are no
        // transfers.
        var transfers = result.Transfers.Select(static transfer => $"{transfer.oldSIWAId} → {transfer.newSIWAId}: {transfer.status}");
        ShowResponse(result.Transfers.Count == 0 ? "The player's ID has not changed." : string.Join('\n', transfers));
    }

    private void ShowPicture(Texture picture)
    {
        _picture = picture;
        // Build adds the image only if a picture exists, so it must run again. The scroll position
        // is kept because the image is at the bottom of the page.
        Rebuild(scrollToTop: false);
    }

    /// <summary>
    /// The failure callbacks carry no reason, so score, picture and transfer requests share this
    /// text.
    /// </summary>
    private void ShowFailure() => ShowResponse("The request has failed. See the log for the reason.");

    private void ShowResponse(string response) => _response = response;
}
