/*
 * Checks reading through the static Resources class: how paths are matched, how data is
 * deserialized, and what happens while a file is locked. Each test bakes a small temporary folder
 * first, because that also directs Resources to it. A path that cannot be found gives null instead
 * of an exception.
 */
using Xunit;

namespace Nexo.Tests;

public sealed class ResourcesTests : IDisposable
{
    private readonly AssetFolder _assets = new();

    public void Dispose()
    {
        // Resources still points to the temporary folder here, so the static state is reset before
        // the folder is deleted.
        StaticState.Reset();
        _assets.Dispose();
    }

    /// <summary>Paths have no extension. Only in their first folder, upper and lower case are equivalent.</summary>
    [Theory]
    [InlineData("Data/player", "{\"gold\":5}")]
    [InlineData("data/player", "{\"gold\":5}")]
    [InlineData("DATA/easy/player", "{\"gold\":9}")]
    [InlineData("Data/Player", null)]
    [InlineData("Data/player.json", null)]
    [InlineData("Data/missing", null)]
    [InlineData("Data/../../secret", null)]
    [InlineData("../secret", null)]
    [InlineData("/etc/hostname", null)]
    [InlineData("", null)]
    public void ReadTextFindsFilesByPathOnlyInsideTheResourceFolder(string path, string? text)
    {
        _assets.AddFile("data/player.json", "{\"gold\":5}").AddFile("data/easy/player.json", "{\"gold\":9}").Bake();
        // This file lies directly above the baked folder, where '../secret' and
        // 'Data/../../secret' lead. Without it, null would only show that nothing was there.
        File.WriteAllText(Path.Combine(_assets.BakedFolder, "../secret.txt"), "secret");

        Assert.Equal(text, Resources.ReadText(path));
    }

    [Fact]
    public void ReadDataDeserializesAFile()
    {
        _assets.AddFile("data/player.json", "{\"gold\":5}").Bake();

        Assert.Equal(5, Resources.ReadData<Purse>("Data/player")!.Gold);
        Assert.Null(Resources.ReadData<Purse>("Missing"));
    }

    [Fact]
    public void ReadingWaitsForAFileThatAnotherProgramHasLocked()
    {
        _assets.AddFile("data/player.json", "{}").AddFile("art/farm/hen.svg", "<rect width='20' height='10'/>").Bake();
        (string File, Func<object?> Read)[] cases =
        [
            ("data/player.json", static () => Resources.ReadText("Data/player")),
            ("data/player.json", static () => Resources.ReadBytes("Data/player")),
            ("art/farm.atlas", static () => Resources.FindSprite("farm/hen")),
            ("art/farm.atlas", static () => Resources.FindSprite("farm/hen")!.Texture.Pixels),
        ];

        Assert.All(cases, testCase =>
        {
            var path = Path.Combine(_assets.BakedFolder, testCase.File);
            // FileShare.None makes any other attempt to open the file fail until this stream is
            // disposed. Disposing it a second time at the end of the block has no effect.
            using var otherProgram = File.Open(path, FileMode.Open, FileAccess.ReadWrite, FileShare.None);

            // The other program closes the file before the first retry.
            LockedFile.Wait = _ => otherProgram.Dispose();
            Assert.NotNull(testCase.Read());
        });
    }

    [Fact]
    public void BakingFailsIfTwoFilesDifferOnlyInTheirExtension()
    {
        // Resource paths have no extension, so both files would be 'data/player'.
        _assets.AddFile("data/player.json", "{}").AddFile("data/player.txt", "");

        Assert.Throws<Bake.AssetException>(() => _assets.Bake());
    }

    private sealed class Purse
    {
        /// <summary>
        /// The JSON says 'gold' in lower case, so the test also relies on ReadData matching the
        /// name despite its case.
        /// </summary>
        public int Gold { get; set; }
    }
}
