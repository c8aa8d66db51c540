using Nexo;

namespace Outside.Advertising;

/// <summary>An ad in which an oven throws fresh bread and cakes to the neighbours who are waiting at sunrise.</summary>
internal sealed class BakeryAd : HouseAd
{
    public const string Name = "Bruno's bakery";

    private const float FloorHeight = 640;
    private const float Scale = 1.9f;
    private const float OvenY = FloorHeight + (260 * Scale);
    private const float CycleSeconds = 1.5f;

    /// <summary>
    /// The vertical position of the neighbours, in canvas units. They must be visible above the hedge and have enough space to hop.
    /// </summary>
    private const float CustomerY = 525;
    private static readonly string[] ProductNames = ["bread", "muffin", "strawberry_cake", "raisin_bun"];
    private static readonly (string Name, float X)[] QueuePositions = [("rosa", -390), ("otto", 390), ("zoe", -180), ("farah", 180)];

    private readonly AdSprite _sun = new("ads/sun", 300, 1180, 2);
    private readonly AdSprite _fire = new("buildings/bakery-fire", 0, FloorHeight - (4 * Scale), Scale);
    private readonly AdSprite _ovenRim = new("buildings/bakery-5-head-bottom", 0, FloorHeight + (196 * Scale), Scale);
    private readonly AdSprite _ovenLid = new("buildings/bakery-5-head-top", 0, FloorHeight + (196 * Scale), Scale);
    private readonly AdSprite[] _smoke = [.. Enumerable.Range(0, 5).Select(static _ => new AdSprite("particles/puff"))];
    private readonly AdSprite[] _products = Array.ConvertAll(ProductNames, static name => new AdSprite($"products/{name}"));
    private readonly AdSprite[] _hearts = Array.ConvertAll(ProductNames, static _ => new AdSprite("particles/heart"));
    private readonly AdSprite[] _customers =
        Array.ConvertAll(QueuePositions, static guest => CreateCharacter(guest.Name, guest.X, CustomerY, 1.35f));

    public override string Title => Name;

    public override string Slogan => "Fresh from the oven since sunrise.";

    public override string AdvertiserId => "bruno";

    public override string Greeting => "Mind the crust, it's hot!";

    public override string Jingle => "ad-bakery";

    protected override IEnumerable<SceneObject?> CreateScene() =>
    [
        CreateSky("dawn"),
        _sun,
        new AdSprite("ads/hill", -260, 560, 2),
        new AdSprite("ads/hill", 330, 540, 1.7f),
        .. RepeatAtSides(1000, 700, static (x, _) => new AdSprite("ads/hill", x, 550, 1.9f)),
        CreateGround("#7fc552", 620),
        new AdSprite("world/tree-apple", -430, 700, 2),
        new AdSprite("world/tree", 440, 690, 2),
        .. RepeatAtSides(800, 350, static (x, i) => CreateTree(x, 695, i)),
        .. AdSprite.GetObjects(_smoke),
        new AdSprite("buildings/bakery-5-body", 0, FloorHeight, Scale),
        _fire,
        new AdSprite("buildings/bakery-glow", 0, FloorHeight + (196 * Scale), Scale),
        _ovenRim,
        .. AdSprite.GetObjects(_products),
        _ovenLid,
        .. AdSprite.GetObjects(_customers),
        .. RepeatAtSides(75, 150, static (x, _) => new AdSprite("world/shrub", x, 365, 1.6f)),
        .. AdSprite.GetObjects(_hearts),
    ];

    protected override void Animate(float time)
    {
        // The sun rises slowly, and the fire flickers.
        _sun.SetPosition(300, 1180 + (12 * time)).SetRotation(time * 6);
        var flicker = (0.1f * GetWave(time, period: 0.23f)) + (0.06f * GetWave(time, period: 0.13f));
        _fire.SetScale(Scale, Scale * (1 + flicker));
        AnimateOven(time);
        for (var i = 0; i < _products.Length; i++)
        {
            ThrowProduct(i, time - (i * CycleSeconds / ProductNames.Length));
        }

        // Puffs of smoke rise, grow and fade.
        for (var i = 0; i < _smoke.Length; i++)
        {
            var age = GetProgress(time + (i * 0.5f), period: 2.5f);
            _smoke[i]
                .SetPosition(170 + (30 * MathF.Sin(age * 5)), FloorHeight + (350 * Scale) + (260 * age))
                .SetScale(0.8f + (2 * age))
                .SetAlpha(0.7f * (1 - age));
        }
    }

    /// <summary>Makes the lid of the oven hop each time a product flies out.</summary>
    private void AnimateOven(float time)
    {
        var hopHeight = MathF.Max(0, GetWave(time, period: CycleSeconds / ProductNames.Length));
        _ovenLid.SetPosition(0, FloorHeight + ((196 + (22 * hopHeight)) * Scale)).SetRotation(4 * hopHeight);
        _ovenRim.SetScale(Scale, Scale * (1 - (0.05f * hopHeight)));
    }

    /// <summary>Throws a product to a neighbour, who hops for joy when they catch it.</summary>
    /// <param name="time">The time since the first throw of this product, in seconds. Negative before that.</param>
    private void ThrowProduct(int index, float time)
    {
        // The flight takes 70 % of each cycle. The neighbour celebrates during the rest.
        const float FlightShare = 0.7f;
        const float HopHeight = 55;
        const float HeartStartY = 690;
        const float HeartRiseHeight = 120;
        var x = QueuePositions[index].X;
        var cycleProgress = time < 0 ? 0 : GetProgress(time, CycleSeconds);
        var flightProgress = MathF.Min(1, cycleProgress / FlightShare);
        var isInAir = time >= 0 && flightProgress < 1;
        _products[index]
            .SetPosition(x * flightProgress, GetThrownY(OvenY, endY: 600, arcHeight: 190, flightProgress))
            .SetRotation(flightProgress * (x > 0 ? -360 : 360))
            .SetScale(isInAir ? 0.7f + (0.6f * flightProgress) : 0);

        var joyProgress = MathF.Max(0, (cycleProgress - FlightShare) / (1 - FlightShare));
        _customers[index].SetPosition(x, CustomerY + (HopHeight * MathF.Sin(joyProgress * MathF.PI)));
        _hearts[index]
            .SetPosition(x, HeartStartY + (HeartRiseHeight * joyProgress))
            .SetScale(joyProgress > 0 ? 2 : 0)
            .SetAlpha(1.4f * (1 - joyProgress));
    }
}
