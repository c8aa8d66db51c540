using System.Globalization;
using Nexo;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Caching;

namespace Vrelworks.Orchado;

/// <summary>Signs players in and out of the publisher's services, and deletes their data.</summary>
internal sealed class SessionPage : DeveloperPage
{
    private string _enteredPlayerId = "";

    /// <summary>The question that the developer must confirm before data is deleted, or null if there is none.</summary>
    private string? _confirmationText;

    /// <summary>
    /// Deletes the data in the backend after the developer has confirmed, and returns whether this succeeded. Set to
    /// <see cref="KeepBackendData"/> if only the data on this device is to be deleted.
    /// </summary>
    private Func<Task<bool>> _deleteFromBackend = KeepBackendData;

    public override string Name => "Session";

    private static ServiceClientBase? Client => CallableServices.Container?.Get<ServiceClientBase>();

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Session");
        yield return Ui.LiveText(DescribeSession);
        yield return Ui.Setting("Player", _enteredPlayerId, id => _enteredPlayerId = id, "new player");
        yield return Ui.Buttons(
            columnCount: 3,
            ("Sign in", () => SafeInvoker.FireAndForget(SignIn(ParsePlayerId()))),
            ("Sign out", () => Client?.SetSession(null)),
            ("Expire the session", () => _ = SendPlayerCommand(HttpMethod.Post, "/expire", "The session has expired.")),
            ("Delete the player", () => _ = SendPlayerCommand(HttpMethod.Delete, "", "The backend has deleted the player's data.")));

        yield return Ui.Heading("Delete data");
        if (_confirmationText == null)
        {
            yield return Ui.PlainText("Both options close the game. It then starts as if on a new device.");
            yield return Ui.Buttons(
                columnCount: 3,
                ("This device", () => SetPendingDeletion("Delete the farm, the player and all IDs from this device?", KeepBackendData)),
                ("Everything", () => SetPendingDeletion(
                    "Delete the farm from this device, and all players from the backend?", DeleteAllPlayers)));
        }
        else
        {
            yield return Ui.PlainText(_confirmationText);
            yield return Ui.Buttons(
                columnCount: 3,
                ("Delete", () => SafeInvoker.FireAndForget(DeleteDataAndQuit())),
                ("Cancel", () => SetPendingDeletion(confirmationText: null, KeepBackendData)));
        }
    }

    /// <summary>Signs in the player with this ID, or a new player if it is null.</summary>
    internal static async Task SignIn(long? playerId)
    {
        var client = Client;
        if (client == null)
        {
            return;
        }

        var response = await BackendAdminClient.Send(HttpMethod.Post, "tokens", new { player = playerId });
        if (response == null)
        {
            return;
        }

        var login = await client.SetSessionFromJwt((string?)response["token"]);
        DeveloperPanel.ShowMessage(login.IsSuccessful
            ? $"Player {response["player"]} is signed in."
            : $"The sign-in has failed: {login.ErrorInfo?.Message}");
    }

    /// <summary>Returns the entered ID, or null if the text is not a valid ID.</summary>
    private long? ParsePlayerId() =>
        long.TryParse(_enteredPlayerId, NumberStyles.None, CultureInfo.InvariantCulture, out var id) ? id : null;

    private static string DescribeSession()
    {
        if (Client == null)
        {
            return "The publisher's services are not running.";
        }

        if (Client.Session is not { } session)
        {
            return "No player is signed in.";
        }

        var token = session.HasToken ? $"valid until {session.Expires.ToLocalTime():d MMMM, HH:mm}" : "without a token";
        return $"Player {session.PlayerId} of {session.Snid}, {token}";
    }

    private static async Task SendPlayerCommand(HttpMethod method, string path, string successMessage)
    {
        if (Client?.Session is { } session)
        {
            await BackendAdminClient.SendAndShowSuccess(method, $"players/{session.PlayerId}{path}", null, successMessage);
        }
    }

    private void SetPendingDeletion(string? confirmationText, Func<Task<bool>> deleteFromBackend)
    {
        _confirmationText = confirmationText;
        _deleteFromBackend = deleteFromBackend;
        Rebuild();
    }

    private static async Task<bool> DeleteAllPlayers() => await BackendAdminClient.Send(HttpMethod.Delete, "players") != null;

    /// <summary>Does nothing and returns true. Used to delete only the data on this device, and not the data in the backend.</summary>
    private static Task<bool> KeepBackendData() => Task.FromResult(true);

    /// <summary>Deletes the data on this device and ends the game, unless deleting the data in the backend has failed.</summary>
    private async Task DeleteDataAndQuit()
    {
        var isDeletedFromBackend = await _deleteFromBackend();
        if (isDeletedFromBackend)
        {
            Cache.DeleteAll();
            GameServices.DeleteDataFromDevice();
            GameLoop.RequestQuit();
        }
    }
}
