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
    private const string Old = "000123.old.0456";
    private static readonly string[] Permissions = ["public_profile", "email", "user_friends"];

    private string _answer = "";
    private string _score = "500";
    private Texture? _picture;

    public override string Name => "Friends";

    private static IFacebookService? Network =>
        ServiceLocator.Instance.HasService<IFacebookService>() ? ServiceLocator.Instance.GetService<IFacebookService>() : null;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Account on the practice network");
        yield return Ui.Live(Describe);
        if (Network is not { } service)
        {
            yield break;
        }

        yield return Ui.Actions(
            3,
            ("Sign in", () => Leave(() => service.Login(static () => DeveloperPanel.Say("Signed in."), static reason => DeveloperPanel.Say($"{reason}")))),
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
        yield return Ui.Actions(
            3,
            ("Send the score", () => SendScore(service)),
            ("All scores", () => service.GetScoredFriends(
                true, friends => Tell(string.Join('\n', friends.Select(static friend => $"{friend.Score} {friend.Name}"))), Fail)),
            ("My picture", () => service.GetMyPicture(Show, Fail)),
            ("Ask friends", () => Leave(() => service.SendAppRequest(
                "Come and help on my farm!", null, null, null, null, ids => DeveloperPanel.Say($"Asked: {string.Join(", ", ids)}"), () => DeveloperPanel.Say("Nobody was asked.")))));

        yield return Ui.Heading("Identifiers at Apple");
        yield return Ui.Plain("Players get new ones when their game gets another publisher.");
        yield return Ui.Actions(
            3,
            ("Give a new one", () => _ = Transfer()),
            ("Look", () => Apple().GetSIWATransfersForUser(TellTransfers, Fail)),
            ("It is in use", () => Apple().CompleteSIWATransfersForUser(TellTransfers, Fail)));

        yield return Ui.Heading("Answer");
        yield return Ui.Live(() => _answer).Named("answer");
        if (_picture != null)
        {
            yield return Ui.Image(new Sprite(_picture)).Size(200, 200);
        }
    }

    private static IAppleSignInService Apple() => ServiceUtils.LoadDependency<IAppleSignInService, AppleSignInService>();

    private static string Describe()
    {
        var network = PlatformServices.SocialNetwork;
        if (!network.IsLoggedIn || network.CurrentProfile is not { } self)
        {
            return Network?.IsBound() == true ? "Nobody is signed in, but somebody was and has not signed out." : "Nobody is signed in.";
        }

        var grants = network.CurrentAccessToken is { } token ? $"grants {string.Join(", ", token.Permissions)}" : "is not followed";
        return $"{self.Name} ({self.UserId}) {grants}. Friends: {(Network?.GetFriends() is { } friends ? friends.Length : "not loaded")}";
    }

    private static void Leave(Action then)
    {
        DeveloperPanel.Close();
        then();
    }

    private static Task Transfer()
    {
        var player = ServiceLocator.Instance.GetService<IUserService>().GetUserId();
        return BackendControl.Move(
            HttpMethod.Put,
            $"records/transfers/{player}?owner={player}",
            new[] { new { oldSIWAId = Old, newSIWAId = Old.Replace("old", "new", StringComparison.Ordinal), status = "GENERATED" } },
            "The player has a new identifier.");
    }

    private void SendScore(IFacebookService service)
    {
        if (long.TryParse(_score, out var score))
        {
            service.SetScore(score, () => Tell($"{score} is sent."), Fail);
        }
        else
        {
            Tell($"'{_score}' is no number.");
        }
    }

    private void TellTransfers(SIWATransferEventArgs answer) => Tell(answer.Transfers.Count == 0
        ? "This player has kept his identifier."
        : string.Join('\n', answer.Transfers.Select(static transfer => $"{transfer.oldSIWAId} → {transfer.newSIWAId}: {transfer.status}")));

    private void Show(Texture picture)
    {
        _picture = picture;
        Renew(fromTop: false);
    }

    private void Fail() => Tell("That has failed. The log says more.");

    private void Tell(string answer) => _answer = answer;
}
