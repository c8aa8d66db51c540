using Nexo;

namespace Quenza.Ads.Engine.QuenzaInGame;

/// <summary>What an ad within the game's scene needs to be drawn.</summary>
public class QuenzaInGameAdDetails
{
    public string? adUnitId;
    public bool videoSupportEnabled;
    public List<AspectRatio>? aspectRatios;

    /// <summary>Seconds until another ad takes its place.</summary>
    public int rotationInterval;

    public static QuenzaInGameAdDetails? CreateFromJson(string? text) => AdRecord.Read<QuenzaInGameAdDetails>(text);

    public override string ToString() => RecordJson.Write(this);
}

public class AspectRatio
{
    public int width;
    public int height;

    public static AspectRatio? CreateFromJson(string? text) => AdRecord.Read<AspectRatio>(text);

    public override string ToString() => RecordJson.Write(this);
}
