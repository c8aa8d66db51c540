using System.Numerics;
using Nexo;

namespace Benchmarks;

/// <summary>Measures a large menu with 20 rows of 10 cards, each with an image and two texts.</summary>
internal sealed class InterfaceTopic : Topic
{
    private static readonly BoxStyle Card = new("") { Padding = 8 };

    public override string Name => "interface";

    public override void Run(Table table)
    {
        using var host = new HeadlessHost();
        table.Measure("empty frame", () => host.RunFrames());
        var canvas = Ui.Canvas("interface").AddToScene();
        table.Measure("build a menu of 200 cards", () => Menu().AddToScene(canvas).DestroyNow());

        Menu().StoreIn(out Label changing).AddToScene(canvas);
        host.RunFrames(10);
        table.Measure("idle frame", () => host.RunFrames());
        table.Measure("frame with a changed text, drawn", () =>
        {
            changing.Text = changing.Text.Length > 4 ? "1:00" : "10:00";
            host.RunFrames();
            _ = Drawing.Frame;
        });
        table.Measure("frame with a moved camera, drawn", () =>
        {
            Camera.Main.Object.Position = new Vector3(Camera.Main.Object.Position.X == 0 ? 1 : 0, 0, -10);
            host.RunFrames();
            _ = Drawing.Frame;
        });
        table.Measure("what lies under a finger", () => EventSystem.RaycastAll(new Vector2(540, 960)));
    }

    private static UiBuilder Menu() => Ui.Column(gap: 4).Fill().Children([.. Enumerable.Range(0, 20).Select(Row)]);

    private static UiBuilder Row(int row) => Ui.Row(gap: 4).Children([.. Enumerable.Range(0, 10).Select(column =>
        Ui.Box("card", Card).Column(gap: 2).With<Button>().Children(
            Ui.Text($"{row}:{column}", TextStyle.Plain),
            Ui.Image(Image.WhiteSprite).Size(30, 30),
            Ui.Text("Seed", TextStyle.Plain)))]);
}
