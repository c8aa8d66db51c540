using Nexo;

namespace Outside.Advertising;

/// <summary>An oven throws fresh bread and cakes to the neighbours who are waiting at sunrise.</summary>
internal sealed class BakeryAd : HouseAd
{
    public const string Name = "Bruno's bakery";

    private const float Floor = 640;
    private const float Size = 1.9f;
    private const float Mouth = Floor + (260 * Size);
    private const float Flight = 1.5f;

    /// <summary>The height at which the neighbours stand, so that the hedge does not hide them and leaves space to hop.</summary>
    private const float Waiting = 525;
    private static readonly string[] Goods = ["bread", "muffin", "strawberry_cake", "raisin_bun"];
    private static readonly (string Name, float X)[] Queue = [("rosa", -390), ("otto", 390), ("zoe", -180), ("farah", 180)];

    private readonly Prop _sun = new("ads/sun", 300, 1180, 2);
    private readonly Prop _fire = new("buildings/bakery-fire", 0, Floor - (4 * Size), Size);
    private readonly Prop _brim = new("buildings/bakery-5-head-bottom", 0, Floor + (196 * Size), Size);
    private readonly Prop _lid = new("buildings/bakery-5-head-top", 0, Floor + (196 * Size), Size);
    private readonly Prop[] _smoke = [.. Enumerable.Range(0, 5).Select(static _ => new Prop("particles/puff"))];
    private readonly Prop[] _goods = Array.ConvertAll(Goods, static name => new Prop($"products/{name}"));
    private readonly Prop[] _hearts = Array.ConvertAll(Goods, static _ => new Prop("particles/heart"));
    private readonly Prop[] _guests = Array.ConvertAll(Queue, static guest => Guest(guest.Name, guest.X, Waiting, 1.35f));

    public override string Title => Name;

    public override string Slogan => "Fresh from the oven since sunrise.";

    public override string Neighbour => "bruno";

    public override string Greeting => "Mind the crust, it's hot!";

    public override string Jingle => "ad-bakery";

    protected override IEnumerable<SceneObject?> Stage() =>
    [
        Sky("dawn"),
        _sun,
        new Prop("ads/hill", -260, 560, 2),
        new Prop("ads/hill", 330, 540, 1.7f),
        .. Beside(1000, 700, static (x, _) => new Prop("ads/hill", x, 550, 1.9f)),
        Ground("#7fc552", 620),
        new Prop("world/tree-apple", -430, 700, 2),
        new Prop("world/tree", 440, 690, 2),
        .. Beside(800, 350, static (x, i) => Tree(x, 695, i)),
        .. Prop.Objects(_smoke),
        new Prop("buildings/bakery-5-body", 0, Floor, Size),
        _fire,
        new Prop("buildings/bakery-glow", 0, Floor + (196 * Size), Size),
        _brim,
        .. Prop.Objects(_goods),
        _lid,
        .. Prop.Objects(_guests),
        .. Beside(75, 150, static (x, _) => new Prop("world/shrub", x, 365, 1.6f)),
        .. Prop.Objects(_hearts),
    ];

    protected override void Move(float time)
    {
        _sun.At(300, 1180 + (12 * time)).Turned(time * 6);
        _fire.Scaled(Size, Size * (1 + (0.1f * Wave(time, 0.23f)) + (0.06f * Wave(time, 0.13f))));
        var hop = MathF.Max(0, Wave(time, Flight / Goods.Length));
        _lid.At(0, Floor + ((196 + (22 * hop)) * Size)).Turned(4 * hop);
        _brim.Scaled(Size, Size * (1 - (0.05f * hop)));
        for (var i = 0; i < _goods.Length; i++)
        {
            Throw(i, time - (i * Flight / Goods.Length));
        }

        for (var i = 0; i < _smoke.Length; i++)
        {
            var age = Round(time + (i * 0.5f), 2.5f);
            _smoke[i].At(170 + (30 * MathF.Sin(age * 5)), Floor + (350 * Size) + (260 * age)).Scaled(0.8f + (2 * age)).Fade(0.7f * (1 - age));
        }
    }

    private void Throw(int number, float time)
    {
        var x = Queue[number].X;

        // The flight takes 70 % of each round. The guest celebrates during the rest.
        var flight = time < 0 ? 0 : Round(time, Flight) / 0.7f;
        var isInAir = time >= 0 && flight < 1;
        _goods[number]
            .At(x * flight, float.Lerp(Mouth, 600, flight) + (760 * flight * (1 - flight)))
            .Turned(flight * (x > 0 ? -360 : 360))
            .Scaled(isInAir ? 0.7f + (0.6f * flight) : 0);

        var hasCaughtNothing = time < Flight * 0.7f;
        var joy = hasCaughtNothing || isInAir ? 0 : (flight - 1) / 0.43f;
        _guests[number].At(x, Waiting + (55 * MathF.Sin(joy * MathF.PI)));
        _hearts[number].At(x, 690 + (120 * joy)).Scaled(joy > 0 ? 2 : 0).Fade(1.4f * (1 - joy));
    }
}
