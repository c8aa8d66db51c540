using Nexo;

namespace Outside.Advertising;

/// <summary>A scene in which a neighbour of the farm shows what he has. It moves as long as it is seen.</summary>
internal abstract class HouseAd : Component
{
    public const float Width = 1080;
    public const float Height = 1920;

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
    public UiPart Build() => Ui.Box(Title).Fill().With(this).Children([.. Stage()]);

    protected static readonly Color[] Bright =
    [
        Color.Parse("#ff8a70"), Color.Parse("#ffd24a"), Color.Parse("#8fd45c"), Color.Parse("#6cc3ee"), Color.Parse("#c99af0"), Color.Parse("#ffab5c"),
    ];

    /// <summary>The whole sky, at "dawn", "noon" or "dusk".</summary>
    protected static SceneObject? Sky(string time) => Ui.Image($"ads/{time}").Fill().With<Image>(static image => image.KeepsAspect = false);

    /// <summary>An area of one colour from the lower edge up.</summary>
    protected static SceneObject? Ground(string color, float height) =>
        Ui.Box("ground", new BoxLook("") { Color = Color.Parse(color) }).Bottom().Wide().Height(height).With<Image>(static image => image.IsTouchable = false);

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
}
