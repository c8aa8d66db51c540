namespace Outside.Notifications;

/// <summary>Brings messages from servers to this installation.</summary>
public interface IPushService
{
    /// <summary>
    /// 0 when the service can be used, and 2 when it can but wants an update; 1 when it is missing, 3 when it is switched off, 9 when it is broken,
    /// 16 when it cannot be reached.
    /// </summary>
    int Availability { get; }

    /// <summary>The address under which servers reach this installation, or none.</summary>
    string? GetToken();
}
