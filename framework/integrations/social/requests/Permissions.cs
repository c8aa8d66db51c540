namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Asks what the player allows. It begins when it is created.</summary>
public class Permissions
{
    public Permissions(Action<string[]>? success, Action? failure) =>
        GraphAnswer.GetList<Entry, string>("/me/permissions", static entry => entry.Permission, success, _ => failure?.Invoke());

    private sealed class Entry
    {
        public string? Permission { get; set; }
    }
}
