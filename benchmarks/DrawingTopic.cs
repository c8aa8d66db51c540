using System.Numerics;
using Nexo;

namespace Benchmarks;

/// <summary>A full farm: from the scene to the drawing list, and from the list to a picture without a graphics card.</summary>
internal sealed class DrawingTopic : Topic
{
    private const int Sprites = 5000;
    private const int Labels = 100;
    private const int ParticleSystems = 20;
    private readonly Random _places = new(1);

    public override string Name => "drawing";

    public override void Run(Table table)
    {
        using var host = new HeadlessHost(BuildFarm) { Step = 1 / 60.0 };
        host.Run(2);
        var quads = Drawing.Frame.Quads.Length;
        table.Measure($"list of {Sprites} sprites, {Labels} labels, {ParticleSystems} particle systems ({quads} quads)", BuildList, 3);

        var moved = SceneObject.Create("moved").Add<SpriteRenderer>();
        table.Measure("the same after one sprite changed its order", () =>
        {
            moved.SortingOrder++;
            BuildList();
        });
        table.Measure("picture of 540 by 960 in memory", () => host.Picture(540, 960));
    }

    private static void BuildList()
    {
        Drawing.SetWindow(Screen.Width, Screen.Height);
        _ = Drawing.Frame;
    }

    private void BuildFarm()
    {
        var texture = new Texture(1024, 1024);
        texture.Fill(Color.White);
        for (var i = 0; i < Sprites; i++)
        {
            var source = new Rect(i % 16 / 16f, i / 16 % 16 / 16f, 1 / 16f, 1 / 16f);
            Place("sprite").Add(new SpriteRenderer { Sprite = new Sprite(texture, source, new Vector2(0.5f)) }).SortingOrder = i % 50;
        }

        for (var i = 0; i < Labels; i++)
        {
            Place("label").Add<WorldLabel>().Text = $"{i}.2k";
        }

        for (var i = 0; i < ParticleSystems; i++)
        {
            Place("sparkle").Add(new ParticleSystem { Sprite = new Sprite(texture), Size = 0.02f, EmissionRate = 30, Spin = 90 });
        }
    }

    private SceneObject Place(string name)
    {
        var placed = SceneObject.Create(name);
        placed.LocalPosition = new Vector3((_places.NextSingle() * 10) - 5, (_places.NextSingle() * 18) - 9, 0);
        return placed;
    }
}
