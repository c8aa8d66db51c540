using Nexo;

namespace Outside.Advertising;

/// <summary>A balloon rises with a cow and her friends, past clouds, with the farm far below.</summary>
internal sealed class BalloonAd : HouseAd
{
    public const string Name = "Kofi's balloon rides";

    private const float Size = 1.45f;

    private readonly Prop _balloon = new("ads/balloon", 0, 1230, Size);
    private readonly Prop _car = new("ads/car", 0, 0, Size);
    private readonly Prop _pilot = Guest("kofi", 0, 0, 0.78f);
    private readonly Prop _cow = new("animals/cow-3-head");
    private readonly Prop _flame = new("buildings/bakery-fire");
    private readonly Prop _island = new("title/farm", 0, 560, 0.5f);
    private readonly Prop[] _clouds = [.. Enumerable.Range(0, 9).Select(static _ => new Prop("world/cloud"))];
    private readonly Prop[] _small = [.. Enumerable.Range(0, 4).Select(static _ => new Prop("ads/balloon"))];
    private readonly Prop[] _notes = [.. Enumerable.Range(0, 6).Select(static i => new Prop("particles/note").Tinted(Bright[i]))];

    public override string Title => Name;

    public override string Slogan => "Your farm looks lovely from up here.";

    public override string Neighbour => "kofi";

    public override string Greeting => "Don't look down. Well, do!";

    public override string Jingle => "ad-balloon";

    protected override IEnumerable<SceneObject?> Stage() =>
    [
        Ground("#6abcdf", Height), Sky("noon"), new Prop("ads/sun", 330, 1560, 1.7f), .. Prop.Objects(_small), _island,
        .. Prop.Objects(_clouds.Take(5)), _flame, _balloon, _pilot, _cow, _car, .. Prop.Objects(_notes), .. Prop.Objects(_clouds.Skip(5)),
    ];

    protected override void Move(float time)
    {
        var (x, y, swing) = (70 * Wave(time, 6.5f), 1230 + (26 * Wave(time, 3.1f)), 4 * Wave(time, 4.3f));
        var lean = swing * MathF.PI / 180;
        _balloon.At(x, y).Turned(swing);
        Hang(_flame, -188, 0).Scaled(0.9f, 0.9f + (0.3f * Wave(time, 0.2f)));
        Hang(_car, -222, 0).Turned(swing);
        Hang(_pilot, -194, -30).Turned(swing + (4 * Wave(time, 1.3f)));
        Hang(_cow, -236, 32).Scaled(1.1f).Turned(swing + (7 * Wave(time, 1.7f)));
        _island.At(0, 600 - (12 * time)).Scaled(MathF.Max(0.2f, 0.5f - (0.02f * time)));
        for (var i = 0; i < _clouds.Length; i++)
        {
            var (isNear, seconds) = (i >= 5, i >= 5 ? 3.4f : 6 + i);
            _clouds[i].At(-560 + (i * 431 % 1120), 2050 - (2000 * Round(time + (i * 1.3f), seconds))).Scaled(isNear ? 2.6f : 1 + (i * 0.12f)).Fade(isNear ? 0.55f : 0.9f);
        }

        for (var i = 0; i < _small.Length; i++)
        {
            _small[i].At(-420 + (i * 283) + (18 * Wave(time + i, 5)), 980 + (i * 307 % 620) + (20 * time)).Scaled(0.22f + (i * 0.04f)).Tinted(Bright[i + 1]);
        }

        for (var i = 0; i < _notes.Length; i++)
        {
            var age = Round(time + (i * 0.5f), 3);
            _notes[i].At(x + 120 + (90 * age) + (30 * MathF.Sin(age * 9)), y - 330 + (340 * age)).Scaled(1.5f).Fade(1.5f * (1 - age));
        }

        // Everything in the car hangs from the middle of the balloon.
        Prop Hang(Prop prop, float down, float aside) =>
            prop.At(x - (MathF.Sin(lean) * down * Size) + (aside * Size), y + (MathF.Cos(lean) * down * Size));
    }
}
