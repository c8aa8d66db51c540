using Nexo;

namespace Quenza.Ads;

/// <summary>Identifies this program to the ad engine.</summary>
public class ClientParameters
{
    public string? AppId;
    public string? AppVersion;
    public string? SdkVersion;
    public string? NexoVersion;
    public int ClientId;

    static ClientParameters() => StaticState.OnReset(static () => Instance = new ClientParameters());

    private ClientParameters()
    {
    }

    public static ClientParameters Instance { get; private set; } = new();

    /// <summary>The version of the game engine, not of the ad engine.</summary>
    internal static string EngineVersion => Application.Version;
}
