namespace Outside.Notifications;

/// <summary>Receives push messages from servers.</summary>
public interface IPushService
{
    /// <summary>
    /// The status code of the push service: 0 available, 1 missing, 2 available but outdated, 3 disabled, 9 invalid, 16 unreachable.
    /// </summary>
    int Availability { get; }

    /// <summary>Returns the token that servers use to send messages to this installation, or null if there is none.</summary>
    string? GetToken();
}
