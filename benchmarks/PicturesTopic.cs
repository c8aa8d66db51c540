using Nexo;

namespace Benchmarks;

internal sealed class PicturesTopic : Topic
{
    public override string Name => "pictures: from the disk to where they can be drawn";

    public override void Run(Table table)
    {
        var folder = Resources.Folder;
        table.Measure("list all pictures", () => Open(folder), 5);
        table.Measure("read every page for a small window", () => Read(folder, true), 20);
        table.Measure("read every page for a large window", () => Read(folder, false), 60);
    }

    private static void Open(string folder)
    {
        Resources.Folder = folder;
        _ = Resources.FindSprite("ui/coin") ?? throw new InvalidOperationException("There are no pictures beside this program.");
    }

    private static void Read(string folder, bool half)
    {
        Open(folder);
        Resources.Preload(half).Wait();
    }
}
