using Nexo;

namespace Outside.Advertising;

/// <summary>An animated scene in which one of the farm's neighbours advertises their business. In wide windows, the scenery continues at both sides.</summary>
internal abstract class HouseAd : Component
{
    public const float Width = 1080;
    public const float Height = 1920;

    /// <summary>The width of the widest supported window, as a multiple of <see cref="Width"/>.</summary>
    private const int Views = 5;

    /// <summary>How far the sky and the ground extend beyond the upright view.</summary>
    private const float Beyond = Width * Views / 2;
    private const float LineOfFlags = 552 * 1.1f;

    /// <summary>The colour above each sky image.</summary>
    private static readonly Dictionary<string, string> Zeniths = new() { ["dawn"] = "#7cc4e6", ["noon"] = "#4fb4e4", ["dusk"] = "#2c2a66" };

    /// <summary>The name of the advertised business.</summary>
    public abstract string Title { get; }

    public abstract string Slogan { get; }

    /// <summary>The ID of the neighbour who advertises, who is also a customer of the farm.</summary>
    public abstract string Neighbour { get; }

    /// <summary>What the neighbour says when the player greets them.</summary>
    public abstract string Greeting { get; }

    /// <summary>The name of the sound that plays when the ad starts.</summary>
    public abstract string Jingle { get; }

    /// <summary>Creates the scene and starts its animation.</summary>
    public UiBuilder Build() => Ui.Box(Title).Fill().With(this).Children([.. Stage()]);

    protected static readonly Color[] Bright =
    [
        Color.Parse("#ff8a70"), Color.Parse("#ffd24a"), Color.Parse("#8fd45c"), Color.Parse("#6cc3ee"), Color.Parse("#c99af0"), Color.Parse("#ffab5c"),
    ];

    /// <summary>Creates a sky that fills the window.</summary>
    /// <param name="time">"dawn", "noon" or "dusk".</param>
    protected static SceneObject? Sky(string time) => Ui.Box("sky").Fill().Children(
        Area(Zeniths[time]).Fill(-Beyond, -Beyond, -Beyond),
        Ui.Image($"ads/{time}").Fill(-Beyond).With<Image>(static image => image.KeepsAspect = false));

    /// <summary>Creates an area of one colour, from the lower edge of the window up to the given height.</summary>
    protected static SceneObject? Ground(string color, float height) =>
        Area(color).Wide(-Beyond).Bottom(-Beyond).Height(height + Beyond);

    /// <summary>Repeats an object at both sides of the upright view, up to the edges of the widest window.</summary>
    /// <param name="create">Creates the object at a horizontal position. The second argument is the number of objects so far.</param>
    protected static IEnumerable<SceneObject?> Beside(float from, float gap, Func<float, int, Prop> create)
    {
        var number = 0;
        for (var x = from; x < Beyond; x += gap)
        {
            yield return create(-x, number++);
            yield return create(x, number++);
        }
    }

    /// <summary>Creates enough objects to fill the widest window at the given number per upright view.</summary>
    protected static Prop[] Strew(int inView, Func<int, Prop> create) => [.. Enumerable.Range(0, inView * Views).Select(create)];

    /// <summary>Returns the horizontal position of a scattered object. The first objects fill the middle of the window, later ones its sides.</summary>
    /// <param name="step">The distance from each object to the next, which wraps around at the edge of the view.</param>
    protected static float Place(int number, int inView, int step)
    {
        // The views are numbered from the middle: 0, 1, -1, 2, -2.
        var view = number / inView;
        var viewPosition = (view % 2 == 0 ? -view : view + 1) / 2;
        return (viewPosition * Width) + (number * step % Width) - (Width / 2);
    }

    /// <summary>Creates a string of flags across the whole window.</summary>
    protected static IEnumerable<SceneObject?> Bunting(float y) => Beside(LineOfFlags / 2, LineOfFlags, (x, _) => new Prop("ads/bunting", x, y, 1.1f));

    /// <summary>Creates a tree. Kind, height and size vary with the number.</summary>
    protected static Prop Tree(float x, float y, int number)
    {
        var image = (number % 5) switch
        {
            0 or 3 => "world/tree-apple",
            2 => "world/tree-pine",
            _ => "world/tree",
        };
        return new Prop(image, x, y + (number * 7 % 4 * 8), 1.6f + (number * 3 % 5 * 0.12f));
    }

    protected static Prop Guest(string name, float x, float y, float scale = 1) => new($"customers/{name}", x, y, scale);

    /// <summary>Returns the height of a hopping object, from 0 on the ground to 1, with one hop per <paramref name="seconds"/>.</summary>
    protected static float Hop(float time, float seconds) => MathF.Abs(MathF.Sin(time / seconds * MathF.PI));

    protected static float Wave(float time, float seconds) => MathF.Sin(time / seconds * MathF.Tau);

    /// <summary>Returns the progress of a repeating animation, from 0 to 1.</summary>
    protected static float Round(float time, float seconds)
    {
        var rounds = time / seconds;
        return rounds - MathF.Floor(rounds);
    }

    protected abstract IEnumerable<SceneObject?> Stage();

    /// <summary>Updates the animation.</summary>
    /// <param name="time">The time since the ad started, in seconds.</param>
    protected abstract void Move(float time);

    protected override void OnCreated()
    {
        Move(0);
        Kit.Sounds.Play(Jingle);
    }

    protected override void OnUpdate() => Move(Time.GameTime);

    private static UiBuilder Area(string color) =>
        Ui.Box("area", new BoxStyle("") { Color = Color.Parse(color) }).With<Image>(static image => image.IsTouchable = false);
}
