namespace Nexo;

/// <summary>Begins the parts of what stands in the world, as <see cref="Ui"/> does for the interface.</summary>
public static class WorldObject
{
    /// <summary>A place that holds other parts or components.</summary>
    public static WorldObjectBuilder Empty(string name) => new(name);

    /// <summary>A picture, by the path of its sprite.</summary>
    public static WorldObjectBuilder Sprite(string path) => new WorldObjectBuilder(path).With<SpriteRenderer>(shown => shown.Sprite = Ui.Picture(path));

    public static WorldObjectBuilder Text(string text, TextStyle look) => new WorldObjectBuilder(text).With<WorldLabel>(label =>
    {
        label.Text = text;
        look.ApplyTo(label.Block);
    });

    /// <summary>Throws small pictures; <paramref name="set"/> says how.</summary>
    public static WorldObjectBuilder Particles(string path, Action<ParticleSystem> set) => new WorldObjectBuilder(path).With<ParticleSystem>(particles =>
    {
        particles.Sprite = Ui.Picture(path);
        set(particles);
    });
}
