using Nexo;

namespace Benchmarks;

internal sealed class PicturesTopic : Topic
{
    public override string Name => "pictures: from the disk to where they can be drawn";

    public override void Run(Table table)
    {
        var folder = Resources.Folder;
        table.Measure("open all atlases", () => Open(folder), 5);
        table.Measure("read all pages for a small window", () => Read(folder, isHalfSize: true), 20);
        table.Measure("read all pages for a large window", () => Read(folder, isHalfSize: false), 60);
    }

    private static void Open(string folder)
    {
        Resources.Folder = folder;
        if (Resources.FindSprite("ui/coin") == null)
        {
            throw new InvalidOperationException($"The folder {folder} contains no sprites.");
        }
    }

    private static void Read(string folder, bool isHalfSize)
    {
        Open(folder);
        Resources.Preload(isHalfSize).Wait();
    }
}
