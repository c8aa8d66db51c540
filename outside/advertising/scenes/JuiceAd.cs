using Nexo;

namespace Outside.Advertising;

/// <summary>An ad in which a tank fills with one juice after another, while bottles hop along the counter.</summary>
internal sealed class JuiceAd : HouseAd
{
    public const string Name = "Leo's juice bar";

    private const float FloorHeight = 760;
    private const float Scale = 2;
    private const float FillSeconds = 2.6f;
    private const int FallingFruitsPerView = 12;

    /// <summary>The height of the tank's floor in the image of the juice bar, in pixels.</summary>
    private const float TankFloor = 170;

    private const float BottleDistance = 280;

    /// <summary>
    /// The minimum height of a fruit above the floor of the tank. Fruits float on the juice, but do not sink through the floor while the
    /// tank is nearly empty.
    /// </summary>
    private const float MinimumFruitHeight = 32;
    private static readonly string[] Juices = ["strawberry", "blueberry", "carrot", "grape", "watermelon"];
    private static readonly (float X, float Y)[] FruitPositions = [(-50, 222), (10, 205), (62, 232)];

    private readonly Sprite[] _tankSprites = Array.ConvertAll(Juices, static name => Ui.GetSprite($"buildings/juicery-tank-{name}"));
    private readonly Sprite[] _bubbleSprites = Array.ConvertAll(Juices, static name => Ui.GetSprite($"buildings/juicery-bubble-{name}"));
    private readonly Sprite[] _fruitSprites = Array.ConvertAll(Juices, static name => Ui.GetSprite($"fruits/{name}"));
    private readonly AdSprite _tank = new($"buildings/juicery-tank-{Juices[0]}", 0, FloorHeight + (TankFloor * Scale), Scale);
    private readonly AdSprite[] _fruits = Array.ConvertAll(FruitPositions, static _ => new AdSprite($"fruits/{Juices[0]}"));
    private readonly AdSprite[] _bubbles =
        [.. Enumerable.Range(0, 9).Select(static _ => new AdSprite($"buildings/juicery-bubble-{Juices[0]}"))];
    private readonly AdSprite[] _bottles =
        [.. Enumerable.Range(0, 20).Select(static i => new AdSprite($"products/{Juices[i % Juices.Length]}_juice"))];
    private readonly AdSprite _glass = new("buildings/juicery-5-glass", 0, FloorHeight, Scale);
    private readonly AdSprite[] _fallingFruits =
        CreateScattered(FallingFruitsPerView, static i => new AdSprite($"fruits/{Juices[i % Juices.Length]}"));

    public override string Title => Name;

    public override string Slogan => "Five fruits a day? Drink them!";

    public override string AdvertiserId => "leo";

    public override string Greeting => "Cheers, neighbour!";

    public override string Jingle => "ad-juice";

    protected override IEnumerable<SceneObject?> CreateScene() =>
    [
        CreateSky("noon"),
        new AdSprite("ui/rays", 0, 1180, 2.4f).SetColor(Color.White.WithAlpha(0.5f)),
        .. AdSprite.GetObjects(_fallingFruits),
        CreateGround("#ffd98a", 760),
        CreateGround("#f2b45c", 560),
        new AdSprite("buildings/juicery-5-body", 0, FloorHeight, Scale),
        _tank,
        .. AdSprite.GetObjects(_fruits),
        .. AdSprite.GetObjects(_bubbles),
        new AdSprite("buildings/juicery-pipe", 0, FloorHeight, Scale),
        _glass,
        .. AdSprite.GetObjects(_bottles),
    ];

    protected override void Animate(float time)
    {
        var juiceIndex = (int)(time / FillSeconds) % Juices.Length;
        var fillLevel = MathF.Min(1, GetProgress(time, FillSeconds) * 1.4f);
        FillTank(time, juiceIndex, fillLevel);

        // The bottles hop from one side to the other.
        for (var i = 0; i < _bottles.Length; i++)
        {
            var x = (GetProgress(time + (i * 1.4f), period: 1.4f * _bottles.Length) - 0.5f) * BottleDistance * _bottles.Length;
            _bottles[i]
                .SetPosition(x, 500 + (60 * GetHopHeight(time + (i * 0.2f), period: 0.45f)))
                .SetScale(1.7f)
                .SetRotation(9 * GetWave(time + (i * 0.2f), period: 0.9f));
        }

        // Fruits fall behind the tank and fade.
        for (var i = 0; i < _fallingFruits.Length; i++)
        {
            var age = GetProgress(time + (i * 0.48f), period: 3);
            _fallingFruits[i]
                .SetPosition(GetScatteredX(i, FallingFruitsPerView, step: 821), 2250 - (1600 * age))
                .SetRotation(time * (i % 2 == 0 ? 90 : -90))
                .SetScale(0.8f)
                .SetAlpha(1.5f * (1 - age));
        }
    }

    /// <summary>Returns the horizontal position of a bubble. The bubbles are spread irregularly over the width of the tank.</summary>
    private static float GetBubbleX(int index)
    {
        const int TankWidth = 160;
        return (index * 53 % TankWidth) - (TankWidth / 2);
    }

    /// <param name="fillLevel">How full the tank is, from 0 to 1.</param>
    private void FillTank(float time, int juiceIndex, float fillLevel)
    {
        _tank.SetSprite(_tankSprites[juiceIndex]);
        _tank.SetScale(Scale, Scale * fillLevel);

        // The fruits float on the juice.
        for (var i = 0; i < _fruits.Length; i++)
        {
            var (x, y) = FruitPositions[i];
            var height = TankFloor + MathF.Max(MinimumFruitHeight, (y - TankFloor) * fillLevel);
            _fruits[i].SetSprite(_fruitSprites[juiceIndex]);
            _fruits[i]
                .SetPosition(x * Scale, FloorHeight + (height * Scale) + (10 * GetWave(time + i, period: 1.1f)))
                .SetScale(0.5f * Scale)
                .SetRotation(14 * GetWave(time + (i * 0.7f), period: 1.7f));
        }

        // The bubbles rise, and are only visible below the surface.
        for (var i = 0; i < _bubbles.Length; i++)
        {
            var age = GetProgress(time + (i * 0.23f), period: 1.3f);
            _bubbles[i].SetSprite(_bubbleSprites[juiceIndex]);
            _bubbles[i]
                .SetPosition(GetBubbleX(i) * Scale, FloorHeight + ((175 + (85 * age)) * Scale))
                .SetScale(age < fillLevel ? Scale : 0)
                .SetAlpha(1.2f - age);
        }
    }
}
