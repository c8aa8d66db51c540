/*
 * Shows a balloon that stays near the middle of the view while clouds stream down past it and the
 * island below sinks and shrinks, so that it seems to climb. CreateScene adds the sprites held in
 * the fields once, and Animate then recomputes their places from the time alone, carrying nothing
 * over between frames. Animate works out one sway for the balloon, and MoveBalloon derives the
 * flame, basket, pilot and cow from it, so they stay together.
 */
using Nexo;

namespace Outside.Advertising;

/// <summary>An ad in which a hot-air balloon carries its pilot and a cow past clouds, high above the farm.</summary>
internal sealed class BalloonAd : HouseAd
{
    public const string Name = "Kofi's balloon rides";

    private const float Scale = 1.45f;
    private const float BalloonY = 1230;
    private const int FarCloudCount = 5;
    private const int NearCloudCount = 4;
    private const int DistantBalloonCount = 4;

    private readonly AdSprite _balloon = new("ads/balloon", 0, BalloonY, Scale);
    private readonly AdSprite _basket = new("ads/car", 0, 0, Scale);
    private readonly AdSprite _pilot = CreateCharacter("kofi", 0, 0, 0.78f);
    private readonly AdSprite[] _cow = [new("animals/cow-3-head"), new("animals/cow-eyes")];
    private readonly AdSprite _flame = new("buildings/bakery-fire");
    private readonly AdSprite _island = new("title/farm", 0, 560, 0.5f);
    private readonly AdSprite[] _farClouds = CreateScattered(FarCloudCount, static _ => new AdSprite("world/cloud"));
    private readonly AdSprite[] _nearClouds = CreateScattered(NearCloudCount, static _ => new AdSprite("world/cloud"));
    private readonly AdSprite[] _distantBalloons = CreateScattered(DistantBalloonCount, static _ => new AdSprite("ads/balloon"));
    private readonly AdSprite[] _distantBaskets = CreateScattered(DistantBalloonCount, static _ => new AdSprite("ads/car"));
    /// <summary>
    /// Each note takes its own entry of BrightColors, which has six, so a seventh note would need a
    /// wrapped index.
    /// </summary>
    private readonly AdSprite[] _notes =
        [.. Enumerable.Range(0, 6).Select(static i => new AdSprite("particles/note").SetColor(BrightColors[i]))];

    public override string Title => Name;

    public override string Slogan => "Your farm looks lovely from up here.";

    public override string AdvertiserId => "kofi";

    public override string Greeting => "Don't look down. Well, do!";

    public override string Jingle => "ad-balloon";

    /// <summary>
    /// Later entries are drawn over earlier ones. The basket follows the pilot and the cow so that
    /// it hides part of them, and the near clouds come last to pass in front of the balloon.
    /// </summary>
    protected override IEnumerable<SceneObject?> CreateScene() =>
    [
        CreateSky("noon"),
        CreateGround("#e9f8e6", 0),
        new AdSprite("ads/sun", 330, 1560, 1.7f),
        .. AdSprite.GetObjects(_distantBalloons),
        .. AdSprite.GetObjects(_distantBaskets),
        _island,
        .. AdSprite.GetObjects(_farClouds),
        _flame,
        _balloon,
        _pilot,
        .. AdSprite.GetObjects(_cow),
        _basket,
        .. AdSprite.GetObjects(_notes),
        .. AdSprite.GetObjects(_nearClouds),
    ];

    protected override void Animate(float time)
    {
        // The balloon sways, while the island below becomes smaller.
        var x = 70 * GetWave(time, period: 6.5f);
        var y = BalloonY + (26 * GetWave(time, period: 3.1f));
        var angle = 4 * GetWave(time, period: 4.3f);
        MoveBalloon(time, x, y, angle);
        MoveClouds(time);
        MoveDistantBalloons(time);
        // The shrinking stops after 15 seconds, because 0.5 - 0.02 * 15 = 0.2, but the descent
        // goes on.
        _island.SetPosition(0, 600 - (12 * time)).SetScale(MathF.Max(0.2f, 0.5f - (0.02f * time)));

        // Notes rise from the basket and fade.
        for (var i = 0; i < _notes.Length; i++)
        {
            // Six notes shifted by half a second fill the three-second period evenly, so a new one
            // starts every 0.5 seconds.
            var age = GetProgress(time + (i * 0.5f), period: 3);
            var noteX = x + 120 + (90 * age) + (30 * MathF.Sin(age * 9));
            var noteY = y - 330 + (340 * age);
            // The alpha is 1 or more for the first third of the climb and reaches 0 at its end,
            // which hides the jump back to the basket.
            _notes[i].SetPosition(noteX, noteY).SetScale(1.5f).SetAlpha(1.5f * (1 - age));
        }
    }

