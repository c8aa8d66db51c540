/*
 * Shows a race in which the runners stay near the middle and the scenery slides left past them.
 * Hills, trees, spectators and shrubs form endless rows: CreateRow lays them out, and in each
 * frame GetRowX computes their places again from the distance travelled and wraps them around.
 * MoveRunner shifts an animal back and forth with its own timing and moves its share of the dust.
 * Positions depend on the time alone, so the frame rate does not change the race.
 */
using Nexo;

namespace Outside.Advertising;

/// <summary>An ad in which cows and chickens race across the hills and keep overtaking each other.</summary>
internal sealed class RaceAd : HouseAd
{
    public const string Name = "Hugo's farm race";

    private const float Speed = 620;
    private const int DustPerRunner = 4;
    /// <summary>
    /// Lanes go from the highest, 930, to the lowest, 540. The runners are drawn in this order, so
    /// animals lower in the picture cover those behind them.
    /// </summary>
    private static readonly (string Animal, float Lane, float Size, float HopSeconds)[] Runners =
        [("cow-5", 930, 1.5f, 0.34f), ("chicken-5", 800, 1.5f, 0.22f), ("cow-2", 660, 1.5f, 0.3f), ("chicken-3", 540, 1.6f, 0.2f)];

    private static readonly string[] SpectatorNames = ["farah", "nils", "rosa", "kofi", "yuki", "finn", "amara"];

    /// <summary>
    /// Ten hills 560 apart make a row of 5600, slightly more than the 5400 of the widest window.
    /// Animate repeats the distance and height, and its values win from the first call on, so
    /// change both together.
    /// </summary>
    private readonly AdSprite[] _hills =
        CreateRow(10, 560, static (i, x) => new AdSprite("ads/hill", x, 1030, 1.5f).SetColor(Color.Parse("#cfe9b6")));
    private readonly AdSprite[] _trees =
        CreateRow(13, 420, static (i, x) => new AdSprite(i % 2 == 0 ? "world/tree" : "world/tree-apple", x, 1090, 1.7f));
    private readonly AdSprite[] _shrubs = CreateRow(28, 200, static (i, x) => new AdSprite("world/shrub", x, 1050, 1.2f));
    private readonly AdSprite[] _spectators =
        CreateRow(
            4 * SpectatorNames.Length,
            190,
            static (i, x) => CreateCharacter(SpectatorNames[i % SpectatorNames.Length], x, 1130, 0.8f));
    private readonly AdSprite[] _runners = Array.ConvertAll(Runners, static runner => new AdSprite($"animals/{runner.Animal}"));
    private readonly AdSprite[] _dust = CreatePuffs(Runners.Length * DustPerRunner);

    public override string Title => Name;

    public override string Slogan => "Four legs, two legs, one carrot to win.";

    public override string AdvertiserId => "hugo";

    public override string Greeting => "My hay is on the chicken.";

    public override string Jingle => "ad-race";

    protected override IEnumerable<SceneObject?> CreateScene() =>
    [
        CreateSky("noon"),
        new AdSprite("ads/sun", -330, 1600, 1.5f),
        new AdSprite("world/cloud", 240, 1640, 1.7f),
        .. AdSprite.GetObjects(_hills),
        CreateGround("#98d463", 1090),
        .. AdSprite.GetObjects(_trees),
        .. AdSprite.GetObjects(_spectators),
        .. AdSprite.GetObjects(_shrubs),
        CreateGround("#e0b07a", 1040),
        CreateGround("#cf9a62", 760),
        CreateGround("#8ccc58", 500),
        .. CreateBunting(1500),
        .. AdSprite.GetObjects(_dust),
        .. AdSprite.GetObjects(_runners),
    ];

    protected override void Animate(float time)
    {
        // Distant objects move more slowly, which creates an impression of depth.
        MoveRow(_hills, distance: 560, y: 1030, time * Speed * 0.15f);
        MoveRow(_trees, distance: 420, y: 1090, time * Speed * 0.5f);
        MoveRow(_shrubs, distance: 200, y: 1050, time * Speed);
        for (var i = 0; i < _spectators.Length; i++)
        {
            var x = GetRowX(i, _spectators.Length, distance: 190, time * Speed * 0.6f);
            _spectators[i].SetPosition(x, 1130 + (34 * GetHopHeight(time + (i * 0.13f), period: 0.36f)));
        }

        for (var i = 0; i < _runners.Length; i++)
        {
            MoveRunner(i, time);
        }
    }

    private void MoveRunner(int index, float time)
    {
        const float MaxHopHeight = 46;
        const float DustTrailLength = 260;
        var (_, lane, size, hopSeconds) = Runners[index];
        // The two waves keep a runner within 330 + 60 = 390 of the middle. The shift of 1.7
        // seconds per index and the differing second periods keep changing the order, which
        // produces the overtaking.
        var x = (330 * GetWave(time + (index * 1.7f), period: 5.3f)) + (60 * GetWave(time, period: 1.9f + index));
        // The rotation below uses twice this period and the same shift, so the animal is level at
        // each landing and tilts the other way on the next hop.
        var hop = GetHopHeight(time + index, hopSeconds);

        // The images face left, but the animals run to the right.
        var width = -size * (1 + (0.06f * hop));
        // At the top of a hop, a size of 1.5 becomes 1.59 wide and 1.44 high.
        var height = size * (1 - (0.04f * hop));
        _runners[index]
            .SetPosition(x, lane - 60 + (MaxHopHeight * hop))
            .SetScale(width, height)
            .SetRotation(8 * GetWave(time + index, hopSeconds * 2));

        // Each runner leaves a trail of dust.
        for (var puff = 0; puff < DustPerRunner; puff++)
        {
            // Four puffs 0.12 seconds apart fill the 0.48-second period evenly, so a different
            // DustPerRunner needs a different spacing.
            var age = GetProgress(time + (puff * 0.12f) + (index * 0.05f), period: 0.48f);
            // Each runner owns a block of puffs: runner 2 has those from 8 to 11.
            _dust[(index * DustPerRunner) + puff]
                .SetPosition(x - 90 - (DustTrailLength * age), lane - 50 + (50 * age))
                .SetScale(0.5f + (1.2f * age))
                .SetAlpha(0.8f * (1 - age));
        }
    }

    private static AdSprite[] CreatePuffs(int count) =>
        [.. Enumerable.Range(0, count).Select(static _ => new AdSprite("particles/puff").SetColor(Color.Parse("#f3d9b0")))];

    private static AdSprite[] CreateRow(int count, float distance, Func<int, float, AdSprite> create) =>
        [.. Enumerable.Range(0, count).Select(i => create(i, GetRowX(i, count, distance, 0)))];

    private static void MoveRow(AdSprite[] sprites, float distance, float y, float traveled)
    {
        for (var i = 0; i < sprites.Length; i++)
        {
            sprites[i].SetPosition(GetRowX(i, sprites.Length, distance, traveled), y);
        }
    }

    /// <summary>
    /// Returns the horizontal position of an object in a moving row. Objects that leave on the left reappear on the right.
    /// </summary>
    private static float GetRowX(int index, int count, float distance, float traveled)
    {
        var length = count * distance;
        var x = (index * distance) - traveled;
        // Floor rounds down for negative values too, so the result runs from -length / 2 up to
        // length / 2. After 100 units, the first hill has x = -100, gains 5600 and lands at 5500 -
        // 2800 = 2700, on the right.
        return x - (MathF.Floor(x / length) * length) - (length / 2);
    }
}
