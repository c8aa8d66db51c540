/*
 * Times opening the sprite atlases, and preloading their pages for a small and a large window. The
 * page measurements also go through OpenAtlases, so they include setting the folder and looking up
 * a sprite.
 */
using Nexo;

namespace Benchmarks;

internal sealed class PicturesTopic : Topic
{
    public override string Name => "sprites: loading from disk";

    public override void Run(ResultTable table)
    {
        var folder = Resources.Folder;
        table.Measure("open all atlases", () => OpenAtlases(folder), limit: 5);
        table.Measure("read all pages for a small window", () => ReadPages(folder, isHalfSize: true), limit: 20);
        table.Measure("read all pages for a large window", () => ReadPages(folder, isHalfSize: false), limit: 60);
    }

    private static void OpenAtlases(string folder)
    {
        Resources.Folder = folder;
        // A folder without this sprite stops the benchmark instead of yielding a meaningless time.
        if (Resources.FindSprite("ui/coin") == null)
        {
            throw new InvalidOperationException($"The folder {folder} contains no sprites.");
        }
    }

    private static void ReadPages(string folder, bool isHalfSize)
    {
        OpenAtlases(folder);
        Resources.Preload(isHalfSize).Wait();
    }
}