    /// <summary>
    /// The path runs from 2300, above the 1920-high view, to -200, below it, so a cloud jumps back
    /// to its start outside that height. Halfway, it is at 1050.
    /// </summary>
    private static AdSprite MoveCloudDown(AdSprite cloud, float x, float progress) => cloud.SetPosition(x, 2300 - (2500 * progress));

    /// <summary>Moves the balloon together with everything that is attached to it.</summary>
    /// <param name="angle">The rotation of the balloon, in degrees.</param>
    private void MoveBalloon(float time, float x, float y, float angle)
    {
        // Attach rotates the vertical offset by this angle: at 4 degrees, the basket's -256
        // becomes about 26 to the right and 370 down. The horizontal offset is scaled but not
        // rotated.
        var radians = angle * MathF.PI / 180;
        _balloon.SetPosition(x, y).SetRotation(angle);
        Attach(_flame, offsetY: -188, offsetX: 0).SetScale(0.9f, 0.9f + (0.3f * GetWave(time, period: 0.2f)));
        Attach(_basket, offsetY: -256, offsetX: 0).SetRotation(angle);
        Attach(_pilot, offsetY: -228, offsetX: -36).SetRotation(angle + (4 * GetWave(time, period: 1.3f)));
        foreach (var cowSprite in _cow)
        {
            Attach(cowSprite, offsetY: -246, offsetX: 42).SetScale(1.1f).SetRotation(angle + (7 * GetWave(time, period: 1.7f)));
        }

        // Attached objects swing around the middle of the balloon.
        AdSprite Attach(AdSprite sprite, float offsetY, float offsetX) =>
            sprite.SetPosition(x - (MathF.Sin(radians) * offsetY * Scale) + (offsetX * Scale), y + (MathF.Cos(radians) * offsetY * Scale));
    }

    private void MoveClouds(float time)
    {
        const float SecondsBetweenClouds = 1.3f;
        for (var i = 0; i < _farClouds.Length; i++)
        {
            // Far clouds take 6 to 10 seconds for the same path that near clouds cover in 3.4, so
            // they look more distant.
            var progress = GetProgress(time + (i * SecondsBetweenClouds), period: 6 + (i % FarCloudCount));
            MoveCloudDown(_farClouds[i], GetScatteredX(i, FarCloudCount, step: 431), progress)
                .SetScale(1 + (i % FarCloudCount * 0.12f))
                .SetAlpha(0.9f);
        }

        for (var i = 0; i < _nearClouds.Length; i++)
        {
            var progress = GetProgress(time + (i * SecondsBetweenClouds), period: 3.4f);
            MoveCloudDown(_nearClouds[i], GetScatteredX(i, NearCloudCount, step: 347), progress).SetScale(2.6f).SetAlpha(0.55f);
        }
    }

    private void MoveDistantBalloons(float time)
    {
        for (var i = 0; i < _distantBalloons.Length; i++)
        {
            var x = GetScatteredX(i, DistantBalloonCount, step: 283) + 120 + (18 * GetWave(time + i, period: 5));
            var y = 980 + (i * 307 % 620) + (20 * time);
            var scale = 0.22f + (i % DistantBalloonCount * 0.04f);
            _distantBalloons[i].SetPosition(x, y).SetScale(scale).SetColor(BrightColors[(i + 1) % BrightColors.Length]);
            // The 256 matches the basket's offset in MoveBalloon, scaled to this balloon's size.
            // These balloons do not tilt, so the basket hangs straight below.
            _distantBaskets[i].SetPosition(x, y - (256 * scale)).SetScale(scale);
        }
    }
}
