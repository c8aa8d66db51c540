using System.Globalization;
using Nexo;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Caching;

namespace Vrelworks.Orchado;

/// <summary>Signs players in and out of the publisher's services, and deletes their data.</summary>
internal sealed class SessionPage : DeveloperPage
{
    private string _player = "";
    private string? _question;
    private Func<Task<bool>> _forget = Nothing;

    public override string Name => "Session";

    private static ServiceClientBase? Client => ServiceTable.Container?.Get<ServiceClientBase>();

    private static string? Player => Client?.Session?.PlayerId.ToString();

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Signed in");
        yield return Ui.Live(Describe);
        yield return Ui.Setting("Player", _player, written => _player = written, "somebody new");
        yield return Ui.Actions(
            3,
            ("Sign in", () => Guard.FireAndForget(SignIn(long.TryParse(_player, NumberStyles.None, CultureInfo.InvariantCulture, out var player) ? player : null))),
            ("Sign out", () => Client?.SetSession(null)),
            ("Expire the session", () => _ = AboutPlayer(HttpMethod.Post, "/expire", "The next request finds the session expired.")),
            ("Forget the player", () => _ = AboutPlayer(HttpMethod.Delete, "", "The servers know nothing of him any more.")));

        yield return Ui.Heading("Forget");
        if (_question == null)
        {
            yield return Ui.Plain("Both end the game. The next start is that of a new device.");
            yield return Ui.Actions(
                3,
                ("This device", () => Ask("This device forgets the farm, the player and all its ids?", Nothing)),
                ("Everything", () => Ask(
                    "This device forgets the farm, and the servers forget everybody?",
                    static async () => await BackendControl.Ask(HttpMethod.Delete, "players") != null)));
        }
        else
        {
            yield return Ui.Plain(_question);
            yield return Ui.Actions(3, ("Forget it", () => Guard.FireAndForget(Forget())), ("Keep it", () => Ask(null, Nothing)));
        }
    }

    /// <summary>Used when only the data on this device is deleted, so the backend has nothing to do.</summary>
    private static Task<bool> Nothing() => Task.FromResult(true);

    private static string Describe() => Client switch
    {
        null => "The publisher's services are not running.",
        { Session: { } session } => $"Player {session.PlayerId} of {session.Snid}{(session.HasToken ? $", until {session.Expires.ToLocalTime():d MMMM, HH:mm}" : ", without a token")}",
        _ => "Nobody",
    };

    private static async Task AboutPlayer(HttpMethod method, string path, string done)
    {
        if (Player is { } player)
        {
            await BackendControl.Move(method, $"players/{player}{path}", null, done);
        }
    }

    private void Ask(string? question, Func<Task<bool>> forget)
    {
        (_question, _forget) = (question, forget);
        Renew();
    }

    /// <summary>Deletes the data on this device and ends the game. Does nothing if the backend could not delete its data.</summary>
    private async Task Forget()
    {
        if (await _forget())
        {
            Cache.DeleteAll();
            GameServices.DeleteDataFromDevice();
            GameLoop.RequestQuit();
        }
    }

    /// <summary>Signs in the player with this ID, or a new player if it is null.</summary>
    internal static async Task SignIn(long? player)
    {
        if (Client is not { } client || await BackendControl.Ask(HttpMethod.Post, "tokens", new { player }) is not { } issued)
        {
            return;
        }

        var login = await client.SetSessionFromJwt((string?)issued["token"]);
        DeveloperPanel.Say(login.IsSuccessful ? $"Player {issued["player"]} is signed in." : $"Nobody is signed in: {login.ErrorInfo?.Message}");
    }
}
