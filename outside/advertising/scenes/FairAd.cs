/*
 * Turns a wheel of eight cabins at a constant speed while the riders bob, confetti falls and stars
 * twinkle. Animate computes one wheel angle from the time, applies it to the wheel sprite and
 * passes it, plus a fixed share of the circle, to MoveCabin, so each cabin keeps its place on the
 * rim. The rider, cabin and roof of one seat share an index in three arrays, which take their
 * length from Riders.
 */
using Nexo;

namespace Outside.Advertising;

/// <summary>An ad with a Ferris wheel in the evening, with neighbours in its cabins and falling confetti.</summary>
internal sealed class FairAd : HouseAd
{
    public const string Name = "Mia's fair";

    private const float WheelCenterY = 1110;
    /// <summary>
    /// The radius includes the wheel sprite's own scale, so the cabins stay on the rim when Scale
    /// changes. It comes to about 332.
    /// </summary>
    private const float WheelRadius = 296 * Scale;
    private const float Scale = 1.12f;
    private const int ConfettiPerView = 28;
    private const int StarsPerView = 14;
    private static readonly Color HillColor = Color.Parse("#8f9ad0");
    private static readonly string[] Riders = ["leo", "yuki", "timo", "amara", "kofi", "ingrid", "nils", "priya"];

    private readonly AdSprite _wheel = new("ads/wheel", 0, WheelCenterY, Scale);
    private readonly AdSprite[] _cabins =
        [.. Riders.Select(static (_, i) => new AdSprite("ads/cabin").SetColor(BrightColors[i % BrightColors.Length]))];
    private readonly AdSprite[] _roofs =
        [.. Riders.Select(static (_, i) => new AdSprite("ads/cabin-roof").SetColor(BrightColors[i % BrightColors.Length]))];
    private readonly AdSprite[] _riders = Array.ConvertAll(Riders, static name => CreateCharacter(name, 0, 0));
    private readonly AdSprite[] _confetti = CreateScattered(
        ConfettiPerView,
        static i => new AdSprite($"particles/confetti-{1 + (i % 4)}").SetColor(BrightColors[i % BrightColors.Length]));
    private readonly AdSprite[] _stars = CreateScattered(
        StarsPerView,
        static i => new AdSprite("particles/twinkle", GetScatteredX(i, StarsPerView, step: 389), 1420 + (i * 137 % 460), 0.8f));

    public override string Title => Name;

    public override string Slogan => "Round and round until the stars come out.";

    public override string AdvertiserId => "mia";

    public override string Greeting => "Hold on to your hat!";

    public override string Jingle => "ad-fair";

    /// <summary>
    /// Each seat is added as rider, cabin and roof before the next one, so a cabin is drawn over
    /// its own rider, and a whole seat covers the previous one where they overlap.
    /// </summary>
    protected override IEnumerable<SceneObject?> CreateScene() =>
    [
        CreateSky("dusk"),
        .. AdSprite.GetObjects(_stars),
        new AdSprite("ads/hill", -200, 560, 2.2f).SetColor(HillColor),
        new AdSprite("ads/hill", 340, 540, 2).SetColor(Color.Parse("#9aa4d8")),
        .. RepeatAtSides(1000, 760, static (x, _) => new AdSprite("ads/hill", x, 550, 2.1f).SetColor(HillColor)),
        CreateGround("#5f9a5c", 600),
        new AdSprite("ads/wheel-stand", 0, WheelCenterY, 1.15f),
        _wheel,
        .. Riders.SelectMany((_, i) => AdSprite.GetObjects([_riders[i], _cabins[i], _roofs[i]])),
        new AdSprite("ads/tent", -350, 500, 1.25f),
        new AdSprite("ads/tent", 370, 470, 1.1f),
        .. RepeatAtSides(860, 480, static (x, _) => new AdSprite("ads/tent", x, 500, 1.2f)),
        .. CreateBunting(1655),
        .. AdSprite.GetObjects(_confetti),
    ];

    protected override void Animate(float time)
    {
        const float WheelDegreesPerSecond = 24;
        const float ConfettiScale = 1.4f;
        var wheelAngle = time * WheelDegreesPerSecond;
        _wheel.SetRotation(wheelAngle);
        for (var i = 0; i < Riders.Length; i++)
        {
            // Eight seats are 45 degrees apart. The division is done in integers, so a number of
            // riders that does not divide 360 would give slightly uneven gaps.
            MoveCabin(i, time, wheelAngle + (i * 360 / Riders.Length));
        }

        // Confetti falls, and turns by changing its width.
        for (var i = 0; i < _confetti.Length; i++)
        {
            var age = GetProgress(time + (i * 0.37f), period: 3.4f + (i % 5 * 0.3f));
            var x = GetScatteredX(i, ConfettiPerView, step: 389) + (40 * GetWave(time + i, period: 1.3f));
            var y = 1900 - (1650 * age);
            var degreesPerSecond = 120 + (i % 7 * 40);
            // The width runs from 1.4 through 0 to -1.4, so a piece narrows to a line and then
            // appears mirrored, as if it turned over.
            var width = ConfettiScale * GetWave(time + (i * 0.2f), period: 0.9f);
            _confetti[i].SetPosition(x, y).SetRotation(time * degreesPerSecond).SetScale(width, ConfettiScale);
        }

        // The stars twinkle.
        for (var i = 0; i < _stars.Length; i++)
        {
            _stars[i].SetAlpha(0.45f + (0.5f * GetWave(time + (i * 0.6f), period: 2.2f)));
        }
    }

    /// <param name="angle">The position of the cabin on the wheel, in degrees.</param>
    private void MoveCabin(int index, float time, float angle)
    {
        const float CabinScale = 1.25f;
        const float RiderScale = 0.46f;
        const float SeatDepth = 74;
        var radians = angle * MathF.PI / 180;
        // Angle 0 is to the right of the centre and 90 is above it: the third seat starts at x = 0
        // and y = 1110 + 332 = 1442.
        var x = WheelRadius * MathF.Cos(radians);
        var y = WheelCenterY + (WheelRadius * MathF.Sin(radians));
        var swingAngle = 5 * GetWave(time + index, period: 1.9f);
        // The cabin gets only the small swing and not the wheel's angle, so it stays upright all
        // the way round.
        _cabins[index].SetPosition(x, y).SetScale(CabinScale).SetRotation(swingAngle);
        _roofs[index].SetPosition(x, y).SetScale(CabinScale).SetRotation(swingAngle);
        // The rider sits 74 below the cabin's position and shifts sideways by up to 4.5 with the
        // swing, to follow the seat.
        _riders[index]
            .SetPosition(x + (swingAngle * 0.9f), y - SeatDepth + (4 * GetHopHeight(time + (index * 0.3f), period: 0.5f)))
            .SetScale(RiderScale)
            .SetRotation(swingAngle);
    }
}
