using Nexo;

namespace Outside.Advertising;

/// <summary>Cows and chickens race across the hills and keep overtaking each other.</summary>
internal sealed class RaceAd : HouseAd
{
    public const string Name = "Hugo's farm race";

    private const float Speed = 620;
    private const int DustPerRunner = 4;
    private static readonly (string Animal, float Lane, float Size, float Step)[] Runners =
        [("cow-5", 930, 1.5f, 0.34f), ("chicken-5", 800, 1.5f, 0.22f), ("cow-2", 660, 1.5f, 0.3f), ("chicken-3", 540, 1.6f, 0.2f)];

    private static readonly string[] Watching = ["farah", "nils", "rosa", "kofi", "yuki", "finn", "amara"];

    private readonly Prop[] _far = Row(10, 560, static (i, x) => new Prop("ads/hill", x, 1030, 1.5f).Tinted(Color.Parse("#cfe9b6")));
    private readonly Prop[] _trees = Row(13, 420, static (i, x) => new Prop(i % 2 == 0 ? "world/tree" : "world/tree-apple", x, 1090, 1.7f));
    private readonly Prop[] _posts = Row(28, 200, static (i, x) => new Prop("world/shrub", x, 1050, 1.2f));
    private readonly Prop[] _guests = Row(4 * Watching.Length, 190, static (i, x) => Guest(Watching[i % Watching.Length], x, 1130, 0.8f));
    private readonly Prop[] _runners = Array.ConvertAll(Runners, static runner => new Prop($"animals/{runner.Animal}"));
    private readonly Prop[] _dust =
        [.. Enumerable.Range(0, Runners.Length * DustPerRunner).Select(static _ => new Prop("particles/puff").Tinted(Color.Parse("#f3d9b0")))];

    public override string Title => Name;

    public override string Slogan => "Four legs, two legs, one carrot to win.";

    public override string Neighbour => "hugo";

    public override string Greeting => "My hay is on the chicken.";

    public override string Jingle => "ad-race";

    protected override IEnumerable<SceneObject?> Stage() =>
    [
        Sky("noon"),
        new Prop("ads/sun", -330, 1600, 1.5f),
        new Prop("world/cloud", 240, 1640, 1.7f),
        .. Prop.Objects(_far),
        Ground("#98d463", 1090),
        .. Prop.Objects(_trees),
        .. Prop.Objects(_guests),
        .. Prop.Objects(_posts),
        Ground("#e0b07a", 1040),
        Ground("#cf9a62", 760),
        Ground("#8ccc58", 500),
        .. Bunting(1500),
        .. Prop.Objects(_dust),
        .. Prop.Objects(_runners),
    ];

    protected override void Move(float time)
    {
        Pass(_far, 560, 1030, time * Speed * 0.15f);
        Pass(_trees, 420, 1090, time * Speed * 0.5f);
        Pass(_posts, 200, 1050, time * Speed);
        for (var i = 0; i < _guests.Length; i++)
        {
            _guests[i].At(Pass(i, _guests.Length, 190, time * Speed * 0.6f), 1130 + (34 * Hop(time + (i * 0.13f), 0.36f)));
        }

        for (var i = 0; i < _runners.Length; i++)
        {
            MoveRunner(i, time);
        }
    }

    private void MoveRunner(int index, float time)
    {
        var (_, lane, size, step) = Runners[index];
        var x = (330 * Wave(time + (index * 1.7f), 5.3f)) + (60 * Wave(time, 1.9f + index));
        var hop = Hop(time + index, step);

        // The images face left, but the animals run to the right.
        var width = -size * (1 + (0.06f * hop));
        var height = size * (1 - (0.04f * hop));
        _runners[index].At(x, lane - 60 + (46 * hop)).Scaled(width, height).Turned(8 * Wave(time + index, step * 2));
        for (var puff = 0; puff < DustPerRunner; puff++)
        {
            var age = Round(time + (puff * 0.12f) + (index * 0.05f), 0.48f);
            _dust[(index * DustPerRunner) + puff]
                .At(x - 90 - (260 * age), lane - 50 + (50 * age))
                .Scaled(0.5f + (1.2f * age))
                .Fade(0.8f * (1 - age));
        }
    }

    private static Prop[] Row(int count, float gap, Func<int, float, Prop> create) =>
        [.. Enumerable.Range(0, count).Select(i => create(i, Pass(i, count, gap, 0)))];

    private static void Pass(Prop[] row, float gap, float y, float way)
    {
        for (var i = 0; i < row.Length; i++)
        {
            row[i].At(Pass(i, row.Length, gap, way), y);
        }
    }

    /// <summary>Returns the horizontal position of an object in a moving row. Objects that leave at the left reappear at the right.</summary>
    private static float Pass(int number, int count, float gap, float way)
    {
        var length = count * gap;
        var x = (number * gap) - way;
        return x - (MathF.Floor(x / length) * length) - (length / 2);
    }
}
