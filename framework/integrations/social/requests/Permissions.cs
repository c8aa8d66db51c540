namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Loads the permissions that the player has granted to the game. The constructor starts the request.</summary>
public class Permissions
{
    public Permissions(Action<string[]>? success, Action? failure) =>
        GraphAnswer.GetList<Entry, string>("/me/permissions", static entry => entry.Permission, success, _ => failure?.Invoke());

    private sealed class Entry
    {
        public string? Permission { get; set; }
    }
}
