namespace Nexo;

/// <summary>Begins the parts of what stands in the world, as <see cref="Ui"/> does for the interface.</summary>
public static class Thing
{
    /// <summary>A place that holds other parts or components.</summary>
    public static ThingPart Empty(string name) => new(name);

    /// <summary>A picture, by the path of its sprite.</summary>
    public static ThingPart Sprite(string path) => new ThingPart(path).With<SpriteRenderer>(shown => shown.Sprite = Ui.Picture(path));

    public static ThingPart Text(string text, TextLook look) => new ThingPart(text).With<WorldLabel>(label =>
    {
        label.Text = text;
        look.ApplyTo(label.Block);
    });

    /// <summary>Throws small pictures; <paramref name="set"/> says how.</summary>
    public static ThingPart Particles(string path, Action<ParticleSystem> set) => new ThingPart(path).With<ParticleSystem>(particles =>
    {
        particles.Sprite = Ui.Picture(path);
        set(particles);
    });
}
