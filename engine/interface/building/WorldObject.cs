namespace Nexo;

/// <summary>Creates builders for objects in the world. <see cref="Ui"/> does the same for the user interface.</summary>
public static class WorldObject
{
    /// <summary>Creates an object that only contains other objects or components.</summary>
    public static WorldObjectBuilder Empty(string name) => new(name);

    /// <summary>Creates an object that shows the sprite with the given path.</summary>
    public static WorldObjectBuilder Sprite(string path) =>
        new WorldObjectBuilder(path).With<SpriteRenderer>(renderer => renderer.Sprite = Ui.GetSprite(path));

    public static WorldObjectBuilder Text(string text, TextStyle style) => new WorldObjectBuilder(text).With<WorldLabel>(label =>
    {
        label.Text = text;
        style.ApplyTo(label.Block);
    });

    /// <summary>Creates a particle system that emits the sprite with the given path.</summary>
    /// <param name="configure">Configures the particle system.</param>
    public static WorldObjectBuilder Particles(string path, Action<ParticleSystem> configure) =>
        new WorldObjectBuilder(path).With<ParticleSystem>(particles =>
        {
            particles.Sprite = Ui.GetSprite(path);
            configure(particles);
        });
}
