/*
 * Fills a small disk under a running game and waits for the notice that saving has failed. Then it
 * frees the space, waits for the notice of recovery and checks that this one disappears by itself.
 */
using Nexo;
using Nexo.Tests;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

public sealed class SaveNoticeTests
{
    [Fact]
    public void ANoticeShowsThatTheFarmCannotBeSavedAndThatItIsSavedAgain()
    {
        using var disk = new SmallDisk();
        using var game = new HeadlessGame(disk.Folder);
        Assert.Null(Notice);

        // Another program has filled the disk, including the space that the game had reserved.
        Array.ForEach(Directory.GetFiles(disk.Folder, "preferences.*"), File.Delete);
        // Fill is retried for up to 10 seconds until it succeeds.
        Assert.True(SpinWait.SpinUntil(disk.Fill, 10_000));

        game.RunUntil(static () => Notice != null, 2 * SaveManager.SAVE_THRESHOLD);
        Assert.Equal("The farm cannot be saved. Is the disk full?", Notice);

        // The notice must be visible above the menus.
        var noticeCanvas = Scene.FindAll<SaveNotice>().Single().Object.Get<Canvas>()!;
        var menuCanvas = game.Menus.Object.Get<Canvas>()!;
        Assert.True(noticeCanvas.SortingOrder > menuCanvas.SortingOrder);

        disk.FreeSpace();
        // A missing notice also ends this wait, since null is not true, and then fails the next
        // assertion.
        game.RunUntil(static () => Notice?.StartsWith("The farm cannot", StringComparison.Ordinal) != true, 2 * SaveManager.SAVE_THRESHOLD);
        Assert.Equal("The farm can be saved again.", Notice);

        game.Host.Run(10);
        Assert.Null(Notice);
    }

    private static string? Notice => Scene.FindAll<SaveNotice>().Single().Object.GetInChildren<Label>()?.Text;
}
