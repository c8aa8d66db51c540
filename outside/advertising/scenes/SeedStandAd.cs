using Nexo;

namespace Outside.Advertising;

/// <summary>An ad in which bags of seeds fly from a market stall into a field, where the crops grow within seconds.</summary>
internal sealed class SeedStandAd : HouseAd
{
    public const string Name = "Priya's seed stand";

    private const float StallY = 1290;
    private const float PlantScale = 1.45f;
    private const int Levels = 11;
    private const float LevelSeconds = 0.42f;
    private const float FlightSeconds = 0.6f;
    private const float CycleSeconds = (Levels * LevelSeconds) + 1.6f;
    private static readonly string[] Crops = ["tomato", "corn", "strawberry", "eggplant", "wheat", "pumpkin"];

    private readonly Sprite[][] _cropSprites = Array.ConvertAll(
        Crops, static crop => Enumerable.Range(1, Levels).Select(level => Ui.GetSprite($"crops/{crop}-{level}")).ToArray());

    private readonly AdSprite[] _plants;
    private readonly AdSprite[] _bursts = Array.ConvertAll(Crops, static _ => new AdSprite("particles/burst"));
    private readonly AdSprite[] _seeds = Array.ConvertAll(Crops, static _ => new AdSprite("ui/seeds"));
    private readonly AdSprite[] _drops = [.. Enumerable.Range(0, 16).Select(static _ => new AdSprite("particles/drop"))];
    private readonly AdSprite _seller = CreateCharacter("priya", 0, 1380, 1.5f);

    public SeedStandAd() => _plants = Array.ConvertAll(_cropSprites, static levels => new AdSprite("crops/tomato-1"));

    public override string Title => Name;

    public override string Slogan => "Small bags, big surprises.";

    public override string AdvertiserId => "priya";

    public override string Greeting => "Plant them deep and sing to them.";

    public override string Jingle => "ad-seeds";

    protected override IEnumerable<SceneObject?> CreateScene() =>
    [
        CreateSky("noon"),
        new AdSprite("world/cloud", -280, 1690, 1.6f),
        new AdSprite("world/cloud", 330, 1600, 1.2f),
        new AdSprite("ads/hill", -240, 1000, 2.1f),
        new AdSprite("ads/hill", 330, 980, 1.9f),
        .. RepeatAtSides(960, 700, static (x, _) => new AdSprite("ads/hill", x, 990, 2)),
        CreateGround("#8ccc58", 1060),
        .. RepeatAtSides(700, 330, static (x, i) => CreateTree(x, 1010, i)),
        .. RepeatAtSides(760, 470, static (x, i) => new AdSprite("world/shrub", x, 700 + (i * 73 % 180), 1.5f)),
        _seller,
        new AdSprite("ads/stall", 0, 1120, 1.25f),
        .. AdSprite.GetObjects(
            Crops.Select(static (_, i) => new AdSprite("world/tile", GetTileX(i), GetTileY(i), 1.45f))),
        .. AdSprite.GetObjects(_bursts),
        .. AdSprite.GetObjects(_plants),
        .. AdSprite.GetObjects(_seeds),
        .. AdSprite.GetObjects(_drops),
    ];

    protected override void Animate(float time)
    {
        _seller.SetPosition(14 * GetWave(time, period: 2), 1385 + (26 * GetHopHeight(time, period: 0.6f)));
        for (var i = 0; i < Crops.Length; i++)
        {
            AnimateCrop(i, time - (i * 0.3f));
        }

        // Drops of water fall on the field. The large steps between them make their positions look random.
        const int FieldWidth = 940;
        const float DropStartY = 1010;
        const float FallHeight = 430;
        for (var i = 0; i < _drops.Length; i++)
        {
            var age = GetProgress(time + (i * 0.31f), period: 1.1f);
            var x = (i * 211 % FieldWidth) - (FieldWidth / 2);
            _drops[i].SetPosition(x, DropStartY - (FallHeight * age)).SetScale(1.3f).SetAlpha(0.8f * (1 - age));
        }
    }

    private static float GetTileX(int index) => (index % 3 * 300) - 300;

    private static float GetTileY(int index) => 860 - (index / 3 * 290);

    /// <summary>Animates one crop: a bag of seeds flies to its tile, and then each growth level appears with a small burst.</summary>
    /// <param name="time">The time since the crop's first cycle began, in seconds. Negative before that.</param>
    private void AnimateCrop(int index, float time)
    {
        var x = GetTileX(index);
        var y = GetTileY(index);
        var secondsInCycle = time < 0 ? 0 : GetProgress(time, CycleSeconds) * CycleSeconds;
        var flightProgress = secondsInCycle / FlightSeconds;
        _seeds[index]
            .SetPosition(x * flightProgress, GetThrownY(StallY, y, arcHeight: 125, flightProgress))
            .SetRotation(flightProgress * 300)
            .SetScale(time >= 0 && flightProgress < 1 ? 1.1f : 0);

        // The number of levels that the plant has grown since the seeds have landed. Negative before that.
        var growth = (secondsInCycle - FlightSeconds) / LevelSeconds;
        var level = Math.Clamp((int)growth, 0, Levels - 1);
        _plants[index].SetSprite(_cropSprites[index][level]);
        _plants[index].SetPosition(x, y - 72);
        _bursts[index].SetPosition(x, y + 40);
        if (growth < 0)
        {
            _plants[index].SetScale(0);
            _bursts[index].SetScale(0);
            return;
        }

        // Each new level stretches the plant, which then swings back to its size.
        var levelProgress = growth < Levels ? growth - level : 1;
        var swing = MathF.Exp(-6 * levelProgress) * MathF.Cos(14 * levelProgress);
        var stretch = 1 + (0.35f * swing);
        _plants[index].SetScale(PlantScale * stretch, PlantScale / stretch);
        _bursts[index].SetScale(1 + (2 * levelProgress)).SetAlpha(0.8f - (2 * levelProgress));
    }
}
