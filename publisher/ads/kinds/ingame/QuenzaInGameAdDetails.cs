using Nexo;

namespace Quenza.Ads.Engine.QuenzaInGame;

/// <summary>The data needed to draw an in-game ad.</summary>
public class QuenzaInGameAdDetails
{
    public string? adUnitId;
    public bool videoSupportEnabled;
    public List<AspectRatio>? aspectRatios;

    /// <summary>The time until the ad is replaced by another one, in seconds.</summary>
    public int rotationInterval;

    public static QuenzaInGameAdDetails? CreateFromJson(string? text) => AdJson.Read<QuenzaInGameAdDetails>(text);

    public override string ToString() => RecordJson.Write(this);
}

public class AspectRatio
{
    public int width;
    public int height;

    public static AspectRatio? CreateFromJson(string? text) => AdJson.Read<AspectRatio>(text);

    public override string ToString() => RecordJson.Write(this);
}
