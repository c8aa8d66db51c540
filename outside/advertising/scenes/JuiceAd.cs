using Nexo;

namespace Outside.Advertising;

/// <summary>The tank fills with one juice after another, while bottles dance along the counter.</summary>
internal sealed class JuiceAd : HouseAd
{
    public const string Name = "Leo's juice bar";

    private const float Floor = 760;
    private const float Size = 2;
    private const float Filling = 2.6f;
    private const int Rain = 12;

    /// <summary>From one bottle to the next.</summary>
    private const float Gap = 280;

    /// <summary>How high a fruit lies above the floor of the tank while there is little juice.</summary>
    private const float Lying = 32;
    private static readonly string[] Juices = ["strawberry", "blueberry", "carrot", "grape", "watermelon"];
    private static readonly (float X, float Y)[] Floating = [(-50, 222), (10, 205), (62, 232)];

    private readonly Sprite[] _tanks = Array.ConvertAll(Juices, static name => Ui.GetSprite($"buildings/juicery-tank-{name}"));
    private readonly Sprite[] _bubblePictures = Array.ConvertAll(Juices, static name => Ui.GetSprite($"buildings/juicery-bubble-{name}"));
    private readonly Sprite[] _fruitPictures = Array.ConvertAll(Juices, static name => Ui.GetSprite($"fruits/{name}"));
    private readonly Prop _tank = new($"buildings/juicery-tank-{Juices[0]}", 0, Floor + (170 * Size), Size);
    private readonly Prop[] _fruits = Array.ConvertAll(Floating, static _ => new Prop($"fruits/{Juices[0]}"));
    private readonly Prop[] _bubbles = [.. Enumerable.Range(0, 9).Select(static _ => new Prop($"buildings/juicery-bubble-{Juices[0]}"))];
    private readonly Prop[] _bottles = [.. Enumerable.Range(0, 20).Select(static i => new Prop($"products/{Juices[i % Juices.Length]}_juice"))];
    private readonly Prop _glass = new("buildings/juicery-5-glass", 0, Floor, Size);
    private readonly Prop[] _rain = Strew(Rain, static i => new Prop($"fruits/{Juices[i % Juices.Length]}"));

    public override string Title => Name;

    public override string Slogan => "Five fruits a day? Drink them!";

    public override string Neighbour => "leo";

    public override string Greeting => "Cheers, neighbour!";

    public override string Jingle => "ad-juice";

    protected override IEnumerable<SceneObject?> Stage() =>
    [
        Sky("noon"), new Prop("ui/rays", 0, 1180, 2.4f).Tinted(Color.White.WithAlpha(0.5f)),
        .. Prop.Objects(_rain),
        Ground("#ffd98a", 760), Ground("#f2b45c", 560),
        new Prop("buildings/juicery-5-body", 0, Floor, Size), _tank,
        .. Prop.Objects(_fruits), .. Prop.Objects(_bubbles), new Prop("buildings/juicery-pipe", 0, Floor, Size), _glass,
        .. Prop.Objects(_bottles),
    ];

    protected override void Move(float time)
    {
        var (juice, full) = ((int)(time / Filling) % Juices.Length, MathF.Min(1, Round(time, Filling) * 1.4f));
        _tank.Show(_tanks[juice]);
        _tank.Scaled(Size, Size * full);
        for (var i = 0; i < _fruits.Length; i++)
        {
            var (x, y) = Floating[i];
            _fruits[i].Show(_fruitPictures[juice]);
            _fruits[i].At(x * Size, Floor + ((170 + MathF.Max(Lying, (y - 170) * full)) * Size) + (10 * Wave(time + i, 1.1f))).Scaled(0.5f * Size).Turned(14 * Wave(time + (i * 0.7f), 1.7f));
        }

        for (var i = 0; i < _bubbles.Length; i++)
        {
            var age = Round(time + (i * 0.23f), 1.3f);
            _bubbles[i].Show(_bubblePictures[juice]);
            _bubbles[i].At((-80 + (i * 53 % 160)) * Size, Floor + ((175 + (85 * age)) * Size)).Scaled(age < full ? Size : 0).Fade(1.2f - age);
        }

        for (var i = 0; i < _bottles.Length; i++)
        {
            var x = (Round(time + (i * 1.4f), 1.4f * _bottles.Length) - 0.5f) * Gap * _bottles.Length;
            _bottles[i].At(x, 500 + (60 * Hop(time + (i * 0.2f), 0.45f))).Scaled(1.7f).Turned(9 * Wave(time + (i * 0.2f), 0.9f));
        }

        for (var i = 0; i < _rain.Length; i++)
        {
            var age = Round(time + (i * 0.48f), 3);
            _rain[i].At(Place(i, Rain, 821), 2250 - (1600 * age)).Turned(time * (i % 2 == 0 ? 90 : -90)).Scaled(0.8f).Fade(1.5f * (1 - age));
        }
    }
}
