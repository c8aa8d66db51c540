using Nexo;

namespace Outside.Advertising;

/// <summary>
/// An animated scene in which one of the farm's neighbours advertises their business. In wide windows, the scenery continues on both sides.
/// </summary>
internal abstract class HouseAd : Component
{
    public const float Width = 1080;
    public const float Height = 1920;

    /// <summary>The width of the widest supported window, as a multiple of <see cref="Width"/>.</summary>
    private const int MaxViewWidths = 5;

    /// <summary>How far the sky and the ground extend beyond the portrait view.</summary>
    private const float SideWidth = Width * MaxViewWidths / 2;
    private const float BuntingWidth = 552 * 1.1f;

    /// <summary>
    /// The colour of the area above each sky image, which is visible in tall windows. The keys are the names of the images.
    /// </summary>
    private static readonly Dictionary<string, string> ZenithColors =
        new() { ["dawn"] = "#7cc4e6", ["noon"] = "#4fb4e4", ["dusk"] = "#2c2a66" };

    /// <summary>The name of the advertised business, which is displayed in the ad.</summary>
    public abstract string Title { get; }

    public abstract string Slogan { get; }

    /// <summary>The ID of the neighbour whose business the ad promotes. The neighbours are the farm's customers.</summary>
    public abstract string AdvertiserId { get; }

    /// <summary>The neighbour's reply when the player greets them.</summary>
    public abstract string Greeting { get; }

    /// <summary>The name of the sound that plays when the ad starts.</summary>
    public abstract string Jingle { get; }

    /// <summary>Creates the scene and starts its animation.</summary>
    public UiBuilder Build() => Ui.Box(Title).Fill().With(this).Children([.. CreateScene()]);

    protected static readonly Color[] BrightColors =
    [
        Color.Parse("#ff8a70"), Color.Parse("#ffd24a"), Color.Parse("#8fd45c"),
        Color.Parse("#6cc3ee"), Color.Parse("#c99af0"), Color.Parse("#ffab5c"),
    ];

    /// <summary>Creates a sky that fills the window.</summary>
    /// <param name="time">"dawn", "noon" or "dusk".</param>
    protected static SceneObject? CreateSky(string time) => Ui.Box("sky").Fill().Children(
        CreateArea(ZenithColors[time]).Fill(-SideWidth, -SideWidth, -SideWidth),
        Ui.Image($"ads/{time}").Fill(-SideWidth).With<Image>(static image => image.KeepsAspectRatio = false));

    /// <summary>Creates an area of one colour, from the lower edge of the window up to the given height.</summary>
    protected static SceneObject? CreateGround(string color, float height) =>
        CreateArea(color).FillWidth(-SideWidth).Bottom(-SideWidth).Height(height + SideWidth);

    /// <summary>Repeats an object to the left and right of the portrait view, up to the edges of the widest window.</summary>
    /// <param name="create">Creates the object at a horizontal position. The second argument is the index of the object.</param>
    protected static IEnumerable<SceneObject?> RepeatAtSides(float firstX, float distance, Func<float, int, AdSprite> create)
    {
        var index = 0;
        for (var x = firstX; x < SideWidth; x += distance)
        {
            yield return create(-x, index++);
            yield return create(x, index++);
        }
    }

    /// <summary>
    /// Creates similar objects, such as clouds, that are scattered across the scene. There are enough of them for the widest window.
    /// </summary>
    /// <param name="countPerView">The number of objects that fill a window in portrait format.</param>
    protected static AdSprite[] CreateScattered(int countPerView, Func<int, AdSprite> create) =>
        [.. Enumerable.Range(0, countPerView * MaxViewWidths).Select(create)];

    /// <summary>
    /// Returns the horizontal position of one of many scattered objects. The first objects fill the middle of the window, and later ones
    /// its sides.
    /// </summary>
    /// <param name="step">
    /// The distance from each object to the next, which wraps around at the edge of the view. A large step makes the positions look random.
    /// </param>
    protected static float GetScatteredX(int index, int countPerView, int step)
    {
        // The views are numbered from the middle: 0, 1, -1, 2, -2.
        var view = index / countPerView;
        var viewPosition = (view % 2 == 0 ? -view : view + 1) / 2;
        return (viewPosition * Width) + (index * step % Width) - (Width / 2);
    }

    /// <summary>Creates bunting across the whole window: a line with many small flags.</summary>
    protected static IEnumerable<SceneObject?> CreateBunting(float y) =>
        RepeatAtSides(BuntingWidth / 2, BuntingWidth, (x, _) => new AdSprite("ads/bunting", x, y, 1.1f));

    /// <summary>Creates a tree. Its kind, height and size depend on the index.</summary>
    protected static AdSprite CreateTree(float x, float y, int index)
    {
        var image = (index % 5) switch
        {
            0 or 3 => "world/tree-apple",
            2 => "world/tree-pine",
            _ => "world/tree",
        };
        return new AdSprite(image, x, y + (index * 7 % 4 * 8), 1.6f + (index * 3 % 5 * 0.12f));
    }

    protected static AdSprite CreateCharacter(string name, float x, float y, float scale = 1) => new($"customers/{name}", x, y, scale);

    /// <summary>Returns the height of a hopping object, from 0 on the ground to 1, with one hop per <paramref name="period"/>.</summary>
    protected static float GetHopHeight(float time, float period) => MathF.Abs(MathF.Sin(time / period * MathF.PI));

    protected static float GetWave(float time, float period) => MathF.Sin(time / period * MathF.Tau);

    /// <summary>Returns the progress within the current period of a repeating animation, from 0 to 1.</summary>
    protected static float GetProgress(float time, float period)
    {
        var cycles = time / period;
        return cycles - MathF.Floor(cycles);
    }

    /// <summary>Returns the vertical position of an object that is thrown in an arc.</summary>
    /// <param name="arcHeight">The height of the arc above the straight line from the start to the end.</param>
    /// <param name="progress">The progress of the flight, from 0 to 1.</param>
    protected static float GetThrownY(float startY, float endY, float arcHeight, float progress) =>
        float.Lerp(startY, endY, progress) + (4 * arcHeight * progress * (1 - progress));

    protected abstract IEnumerable<SceneObject?> CreateScene();

    /// <summary>Moves the objects of the scene to their positions at the given time. Called in every frame.</summary>
    /// <param name="time">The time since the ad started, in seconds.</param>
    protected abstract void Animate(float time);

    protected override void OnCreated()
    {
        Animate(0);
        Kit.Sounds.Play(Jingle);
    }

    protected override void OnUpdate() => Animate(Time.GameTime);

    private static UiBuilder CreateArea(string color) =>
        Ui.Box("area", new BoxStyle("") { Color = Color.Parse(color) }).With<Image>(static image => image.IsTouchable = false);
}
