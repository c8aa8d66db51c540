using Nexo;

namespace Outside.Advertising;

/// <summary>A hot-air balloon carries its pilot and a cow past clouds, high above the farm.</summary>
internal sealed class BalloonAd : HouseAd
{
    public const string Name = "Kofi's balloon rides";

    private const float Size = 1.45f;
    private const int FarClouds = 5;
    private const int NearClouds = 4;
    private const int Others = 4;

    private readonly Prop _balloon = new("ads/balloon", 0, 1230, Size);
    private readonly Prop _car = new("ads/car", 0, 0, Size);
    private readonly Prop _pilot = Guest("kofi", 0, 0, 0.78f);
    private readonly Prop[] _cow = [new("animals/cow-3-head"), new("animals/cow-eyes")];
    private readonly Prop _flame = new("buildings/bakery-fire");
    private readonly Prop _island = new("title/farm", 0, 560, 0.5f);
    private readonly Prop[] _clouds = Strew(FarClouds, static _ => new Prop("world/cloud"));
    private readonly Prop[] _near = Strew(NearClouds, static _ => new Prop("world/cloud"));
    private readonly Prop[] _small = Strew(Others, static _ => new Prop("ads/balloon"));
    private readonly Prop[] _smallCars = Strew(Others, static _ => new Prop("ads/car"));
    private readonly Prop[] _notes = [.. Enumerable.Range(0, 6).Select(static i => new Prop("particles/note").Tinted(Bright[i]))];

    public override string Title => Name;

    public override string Slogan => "Your farm looks lovely from up here.";

    public override string Neighbour => "kofi";

    public override string Greeting => "Don't look down. Well, do!";

    public override string Jingle => "ad-balloon";

    protected override IEnumerable<SceneObject?> Stage() =>
    [
        Sky("noon"),
        Ground("#e9f8e6", 0),
        new Prop("ads/sun", 330, 1560, 1.7f),
        .. Prop.Objects(_small),
        .. Prop.Objects(_smallCars),
        _island,
        .. Prop.Objects(_clouds),
        _flame,
        _balloon,
        _pilot,
        .. Prop.Objects(_cow),
        _car,
        .. Prop.Objects(_notes),
        .. Prop.Objects(_near),
    ];

    protected override void Move(float time)
    {
        var x = 70 * Wave(time, 6.5f);
        var y = 1230 + (26 * Wave(time, 3.1f));
        var angle = 4 * Wave(time, 4.3f);
        MoveBalloon(time, x, y, angle);
        MoveClouds(time);
        MoveDistantBalloons(time);
        _island.At(0, 600 - (12 * time)).Scaled(MathF.Max(0.2f, 0.5f - (0.02f * time)));
        for (var i = 0; i < _notes.Length; i++)
        {
            var age = Round(time + (i * 0.5f), 3);
            _notes[i].At(x + 120 + (90 * age) + (30 * MathF.Sin(age * 9)), y - 330 + (340 * age)).Scaled(1.5f).Fade(1.5f * (1 - age));
        }
    }

    private static Prop Sink(Prop cloud, float x, float progress) => cloud.At(x, 2300 - (2500 * progress));

    private void MoveBalloon(float time, float x, float y, float angle)
    {
        var radians = angle * MathF.PI / 180;
        _balloon.At(x, y).Turned(angle);
        Hang(_flame, -188, 0).Scaled(0.9f, 0.9f + (0.3f * Wave(time, 0.2f)));
        Hang(_car, -256, 0).Turned(angle);
        Hang(_pilot, -228, -36).Turned(angle + (4 * Wave(time, 1.3f)));
        foreach (var part in _cow)
        {
            Hang(part, -246, 42).Scaled(1.1f).Turned(angle + (7 * Wave(time, 1.7f)));
        }

        // Everything in the basket swings around the middle of the balloon.
        Prop Hang(Prop prop, float down, float aside) =>
            prop.At(x - (MathF.Sin(radians) * down * Size) + (aside * Size), y + (MathF.Cos(radians) * down * Size));
    }

    private void MoveClouds(float time)
    {
        for (var i = 0; i < _clouds.Length; i++)
        {
            var progress = Round(time + (i * 1.3f), 6 + (i % FarClouds));
            Sink(_clouds[i], Place(i, FarClouds, 431), progress).Scaled(1 + (i % FarClouds * 0.12f)).Fade(0.9f);
        }

        for (var i = 0; i < _near.Length; i++)
        {
            var progress = Round(time + (i * 1.3f), 3.4f);
            Sink(_near[i], Place(i, NearClouds, 347), progress).Scaled(2.6f).Fade(0.55f);
        }
    }

    private void MoveDistantBalloons(float time)
    {
        for (var i = 0; i < _small.Length; i++)
        {
            var x = Place(i, Others, 283) + 120 + (18 * Wave(time + i, 5));
            var y = 980 + (i * 307 % 620) + (20 * time);
            var scale = 0.22f + (i % Others * 0.04f);
            _small[i].At(x, y).Scaled(scale).Tinted(Bright[(i + 1) % Bright.Length]);
            _smallCars[i].At(x, y - (256 * scale)).Scaled(scale);
        }
    }
}
