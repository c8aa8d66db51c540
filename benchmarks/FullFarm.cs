using System.Numerics;
using Nexo;

namespace Benchmarks;

/// <summary>Creates a scene with more objects to draw than any real farm has.</summary>
internal static class FullFarm
{
    public const int SpriteCount = 5000;
    public const int LabelCount = 100;
    public const int ParticleSystemCount = 20;

    private static readonly Random RandomPositions = new(1);

    public static void Build() => Build(width: 10);

    /// <param name="width">The width of the area over which the objects are spread, in world units.</param>
    public static void Build(float width)
    {
        var texture = new Texture(1024, 1024);
        texture.Fill(Color.White);
        for (var i = 0; i < SpriteCount; i++)
        {
            // The texture serves as an atlas of 16 x 16 sprites.
            var source = new Rect(i % 16 / 16f, i / 16 % 16 / 16f, 1 / 16f, 1 / 16f);
            var sprite = new Sprite(texture, source, new Vector2(0.5f));
            CreateObject("sprite", width).Add(new SpriteRenderer { Sprite = sprite }).SortingOrder = i % 50;
        }

        for (var i = 0; i < LabelCount; i++)
        {
            CreateObject("label", width).Add<WorldLabel>().Text = $"{i}.2k";
        }

        for (var i = 0; i < ParticleSystemCount; i++)
        {
            CreateObject("sparkle", width)
                .Add(new ParticleSystem { Sprite = new Sprite(texture), Size = 0.02f, EmissionRate = 30, RotationSpeed = 90 });
        }
    }

    /// <summary>Creates a scene object at a random position.</summary>
    private static SceneObject CreateObject(string name, float width)
    {
        const int Height = 18;
        var sceneObject = SceneObject.Create(name);
        var x = (RandomPositions.NextSingle() - 0.5f) * width;
        var y = (RandomPositions.NextSingle() * Height) - (Height / 2);
        sceneObject.LocalPosition = new Vector3(x, y, 0);
        return sceneObject;
    }
}
