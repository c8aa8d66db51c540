using Nexo;

namespace Outside.Advertising;

/// <summary>
/// A scene in which a neighbour of the farm shows what he has. It moves as long as it is seen, and goes on at both sides in a wide window.
/// </summary>
internal abstract class HouseAd : Component
{
    public const float Width = 1080;
    public const float Height = 1920;

    /// <summary>The widest window has room for so many upright views side by side.</summary>
    private const int Views = 5;

    /// <summary>How far skies and grounds go on around the view.</summary>
    private const float Beyond = Width * Views / 2;
    private const float LineOfFlags = 552 * 1.1f;

    /// <summary>What the skies end with above.</summary>
    private static readonly Dictionary<string, string> Zeniths = new() { ["dawn"] = "#7cc4e6", ["noon"] = "#4fb4e4", ["dusk"] = "#2c2a66" };

    /// <summary>Whose ad it is.</summary>
    public abstract string Title { get; }

    public abstract string Slogan { get; }

    /// <summary>Who speaks: one of the farm's customers.</summary>
    public abstract string Neighbour { get; }

    /// <summary>What he answers when he is greeted.</summary>
    public abstract string Greeting { get; }

    /// <summary>The sound with which it begins.</summary>
    public abstract string Jingle { get; }

    /// <summary>What stands on the stage, from the back to the front.</summary>
    public UiBuilder Build() => Ui.Box(Title).Fill().With(this).Children([.. Stage()]);

    protected static readonly Color[] Bright =
    [
        Color.Parse("#ff8a70"), Color.Parse("#ffd24a"), Color.Parse("#8fd45c"), Color.Parse("#6cc3ee"), Color.Parse("#c99af0"), Color.Parse("#ffab5c"),
    ];

    /// <summary>The whole sky, at "dawn", "noon" or "dusk".</summary>
    protected static SceneObject? Sky(string time) => Ui.Box("sky").Fill().Children(
        Area(Zeniths[time]).Fill(-Beyond, -Beyond, -Beyond),
        Ui.Image($"ads/{time}").Fill(-Beyond).With<Image>(static image => image.KeepsAspectRatio = false));

    /// <summary>An area of one colour from the lower edge up.</summary>
    protected static SceneObject? Ground(string color, float height) =>
        Area(color).FillWidth(-Beyond).Bottom(-Beyond).Height(height + Beyond);

    /// <summary>Lets a landscape go on at both sides of the upright view.</summary>
    /// <param name="create">Makes the thing that stands at a place, told how many there are already.</param>
    protected static IEnumerable<SceneObject?> Beside(float from, float gap, Func<float, int, Prop> create)
    {
        var number = 0;
        for (var x = from; x < Beyond; x += gap)
        {
            yield return create(-x, number++);
            yield return create(x, number++);
        }
    }

    /// <summary>As many things as it takes to strew the whole window with so many in each upright view.</summary>
    protected static Prop[] Strew(int inView, Func<int, Prop> create) => [.. Enumerable.Range(0, inView * Views).Select(create)];

    /// <summary>The place of a thing that is strewn. The first ones are in the middle, the next ones right and left of them.</summary>
    /// <param name="step">How far it is from one to the next, which begins at the left again when it would leave the view.</param>
    protected static float Place(int number, int inView, int step)
    {
        var view = number / inView;
        return ((view % 2 == 0 ? -view : view + 1) / 2 * Width) + (number * step % Width) - (Width / 2);
    }

    /// <summary>Flags over the whole width, each line tied to the end of the one before.</summary>
    protected static IEnumerable<SceneObject?> Bunting(float y) => Beside(LineOfFlags / 2, LineOfFlags, (x, _) => new Prop("ads/bunting", x, y, 1.1f));

    /// <summary>One of a row of trees that are not all the same.</summary>
    protected static Prop Tree(float x, float y, int number) =>
        new((number % 5) switch { 0 or 3 => "world/tree-apple", 2 => "world/tree-pine", _ => "world/tree" }, x, y + (number * 7 % 4 * 8), 1.6f + (number * 3 % 5 * 0.12f));

    protected static Prop Guest(string name, float x, float y, float scale = 1) => new($"customers/{name}", x, y, scale);

    /// <summary>0 on the ground, 1 at the highest, with a hop in each <paramref name="seconds"/>.</summary>
    protected static float Hop(float time, float seconds) => MathF.Abs(MathF.Sin(time / seconds * MathF.PI));

    protected static float Wave(float time, float seconds) => MathF.Sin(time / seconds * MathF.Tau);

    /// <summary>How far a thing is in a life that begins anew again and again, from 0 to 1.</summary>
    protected static float Round(float time, float seconds)
    {
        var rounds = time / seconds;
        return rounds - MathF.Floor(rounds);
    }

    protected abstract IEnumerable<SceneObject?> Stage();

    /// <param name="time">Seconds since the beginning.</param>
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
