namespace Quenza.Core;

/// <summary>What the container's services know of the application.</summary>
public class QdkSettings(string appId, string appVersion)
{
    /// <summary>The publisher's id of the application.</summary>
    public string AppId { get; } = appId;

    public string AppVersion { get; } = appVersion;
}
