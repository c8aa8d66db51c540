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
    private const string OldAppleId = "000123.old.0456";
    private static readonly string[] Permissions = ["public_profile", "email", "user_friends"];

    private string _response = "";
    private string _score = "500";
    private Texture? _picture;

    public override string Name => "Friends";

    private static IFacebookService? SocialService =>
        ServiceLocator.Instance.HasService<IFacebookService>() ? ServiceLocator.Instance.GetService<IFacebookService>() : null;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Account on the practice network");
        yield return Ui.LiveText(Describe);
        if (SocialService is not { } service)
        {
            yield break;
        }

        yield return Ui.Buttons(
            3,
            ("Sign in", () => Leave(() => service.Login(static () => DeveloperPanel.ShowMessage("Signed in."), static reason => DeveloperPanel.ShowMessage($"{reason}")))),
            ("Sign in with friends", () => Leave(() => PlatformServices.SocialNetwork.LogInWithReadPermissions(Permissions, _ => service.RefreshFriends()))),
            ("Sign out", service.Logout));
        if (PlatformServices.SocialNetwork is SimulatedNetwork network)
        {
            yield return Ui.Setting("Who signs in", Enum.GetNames<SimulatedChoice>(), (int)network.LoginOutcome, chosen => network.LoginOutcome = (SimulatedChoice)chosen);
            yield return Ui.Setting("Signing out takes two seconds", () => network.LogoutSeconds > 0, isSlow => network.LogoutSeconds = isSlow ? 2 : 0);
            foreach (var permission in Permissions)
            {
                yield return Ui.Setting(
                    $"Who signs in grants {permission}",
                    () => !network.DeniedPermissions.Contains(permission),
                    isGranted => network.DeniedPermissions = [.. network.DeniedPermissions.Except([permission]), .. isGranted ? Array.Empty<string>() : [permission]]);
            }
        }

        yield return Ui.Heading("Friends");
        yield return Ui.Setting("Score", _score, written => _score = written);
        yield return Ui.Buttons(
            3,
            ("Send the score", () => SendScore(service)),
            ("All scores", () => service.GetScoredFriends(
                true, friends => ShowResponse(string.Join('\n', friends.Select(static friend => $"{friend.Score} {friend.Name}"))), ShowFailure)),
            ("My picture", () => service.GetMyPicture(ShowPicture, ShowFailure)),
            ("Ask friends", () => Leave(() => service.SendAppRequest(
                "Come and help on my farm!", null, null, null, null, ids => DeveloperPanel.ShowMessage($"Asked: {string.Join(", ", ids)}"), () => DeveloperPanel.ShowMessage("Nobody was asked.")))));

        yield return Ui.Heading("Identifiers at Apple");
        yield return Ui.PlainText("Players get new ones when their game gets another publisher.");
        yield return Ui.Buttons(
            3,
            ("Give a new one", () => _ = CreateAppleIdTransfer()),
            ("Look", () => GetAppleSignIn().GetSIWATransfersForUser(ShowTransfers, ShowFailure)),
            ("It is in use", () => GetAppleSignIn().CompleteSIWATransfersForUser(ShowTransfers, ShowFailure)));

        yield return Ui.Heading("Answer");
        yield return Ui.LiveText(() => _response).Named("answer");
        if (_picture != null)
        {
            yield return Ui.Image(new Sprite(_picture)).Size(200, 200);
        }
    }

    private static IAppleSignInService GetAppleSignIn() => ServiceUtils.LoadDependency<IAppleSignInService, AppleSignInService>();

    private static string Describe()
    {
        var network = PlatformServices.SocialNetwork;
        if (!network.IsLoggedIn || network.CurrentProfile is not { } self)
        {
            return SocialService?.IsBound() == true ? "Nobody is signed in, but somebody was and has not signed out." : "Nobody is signed in.";
        }

        var grants = network.CurrentAccessToken is { } token ? $"grants {string.Join(", ", token.Permissions)}" : "is not followed";
        return $"{self.Name} ({self.UserId}) {grants}. Friends: {(SocialService?.GetFriends() is { } friends ? friends.Length : "not loaded")}";
    }

    private static void Leave(Action then)
    {
        DeveloperPanel.Close();
        then();
    }

    private static Task CreateAppleIdTransfer()
    {
        var player = ServiceLocator.Instance.GetService<IUserService>().GetUserId();
        return BackendControl.SendAndConfirm(
            HttpMethod.Put,
            $"records/transfers/{player}?owner={player}",
            new[] { new { oldSIWAId = OldAppleId, newSIWAId = OldAppleId.Replace("old", "new", StringComparison.Ordinal), status = "GENERATED" } },
            "The player has a new identifier.");
    }

    private void SendScore(IFacebookService service)
    {
        if (long.TryParse(_score, out var score))
        {
            service.SetScore(score, () => ShowResponse($"{score} is sent."), ShowFailure);
        }
        else
        {
            ShowResponse($"'{_score}' is no number.");
        }
    }

    private void ShowTransfers(SIWATransferEventArgs result) => ShowResponse(result.Transfers.Count == 0
        ? "This player has kept his identifier."
        : string.Join('\n', result.Transfers.Select(static transfer => $"{transfer.oldSIWAId} → {transfer.newSIWAId}: {transfer.status}")));

    private void ShowPicture(Texture picture)
    {
        _picture = picture;
        Rebuild(scrollToTop: false);
    }

    private void ShowFailure() => ShowResponse("That has failed. The log says more.");

    private void ShowResponse(string response) => _response = response;
}
