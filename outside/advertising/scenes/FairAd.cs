using Nexo;

namespace Outside.Advertising;

/// <summary>A Ferris wheel in the evening, with neighbours in its cabins and falling confetti.</summary>
internal sealed class FairAd : HouseAd
{
    public const string Name = "Mia's fair";

    private const float Middle = 1110;
    private const float Radius = 296 * Size;
    private const float Size = 1.12f;
    private const int Confetti = 28;
    private const int Stars = 14;
    private static readonly Color HillColor = Color.Parse("#8f9ad0");
    private static readonly string[] Riders = ["leo", "yuki", "timo", "amara", "kofi", "ingrid", "nils", "priya"];

    private readonly Prop _wheel = new("ads/wheel", 0, Middle, Size);
    private readonly Prop[] _cabins = [.. Riders.Select(static (_, i) => new Prop("ads/cabin").Tinted(Bright[i % Bright.Length]))];
    private readonly Prop[] _roofs = [.. Riders.Select(static (_, i) => new Prop("ads/cabin-roof").Tinted(Bright[i % Bright.Length]))];
    private readonly Prop[] _riders = Array.ConvertAll(Riders, static name => Guest(name, 0, 0));
    private readonly Prop[] _confetti = Strew(Confetti, static i => new Prop($"particles/confetti-{1 + (i % 4)}").Tinted(Bright[i % Bright.Length]));
    private readonly Prop[] _stars = Strew(Stars, static i => new Prop("particles/twinkle", Place(i, Stars, 389), 1420 + (i * 137 % 460), 0.8f));

    public override string Title => Name;

    public override string Slogan => "Round and round until the stars come out.";

    public override string Neighbour => "mia";

    public override string Greeting => "Hold on to your hat!";

    public override string Jingle => "ad-fair";

    protected override IEnumerable<SceneObject?> Stage() =>
    [
        Sky("dusk"),
        .. Prop.Objects(_stars),
        new Prop("ads/hill", -200, 560, 2.2f).Tinted(HillColor),
        new Prop("ads/hill", 340, 540, 2).Tinted(Color.Parse("#9aa4d8")),
        .. Beside(1000, 760, static (x, _) => new Prop("ads/hill", x, 550, 2.1f).Tinted(HillColor)),
        Ground("#5f9a5c", 600),
        new Prop("ads/wheel-stand", 0, Middle, 1.15f),
        _wheel,
        .. Riders.SelectMany((_, i) => Prop.Objects([_riders[i], _cabins[i], _roofs[i]])),
        new Prop("ads/tent", -350, 500, 1.25f),
        new Prop("ads/tent", 370, 470, 1.1f),
        .. Beside(860, 480, static (x, _) => new Prop("ads/tent", x, 500, 1.2f)),
        .. Bunting(1655),
        .. Prop.Objects(_confetti),
    ];

    protected override void Move(float time)
    {
        var wheelAngle = time * 24;
        _wheel.Turned(wheelAngle);
        for (var i = 0; i < Riders.Length; i++)
        {
            MoveCabin(i, time, wheelAngle + (i * 45));
        }

        for (var i = 0; i < _confetti.Length; i++)
        {
            var age = Round(time + (i * 0.37f), 3.4f + (i % 5 * 0.3f));
            _confetti[i]
                .At(Place(i, Confetti, 389) + (40 * Wave(time + i, 1.3f)), 1900 - (1650 * age))
                .Turned(time * (120 + (i % 7 * 40)))
                .Scaled(1.4f * Wave(time + (i * 0.2f), 0.9f), 1.4f);
        }

        for (var i = 0; i < _stars.Length; i++)
        {
            _stars[i].Fade(0.45f + (0.5f * Wave(time + (i * 0.6f), 2.2f)));
        }
    }

    /// <param name="angle">The position of the cabin on the wheel, in degrees.</param>
    private void MoveCabin(int index, float time, float angle)
    {
        var radians = angle * MathF.PI / 180;
        var x = Radius * MathF.Cos(radians);
        var y = Middle + (Radius * MathF.Sin(radians));
        var swing = 5 * Wave(time + index, 1.9f);
        _cabins[index].At(x, y).Scaled(1.25f).Turned(swing);
        _roofs[index].At(x, y).Scaled(1.25f).Turned(swing);
        _riders[index].At(x + (swing * 0.9f), y - 74 + (4 * Hop(time + (index * 0.3f), 0.5f))).Scaled(0.46f).Turned(swing);
    }
}
