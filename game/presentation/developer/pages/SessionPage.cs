using System.Globalization;
using Nexo;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Caching;

namespace Vrelworks.Orchado;

/// <summary>Signs players in and out of the publisher's services, and deletes their data.</summary>
internal sealed class SessionPage : DeveloperPage
{
    private string _enteredPlayerId = "";
    private string? _confirmationText;
    private Func<Task<bool>> _deleteFromBackend = DeleteNothing;

    public override string Name => "Session";

    private static ServiceClientBase? Client => ServiceTable.Container?.Get<ServiceClientBase>();

    private static string? PlayerId => Client?.Session?.PlayerId.ToString();

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Signed in");
        yield return Ui.LiveText(Describe);
        yield return Ui.Setting("Player", _enteredPlayerId, written => _enteredPlayerId = written, "somebody new");
        yield return Ui.Buttons(
            3,
            ("Sign in", () => Guard.FireAndForget(SignIn(long.TryParse(_enteredPlayerId, NumberStyles.None, CultureInfo.InvariantCulture, out var player) ? player : null))),
            ("Sign out", () => Client?.SetSession(null)),
            ("Expire the session", () => _ = SendPlayerCommand(HttpMethod.Post, "/expire", "The next request finds the session expired.")),
            ("Forget the player", () => _ = SendPlayerCommand(HttpMethod.Delete, "", "The servers know nothing of him any more.")));

        yield return Ui.Heading("Forget");
        if (_confirmationText == null)
        {
            yield return Ui.PlainText("Both end the game. The next start is that of a new device.");
            yield return Ui.Buttons(
                3,
                ("This device", () => AskForConfirmation("This device forgets the farm, the player and all its ids?", DeleteNothing)),
                ("Everything", () => AskForConfirmation(
                    "This device forgets the farm, and the servers forget everybody?",
                    static async () => await BackendControl.Send(HttpMethod.Delete, "players") != null)));
        }
        else
        {
            yield return Ui.PlainText(_confirmationText);
            yield return Ui.Buttons(3, ("Forget it", () => Guard.FireAndForget(DeleteDataAndQuit())), ("Keep it", () => AskForConfirmation(null, DeleteNothing)));
        }
    }

    /// <summary>Used when only the data on this device is deleted, so the backend has nothing to do.</summary>
    private static Task<bool> DeleteNothing() => Task.FromResult(true);

    private static string Describe() => Client switch
    {
        null => "The publisher's services are not running.",
        { Session: { } session } => $"Player {session.PlayerId} of {session.Snid}{(session.HasToken ? $", until {session.Expires.ToLocalTime():d MMMM, HH:mm}" : ", without a token")}",
        _ => "Nobody",
    };

    private static async Task SendPlayerCommand(HttpMethod method, string path, string done)
    {
        if (PlayerId is { } player)
        {
            await BackendControl.SendAndConfirm(method, $"players/{player}{path}", null, done);
        }
    }

    private void AskForConfirmation(string? question, Func<Task<bool>> forget)
    {
        (_confirmationText, _deleteFromBackend) = (question, forget);
        Rebuild();
    }

    /// <summary>Deletes the data on this device and ends the game. Does nothing if the backend could not delete its data.</summary>
    private async Task DeleteDataAndQuit()
    {
        if (await _deleteFromBackend())
        {
            Cache.DeleteAll();
            GameServices.DeleteDataFromDevice();
            GameLoop.RequestQuit();
        }
    }

    /// <summary>Signs in the player with this ID, or a new player if it is null.</summary>
    internal static async Task SignIn(long? player)
    {
        if (Client is not { } client || await BackendControl.Send(HttpMethod.Post, "tokens", new { player }) is not { } issued)
        {
            return;
        }

        var login = await client.SetSessionFromJwt((string?)issued["token"]);
        DeveloperPanel.ShowMessage(login.IsSuccessful ? $"Player {issued["player"]} is signed in." : $"Nobody is signed in: {login.ErrorInfo?.Message}");
    }
}
