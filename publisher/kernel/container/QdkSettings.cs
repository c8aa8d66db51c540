namespace Quenza.Core;

/// <summary>Identifies the application to the services in the container.</summary>
public class QdkSettings(string appId, string appVersion)
{
    /// <summary>The application ID assigned by the publisher.</summary>
    public string AppId { get; } = appId;

    public string AppVersion { get; } = appVersion;
}
