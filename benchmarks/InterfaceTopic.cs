/*
 * Builds the menu from nested rows and cards and times frames in which nothing, a text or the
 * camera changes. The empty frame comes first, before the canvas exists, as a baseline for the
 * others. CreateMenu gets its rows from CreateRow, which gets its cards from CreateCard. The menu
 * created after the build measurement stays in the scene for all later ones.
 */
using System.Numerics;
using Nexo;

namespace Benchmarks;

/// <summary>Measures a large menu with 20 rows of 10 cards, each with an image and two labels.</summary>
internal sealed class InterfaceTopic : Topic
{
    private static readonly BoxStyle CardStyle = new("") { Padding = 8 };

    public override string Name => "interface";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        table.Measure("empty frame", () => host.RunFrames());
        var canvas = Ui.Canvas("interface").AddToScene();
        // DestroyNow removes each menu within the same pass, so menus do not pile up and slow the
        // later passes.
        table.Measure("build a menu of 200 cards", () => CreateMenu().AddToScene(canvas).DestroyNow());

        CreateMenu().StoreIn(out Label timeLabel).AddToScene(canvas);
        host.RunFrames(10);
        table.Measure("idle frame", () => host.RunFrames());
        table.Measure("frame with a changed text, including the draw list", () =>
        {
            // The two texts alternate, so the label really changes in each pass; setting an equal
            // text could cost less.
            timeLabel.Text = timeLabel.Text == "1:00" ? "10:00" : "1:00";
            RunAndDrawFrame(host);
        });
        table.Measure("frame with a moved camera, including the draw list", () =>
        {
            var camera = Camera.Main.Object;
            // X alternates between 0 and 1, so the camera moves in each pass but never drifts
            // away.
            camera.Position = new Vector3(camera.Position.X == 0 ? 1 : 0, 0, -10);
            RunAndDrawFrame(host);
        });
        table.Measure("find the elements under a finger", () => EventSystem.RaycastAll(new Vector2(540, 960)));
    }

    /// <summary>Runs a frame and creates its draw list.</summary>
    private static void RunAndDrawFrame(HeadlessHost host)
    {
        host.RunFrames();
        _ = Rendering.DrawList;
    }

    private static UiBuilder CreateMenu()
    {
        var rows = Enumerable.Range(0, 20).Select(CreateRow);
        return Ui.Column(gap: 4).Fill().Children([.. rows]);
    }

    private static UiBuilder CreateRow(int row)
    {
        var cards = Enumerable.Range(0, 10).Select(column => CreateCard($"{row}:{column}"));
        return Ui.Row(gap: 4).Children([.. cards]);
    }

    private static UiBuilder CreateCard(string title) => Ui.Box("card", CardStyle).Column(gap: 2).With<Button>().Children(
        Ui.Text(title, TextStyle.Plain),
        Ui.Image(Image.WhiteSprite).Size(30, 30),
        Ui.Text("Seed", TextStyle.Plain));
}
