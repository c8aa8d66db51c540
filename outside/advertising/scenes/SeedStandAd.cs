using Nexo;

namespace Outside.Advertising;

/// <summary>Seeds fly from the stall into a bed, where they grow as nobody has ever seen them grow.</summary>
internal sealed class SeedStandAd : HouseAd
{
    public const string Name = "Priya's seed stand";

    private const int Levels = 11;
    private const float LevelSeconds = 0.42f;
    private const float Life = (Levels * LevelSeconds) + 1.6f;
    private static readonly string[] Crops = ["tomato", "corn", "strawberry", "eggplant", "wheat", "pumpkin"];

    private readonly Sprite[][] _pictures =
        Array.ConvertAll(Crops, static crop => Enumerable.Range(1, Levels).Select(level => Ui.GetSprite($"crops/{crop}-{level}")).ToArray());

    private readonly Prop[] _plants;
    private readonly Prop[] _bursts = Array.ConvertAll(Crops, static _ => new Prop("particles/burst"));
    private readonly Prop[] _seeds = Array.ConvertAll(Crops, static _ => new Prop("ui/seeds"));
    private readonly Prop[] _drops = [.. Enumerable.Range(0, 16).Select(static _ => new Prop("particles/drop"))];
    private readonly Prop _seller = Guest("priya", 0, 1380, 1.5f);

    public SeedStandAd() => _plants = Array.ConvertAll(_pictures, static levels => new Prop("crops/tomato-1"));

    public override string Title => Name;

    public override string Slogan => "Small bags, big surprises.";

    public override string Neighbour => "priya";

    public override string Greeting => "Plant them deep and sing to them.";

    public override string Jingle => "ad-seeds";

    protected override IEnumerable<SceneObject?> Stage() =>
    [
        Sky("noon"), new Prop("world/cloud", -280, 1690, 1.6f), new Prop("world/cloud", 330, 1600, 1.2f),
        new Prop("ads/hill", -240, 1000, 2.1f), new Prop("ads/hill", 330, 980, 1.9f), .. Beside(960, 700, static (x, _) => new Prop("ads/hill", x, 990, 2)), Ground("#8ccc58", 1060),
        .. Beside(700, 330, static (x, i) => Tree(x, 1010, i)), .. Beside(760, 470, static (x, i) => new Prop("world/shrub", x, 700 + (i * 73 % 180), 1.5f)),
        _seller, new Prop("ads/stall", 0, 1120, 1.25f),
        .. Prop.Objects(Enumerable.Range(0, Crops.Length).Select(static i => new Prop("world/tile", XOf(i), YOf(i), 1.45f))),
        .. Prop.Objects(_bursts), .. Prop.Objects(_plants), .. Prop.Objects(_seeds), .. Prop.Objects(_drops),
    ];

    protected override void Move(float time)
    {
        _seller.At(14 * Wave(time, 2), 1385 + (26 * Hop(time, 0.6f)));
        for (var i = 0; i < Crops.Length; i++)
        {
            Grow(i, time - (i * 0.3f));
        }

        for (var i = 0; i < _drops.Length; i++)
        {
            var age = Round(time + (i * 0.31f), 1.1f);
            _drops[i].At(-470 + (i * 211 % 940), 1010 - (430 * age)).Scaled(1.3f).Fade(0.8f * (1 - age));
        }
    }

    private static float XOf(int number) => (number % 3 * 300) - 300;

    private static float YOf(int number) => 860 - (number / 3 * 290);

    /// <summary>A bag flies over first; then there is a new picture again and again, each with a little burst.</summary>
    private void Grow(int number, float time)
    {
        var (x, y, age) = (XOf(number), YOf(number), time < 0 ? 0 : Round(time, Life) * Life);
        var way = age / 0.6f;
        _seeds[number].At(x * way, float.Lerp(1290, y, way) + (500 * way * (1 - way))).Turned(way * 300).Scaled(time >= 0 && way < 1 ? 1.1f : 0);
        var grown = (age - 0.6f) / LevelSeconds;
        var level = Math.Clamp((int)grown, 0, Levels - 1);
        var fresh = grown < Levels ? grown - level : 1;
        var pop = 1 + (0.35f * MathF.Exp(-6 * fresh) * MathF.Cos(fresh * 14));
        _plants[number].Show(_pictures[number][level]);
        _plants[number].At(x, y - 72).Scaled(grown < 0 ? 0 : 1.45f * pop, grown < 0 ? 0 : 1.45f / pop);
        _bursts[number].At(x, y + 40).Scaled(grown < 0 ? 0 : 1 + (2 * fresh)).Fade(0.8f - (2 * fresh));
    }
}
