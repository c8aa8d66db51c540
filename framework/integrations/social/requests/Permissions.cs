namespace Vrelworks.Framework.Services.Facebook;

/// <summary>
/// Requests the list of Facebook permissions that the player has granted to the game. The constructor starts the request.
/// </summary>
public class Permissions
{
    public Permissions(Action<string[]>? success, Action? failure) =>
        GraphRequests.GetList<PermissionEntry, string>("/me/permissions", static entry => entry.Permission, success, _ => failure?.Invoke());

    private sealed class PermissionEntry
    {
        public string? Permission { get; set; }
    }
}
