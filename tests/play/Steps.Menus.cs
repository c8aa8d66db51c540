using Nexo;
using Vrelworks.Orchado;

namespace Play;

/// <content>Menus that come and go while one plays.</content>
internal sealed partial class Steps
{
    /// <summary>Two plants become one, and a third one is dropped on it before a hand could have closed anything.</summary>
    private void MergeOn()
    {
        const string Crop = "wheat";
        (double X, double Y) left = (0.315, 0.526), middle = (0.5, 0.526), right = (0.685, 0.526);
        GrownFarm.Store(folder, static pool =>
        {
            CropUtils.SetDiscoveredLevel(Crop, 4);
            foreach (var (column, level) in new[] { (5, 4), (6, 4), (7, 5) })
            {
                if (pool.grid.items[column, 3] is { } old)
                {
                    BoardItems.Discard(old);
                }

                CropUtils.CreateCropEntity(pool, new IntVector2(column, 3), CropUtils.CreateCropData(Crop, level, false));
            }
        });
        using (var game = Start())
        {
            game.WaitFor("the farm", () => game.Output.Contains("can be played", StringComparison.Ordinal));
            Thread.Sleep(1000);
            foreach (var (x, y) in new[] { left, right })
            {
                game.Press(x, y);
                game.Drag(middle.X, middle.Y);
                game.Release();
                Thread.Sleep(300);
                Keep($"discovery-{x}", game.Look());
            }

            game.Close();
            game.WaitForEnd();
        }

        using var host = new HeadlessHost(dataFolder: folder);
        var plants = RecordJson.Read<WorldData>(Preferences.GetText("worlddatakey")!)!.crops.Where(static crop => crop.id == Crop);
        Check(plants.Select(static crop => crop.level).SequenceEqual([6]), "the three plants are not one");
    }

    private void PutOrderAway()
    {
        (double X, double Y) order = (0.3, 0.12), bubble = (0.3, 0.21);
        GrownFarm.Store(folder);
        using var game = Start();
        game.WaitFor("the farm", () => game.Output.Contains("can be played", StringComparison.Ordinal));
        Thread.Sleep(1000);
        var farm = game.Look();
        bool IsOpen() => !Picture.AreAlike(game.Look().At(bubble.X, bubble.Y), farm.At(bubble.X, bubble.Y));
        game.Press(order.X, order.Y);
        game.Release();
        game.WaitFor("an open order", IsOpen);
        Keep("order", game.Look());
        game.PressKey("Escape");
        game.WaitFor("a closed order", () => !IsOpen());
        Check(Keep("order-closed", game.Look()).Change(farm) < 0.5, "a menu covers the farm");
    }
}
