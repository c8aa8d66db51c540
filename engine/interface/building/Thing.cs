namespace Nexo;

/// <summary>Creates builders for objects in the world. <see cref="Ui"/> does the same for the user interface.</summary>
public static class Thing
{
    /// <summary>Creates an object that only contains other objects or components.</summary>
    public static ThingPart Empty(string name) => new(name);

    /// <summary>Creates an object that shows the sprite with the given path.</summary>
    public static ThingPart Sprite(string path) =>
        new ThingPart(path).With<SpriteRenderer>(renderer => renderer.Sprite = Ui.Picture(path));

    public static ThingPart Text(string text, TextLook look) => new ThingPart(text).With<WorldLabel>(label =>
    {
        label.Text = text;
        look.ApplyTo(label.Block);
    });

    /// <summary>Creates a particle system that emits the sprite with the given path.</summary>
    /// <param name="set">Configures the particle system.</param>
    public static ThingPart Particles(string path, Action<ParticleSystem> set) => new ThingPart(path).With<ParticleSystem>(particles =>
    {
        particles.Sprite = Ui.Picture(path);
        set(particles);
    });
}
